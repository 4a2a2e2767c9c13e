// The main process's end of the channels.

import { EventEmitter } from 'node:events'
import type { Members } from './electronTypes'

// biome-ignore lint/suspicious/noExplicitAny: handlers name the arguments that they expect, as with Electron.
type Handler = (event: Electron.IpcMainInvokeEvent, ...args: any[]) => unknown

class IpcMain extends EventEmitter {
  readonly #handlers = new Map<string, Handler>()

  handle(channel: string, handler: Handler): void {
    if (this.#handlers.has(channel)) throw new Error(`Attempted to register a second handler for '${channel}'`)
    this.#handlers.set(channel, handler)
  }

  /** Throws what the handler throws. */
  async answer(event: object, { channel, args }: { channel: string; args: unknown[] }): Promise<unknown> {
    const handler = this.#handlers.get(channel)
    if (!handler) throw new Error(`No handler registered for '${channel}'`)
    try {
      return await handler(event as Electron.IpcMainInvokeEvent, ...args)
    } catch (error) {
      // The page gets the message alone. As with Electron, the place is told here.
      console.error(`Error occurred in handler for '${channel}':`, error)
      throw error
    }
  }
}

export const ipcMain = new IpcMain() satisfies Members<Electron.IpcMain, 'handle'>
