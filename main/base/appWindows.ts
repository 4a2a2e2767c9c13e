// The program's windows that show its pages, in the order in which they opened. Hidden helper windows, such as the one
// that prints, are not among them.

import type { BrowserWindow } from 'electron'
import { events, type Listeners } from '../../shared/operations'

const windows = new Set<BrowserWindow>()

export function addAppWindow(window: BrowserWindow): void {
  windows.add(window)
  window.once('closed', () => windows.delete(window))
}

export function listAppWindows(): BrowserWindow[] {
  return [...windows].filter((window) => !window.isDestroyed())
}

export function getFocusedAppWindow(): BrowserWindow | null {
  return listAppWindows().find((window) => window.isFocused()) ?? null
}

/** A minimised window does not appear by the focus alone. */
export function bringToFront(window: BrowserWindow): void {
  if (window.isMinimized()) window.restore()
  window.show()
  window.focus()
}

/** A page that is gone hears nothing, and its sender gets no error. */
export function pushEvent<Name extends keyof Listeners>(
  window: BrowserWindow | null,
  name: Name,
  ...payload: Parameters<Listeners[Name]>
): void {
  if (!window || window.isDestroyed() || window.webContents.isDestroyed()) return
  window.webContents.send(events[name].channel, ...payload)
}

export function pushEventToAll<Name extends keyof Listeners>(
  name: Name,
  ...payload: Parameters<Listeners[Name]>
): void {
  for (const window of listAppWindows()) pushEvent(window, name, ...payload)
}
