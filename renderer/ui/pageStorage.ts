// What a window remembers in the page's own storage. That may be full, and then nothing else fails: a write that throws
// while a page is drawn would leave the window blank.

import type { StoreApi } from 'zustand'
import { parseJson } from '../../shared/base/parseJson'

/** False when it couldn't be kept. What the user has just chosen goes through `keepChoice`, which says so. */
export function keepInPage(key: string, value: string): boolean {
  try {
    if (localStorage.getItem(key) !== value) localStorage.setItem(key, value)
    return true
  } catch {
    return false
  }
}

/** What was kept as JSON; undefined when nothing sound is there. */
export function readFromPage(key: string): unknown {
  return parseJson(localStorage.getItem(key) ?? '')
}

/** Lets a window that loads its page again go on where it was. Other windows and the next start know nothing of it. */
export function keepOverReload(key: string, store: StoreApi<object>): void {
  const kept = sessionStorage.getItem(key)
  if (kept !== null) store.setState(JSON.parse(kept))
  sessionStorage.removeItem(key)
  window.addEventListener('beforeunload', () => sessionStorage.setItem(key, JSON.stringify(store.getState())))
}

export const CHOICE_NOT_KEPT = '磁盘空间不足，这个选择没有存下来，关闭窗口后会恢复原样。'
