// Short notices at the edge of the window. They can be shown from any code, inside a component or not.

import type { FileActionResult } from '../../shared/app/app'
import { type ToastOptions, useAppStore } from '../app/store'

export function toast(message: string, options?: ToastOptions): void {
  useAppStore.getState().pushToast(message, options)
}

/** Tells the user how an action with a file dialog ended. A dialog that was dismissed is no news. */
export function toastExportResult(
  result: FileActionResult,
  describeSuccess = (filePath: string) => `已导出：${filePath}`,
): void {
  if (result.status === 'success') toast(describeSuccess(result.path), { tone: 'success' })
  if (result.status === 'failed') toast(result.message, { tone: 'danger' })
}
