// A file that is asked about. There is one at a time: a new one takes the place of the old.

import { create } from 'zustand'
import { CLOUD_WAY, type DocumentTextResult, type ImageTextResult } from '../../../shared/documents/documents'
import { DOCUMENT_EXTENSIONS, isDocumentPath } from '../../base/fileDrops'
import { errorMessage } from '../../ui/errorMessage'
import { toast } from '../../ui/toast'
import { useQuestions } from '../questionStore'

export const ATTACHMENT_HINT = '支持 Word、PDF、Pages、纯文本与图片'

const IMAGE_EXTENSIONS = ['.png', '.jpg', '.jpeg', '.webp', '.gif', '.bmp']
/** What the dialog offers. */
export const ATTACHABLE_EXTENSIONS = [...DOCUMENT_EXTENSIONS, ...IMAGE_EXTENSIONS]

export function isAttachable(path: string): boolean {
  return isDocumentPath(path) || isImagePath(path)
}

/** The file that is being read, which may take a scan minutes. The next question waits for it. */
export const useFileReading = create<{ path: string | null }>(() => ({ path: null }))

export async function attachFile(path: string): Promise<void> {
  useFileReading.setState({ path })
  const result = await readFile(path).catch((error) => {
    return { status: 'failed', message: errorMessage(error, '文件没有读出来，请再试一次') } as const
  })
  // The user has chosen another one, or none.
  if (useFileReading.getState().path !== path) return
  attach(result)
  stopFileReading()
}

export function stopFileReading(): void {
  useFileReading.setState({ path: null })
}

function readFile(path: string): Promise<DocumentTextResult | ImageTextResult> {
  if (!isImagePath(path)) return kestrane.extractDocumentTextPath(path)
  toast('正在识别图片文字…')
  return kestrane.readImageText(path)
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
