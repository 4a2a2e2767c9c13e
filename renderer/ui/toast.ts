// Short notices at the edge of the window. They can be shown from any code, inside a component or not.

import type { FileActionResult } from '../../shared/app/app'
import { readingMs, type ToastOptions, useAppStore } from '../base/store'
import { errorMessage } from './errorMessage'

export function toast(message: string, options: ToastOptions = {}): void {
  useAppStore.getState().pushToast(message, { duration: readingMs(message, options), ...options })
}

/** Tells a screen reader what the eye sees happen by itself: the stage of a run, its end, the number of hits. */
export function say(message: string): void {
  useAppStore.setState({ said: message })
}

/** For a notice with more than one short sentence. */
export const LONG_TOAST_MS = 12_000

/** For whatever one click removes: another one brings it back. */
export function toastUndo(message: string, undo: () => Promise<unknown>): void {
  async function run() {
    try {
      await undo()
    } catch (error) {
      toast(errorMessage(error, '没有恢复，请再试一次'), { tone: 'danger' })
    }
  }
  toast(message, { action: { label: '撤销', onAction: () => void run() } })
}

/** Why a run of a model came to nothing. The user may have looked away while it ran, so this stays for a while. */
export function toastRunFailure(message: string): void {
  toast(message, { tone: 'danger', duration: LONG_TOAST_MS })
}

/** Tells the user how an export ended: where the file lies, and what to know of it. A dismissed dialog is no news. */
export function toastExportResult(result: FileActionResult, advice?: string): void {
  if (result.status === 'success') {
    const note = result.message ?? advice
    const text = `已导出：${result.path}${note ? `（${note}）` : ''}`
    toast(text, { tone: 'success', ...(result.message && { duration: LONG_TOAST_MS }) })
  }
  if (result.status === 'failed') toast(result.message, { tone: 'danger' })
}
