// The one way by which a document becomes text. Imports, contract review, digests, forms and the privacy step all read
// through it. Every failure is a sentence for the user.

import path from 'node:path'
import type {
  DocumentExtraction,
  DocumentFormat,
  DocumentNoteDraft,
  OcrProgress,
} from '../../shared/documents/documents'
import { CLOUD_WAY, describeUnreadPages } from '../../shared/documents/documents'
import { runJob } from '../base/runJob'
import { describeUnopened } from '../base/unopenedFile'
import { asUserError } from '../base/userMessages'
import { isCloudOcrAvailable } from './cloudRecognition'
import type { OcrEngine } from './localRecognition'
import { readInTurn } from './readingTurns'
import { ocrPdf } from './scannedPdf'

export type ReadingOptions = {
  /** Whether a PDF without a text layer may be recognised: that takes up to minutes. */
  allowOcr?: boolean
  /** Where a scan is recognised. */
  engine?: OcrEngine
  /** For whoever looks for numbers and names at the beginnings of lines: a line break within a paragraph of a Word file
   *  begins a paragraph, and a Markdown file leaves its marks of headings, points and bold words out. */
  keepBreaks?: boolean
  /** Whether a Markdown file stays one, with its formats and points below points. */
  keepMarkdown?: boolean
  /** Whether the text holds only what is valid of the paper's own words: it goes into another for the court. */
  withoutRemarks?: boolean
  onOcrProgress?: (progress: OcrProgress) => void
  signal?: AbortSignal
}

/** A scan that could not be recognised. Its message names the way to the model service; a page with that way beside it
 *  shows only the `reason`. */
export class UnreadScanError extends Error {
  readonly reason: string
  constructor(reason: string, { engine, cause }: { engine?: OcrEngine; cause?: unknown } = {}) {
    const canTryCloud = engine !== 'cloud' && isCloudOcrAvailable()
    super(canTryCloud ? `${reason}${CLOUD_WAY}` : reason, { cause })
    this.reason = reason
  }
}

const FORMATS = new Map<string, DocumentFormat>([
  ['.docx', 'docx'],
  ['.doc', 'doc'],
  ['.pdf', 'pdf'],
  ['.pages', 'pages'],
  ['.md', 'markdown'],
  ['.markdown', 'markdown'],
  ['.txt', 'txt'],
])

/** By the extension alone. Null for a file that can't be read. */
export function detectDocumentFormat(filePath: string): DocumentFormat | null {
  return FORMATS.get(path.extname(filePath).toLowerCase()) ?? null
}

export async function extractDocument(filePath: string, options?: ReadingOptions): Promise<DocumentExtraction> {
  const { text, ...extraction } = await extractText(filePath, options)
  return { ...extraction, paragraphs: text.split('\n') }
}

type ExtractedText = Omit<DocumentExtraction, 'paragraphs'> & { text: string }

/** The same as one text, with a paragraph on each line. */
export async function extractText(filePath: string, options: ReadingOptions = {}): Promise<ExtractedText> {
  const format = detectDocumentFormat(filePath)
  if (!format) throw new Error('不支持的文件格式，请使用 docx、doc、pdf、pages、md 或 txt 文件')
  const text = await readOwnText(filePath, format, options)
  if (text) return { format, text }
  // Only other formats can hold a picture of a text.
  if (text === '' && (format === 'txt' || format === 'markdown')) throw new Error('这份文件是空的，没有内容被导入。')
  if (text === '')
    throw new Error('这份文档里没读到文字，可能是扫描件；没有内容被导入。换文字版文档，或先做文字识别再试。')
  if (format === 'pdf' && options.allowOcr) return recognizeScan(filePath, options)
  throw new Error('该 PDF 没有可提取的文字层（可能是扫描版），请提供文字版 PDF 或 Word 文档')
}

async function readOwnText(filePath: string, format: DocumentFormat, options: ReadingOptions) {
  const { keepBreaks, keepMarkdown, allowOcr, withoutRemarks, signal } = options
  // The import of laws, which recognises no scans, would store what is said of them as the law's own words.
  const source = { filePath, format, keepBreaks, keepMarkdown, addsRemarks: allowOcr && !withoutRemarks }
  try {
    return await readInTurn((limits) => runJob('readDocument', source, limits), signal)
  } catch (error) {
    const damaged = `没能读开这份 ${format} 文件，它可能已损坏或并不是真的 ${format}。其他文件不受影响，换一份原件再试。`
    throw asUserError(error, describeUnopened(error, damaged))
  }
}

async function recognizeScan(
  filePath: string,
  { engine, withoutRemarks, onOcrProgress, signal }: ReadingOptions,
): Promise<ExtractedText> {
  const options = { filePath, engine, onProgress: onOcrProgress, signal }
  const { paragraphs, ...ocr } = await ocrPdf(options).catch((error: Error) => {
    throw new UnreadScanError(error.message, { engine, cause: error })
  })
  const unread = describeUnreadPages(ocr)
  // Whoever reads the text, a model too, reads at its end that there is more.
  const end = unread && !withoutRemarks ? [`（${unread}，后面的内容不在这里。）`] : []
  if (paragraphs.length) return { format: 'pdf', text: [...paragraphs, ...end].join('\n'), ocr }
  throw new UnreadScanError(
    '这份扫描件识别不出文字（可能是空白页、图像太模糊，或是整页印章与手写）。没有内容被导入。换一份更清晰的扫描再试。',
    { engine },
  )
}

/** The longest first paragraph that still makes a title, in UTF-16 code units. */
const MAX_TITLE_LENGTH = 50

/** A short first paragraph becomes the title, unless it is a mere line of signs; else the file's name is. The lines of a
 *  Markdown file stay together, as its lists and tables need it. */
export async function documentToNoteDraft(filePath: string, options?: ReadingOptions): Promise<DocumentNoteDraft> {
  const isMarkdown = detectDocumentFormat(filePath) === 'markdown'
  const { paragraphs, ocr } = await extractDocument(filePath, { ...options, keepMarkdown: isMarkdown })
  const [first = '', ...rest] = isMarkdown ? nestListItems(paragraphs) : paragraphs
  const hasTitle = first.length <= MAX_TITLE_LENGTH && rest.length > 0 && /[\p{L}\p{N}]/u.test(first)
  return {
    title: hasTitle ? first.replace(isMarkdown ? /^#{1,6}\s+/ : '', '') : path.parse(filePath).name,
    content: (hasTitle ? rest : [first, ...rest]).join(isMarkdown ? '\n' : '\n\n'),
    ...(ocr && { ocr }),
  }
}

/** Points below a point stay there, else they would go on with its numbers. The lists of a note hold nothing but points, so
 *  behind another line the next one is outermost. */
function nestListItems(lines: string[]): string[] {
  let outermost = Number.POSITIVE_INFINITY
  return lines.map((line) => {
    const text = line.trimStart()
    const indentation = line.length - text.length
    outermost = /^(?:[-*+]|\d+[.)])\s/.test(text) ? Math.min(outermost, indentation) : Number.POSITIVE_INFINITY
    return ' '.repeat(Math.max(0, indentation - outermost)) + text
  })
}
