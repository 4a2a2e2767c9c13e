// Windows that open beside the focused one: a companion to read two texts side by side, and the one reference window in
// which cited articles appear.

import { type BrowserWindow, type Rectangle, screen } from 'electron'
import { bringToFront, getFocusedAppWindow, listAppWindows, pushEvent } from '../base/appWindows'
import {
  fitWindowBounds,
  hasReportedRoute,
  rememberReferenceWindow,
  rememberRoute,
  WINDOW_MIN_WIDTH,
} from './windowStates'
import { createWindow, loadAppPage } from './windows'

const MAX_COMPANION_WIDTH = 900
const FULL_SCREEN_EXIT_MS = 1200

/** How the calling window stood before it made room; `bounds` are those that it has when neither full nor maximised. */
type CallerLayout = {
  window: BrowserWindow
  bounds: Rectangle
  displayId: number
  wasFullScreen: boolean
  wasMaximized: boolean
}

let referenceWindow: Promise<BrowserWindow> | null = null

/** The focused window makes room and returns to its place when the companion closes. */
export async function openCompanionWindow(route: string): Promise<BrowserWindow> {
  const caller = getFocusedAppWindow()
  const display = caller ? screen.getDisplayMatching(caller.getBounds()) : screen.getDisplayNearestPoint({ x: 0, y: 0 })
  const bounds = companionBounds(display.workArea)
  const layout = await tileCallerForCompanion(caller, bounds.x, display.workArea)
  const companion = createWindow({ state: { ...bounds, route } })
  companion.once('closed', () => restoreCallerLayout(layout))
  return companion
}

/** Every citation that is followed goes to the same window, also while that one still opens. */
export async function openReferenceWindow(route: string): Promise<void> {
  if (referenceWindow) {
    showInWindow(await referenceWindow, route)
    return
  }
  try {
    referenceWindow = openCompanionWindow(route)
    adoptReferenceWindow(await referenceWindow)
  } catch (error) {
    forgetReferenceWindow()
    throw error
  }
}

/** Leads the user to a page, as a click on a notification does: in a window that doesn't serve citations, else in a new one. */
export async function showPage(route: string): Promise<void> {
  const reference = await referenceWindow
  const window = listAppWindows().find((one) => one !== reference)
  if (window) showInWindow(window, route)
  else createWindow({ route })
}

/** The next citation goes there: also to the one that a restart has brought back. */
export function adoptReferenceWindow(window: BrowserWindow): void {
  referenceWindow = Promise.resolve(window)
  rememberReferenceWindow(window)
  window.once('closed', forgetReferenceWindow)
}

function companionBounds(workArea: Rectangle): Rectangle {
  const width = Math.max(WINDOW_MIN_WIDTH, Math.min(MAX_COMPANION_WIDTH, Math.floor(workArea.width / 2)))
  return { x: workArea.x + workArea.width - width, y: workArea.y, width, height: workArea.height }
}

/** Null when the caller already leaves room, or when there is none to move. */
export async function tileCallerForCompanion(
  caller: BrowserWindow | null,
  companionX: number,
  workArea: Rectangle,
): Promise<CallerLayout | null> {
  if (!caller || caller.isDestroyed() || caller.isMinimized()) return null
  const layout: CallerLayout = {
    window: caller,
    bounds: caller.getNormalBounds(),
    displayId: screen.getDisplayMatching(caller.getBounds()).id,
    wasFullScreen: caller.isFullScreen(),
    wasMaximized: caller.isMaximized(),
  }
  const { x, width: callerWidth } = caller.getBounds()
  const isBeside = x + callerWidth <= companionX
  if (isBeside && !layout.wasFullScreen && !layout.wasMaximized) return null
  await leaveFullScreen(caller)
  if (caller.isDestroyed()) return null
  if (caller.isMaximized()) caller.unmaximize()
  const width = Math.max(WINDOW_MIN_WIDTH, companionX - workArea.x)
  caller.setBounds({ x: workArea.x, y: workArea.y, width, height: workArea.height })
  return layout
}

export function restoreCallerLayout(layout: CallerLayout | null): void {
  if (!layout || layout.window.isDestroyed()) return
  layout.window.setBounds(findPlace(layout))
  if (layout.wasFullScreen) layout.window.setFullScreen(true)
  else if (layout.wasMaximized) layout.window.maximize()
}

/** The display may have been unplugged meanwhile: the system has moved the window, and it must not go back out of sight. */
function findPlace({ bounds, displayId }: CallerLayout): Rectangle {
  if (screen.getAllDisplays().some(({ id }) => id === displayId)) return bounds
  return { ...bounds, ...fitWindowBounds(bounds, screen.getDisplayMatching(bounds).workArea) }
}

/** Bounds that are set while the screen animates the change would be lost. */
async function leaveFullScreen(window: BrowserWindow): Promise<void> {
  if (!window.isFullScreen()) return
  await new Promise<void>((resolve) => {
    window.once('leave-full-screen', () => resolve())
    setTimeout(resolve, FULL_SCREEN_EXIT_MS)
    window.setFullScreen(false)
  })
}

function showInWindow(window: BrowserWindow, route: string): void {
  // A page that still loads would miss the event.
  if (hasReportedRoute(window)) pushEvent(window, 'onWindowNavigate', route)
  else loadAppPage(window, route)
  rememberRoute(window, route)
  bringToFront(window)
}

function forgetReferenceWindow(): void {
  referenceWindow = null
}
