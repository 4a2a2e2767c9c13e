// The text that runs in every page before the page's own scripts.

import fs from 'node:fs'
import path from 'node:path'

/** The page's end of the stand-in, built beside the main process's bundle, with the window's preload inside. */
export function makePageScript(preloadFile: string | undefined): string {
  const pageEnd = fs.readFileSync(path.join(__dirname, 'page.js'), 'utf8')
  const preload = preloadFile ? fs.readFileSync(preloadFile, 'utf8') : null
  const call = preload === null ? 'null' : `function (require, module, exports, process) {${preload}\n}`
  const facts = JSON.stringify({ platform: process.platform, versions: {}, contextIsolated: true, sandboxed: true })
  return `(() => {${pageEnd}\ndesktopPage.startPage(${call}, ${facts})})()`
}
