// The application menu, built once for all windows.

import { Menu, type MenuItemConstructorOptions } from 'electron'
import { FEEDBACK_URL, SITE_URL } from '../../shared/app/links'
import { getFocusedAppWindow, pushEvent } from '../base/appWindows'
import { lockApp } from './appLock'
import { openExternalLink } from './externalLinks'
import { createWindow } from './windows'

export function createAppMenu(): void {
  Menu.setApplicationMenu(Menu.buildFromTemplate(appMenuTemplate(process.platform)))
}

/** Items with a role do what the system does for them and carry its usual shortcut. */
export function appMenuTemplate(platform: NodeJS.Platform): MenuItemConstructorOptions[] {
  const isMac = platform === 'darwin'
  return [
    ...(isMac ? [macAppMenu()] : []),
    {
      label: '编辑',
      submenu: [
        { label: '撤销', role: 'undo' },
        { label: '重做', role: 'redo' },
        { type: 'separator' },
        { label: '剪切', role: 'cut' },
        { label: '复制', role: 'copy' },
        { label: '粘贴', role: 'paste' },
        { label: '全选', role: 'selectAll' },
      ],
    },
    {
      label: '视图',
      submenu: [
        { label: '实际大小', role: 'resetZoom' },
        { label: '放大', role: 'zoomIn' },
        { label: '缩小', role: 'zoomOut' },
        { type: 'separator' },
        { label: '切换全屏', role: 'togglefullscreen' },
        { label: '重新加载', role: 'reload' },
      ],
    },
    windowMenu(isMac),
    {
      label: '帮助',
      role: 'help',
      submenu: [
        { label: '反馈问题与建议…', click: () => openExternalLink(FEEDBACK_URL) },
        { label: '访问Kestrane官网…', click: () => openExternalLink(SITE_URL) },
      ],
    },
  ]
}

function macAppMenu(): MenuItemConstructorOptions {
  return {
    label: 'Kestrane',
    submenu: [
      { label: '关于Kestrane', role: 'about' },
      { type: 'separator' },
      { label: '隐藏Kestrane', role: 'hide' },
      { label: '隐藏其他', role: 'hideOthers' },
      { label: '全部显示', role: 'unhide' },
      { type: 'separator' },
      { label: '退出Kestrane', role: 'quit' },
    ],
  }
}

function windowMenu(isMac: boolean): MenuItemConstructorOptions {
  return {
    label: '窗口',
    role: 'window',
    submenu: [
      { label: '新建窗口', accelerator: 'CmdOrCtrl+N', click: () => createWindow() },
      { label: '此窗口只看笔记', click: () => pushEvent(getFocusedAppWindow(), 'onLayoutToggleNotesOnly') },
      { label: '锁定Kestrane', accelerator: 'CmdOrCtrl+Shift+L', click: lockOrExplain },
      { type: 'separator' },
      { label: '最小化', role: 'minimize' },
      // Only macOS has a window zoom of its own.
      isMac ? { label: '缩放', role: 'zoom' } : { label: '缩放', click: toggleMaximized },
      { label: '关闭窗口', role: 'close' },
      ...(isMac ? ([{ type: 'separator' }, { label: '前置全部窗口', role: 'front' }] as const) : []),
    ],
  }
}

/** Without a password nothing can be locked, and the page says so. */
function lockOrExplain(): void {
  if (!lockApp()) pushEvent(getFocusedAppWindow(), 'onAppLockSetupHint')
}

function toggleMaximized(): void {
  const window = getFocusedAppWindow()
  if (window?.isMaximized()) window.unmaximize()
  else window?.maximize()
}
