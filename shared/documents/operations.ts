// What a page asks of the user's documents.

import { pushed, request, sideBySide, task } from '../base/operations'
import type { DocumentTextBatchResult, DocumentTextResult, OcrProgress } from './documents'

export const documentOperations = {
  pickDocumentText: task<() => DocumentTextResult>('document:pickText', sideBySide),
  pickDocumentTexts: task<() => DocumentTextBatchResult>('document:pickTexts', sideBySide),
  extractDocumentTextPath: task<(filePath: string) => DocumentTextResult>('document:extractTextPath', sideBySide),
  /** Reads a scan once more, by the model service: its pages leave the machine. */
  cloudOcrDocumentPath: task<(filePath: string) => DocumentTextResult>('document:cloudOcrPath', sideBySide),
  /** Whether this machine can recognise the text of scans. */
  hasLocalOcr: request<() => boolean>('document:hasLocalOcr'),
}

export const documentEvents = {
  /** Before each page of a scan. */
  onDocumentOcrProgress: pushed<(progress: OcrProgress) => void>('document:ocrProgress'),
}
