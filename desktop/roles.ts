// What a menu item with a role does, and its usual shortcut.

import { app } from './application'
import type { BrowserWindow } from './browserWindow'

export type Role = {
  shortcut?: string
  /** The page itself follows the shortcut; the menu must not do it a second time. */
  isPageShortcut?: boolean
  act(window: BrowserWindow): void
}

/** By the role's name in small letters, since Electron takes it in any. */
const roles: Record<string, Role> = {
  undo: editing('undo', 'CmdOrCtrl+Z'),
  redo: editing('redo', process.platform === 'win32' ? 'Ctrl+Y' : 'Shift+CmdOrCtrl+Z'),
  cut: editing('cut', 'CmdOrCtrl+X'),
  copy: editing('copy', 'CmdOrCtrl+C'),
  paste: editing('paste', 'CmdOrCtrl+V'),
  delete: editing('delete'),
  selectall: editing('selectAll', 'CmdOrCtrl+A'),
  resetzoom: { shortcut: 'CmdOrCtrl+0', act: ({ webContents }) => webContents.setZoomLevel(0) },
  zoomin: { shortcut: 'CmdOrCtrl+Plus', act: ({ webContents }) => zoomBy(webContents, 0.5) },
  zoomout: { shortcut: 'CmdOrCtrl+-', act: ({ webContents }) => zoomBy(webContents, -0.5) },
  togglefullscreen: {
    shortcut: process.platform === 'darwin' ? 'Ctrl+Cmd+F' : 'F11',
    act: (window) => window.setFullScreen(!window.isFullScreen()),
  },
  reload: { shortcut: 'CmdOrCtrl+R', act: ({ webContents }) => webContents.reload() },
  minimize: { shortcut: 'CmdOrCtrl+M', act: (window) => window.minimize() },
  close: { shortcut: 'CmdOrCtrl+W', act: (window) => window.close() },
  quit: { shortcut: 'CmdOrCtrl+Q', act: () => app.quit() },
}

/** Undefined for a role that only a real desktop can fill, such as the list of all windows. */
export function findRole(name: string | undefined): Role | undefined {
  return name && Object.hasOwn(roles, name.toLowerCase()) ? roles[name.toLowerCase()] : undefined
}

function editing(command: string, shortcut?: string): Role {
  return { shortcut, isPageShortcut: true, act: ({ webContents }) => webContents.edit(command) }
}

function zoomBy(webContents: BrowserWindow['webContents'], levels: number): void {
  webContents.setZoomLevel(webContents.getZoomLevel() + levels)
}
