// What a page does with a document that has no text: it tells why, and lets the user choose the model service for a scan that
// this machine can't read.

import type { FailedText } from '../../shared/documents/documents'
import { confirmDialog } from '../ui/ConfirmDialog'
import { toast } from '../ui/toast'

/** The path of the scan that the user wants to have read by the model service, else null. */
export async function tellUnread({ message, filePath, cloudSuggestion }: FailedText): Promise<string | null> {
  if (!filePath || !cloudSuggestion) {
    toast(message, { tone: 'danger' })
    return null
  }
  const offer = `${message}\n${cloudSuggestion}每一页都会先摆给你遮盖确认再发出。`
  return (await confirmDialog(offer, '云端识别')) ? filePath : null
}
