// A file that is asked about. There is one at a time: a new one takes the place of the old.

import { CLOUD_WAY, type DocumentTextResult, type ImageTextResult } from '../../../shared/documents/documents'
import { DOCUMENT_EXTENSIONS, isDocumentPath } from '../../base/fileDrops'
import { toast } from '../../ui/toast'
import { useQuestions } from '../questionStore'

export const ATTACHMENT_HINT = '支持 Word、PDF、Pages、纯文本与图片'

const IMAGE_EXTENSIONS = ['.png', '.jpg', '.jpeg', '.webp', '.gif', '.bmp']
/** What the dialog offers. */
export const ATTACHABLE_EXTENSIONS = [...DOCUMENT_EXTENSIONS, ...IMAGE_EXTENSIONS]

export function isAttachable(path: string): boolean {
  return isDocumentPath(path) || isImagePath(path)
}

export async function attachFile(path: string): Promise<void> {
  if (!isImagePath(path)) return attach(await kestrane.extractDocumentTextPath(path))
  toast('正在识别图片文字…')
  attach(await kestrane.readImageText(path))
}

function isImagePath(path: string): boolean {
  return IMAGE_EXTENSIONS.some((extension) => path.toLowerCase().endsWith(extension))
}

function attach(result: DocumentTextResult | ImageTextResult): void {
  if (result.status === 'failed') {
    const way = 'cloudSuggestion' in result && result.cloudSuggestion ? CLOUD_WAY : ''
    toast(result.message + way, { tone: 'danger' })
  }
  if (result.status === 'ok') useQuestions.setState({ attachment: { name: result.fileName, text: result.text } })
}
