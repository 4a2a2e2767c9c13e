// Runs in every page before the page's own scripts: connects it with the main process and runs the window's preload, which
// finds here what the module `electron` offers it.

import type { Members } from '../electronTypes'
import { contextBridge } from './contextBridge'
import { watchForFiles, webUtils } from './filePaths'
import { watchInput } from './input'
import { ipcRenderer } from './ipcRenderer'
import { takeLine } from './mainProcess'
import { drawMenus } from './popupMenu'
import { refuseWindows } from './windowOpen'

type PreloadElectron = {
  contextBridge: Members<Electron.ContextBridge, 'exposeInMainWorld'>
  ipcRenderer: Members<Electron.IpcRenderer, 'invoke' | 'send'>
  webUtils: Members<Electron.WebUtils, 'getPathForFile'>
}
type Preload = (require: (name: string) => unknown, module: object, exports: object, process: object) => void

export const electron = { contextBridge, ipcRenderer, webUtils } satisfies PreloadElectron

export function startPage(preload: Preload | null, process: object): void {
  takeLine()
  refuseWindows()
  if (window !== window.top) return
  watchForFiles()
  watchInput()
  drawMenus()
  const module = { exports: {} }
  preload?.(requireElectron, module, module.exports, process)
}

/** A sandboxed preload can load nothing else. */
function requireElectron(name: string): unknown {
  if (name === 'electron') return electron
  throw new Error(`module not found: ${name}`)
}
