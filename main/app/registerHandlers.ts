// The one gate between the pages and the main process. Every request passes it: it must come from the app page in one of
// the program's windows, the lock must be open, and after a successful change the other windows hear of it.

import { type BrowserWindow, ipcMain } from 'electron'
import type { Operation } from '../../shared/base/operations'
import { operations, ROUTE_REPORT_CHANNEL } from '../../shared/operations'
import { listAppWindows, pushEvent } from '../base/appWindows'
import type { HandlersOf } from '../base/serve'
import { putRefusalIntoWords } from '../base/storageTrouble'
import { runTask } from '../base/tasks'
import { isAppLocked } from './appLock'
import { isAppPage } from './appPage'
import { recordRouteReport } from './windowStates'

/** What the lock screen needs, and the last words that were typed before it came: that request tells nothing. */
const APP_LOCK_EXEMPT = ['applock:status', 'applock:unlock', 'typed:keep']

/** What the gate reads of Electron's message: who sent it, and what the sender showed at that moment. */
type Message = { sender: { id: number }; senderFrame: { url: string } | null }

export function registerHandlers(handlers: HandlersOf<typeof operations>): void {
  for (const [name, operation] of Object.entries<Operation>(operations)) {
    // The loop loses each row's types; `HandlersOf` has checked the pair.
    const handler = handlers[name as keyof typeof handlers] as (...args: unknown[]) => unknown
    ipcMain.handle(operation.channel, (message, ...args) => passGate(operation, message, handler, args))
  }
  // No request: a locked page may still tell where it stands.
  ipcMain.on(ROUTE_REPORT_CHANNEL, (message, route) => {
    const window = findAskingWindow(message)
    if (window && typeof route === 'string') recordRouteReport(window, route)
  })
}

export async function passGate(
  operation: Operation,
  message: Message,
  handler: (...args: unknown[]) => unknown,
  args: unknown[] = [],
): Promise<unknown> {
  const asking = findAskingWindow(message)
  if (!asking) throw new Error(`Request from outside the program's pages: ${operation.channel}`)
  if (isAppLocked() && !APP_LOCK_EXEMPT.includes(operation.channel)) throw new Error('Kestrane已锁定，请先解锁')
  const result = await serve(operation, asking, handler, args)
  if (operation.announced) broadcastDataChanged(asking)
  return result
}

async function serve(
  operation: Operation,
  asking: BrowserWindow,
  handler: (...args: unknown[]) => unknown,
  args: unknown[],
): Promise<unknown> {
  try {
    if (operation.isTask) return await runTask(operation, asking, args, (task) => handler(task, ...args))
    return await handler(...args)
  } catch (error) {
    throw putRefusalIntoWords(error)
  }
}

/** The asking window has already reloaded; a second reload would interrupt what the user is writing there. */
function broadcastDataChanged(asking: BrowserWindow): void {
  for (const window of listAppWindows()) {
    if (window !== asking) pushEvent(window, 'onDataChanged')
  }
}

function findAskingWindow({ sender, senderFrame }: Message): BrowserWindow | undefined {
  if (!isAppPage(senderFrame?.url ?? '')) return undefined
  return listAppWindows().find((window) => window.webContents.id === sender.id)
}
