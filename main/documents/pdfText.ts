// The text layer of a PDF: null when it has none worth the name, as scans do.

import { toCommonCharacters } from './commonCharacters'
import { isGarbled } from './garbledText'
import { readPdfFields } from './pdfFields'
import { openPdf } from './pdfFile'
import { cleanPdfLines, isOblique, type PdfLine, readPageLines } from './pdfLines'
import { joinPdfLines } from './pdfParagraphs'
import { findPicturePages } from './pdfPictures'
import { closeSpacedText } from './spacedText'

const MIN_CHARACTERS = 40
/** On a page that may be a picture with its title. */
const FEW_CHARACTERS = 150
const NO_READER = '当前安装包缺少 PDF 解析组件，请改用 Word 文档，或重新下载安装最新版本'

/** With `addsRemarks` the last lines name its watermarks and the pages without text, such as a scanned annex. With `marksEmpty`
 *  an empty cell before a number is told. */
export async function readPdfText(
  bytes: Uint8Array,
  addsRemarks = false,
  marksEmpty = addsRemarks,
): Promise<string[] | null> {
  const { pages: allLines, watermarks } = await readPages(bytes)
  const pages = cleanPdfLines(allLines, marksEmpty)
  // One typed page before twenty scanned ones makes no text either: the scans would be left out without a word.
  const emptyPages = pages.flatMap((page, index) => (page.length ? [] : index + 1))
  if (countCharacters(pages.flat()) < MIN_CHARACTERS || emptyPages.length > pages.length / 2) return null
  const paragraphs = joinPdfLines(pages)
  if (!addsRemarks) return paragraphs
  // Around a seal each character lies by itself.
  if (watermarks.size) paragraphs.push(`（页面上斜印着：${closeSpacedText([[...watermarks].join(' ')])}）`)
  if (emptyPages.length) paragraphs.push(`（第 ${emptyPages.join('、')} 页没有读出文字。页上如有内容，不在这里。）`)
  // Behind the pages stand the footnotes.
  const shortPages = pages
    .slice(0, allLines.length)
    .flatMap((page, index) => (page.length && countCharacters(page) < FEW_CHARACTERS ? index + 1 : []))
  const picturePages = await findPicturePages(bytes, shortPages)
  // In a searchable scan the text is that of the picture.
  if (picturePages.length) paragraphs.push(`（第 ${picturePages.join('、')} 页上有图片，图上的文字可能没有读出。）`)
  return paragraphs
}

function countCharacters(lines: PdfLine[]): number {
  return lines.reduce((sum, { text }) => sum + text.length, 0)
}

async function readPages(bytes: Uint8Array): Promise<{ pages: PdfLine[][]; watermarks: Set<string> }> {
  const document = await openPdf(bytes, NO_READER)
  try {
    const pages: PdfLine[][] = []
    const watermarks = new Set<string>()
    for (let number = 1; number <= document.numPages; number += 1) {
      const page = await document.getPage(number)
      const { items } = await page.getTextContent()
      const written = items.filter((item) => 'str' in item)
      const texts = isGarbled(toCommonCharacters(written.map(({ str }) => str).join(''))) ? [] : written
      const level = texts.filter((item) => !isOblique(item))
      pages.push(readPageLines(level, page.view, await readPdfFields(page)))
      for (const { text } of readPageLines(texts.filter(isOblique), page.view)) watermarks.add(text)
      page.cleanup()
    }
    return { pages, watermarks }
  } finally {
    await document.loadingTask.destroy()
  }
}
