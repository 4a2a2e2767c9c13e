// The last line of defence: a failure that nobody handled is logged, and a fatal one tells the user before it ends the
// program.

import { app, dialog } from 'electron'
import { logMainError } from '../base/crashLog'

let isFatalBoxShown = false

/** The first step of a start, so that a failure of any later one is seen. */
export function installCrashGuards(): void {
  process.on('uncaughtException', (error) => endAfterFailure('uncaughtException', error))
  process.on('unhandledRejection', (reason) => logMainError('unhandledRejection', reason))
}

/** Ends the process with code 1 and without the steps of a shut-down. */
export function endAfterFailure(scope: string, error: unknown): void {
  const logPath = logMainError(scope, error)
  if (!isFatalBoxShown) {
    isFatalBoxShown = true
    showFailure('Kestrane遇到故障，需要关闭', [
      '发生了一个没能处理的错误，Kestrane即将退出。',
      '',
      '笔记与法律库数据保存在本机，不受影响。',
      '',
      '错误详情已记录到：',
      logPath,
      '',
      '请重新打开Kestrane；若反复出现，可在「帮助 → 反馈问题与建议」里附上这份记录。',
    ])
  }
  app.exit(1)
}

/** Waits until the user has closed the box. */
export function showFailure(title: string, lines: string[]): void {
  try {
    // The user may start the program again while the box stands.
    app.releaseSingleInstanceLock()
    dialog.showErrorBox(title, lines.join('\n'))
  } catch {
    // Before the platform is ready there may be no way to show it; the log has the entry.
  }
}
