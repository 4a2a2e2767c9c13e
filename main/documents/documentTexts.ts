// The user's documents as text for the pages: chosen in a dialog, or by a path that a page already has. A file that can't
// be read is an answer, never an error.

import path from 'node:path'
import { countCharacters } from '../../shared/base/clipText'
import type {
  DocumentTextBatchResult,
  DocumentTextResult,
  FailedText,
  OcrProgress,
} from '../../shared/documents/documents'
import { chooseFile, chooseFiles } from '../base/chooseFiles'
import type { Task } from '../base/serve'
import { toUserMessage } from '../base/userMessages'
import { cloudSuggestionText, shouldSuggestCloud, UNREAD_SCAN_OFFER } from './cloudOffer'
import { isCloudOcrAvailable } from './cloudRecognition'
import { extractText, type ReadingOptions, UnreadScanError } from './extractDocument'
import type { OcrEngine } from './localRecognition'

const DOCUMENTS = { name: '文档', extensions: ['docx', 'doc', 'pdf', 'pages', 'md', 'txt'] }

export async function pickDocumentText(task: Task): Promise<DocumentTextResult> {
  const filePath = await chooseFile({ title: '选择文书', filter: DOCUMENTS })
  return filePath ? readDocumentText(task, filePath) : { status: 'canceled' }
}

export async function pickDocumentTexts(task: Task): Promise<DocumentTextBatchResult> {
  const filePaths = await chooseFiles({ title: '选择卷宗文件（可多选）', filter: DOCUMENTS })
  if (!filePaths.length) return { status: 'canceled' }
  const files = []
  // One after another: the progress of each scan begins at its first page.
  for (const filePath of filePaths)
    files.push({ ...(await readDocumentText(task, filePath)), fileName: path.basename(filePath) })
  return { status: 'ok', files }
}

/** By the engine "cloud", which the user must have asked for, a scan's pages go to the model service. */
export async function readDocumentText(
  task: Task,
  filePath: string,
  engine: OcrEngine = 'local',
  shape: Pick<ReadingOptions, 'keepBreaks' | 'withoutRemarks'> = {},
): Promise<Exclude<DocumentTextResult, { status: 'canceled' }>> {
  const canOfferCloud = engine === 'local' && isCloudOcrAvailable()
  try {
    const { text, ocr } = await extractText(filePath, {
      allowOcr: true,
      engine,
      ...shape,
      onOcrProgress: ocrProgressReporter(task),
      signal: task.signal,
    })
    const isWeak = ocr && shouldSuggestCloud({ text, confidence: ocr.confidence })
    return {
      status: 'ok',
      fileName: path.basename(filePath),
      filePath,
      text,
      charCount: countCharacters(text),
      ...(ocr && { ocr }),
      ...(canOfferCloud && isWeak && { cloudSuggestion: cloudSuggestionText({ text, confidence: ocr.confidence }) }),
    }
  } catch (error) {
    return describeFailure(error, filePath, engine)
  }
}

/** Of a scan with the offer of the model service, unless that has just failed. */
export function describeFailure(error: unknown, filePath: string, engine: OcrEngine): FailedText {
  console.error('Document text extraction failed:', error)
  if (!(error instanceof UnreadScanError)) {
    return { status: 'failed', message: toUserMessage(error, '没能读出这份文件的内容，可能是格式不支持或文件已损坏') }
  }
  const canOfferCloud = engine === 'local' && isCloudOcrAvailable()
  return {
    status: 'failed',
    message: error.reason,
    filePath,
    ...(canOfferCloud && { cloudSuggestion: UNREAD_SCAN_OFFER }),
  }
}

/** Tells the page that asked how far a recognition is: page numbers, never text. */
export function ocrProgressReporter(task: Task): (progress: OcrProgress) => void {
  return (progress) => task.push('onDocumentOcrProgress', progress)
}
