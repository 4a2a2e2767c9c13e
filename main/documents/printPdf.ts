// Prints a page to PDF in a window that nobody sees.

import fs from 'node:fs/promises'
import path from 'node:path'
import { fileURLToPath, pathToFileURL } from 'node:url'
import { BrowserWindow, session } from 'electron'
import { withTemporaryFolder } from '../base/temporaryFiles'

const MARGIN_INCHES = 0.7
const PAGE_NUMBERS = {
  displayHeaderFooter: true,
  headerTemplate: '<span></span>',
  footerTemplate: '<div style="width: 100%; font-size: 9px; text-align: center"><span class="pageNumber"></span></div>',
}

/** The page must hold all that it shows: it reaches neither the network nor any other file, and runs no script. */
export function renderHtmlToPdf(html: string): Promise<Buffer> {
  return withTemporaryFolder('export', async (folder) => {
    const file = path.join(folder, 'page.html')
    await fs.writeFile(file, html)
    const window = openPrintWindow(file)
    try {
      await window.loadURL(pathToFileURL(file).href)
      const margins = { top: MARGIN_INCHES, bottom: MARGIN_INCHES, left: MARGIN_INCHES, right: MARGIN_INCHES }
      return await window.webContents.printToPDF({ pageSize: 'A4', printBackground: true, margins, ...PAGE_NUMBERS })
    } finally {
      window.destroy()
    }
  })
}

/** In a session of its own: the filter of the program's pages allows no file but theirs. */
function openPrintWindow(file: string): BrowserWindow {
  const partition = path.basename(path.dirname(file))
  session.fromPartition(partition).webRequest.onBeforeRequest(({ url }, respond) => {
    const isOwn = url.startsWith('data:') || (url.startsWith('file:') && fileURLToPath(url) === file)
    respond({ cancel: !isOwn })
  })
  const webPreferences = { partition, sandbox: true, spellcheck: false, javascript: false }
  return new BrowserWindow({ show: false, webPreferences })
}
