// Prints a page to PDF in a window that nobody sees.

import { randomUUID } from 'node:crypto'
import fs from 'node:fs/promises'
import os from 'node:os'
import path from 'node:path'
import { fileURLToPath } from 'node:url'
import { BrowserWindow, session } from 'electron'

const MARGIN_INCHES = 0.7

/** The page must hold all that it shows: it reaches neither the network nor any other file. */
export async function renderHtmlToPdf(html: string): Promise<Buffer> {
  const file = path.join(os.tmpdir(), `kestrane-export-${Date.now()}-${randomUUID()}.html`)
  let window: BrowserWindow | undefined
  try {
    // Other users of the machine see the folder, and the page holds clients' data.
    await fs.writeFile(file, html, { mode: 0o600, flag: 'wx' })
    window = openPrintWindow(file)
    await window.loadFile(file)
    const margins = { top: MARGIN_INCHES, bottom: MARGIN_INCHES, left: MARGIN_INCHES, right: MARGIN_INCHES }
    return await window.webContents.printToPDF({ pageSize: 'A4', printBackground: true, margins })
  } finally {
    window?.destroy()
    await fs.rm(file, { force: true })
  }
}

/** In a session of its own: the filter of the program's pages allows no file but theirs. */
function openPrintWindow(file: string): BrowserWindow {
  const partition = path.basename(file)
  session.fromPartition(partition).webRequest.onBeforeRequest(({ url }, respond) => {
    const isOwn = url.startsWith('data:') || (url.startsWith('file:') && fileURLToPath(url) === file)
    respond({ cancel: !isOwn })
  })
  return new BrowserWindow({ show: false, webPreferences: { partition, sandbox: true, spellcheck: false } })
}
