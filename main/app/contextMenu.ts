// The menu that a right click in a page opens.

import { type BrowserWindow, Menu, type MenuItemConstructorOptions } from 'electron'

type Params = Pick<Electron.ContextMenuParams, 'isEditable' | 'selectionText'> & {
  editFlags: Pick<Electron.EditFlags, 'canCut' | 'canCopy' | 'canPaste' | 'canSelectAll'>
}

export function showContextMenu(window: BrowserWindow, params: Params): void {
  const template = contextMenuTemplate(params)
  if (template.length) Menu.buildFromTemplate(template).popup({ window })
}

/** Empty where there is nothing to cut, copy or paste. */
export function contextMenuTemplate({ isEditable, selectionText, editFlags }: Params): MenuItemConstructorOptions[] {
  if (isEditable) {
    return [
      { label: '剪切', role: 'cut', enabled: editFlags.canCut },
      { label: '复制', role: 'copy', enabled: editFlags.canCopy },
      { label: '粘贴', role: 'paste', enabled: editFlags.canPaste },
      { type: 'separator' },
      { label: '全选', role: 'selectAll', enabled: editFlags.canSelectAll },
    ]
  }
  return selectionText.trim() ? [{ label: '复制', role: 'copy', enabled: true }] : []
}
