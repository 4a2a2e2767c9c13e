// What the end of the program waits for: a backup that is still being written, and typed texts for which the disk has no room.

import { app } from 'electron'
import type { FileActionResult } from '../../shared/app/app'
import { findRunningBackup } from '../backup/backupDatabase'
import { listAppWindows } from '../base/appWindows'
import { showMessageBox } from '../base/dialogs'
import { writeWaitingTexts } from '../base/typedTexts'

let isWaiting = false
/** The user would rather lose the texts than wait. */
let isGivenUp = false

/** False when the program has to wait. It then ends by itself, unless the user has come back meanwhile. */
export function mayEnd(): boolean {
  const backup = findRunningBackup()
  if (!backup && (isGivenUp || writeWaitingTexts())) return true
  isWaiting = true
  void (backup ? finishBackup(backup) : askForRoom()).finally(() => {
    isWaiting = false
    if (listAppWindows().length === 0) app.quit()
  })
  return false
}

/** No window is left, and the program is still there. */
export function isWaitingToEnd(): boolean {
  return isWaiting
}

async function finishBackup(backup: Promise<FileActionResult>): Promise<void> {
  const result = await backup
  if (result.status === 'failed') {
    await showMessageBox({ type: 'warning', title: 'Kestrane', message: result.message, buttons: ['知道了'] })
  }
}

async function askForRoom(): Promise<void> {
  const { response } = await showMessageBox({
    type: 'warning',
    title: 'Kestrane',
    message: '你写的内容还没有全部保存',
    detail: '磁盘空间不足，或者现在不允许写入。先处理好，再点「再试一次」。现在退出，没保存的内容会丢失。',
    buttons: ['再试一次', '放弃并退出'],
    defaultId: 0,
    cancelId: 0,
    noLink: true,
  })
  isGivenUp = response === 1
}
