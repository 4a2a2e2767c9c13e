// The object `kestrane`: all that a page can reach beyond itself. It follows from the tables of operations and events.

import { contextBridge, ipcRenderer, webUtils } from 'electron'
import { events, operations, ROUTE_REPORT_CHANNEL } from '../shared/operations'

type Listener = (...payload: unknown[]) => void

const calls = Object.entries(operations).map(([name, { channel }]) => {
  return [name, (...args: unknown[]) => ipcRenderer.invoke(channel, ...args)]
})

const subscriptions = Object.entries(events).map(([name, { channel }]) => [
  name,
  (listener: Listener) => {
    const forward = (_event: unknown, ...payload: unknown[]) => listener(...payload)
    ipcRenderer.on(channel, forward)
    return () => void ipcRenderer.off(channel, forward)
  },
])

contextBridge.exposeInMainWorld('kestrane', {
  ...Object.fromEntries([...calls, ...subscriptions]),
  // Answers at once. A refusal surfaces as an unhandled failure, which the page frame reports.
  writeClipboardText: (text: string) => void ipcRenderer.invoke(operations.writeClipboardText.channel, text),
  reportRoute: (route: string) => ipcRenderer.send(ROUTE_REPORT_CHANNEL, route),
  getPathForFile: (file: File) => webUtils.getPathForFile(file),
})
