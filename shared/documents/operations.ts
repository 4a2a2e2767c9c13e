// What a page asks of the user's documents.

import { pushed, task } from '../base/operations'
import type { DocumentTextBatchResult, DocumentTextResult, OcrProgress } from './documents'

/** Readings run side by side, even those of one file in two windows: none stops another. */
let readings = 0
export const sideBySide = { taskKey: () => String(readings++) }

export const documentOperations = {
  pickDocumentText: task<() => DocumentTextResult>('document:pickText', sideBySide),
  pickDocumentTexts: task<() => DocumentTextBatchResult>('document:pickTexts', sideBySide),
  extractDocumentTextPath: task<(filePath: string) => DocumentTextResult>('document:extractTextPath', sideBySide),
  /** Reads a scan once more, by the model service: its pages leave the machine. */
  cloudOcrDocumentPath: task<(filePath: string) => DocumentTextResult>('document:cloudOcrPath', sideBySide),
}

export const documentEvents = {
  /** Before each page of a scan. */
  onDocumentOcrProgress: pushed<(progress: OcrProgress) => void>('document:ocrProgress'),
}
