// The pages' requests about the user's documents.

import type { documentOperations } from '../../shared/documents/operations'
import type { HandlersOf } from '../base/serve'
import { pickDocumentText, pickDocumentTexts, readDocumentText } from './documentTexts'
import { isLocalOcrAvailable } from './localRecognition'

export const documentHandlers = {
  pickDocumentText,
  pickDocumentTexts,
  extractDocumentTextPath: (task, filePath) => readDocumentText(task, String(filePath)),
  cloudOcrDocumentPath: (task, filePath) => readDocumentText(task, String(filePath ?? ''), 'cloud'),
  hasLocalOcr: isLocalOcrAvailable,
} satisfies HandlersOf<typeof documentOperations>
