// The one document that every window shows. Its page folder is all that a page may read from the disk.

import path from 'node:path'
import { fileURLToPath, pathToFileURL } from 'node:url'

const PAGE_FOLDER = path.resolve(__dirname, '../pages')

/** Where the document lies, on a route. Electron's own `loadFile` finds nothing below a folder with % in its name. */
export function appPageUrl(route = ''): string {
  const url = pathToFileURL(path.join(PAGE_FOLDER, 'index.html'))
  url.hash = route
  return url.href
}

/** On any route. */
export function isAppPage(url: string): boolean {
  return pathInPageFolder(url) === 'index.html'
}

export function isInPageFolder(url: string): boolean {
  return pathInPageFolder(url) !== null
}

/** Compares paths, not addresses: the page engine may spell an address in its own way. */
function pathInPageFolder(url: string): string | null {
  try {
    const inside = path.relative(PAGE_FOLDER, fileURLToPath(url))
    const isOutside = inside === '..' || inside.startsWith(`..${path.sep}`) || path.isAbsolute(inside)
    return isOutside ? null : inside
  } catch {
    return null // No file address, or one that hides a separator.
  }
}
