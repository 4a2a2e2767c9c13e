// The text layer of a PDF: null when it has none worth the name, as scans do.

import { readPdfFields } from './pdfFields'
import { openPdf } from './pdfFile'
import { cleanPdfLines, type PdfLine, readPageLines } from './pdfLines'
import { joinPdfLines } from './pdfParagraphs'

const MIN_CHARACTERS = 40
const NO_READER = '当前安装包缺少 PDF 解析组件，请改用 Word 文档，或重新下载安装最新版本'

/** With `tellsEmptyPages` the last line names the pages without text, such as a scanned annex. */
export async function readPdfText(bytes: Uint8Array, tellsEmptyPages = false): Promise<string[] | null> {
  const pages = cleanPdfLines(await readPages(bytes))
  const length = pages.flat().reduce((sum, { text }) => sum + text.length, 0)
  // One typed page before twenty scanned ones makes no text either: the scans would be left out without a word.
  const emptyPages = pages.flatMap((page, index) => (page.length ? [] : index + 1))
  if (length < MIN_CHARACTERS || emptyPages.length > pages.length / 2) return null
  const paragraphs = joinPdfLines(pages)
  if (!tellsEmptyPages || !emptyPages.length) return paragraphs
  return [...paragraphs, `（第 ${emptyPages.join('、')} 页没有文字。如果是图片，图上的内容不在这里。）`]
}

async function readPages(bytes: Uint8Array): Promise<PdfLine[][]> {
  const document = await openPdf(bytes, NO_READER)
  try {
    const pages: PdfLine[][] = []
    for (let number = 1; number <= document.numPages; number += 1) {
      const page = await document.getPage(number)
      const { items } = await page.getTextContent()
      pages.push(
        readPageLines(
          items.filter((item) => 'str' in item),
          page.view,
          await readPdfFields(page),
        ),
      )
      page.cleanup()
    }
    return pages
  } finally {
    await document.loadingTask.destroy()
  }
}
