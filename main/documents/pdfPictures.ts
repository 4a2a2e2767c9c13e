// Which pages of a PDF hold a large picture: a scan below the title of a piece of evidence. Nothing on it is read.

import { openPdf } from './pdfFile'

/** Of a photo or scan that can be read. Logos and seals have fewer. */
const MIN_PIXELS = 600_000

/** Among `pages`, counted from 1. To decode a scan takes a third of a second. So the library is told to stop at large ones: their
 *  page comes without anything to draw. */
export async function findPicturePages(bytes: Uint8Array, pages: number[]): Promise<number[]> {
  const found: number[] = []
  if (!pages.length) return found
  const document = await openPdf(bytes, '', { maxImageSize: MIN_PIXELS, stopAtErrors: true })
  try {
    for (const number of pages) {
      const page = await document.getPage(number)
      const { fnArray } = await page.getOperatorList()
      if (!fnArray.length) found.push(number)
      page.cleanup()
    }
  } catch (error) {
    // Where the library stops at a damaged place, the text is there all the same.
    console.error('The pictures of a PDF were not looked for:', error)
  } finally {
    await document.loadingTask.destroy()
  }
  return found
}
