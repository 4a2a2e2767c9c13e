// Links, files and folders that other programs open. With a screen the system's opener gets them; a test or a run without
// a screen only learns of them.

import { spawn } from 'node:child_process'
import path from 'node:path'
import { isHeadless } from './browser'
import type { Members } from './electronTypes'
import { isControlled, reportWish } from './report'

export const shell = {
  async openExternal(url) {
    reportWish('openExternal', { url })
    openBySystem(url)
  },
  /** An empty text means that it worked. */
  async openPath(target) {
    reportWish('openPath', { path: target })
    openBySystem(target)
    return ''
  },
  showItemInFolder(target) {
    reportWish('showItemInFolder', { path: target })
    openBySystem(path.dirname(target))
  },
} satisfies Members<Electron.Shell, 'openExternal' | 'openPath' | 'showItemInFolder'>

function openBySystem(target: string): void {
  if (isHeadless || isControlled) return
  const opener = process.platform === 'darwin' ? 'open' : 'xdg-open'
  const opening = spawn(opener, [target], { stdio: 'ignore', detached: true })
  opening.on('error', (error) => console.error(`${opener} could not open ${target}:`, error.message))
  opening.unref()
}
