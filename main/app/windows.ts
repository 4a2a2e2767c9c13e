// The program's windows: any number, each showing the app page on a route of its own.

import path from 'node:path'
import { BrowserWindow, nativeTheme, screen } from 'electron'
import { addAppWindow, getFocusedAppWindow } from '../base/appWindows'
import { logMainError } from '../base/crashLog'
import { findResource } from '../base/resources'
import { appPageUrl, isAppPage } from './appPage'
import { showContextMenu } from './contextMenu'
import { openExternalLink } from './externalLinks'
import {
  fitWindowBounds,
  rememberRoute,
  saveWindowStates,
  saveWindowStatesForQuit,
  WINDOW_MIN_HEIGHT,
  WINDOW_MIN_WIDTH,
  type WindowBounds,
  type WindowState,
} from './windowStates'

const DEFAULT_SIZE = { width: 1440, height: 960 }
const CASCADE_OFFSET = 32
/** On Windows the frame of a maximised or snapped window reaches this far past its display, onto the one beside it. */
const FRAME_OVERHANG = 8

type WindowOptions = {
  /** A window to open as it was saved. */
  state?: WindowState
  route?: string
  /** Opened from the "+" button of the macOS tab bar. */
  asTab?: boolean
}

/** Without a saved state the window opens a little below and to the right of the focused one. */
export function createWindow({ state, route = state?.route, asTab }: WindowOptions = {}): BrowserWindow {
  const wanted = state ?? cascadeFrom(getFocusedAppWindow())
  const window = new BrowserWindow({
    ...fitWindowBounds(wanted, workAreaFor(wanted)),
    minWidth: WINDOW_MIN_WIDTH,
    minHeight: WINDOW_MIN_HEIGHT,
    title: 'Kestrane',
    icon: findResource('data/icon.png'),
    backgroundColor: nativeTheme.shouldUseDarkColors ? '#0c0e12' : '#f6f7fb',
    titleBarStyle: process.platform === 'darwin' ? 'hiddenInset' : 'default',
    autoHideMenuBar: true,
    ...(asTab && { tabbingIdentifier: 'kestrane' }),
    webPreferences: {
      preload: path.join(__dirname, 'preload.cjs'),
      contextIsolation: true,
      nodeIntegration: false,
      sandbox: true,
      backgroundThrottling: false,
      // The page engine would download its dictionaries.
      spellcheck: false,
    },
  })
  addAppWindow(window)
  attachHandlers(window)
  if (route) rememberRoute(window, route)
  loadAppPage(window, route)
  return window
}

/** On a page that is already open, a new route moves the page without loading it again. */
export function loadAppPage(window: BrowserWindow, route?: string): void {
  window.loadURL(appPageUrl(route)).catch((error) => {
    // A newer route or the user's closing the window also ends a load.
    const isSuperseded = window.isDestroyed() || error.code === 'ERR_ABORTED'
    if (!isSuperseded) logMainError('page-load', error)
  })
}

function cascadeFrom(source: BrowserWindow | null): WindowBounds {
  if (!source) return DEFAULT_SIZE
  const { x, y, width, height } = source.getBounds()
  return { x: x + CASCADE_OFFSET, y: y + CASCADE_OFFSET, width, height }
}

/** Displays may be scaled differently, so each has its own. */
function workAreaFor({ x, y }: WindowBounds): Electron.Rectangle {
  if (x === undefined || y === undefined) return screen.getPrimaryDisplay().workArea
  return screen.getDisplayNearestPoint({ x: x + FRAME_OVERHANG, y: y + FRAME_OVERHANG }).workArea
}

function attachHandlers(window: BrowserWindow): void {
  const page = window.webContents
  window.on('close', saveWindowStates)
  // When Windows shuts down or the user logs off there, the program is not told to quit.
  window.on('session-end', saveWindowStatesForQuit)
  window.on('new-window-for-tab', () => createWindow({ asTab: true }))
  page.on('context-menu', (_event, params) => showContextMenu(window, params))
  page.setWindowOpenHandler(({ url }) => {
    openExternalLink(url)
    return { action: 'deny' }
  })
  bringBackWhenGone(window)
  // A link without a target, or a file dropped onto the window: a window whose page holds the bridge shows no other.
  page.on('will-navigate', (event) => {
    if (isAppPage(event.url)) return
    event.preventDefault()
    openExternalLink(event.url)
  })
}

const TROUBLED_MS = 60_000

/** A page that crashes or is killed leaves its window blank. It comes back where it was; if that ends it again, on the start
 *  page, and then no more. */
function bringBackWhenGone(window: BrowserWindow): void {
  const { webContents: page } = window
  let ends: number[] = []
  page.on('render-process-gone', (_event, { reason }) => {
    logMainError('page', new Error(`The page's process is gone: ${reason}`))
    ends = [...ends.filter((time) => Date.now() - time < TROUBLED_MS), Date.now()]
    // The window may be closing.
    setImmediate(() => {
      if (window.isDestroyed()) return
      if (ends.length === 1) page.reload()
      if (ends.length === 2) loadAppPage(window, '/')
    })
  })
}
