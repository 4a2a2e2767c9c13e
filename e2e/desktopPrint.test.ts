// Exports are printed by hidden windows: from a file outside the program's folder, which its own pages may not read.

import fs from 'node:fs'
import path from 'node:path'
import { pathToFileURL } from 'node:url'
import { getDocument, OPS } from 'pdfjs-dist/legacy/build/pdf.mjs'
import { expect } from 'vitest'
import { makeTemporaryFolder } from './program'
import { inMain, test } from './testProgram'

/**
 * Goes into the page as a data: URL, so the printed document needs no second file.
 */
const RED_DOT = 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8DwHwAFBQIAX8jx0gAAAABJRU5ErkJggg=='

test('a hidden window prints a local file in a session of its own, and the user sees none', async ({
  program,
  page,
}) => {
  const folder = makeTemporaryFolder()
  const source = path.join(folder, '导出.html')
  // Each part of the page serves a check: the title returns in the footer, the image in the page's
  // drawing operations, and the forced break makes two pages, of which one can be chosen.
  fs.writeFileSync(
    source,
    `<!doctype html><html lang="zh-CN"><meta charset="utf-8"><title>导出</title>
      <h1 style="background: #eee">第一条</h1><img src="data:image/png;base64,${RED_DOT}" width="40" height="40">
      <h1 style="break-before: page">第二条</h1>`,
  )
  const before = await program.state()
  const printed = await inMain(page, printFile, { source: pathToFileURL(source).href, folder })
  expect(printed).toEqual({ refusal: 'ERR_BLOCKED_BY_CLIENT', isFocused: false })
  // The windows are the same as before the export, so both hidden ones were destroyed and not
  // merely left unseen.
  expect((await program.state()).windows).toEqual(before.windows)

  const [first, second, ...others] = await readPdf(path.join(folder, 'export.pdf'))
  // The sizes are in points, 72 to the inch. A4 measures about 595.3 by 841.9, and the printed
  // page comes out up to a point larger.
  expect(first).toEqual({ width: 596, height: 843, text: '第一条', hasImage: true })
  expect(second).toEqual({ width: 596, height: 843, text: '第二条', hasImage: false })
  expect(others).toEqual([])
  const [page2, ...none] = await readPdf(path.join(folder, 'page2.pdf'))
  // 5 by 10 inches turned to landscape is 10 × 72 = 720 by 5 × 72 = 360 points. The footer follows
  // the text, and its total still counts both pages although only the second is printed.
  expect(page2).toEqual({ width: 720, height: 360, text: '第二条导出 2/2', hasImage: false })
  expect(none).toEqual([])
})

/** Runs in the main process. Its pages may load nothing but the program's own files. */
async function printFile(
  { BrowserWindow, session }: typeof Electron.CrossProcessExports,
  { source, folder }: { source: string; folder: string },
) {
  // With this filter the source is a foreign file for any window of the default session, which is
  // what the first load has to run into.
  session.defaultSession.webRequest.onBeforeRequest(({ url }, respond) => {
    respond({ cancel: !url.includes('/out/e2e/program/') })
  })
  const strange = new BrowserWindow({ show: false })
  // A failed load rejects with an error that carries a code. Had the file been loaded, the result
  // would be undefined and the comparison in the test would fail.
  const refusal = await strange.loadURL(source).catch(({ code }) => code)
  strange.destroy()
  // The filter holds for the whole session and would go on blocking other windows if it stayed.
  session.defaultSession.webRequest.onBeforeRequest(null)

  // The named partition gives this window a session apart from the default one. Without the prefix
  // 'persist:' Electron keeps it in memory only.
  const window = new BrowserWindow({ show: false, webPreferences: { partition: 'print', sandbox: true } })
  await window.loadURL(source)
  const margins = { top: 0.7, bottom: 0.7, left: 0.7, right: 0.7 }
  const whole = await window.webContents.printToPDF({ pageSize: 'A4', printBackground: true, margins })
  const second = await window.webContents.printToPDF({
    pageSize: { width: 5, height: 10 },
    landscape: true,
    pageRanges: '2',
    displayHeaderFooter: true,
    headerTemplate: '<span></span>',
    footerTemplate: `<div style="font-size: 10px"><span class="title"></span>
      <span class="pageNumber"></span>/<span class="totalPages"></span></div>`,
  })
  // This function is carried into the main process without the imports of its module, so it
  // fetches `fs` there by itself.
  const { writeFileSync } = process.getBuiltinModule('fs')
  writeFileSync(`${folder}/export.pdf`, whole)
  writeFileSync(`${folder}/page2.pdf`, second)
  // Has to be asked before `destroy`, because a window that is gone could not have the focus
  // anyway.
  const isFocused = BrowserWindow.getFocusedWindow() === window
  window.destroy()
  return { refusal, isFocused }
}

type PrintedPage = { width: number; height: number; text: string; hasImage: boolean }

async function readPdf(file: string): Promise<PrintedPage[]> {
  // pdf.js wants a plain Uint8Array and not the Buffer that `readFileSync` gives.
  const document = await getDocument({ data: new Uint8Array(fs.readFileSync(file)) }).promise
  const pages: PrintedPage[] = []
  // pdf.js counts pages from 1.
  for (let number = 1; number <= document.numPages; number++) {
    const page = await document.getPage(number)
    const { width, height } = page.getViewport({ scale: 1 })
    const { items } = await page.getTextContent()
    // The items also include marks of the document's structure, which have no `str` and count as
    // empty.
    const printed = items.map((item) => ('str' in item ? item.str : '')).join('')
    const text = printed.normalize('NFKC') // Some characters come out as the radicals that look the same.
    const { fnArray } = await page.getOperatorList()
    // Looks for the operator that paints an image; the background of a heading is drawn by others
    // and does not count.
    const hasImage = fnArray.some((operator) => operator === OPS.paintImageXObject)
    pages.push({ width: Math.round(width), height: Math.round(height), text, hasImage })
  }
  return pages
}
