// The long tasks that pages have started. A task begins before its handler waits for anything, so that a stop always
// finds it, also while a dialog still asks for the user's consent.

import type { BrowserWindow } from 'electron'
import type { Operation } from '../../shared/base/operations'
import { pushEvent } from './appWindows'
import type { PageTask, Task } from './serve'

const running = new Map<string, AbortController>()
const goingOn = new Set<AbortController>()
/** Of each window the document that it shows. */
const documents = new WeakMap<BrowserWindow, AbortController>()

/** Runs a task from its beginning to its end. A running one of the same kind and key is stopped first. */
export async function runTask(
  { channel, taskKey, isOfWindow, outlivesPage }: Operation,
  window: BrowserWindow,
  args: unknown[],
  serve: (task: PageTask) => unknown,
): Promise<unknown> {
  // The page's arguments are what the row says, or the handler refuses them.
  const key = isOfWindow ? String(window.id) : (taskKey as ((...args: unknown[]) => string) | undefined)?.(...args)
  const id = taskId(channel, key)
  running.get(id)?.abort()
  const stop = new AbortController()
  running.set(id, stop)
  const page = (documents.get(window) ?? watchDocument(window)).signal
  const signal = outlivesPage ? stop.signal : AbortSignal.any([stop.signal, page])
  const push: Task['push'] = (event, ...payload) => {
    if (!signal.aborted && !page.aborted) pushEvent(window, event, ...payload)
  }
  try {
    return await serve({ windowId: window.id, signal, push })
  } finally {
    if (running.get(id) === stop) running.delete(id)
  }
}

/** The user's stop. Without a key all tasks of the operation end, and without a running one nothing happens. */
export function stopTask({ channel }: Operation & { isTask: true }, key?: string): void {
  for (const [id, stop] of running) {
    if (key === undefined ? id.startsWith(taskId(channel)) : id === taskId(channel, key)) stop.abort()
  }
}

/** Before a restore: no task may write what it read from the old database. */
export function stopAllTasks(): void {
  for (const stop of [...running.values(), ...goingOn]) stop.abort()
}

/** For what goes on after its handler has answered, such as a run of the assistant: it too ends before a restore. */
export async function goOn(stop: AbortController, work: Promise<unknown>): Promise<void> {
  goingOn.add(stop)
  await work.finally(() => goingOn.delete(stop))
}

function taskId(channel: string, key = ''): string {
  return `${channel} ${key}`
}

/** Aborts when the window shows another document or none. */
function watchDocument(window: BrowserWindow): AbortController {
  const document = new AbortController()
  documents.set(window, document)
  // Gone by the time that its window is closed.
  const { webContents } = window
  const end = () => {
    webContents.removeListener('did-navigate', end)
    webContents.removeListener('render-process-gone', end)
    window.removeListener('closed', end)
    if (documents.get(window) === document) documents.delete(window)
    document.abort()
  }
  webContents.once('did-navigate', end)
  webContents.once('render-process-gone', end)
  window.once('closed', end)
  return document
}
