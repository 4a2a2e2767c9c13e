// The page's end of the channels.

import { ask, listen, send } from './mainProcess'

// biome-ignore lint/suspicious/noExplicitAny: listeners name the arguments that they expect, as with Electron.
type Listener = (event: Electron.IpcRendererEvent, ...args: any[]) => void

/**
 * `on` and `off` store a new array and leave the old one as it was, so a listener that calls them
 * during a delivery doesn't disturb the running loop.
 */
const listeners = new Map<string, Listener[]>()

listen((message) => {
  if (message.kind !== 'event') return
  const event = { sender: ipcRenderer, ports: [] } as unknown as Electron.IpcRendererEvent
  for (const listener of listeners.get(message.channel) ?? []) listener(event, ...message.args)
})

export const ipcRenderer = {
  invoke: async (channel: string, ...args: unknown[]): Promise<unknown> => {
    try {
      return await ask({ kind: 'invoke', channel, args })
    } catch (error) {
      throw new Error(`Error invoking remote method '${channel}': ${(error as Error).message}`)
    }
  },
  send: (channel: string, ...args: unknown[]): void => send({ kind: 'send', channel, args }),
  on(channel: string, listener: Listener) {
    listeners.set(channel, [...(listeners.get(channel) ?? []), listener])
    return this
  },
  off(channel: string, listener: Listener) {
    const others = [...(listeners.get(channel) ?? [])]
    // Only the latest registration goes: of [a, b, a], `off` with a leaves [a, b]. For an unknown
    // listener the index is -1, which `splice` would take as the last entry.
    const index = others.lastIndexOf(listener)
    if (index >= 0) others.splice(index, 1)
    listeners.set(channel, others)
    return this
  },
}
