// The system's dialogs. Each belongs to the window in which the user works: one without a window can slip behind the program.

import {
  dialog,
  type MessageBoxOptions,
  type MessageBoxReturnValue,
  type OpenDialogOptions,
  type OpenDialogReturnValue,
  type SaveDialogOptions,
  type SaveDialogReturnValue,
} from 'electron'
import { getFocusedAppWindow } from './appWindows'

export function showOpenDialog(options: OpenDialogOptions): Promise<OpenDialogReturnValue> {
  const owner = getFocusedAppWindow()
  return owner ? dialog.showOpenDialog(owner, options) : dialog.showOpenDialog(options)
}

export function showSaveDialog(options: SaveDialogOptions): Promise<SaveDialogReturnValue> {
  const owner = getFocusedAppWindow()
  return owner ? dialog.showSaveDialog(owner, options) : dialog.showSaveDialog(options)
}

export function showMessageBox(options: MessageBoxOptions): Promise<MessageBoxReturnValue> {
  const owner = getFocusedAppWindow()
  return owner ? dialog.showMessageBox(owner, options) : dialog.showMessageBox(options)
}
