// The menus follow the platform, the lock and what lies under the pointer.

import type { MenuItemConstructorOptions } from 'electron'
import { expect, test, vi } from 'vitest'
import { pushEvent } from '../base/appWindows'
import { lockApp } from './appLock'
import { appMenuTemplate } from './appMenu'
import { contextMenuTemplate } from './contextMenu'

vi.mock('./appLock', () => ({ lockApp: vi.fn() }))
vi.mock('../base/appWindows', () => ({ getFocusedAppWindow: () => null, pushEvent: vi.fn() }))

const labels = (items: MenuItemConstructorOptions[]) => items.map(({ label }) => label ?? '—')

function submenu(platform: NodeJS.Platform, label: string): MenuItemConstructorOptions[] {
  const menu = appMenuTemplate(platform).find((item) => item.label === label)
  return menu?.submenu as MenuItemConstructorOptions[]
}

test('macOS has the program menu and the command for all windows', () => {
  expect(labels(appMenuTemplate('darwin'))).toEqual(['Kestrane', '编辑', '视图', '窗口', '帮助'])
  expect(labels(appMenuTemplate('win32'))).toEqual(['编辑', '视图', '窗口', '帮助'])
  expect(labels(submenu('darwin', '窗口')).slice(-2)).toEqual(['—', '前置全部窗口'])
  expect(labels(submenu('win32', '窗口')).at(-1)).toBe('关闭窗口')
})

test('the lock command without a password asks the page to explain', () => {
  const lock = submenu('win32', '窗口').find(({ label }) => label === '锁定Kestrane')?.click as () => void
  vi.mocked(lockApp).mockReturnValueOnce(true)
  lock()
  expect(pushEvent).not.toHaveBeenCalled()
  vi.mocked(lockApp).mockReturnValueOnce(false)
  lock()
  expect(pushEvent).toHaveBeenCalledWith(null, 'onAppLockSetupHint')
})

const editFlags = { canCut: false, canCopy: false, canPaste: true, canSelectAll: true }

test('the context menu offers only what the place allows', () => {
  const inField = contextMenuTemplate({ isEditable: true, selectionText: '', editFlags })
  expect(labels(inField)).toEqual(['剪切', '复制', '粘贴', '—', '全选'])
  expect(inField.map(({ enabled }) => enabled)).toEqual([false, false, true, undefined, true])
  expect(labels(contextMenuTemplate({ isEditable: false, selectionText: '第一条', editFlags }))).toEqual(['复制'])
  expect(contextMenuTemplate({ isEditable: false, selectionText: ' \n', editFlags })).toEqual([])
})
