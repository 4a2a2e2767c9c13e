// Draws a PDF's pages, so that their text can be recognised. Runs in a worker thread: a page takes up to a second.

import fs from 'node:fs/promises'
import { openPdf } from './pdfFile'

export type PdfPageImage = { filePath: string; page: number; target: string }

const SCALE = 2
/** Some scans count their page in pixels instead of points, and would need half a gigabyte. */
const MAX_EDGE = 4000
const NO_RENDERER = '当前安装包缺少 PDF 组件，这份扫描件没法识别。改用图片，或重新下载安装最新版本。'

/** Writes the page, counted from 1, as a PNG file to `target`. Answers how many pages the document has. */
export async function drawPdfPage({ filePath, page: number, target }: PdfPageImage): Promise<number> {
  const document = await openPdf(await fs.readFile(filePath), NO_RENDERER)
  try {
    const page = await document.getPage(number)
    const { width, height } = page.getViewport({ scale: 1 })
    const viewport = page.getViewport({ scale: Math.min(SCALE, MAX_EDGE / Math.max(width, height)) })
    const { createCanvas } = await import('@napi-rs/canvas')
    const canvas = createCanvas(Math.ceil(viewport.width), Math.ceil(viewport.height))
    await page.render({ canvas, viewport }).promise
    await fs.writeFile(target, await canvas.encode('png'))
    return document.numPages
  } finally {
    await document.loadingTask.destroy()
  }
}
