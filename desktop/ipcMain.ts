// The main process's ends of the channels: one for all pages (`ipcMain`), and one in each page's `webContents.ipc`.

import { EventEmitter } from 'node:events'
import type { Members } from './electronTypes'

// biome-ignore lint/suspicious/noExplicitAny: handlers name the arguments that they expect, as with Electron.
type Handler = (event: Electron.IpcMainInvokeEvent, ...args: any[]) => unknown

export class IpcEnd extends EventEmitter {
  readonly #handlers = new Map<string, Handler>()

  handle(channel: string, handler: Handler): void {
    if (this.#handlers.has(channel)) throw new Error(`Attempted to register a second handler for '${channel}'`)
    this.#handlers.set(channel, handler)
  }

  handleOnce(channel: string, handler: Handler): void {
    this.handle(channel, (event, ...args) => {
      this.removeHandler(channel)
      return handler(event, ...args)
    })
  }

  removeHandler(channel: string): void {
    this.#handlers.delete(channel)
  }

  handlerOf(channel: string): Handler | undefined {
    return this.#handlers.get(channel)
  }
}

export const ipcMain = new IpcEnd() satisfies Members<Electron.IpcMain, 'handle' | 'handleOnce' | 'removeHandler'>

/** The first end that serves the channel answers. Throws what its handler throws. */
export async function answerInvoke(
  ends: IpcEnd[],
  event: object,
  { channel, args }: { channel: string; args: unknown[] },
): Promise<unknown> {
  const handler = ends.map((end) => end.handlerOf(channel)).find((found) => found)
  if (!handler) throw new Error(`No handler registered for '${channel}'`)
  try {
    return await handler(event as Electron.IpcMainInvokeEvent, ...args)
  } catch (error) {
    // The page gets the message alone. As with Electron, the place is told here.
    console.error(`Error occurred in handler for '${channel}':`, error)
    throw error
  }
}
