// Windows: each a Chromium window of its own with one page.

import { EventEmitter } from 'node:events'
import path from 'node:path'
import { isHeadless, openPage, type PageTarget } from './browser'
import { type Members, newEvent } from './electronTypes'
import { chooseFromPopup, pressShortcut } from './menu'
import {
  addWindow,
  blurWindow,
  focusedWindow,
  focusWindow,
  leaveWindow,
  openWindows,
  removeWindow,
  windowChanges,
} from './openWindows'
import { requireReady } from './readiness'
import { reportEvent } from './report'
import { screen } from './screen'
import { WebContents } from './webContents'
import { WindowFrame } from './windowFrame'

const DEFAULT_SIZE = { width: 800, height: 600 }

let lastId = 0

export class BrowserWindow extends EventEmitter {
  static getAllWindows(): BrowserWindow[] {
    return openWindows()
  }

  static getFocusedWindow(): BrowserWindow | null {
    return focusedWindow()
  }

  static fromId(id: number): BrowserWindow | null {
    return openWindows().find((window) => window.id === id) ?? null
  }

  static fromWebContents(webContents: { id: number }): BrowserWindow | null {
    return openWindows().find((window) => window.webContents.id === webContents.id) ?? null
  }

  readonly id = ++lastId
  readonly webContents: WebContents
  readonly #frame: WindowFrame
  readonly #opening: Promise<PageTarget>
  #isVisible = false
  #isClosing = false
  #isDestroyed = false

  constructor(options: Electron.BrowserWindowConstructorOptions = {}) {
    super()
    requireReady('Cannot create BrowserWindow')
    const { minWidth: width = 0, minHeight: height = 0, show = true, webPreferences } = options
    this.#frame = new WindowFrame(placeNewWindow(options), { width, height }, (change) => this.#tellChange(change))
    this.#opening = openPage(this.#frame.chromiumSize)
    this.webContents = new WebContents(this.#opening, {
      preload: webPreferences?.preload && path.resolve(webPreferences.preload),
      partition: webPreferences?.partition,
      contentSize: () => this.#frame.bounds,
      onKey: (press) => pressShortcut(press, this),
      onFocus: (isFocused) => this.#followFocus(isFocused),
      onMenuChoice: (place) => chooseFromPopup(place, this),
    })
    this.webContents.once('dom-ready', () => this.emit('ready-to-show', newEvent()))
    this.#opening.then((target) => this.#connect(target)).catch((error) => this.#failToOpen(error))
    addWindow(this)
    windowChanges.emit('created', this)
    if (show) this.show()
  }

  loadURL(url: string): Promise<void> {
    return this.webContents.loadURL(url)
  }

  /** A listener of `close` may keep the window open. */
  close(): void {
    if (this.#isDestroyed || this.#isClosing || !this.#mayClose()) return
    this.#isClosing = true
    this.#opening.then(
      ({ close }) => close(),
      () => this.#finishClose(),
    )
  }

  /** Closes without asking anybody. */
  destroy(): void {
    if (this.#isDestroyed) return
    this.#isClosing = true
    this.#opening.then(({ destroy }) => destroy()).catch(() => {})
    this.#finishClose()
  }

  isDestroyed(): boolean {
    return this.#isDestroyed
  }

  show(): void {
    if (!this.#isVisible) {
      this.#isVisible = true
      this.#frame.show()
      this.#opening.then(() => reportEvent('window', { id: this.id })).catch(() => {})
      this.emit('show')
    }
    this.focus()
  }

  isVisible(): boolean {
    return this.#isVisible
  }

  focus(): void {
    if (this.#isDestroyed || !this.#isVisible || this.isMinimized()) return
    void this.webContents.command('Page.bringToFront')
    focusWindow(this)
  }

  isFocused(): boolean {
    return focusedWindow() === this
  }

  minimize(): void {
    this.#frame.change('isMinimized', true)
    leaveWindow(this)
  }

  /** From the dock back to where it stood, or from maximised to its own size. */
  restore(): void {
    if (!this.isMinimized()) this.unmaximize()
    this.#frame.change('isMinimized', false)
    this.focus()
  }

  isMinimized(): boolean {
    return this.#frame.isMinimized
  }

  maximize(): void {
    this.#frame.change('isMinimized', false)
    this.#frame.change('isMaximized', true)
    this.show()
  }

  unmaximize(): void {
    this.#frame.change('isMaximized', false)
  }

  isMaximized(): boolean {
    return this.#frame.isMaximized
  }

  setFullScreen(isFullScreen: boolean): void {
    this.#frame.change('isFullScreen', isFullScreen)
  }

  isFullScreen(): boolean {
    return this.#frame.isFullScreen
  }

  getBounds(): Electron.Rectangle {
    return this.#frame.bounds
  }

  getNormalBounds(): Electron.Rectangle {
    return this.#frame.normalBounds
  }

  setBounds(bounds: Partial<Electron.Rectangle>): void {
    this.#frame.setBounds(bounds)
  }

  /** Without a screen there is no user who could move the focus. */
  #followFocus(isFocused: boolean): void {
    if (isHeadless) return
    if (isFocused) focusWindow(this)
    else blurWindow(this)
  }

  #connect(target: PageTarget): void {
    this.#frame.connect(target)
    void target.closed.then(() => this.#closeFromOutside())
  }

  /** The user's own closing of the window can't be held up here, but the program still hears of it first. */
  #closeFromOutside(): void {
    if (!this.#isDestroyed && !this.#isClosing) this.emit('close', newEvent())
    this.#finishClose()
  }

  #failToOpen(error: unknown): void {
    console.error('A window could not open:', error)
    this.#finishClose()
  }

  #mayClose(): boolean {
    const event = newEvent()
    this.emit('close', event)
    if (event.defaultPrevented) windowChanges.emit('close-refused', this)
    return !event.defaultPrevented
  }

  #finishClose(): void {
    if (this.#isDestroyed) return
    this.#isDestroyed = true
    this.webContents.destroy()
    this.emit('closed')
    if (this.#isVisible) reportEvent('closed', { id: this.id })
    removeWindow(this)
  }

  #tellChange(change: string): void {
    if (this.#isDestroyed) return
    if (change === 'resize' || change.endsWith('maximize') || change.endsWith('full-screen')) this.webContents.fitZoom()
    this.emit(change)
  }
}

BrowserWindow satisfies new (
  ...args: never[]
) => Members<
  Electron.BrowserWindow,
  | 'id'
  | 'loadURL'
  | 'close'
  | 'destroy'
  | 'isDestroyed'
  | 'show'
  | 'isVisible'
  | 'focus'
  | 'isFocused'
  | 'minimize'
  | 'restore'
  | 'isMinimized'
  | 'maximize'
  | 'unmaximize'
  | 'isMaximized'
  | 'setFullScreen'
  | 'isFullScreen'
  | 'getBounds'
  | 'getNormalBounds'
  | 'setBounds'
>

/** In the middle of the main display, unless the program names a place. */
function placeNewWindow(options: Electron.BrowserWindowConstructorOptions): Electron.Rectangle {
  const { width = DEFAULT_SIZE.width, height = DEFAULT_SIZE.height } = options
  const { workArea } = screen.getPrimaryDisplay()
  const x = options.x ?? Math.round(workArea.x + (workArea.width - width) / 2)
  const y = options.y ?? Math.round(workArea.y + (workArea.height - height) / 2)
  return { x, y, width, height }
}
