// Recognises a scanned PDF page by page. The image of a page exists only while it is read.

import fs from 'node:fs/promises'
import path from 'node:path'
import type { OcrProgress, OcrSummary } from '../../shared/documents/documents'
import { runJob } from '../base/runJob'
import { withTemporaryFolder } from '../base/temporaryFiles'
import { asUserError } from '../base/userMessages'
import { isLocalOcrAvailable, NO_LOCAL_OCR, type OcrEngine, type OcrResult } from './localRecognition'
import type { PdfPageImage } from './pdfImages'
import { readInTurn } from './readingTurns'
import { recordOcrRun, runOcrImage } from './recognizeImage'

/** A longer document is read in part, and its summary says so. */
const PDF_OCR_MAX_PAGES = 30

export type OcrPdfOptions = {
  filePath: string
  /** Only by the user's own word anything but "local". */
  engine?: OcrEngine
  onProgress?: (progress: OcrProgress) => void
  signal?: AbortSignal
  maxPages?: number
}

/** A line of the scan is a paragraph. There are none when every page is blank. */
export type OcrPdfResult = OcrSummary & { paragraphs: string[] }

/** Throws a sentence for the user when one page fails. */
export async function ocrPdf(options: OcrPdfOptions): Promise<OcrPdfResult> {
  const { engine = 'local' } = options
  if (engine === 'local' && !isLocalOcrAvailable()) throw new Error(NO_LOCAL_OCR)
  return withTemporaryFolder('ocr', async (folder) => {
    const { pages, pagesTotal } = await recognizePages(options, folder)
    const paragraphs = pages.flatMap(readLines)
    recordOcrRun(engine, paragraphs.length ? pages.length : 0)
    return {
      paragraphs,
      engine: pages.at(-1)?.engine ?? 'local',
      confidence: averageConfidence(pages),
      pagesDone: pages.length,
      pagesTotal,
      truncated: pagesTotal > (options.maxPages ?? PDF_OCR_MAX_PAGES),
    }
  })
}

async function recognizePages(
  { filePath, engine, onProgress, signal, maxPages = PDF_OCR_MAX_PAGES }: OcrPdfOptions,
  folder: string,
) {
  const pages: OcrResult[] = []
  let pagesTotal = 1
  while (pages.length < Math.min(pagesTotal, maxPages) && !signal?.aborted) {
    const page = pages.length + 1
    const target = path.join(folder, `page-${page}.png`)
    pagesTotal = await drawPage({ filePath, page, target }, signal)
    onProgress?.({ page, total: Math.min(pagesTotal, maxPages) })
    pages.push(
      await (engine === 'cloud' ? sendPage(target, pages.length, signal) : runOcrImage(target, 'local', signal)),
    )
    await fs.rm(target)
  }
  return { pages, pagesTotal }
}

/** A failure says how many pages have left the machine before it. */
async function sendPage(image: string, sentPages: number, signal?: AbortSignal): Promise<OcrResult> {
  try {
    return await runOcrImage(image, 'cloud', signal)
  } catch (error) {
    if (!sentPages || !(error instanceof Error)) throw error
    throw new Error(`第 ${sentPages + 1} 页没有识别：${error.message}。前 ${sentPages} 页的图片已经发给模型服务。`, {
      cause: error,
    })
  }
}

/** Answers how many pages the document has. */
async function drawPage(image: PdfPageImage, signal?: AbortSignal): Promise<number> {
  try {
    return await readInTurn((options) => runJob('drawPdfPage', image, options), signal)
  } catch (error) {
    throw asUserError(error, `第 ${image.page} 页画不出来，这份扫描件没有识别，也没有内容被导入。换一份扫描再试。`)
  }
}

function readLines({ text }: OcrResult): string[] {
  return text
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean)
}

/** Of the pages with text whose confidence is known; -1 when there is none. */
function averageConfidence(pages: OcrResult[]): number {
  const known = pages.filter((page) => page.confidence >= 0 && page.text.trim())
  return known.length ? known.reduce((sum, { confidence }) => sum + confidence, 0) / known.length : -1
}
