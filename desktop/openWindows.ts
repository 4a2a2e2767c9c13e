// The windows that stand on the desktop, in the order in which they opened, and which of them the user works in. Chromium
// without a screen gives every page the focus, so the stand-in keeps it itself.

import { EventEmitter } from 'node:events'
import type { BrowserWindow } from './browserWindow'
import { newEvent } from './electronTypes'

const windows = new Set<BrowserWindow>()
/** The last one has the focus; when it closes, the one before it gets it. */
let byFocus: BrowserWindow[] = []
let focused: BrowserWindow | null = null

/** `created`, `focus`, `blur` and `close-refused` with the window, and `all-closed`. */
export const windowChanges = new EventEmitter()

export function openWindows(): BrowserWindow[] {
  return [...windows]
}

export function focusedWindow(): BrowserWindow | null {
  return focused
}

export function addWindow(window: BrowserWindow): void {
  windows.add(window)
}

export function removeWindow(window: BrowserWindow): void {
  windows.delete(window)
  leaveWindow(window)
  if (!windows.size) windowChanges.emit('all-closed')
}

export function focusWindow(window: BrowserWindow): void {
  if (focused === window) return
  const previous = focused
  focused = window
  byFocus = [...byFocus.filter((other) => other !== window), window]
  if (previous) tell('blur', previous)
  tell('focus', window)
}

/** The user works in another program. */
export function blurWindow(window: BrowserWindow): void {
  if (focused !== window) return
  focused = null
  tell('blur', window)
}

/** A window that is closed, hidden or minimised hands the focus to the one below it. */
export function leaveWindow(window: BrowserWindow): void {
  byFocus = byFocus.filter((other) => other !== window)
  if (focused !== window) return
  blurWindow(window)
  const next = byFocus.at(-1)
  if (next) focusWindow(next)
}

function tell(change: 'focus' | 'blur', window: BrowserWindow): void {
  window.emit(change, newEvent())
  windowChanges.emit(change, window)
}
