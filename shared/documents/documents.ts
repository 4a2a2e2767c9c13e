// What reading a document gives: its paragraphs, and for a scan the facts about the recognition.

/** A file's format follows from its extension alone. */
export type DocumentFormat = 'docx' | 'doc' | 'pdf' | 'pages' | 'markdown' | 'txt'

export type DocumentExtraction = {
  format: DocumentFormat
  /** Never empty, nor is any of them. */
  paragraphs: string[]
  /** Only for text that was recognised. */
  ocr?: OcrSummary
}

/** A document on its way to become a note. */
export type DocumentNoteDraft = { title: string; content: string; ocr?: OcrSummary }

export type OcrSummary = {
  engine: string
  /** From 0 to 1, or -1 when the engine tells none. */
  confidence: number
  pagesDone: number
  pagesTotal: number
  /** The document has more pages than one run recognises. */
  truncated: boolean
}

/** Undefined when all pages were read. */
export function describeUnreadPages({ pagesDone, pagesTotal, truncated }: OcrSummary): string | undefined {
  return truncated ? `扫描件共 ${pagesTotal} 页，只识别了前 ${pagesDone} 页` : undefined
}

/** The page about to be recognised, counted from 1, and how many the run will recognise. */
export type OcrProgress = { page: number; total: number }

/** For a scan that this machine can't read, where the page itself has no button for it. */
export const CLOUD_WAY = '可以到「文书解读」改用云端识别（会把图片发到你配置的模型服务）。'

/** Why a document has no text. */
export type FailedText = {
  status: 'failed'
  message: string
  /** Only of a scan that could not be read on this machine. */
  filePath?: string
  cloudSuggestion?: string
}

/** One document as text for a page: a paragraph a line. */
export type DocumentTextResult =
  | {
      status: 'ok'
      fileName: string
      filePath: string
      text: string
      /** In Unicode characters. */
      charCount: number
      ocr?: OcrSummary
      /** The offer of the model service's recognition, after a weak result of this machine's. */
      cloudSuggestion?: string
    }
  | FailedText
  | { status: 'canceled' }

export type DocumentTextBatchResult =
  | {
      status: 'ok'
      /** In the order of the dialog. */
      files: (Extract<DocumentTextResult, { status: 'ok' }> | (FailedText & { fileName: string }))[]
    }
  | { status: 'canceled' }

/** The text of a picture, such as the photo of a page. */
export type ImageTextResult =
  { status: 'ok'; fileName: string; text: string; charCount: number } | { status: 'failed'; message: string }
