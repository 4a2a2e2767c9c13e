// Whether somebody sits at the computer: a notification in an empty office reaches nobody.

import { powerMonitor } from 'electron'

const ACTIVE_SECONDS = 120
const CHECK_MS = 30_000

const waiting = new Set<() => void>()
let timer: NodeJS.Timeout | undefined

/** Runs the action at once, or as soon as somebody uses the computer again. An action that waits already waits once. */
export function whenSomebodyIsThere(action: () => void): void {
  if (isSomebodyThere()) {
    action()
    return
  }
  waiting.add(action)
  timer ??= setInterval(runWaiting, CHECK_MS).unref()
}

function runWaiting(): void {
  if (!isSomebodyThere()) return
  clearInterval(timer)
  timer = undefined
  const actions = [...waiting]
  waiting.clear()
  for (const action of actions) action()
}

function isSomebodyThere(): boolean {
  return powerMonitor.getSystemIdleTime() < ACTIVE_SECONDS
}
