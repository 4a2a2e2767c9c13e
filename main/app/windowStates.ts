// Where each window stands and which route it shows, kept in `window-state.json` so that the next start brings the
// windows back.

import type { BrowserWindow } from 'electron'
import { listAppWindows } from '../base/appWindows'
import { settingsFile } from '../base/settingsFile'

/** In the platform's logical screen units. Without a position the platform places the window. */
export type WindowBounds = { x?: number; y?: number; width: number; height: number }
/** The route is a page path with its query; absent when the window has not told one. */
export type WindowState = WindowBounds & { route?: string; isReference?: true }

/** Two half-screen windows fit side by side on a screen 1440 wide. */
export const WINDOW_MIN_WIDTH = 720
/** Fits above the task bar of a 1366 × 768 screen that is scaled to 150 %. */
export const WINDOW_MIN_HEIGHT = 440

const statesFile = settingsFile('window-state.json', toWindowStates)
const routes = new WeakMap<BrowserWindow, string>()
const reportingWindows = new WeakSet<BrowserWindow>()
/** The window in which cited articles appear. */
let referenceWindow: BrowserWindow | null = null
let isQuitting = false

export function rememberRoute(window: BrowserWindow, route: string): void {
  routes.set(window, route)
}

/** A page's own report also says that the page listens to events. */
export function recordRouteReport(window: BrowserWindow, route: string): void {
  reportingWindows.add(window)
  rememberRoute(window, route)
}

export function hasReportedRoute(window: BrowserWindow): boolean {
  return reportingWindows.has(window)
}

export function rememberReferenceWindow(window: BrowserWindow): void {
  referenceWindow = window
}

/** None while the file can't be read. */
export function readWindowStates(): WindowState[] {
  try {
    return statesFile.read()
  } catch {
    return []
  }
}

/** Broken entries and windows too small to work with are left out. */
function toWindowStates(stored: unknown): WindowState[] {
  // An older format held a single window.
  const entries: unknown[] = Array.isArray(stored) ? stored : [stored]
  return entries.map(toWindowState).filter((state) => state !== null)
}

/** With no window open, what the last one left stands. */
export function saveWindowStates(): void {
  if (isQuitting) return
  const states = listAppWindows().map((window): WindowState => {
    const { x, y, width, height } = window.getBounds()
    const isReference = window === referenceWindow && { isReference: true as const }
    return { x, y, width, height, route: routes.get(window), ...isReference }
  })
  if (!states.length) return
  try {
    statesFile.change(() => states)
  } catch {
    // The next start falls back to the older file.
  }
}

/** The windows of a quitting program close one by one, which must not count as the user closing them. */
export function saveWindowStatesForQuit(): void {
  saveWindowStates()
  isQuitting = true
}

/** Shrinks and moves a window so that no part of it opens outside the work area of its display. */
export function fitWindowBounds(wanted: WindowBounds, workArea: Required<WindowBounds>): WindowBounds {
  const width = Math.min(wanted.width, workArea.width)
  const height = Math.min(wanted.height, workArea.height)
  if (wanted.x === undefined || wanted.y === undefined) return { width, height }
  return {
    x: clamp(wanted.x, workArea.x, workArea.x + workArea.width - width),
    y: clamp(wanted.y, workArea.y, workArea.y + workArea.height - height),
    width,
    height,
  }
}

function toWindowState(value: unknown): WindowState | null {
  if (typeof value !== 'object' || value === null) return null
  const { x, y, width, height, route, isReference } = value as Record<string, unknown>
  if (!isCoordinate(width) || !isCoordinate(height)) return null
  if (width < WINDOW_MIN_WIDTH || height < WINDOW_MIN_HEIGHT) return null
  const position = isCoordinate(x) && isCoordinate(y) ? { x, y } : {}
  return {
    ...position,
    width,
    height,
    ...(typeof route === 'string' && { route }),
    ...(isReference === true && { isReference }),
  }
}

function isCoordinate(value: unknown): value is number {
  return typeof value === 'number' && Number.isInteger(value)
}

function clamp(value: number, lowest: number, highest: number): number {
  return Math.max(lowest, Math.min(value, highest))
}
