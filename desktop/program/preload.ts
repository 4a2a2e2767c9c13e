// What the test program's page can reach.

import { contextBridge, ipcRenderer, webUtils } from 'electron'

contextBridge.exposeInMainWorld('program', {
  run: (source: string, argument: unknown) => ipcRenderer.invoke('run', source, argument),
  invoke: (channel: string, ...args: unknown[]) => ipcRenderer.invoke(channel, ...args),
  send: (channel: string, ...args: unknown[]) => ipcRenderer.send(channel, ...args),
  listen: (channel: string, listener: (...args: unknown[]) => void) => {
    const forward = (_event: unknown, ...args: unknown[]) => listener(...args)
    ipcRenderer.on(channel, forward)
    return () => void ipcRenderer.off(channel, forward)
  },
  getPathForFile: (file: File) => webUtils.getPathForFile(file),
})
