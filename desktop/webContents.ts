// The main process's side of one page: loads it, speaks with it, prints it, and hears what the user does in it.

import { EventEmitter } from 'node:events'
import type { PageTarget } from './browser'
import { type Members, newEvent } from './electronTypes'
import { findFilePaths } from './filePaths'
import { ipcMain } from './ipcMain'
import { PageLine, readFromPage } from './pageLine'
import {
  type ContextMenuPlace,
  type FromPage,
  type KeyPress,
  PAGE_END,
  type ToPage,
  type WindowRequest,
} from './pageMessages'
import { makePageScript } from './pageScript'
import { toPrintSettings } from './printSettings'
import { system, systemChanges } from './system'

type WindowOpenHandler = Parameters<Electron.WebContents['setWindowOpenHandler']>[0]
type PageFrame = { id: string; parentId?: string; url: string; urlFragment?: string }

/** What the window does with its page's news. */
export type PageOwner = {
  preload: string | undefined
  /** The name of a session of its own. */
  partition: string | undefined
  contentSize(): { width: number; height: number }
  onKey(press: KeyPress): void
  onFocus(isFocused: boolean): void
  onMenuChoice(path: number[] | null): void
}

const pages = new Map<string, WebContents>()
let lastId = 0

/** The page whose own document, not one inside it, has this frame. */
export function findPage(frameId: string): WebContents | undefined {
  return pages.get(frameId)
}

export class WebContents extends EventEmitter {
  readonly id = ++lastId
  /** Where the user last asked for a context menu. */
  menuPlace = { x: 0, y: 0 }
  readonly #owner: PageOwner
  readonly #opened: Promise<PageTarget>
  /** Both are here from when the page can hear the main process. */
  #target: PageTarget | null = null
  #line: PageLine | null = null
  #isDestroyed = false
  #url = ''
  #refusedUrl: string | null = null
  #zoomLevel = 0
  #windowOpenHandler: WindowOpenHandler = () => ({ action: 'deny' })

  constructor(opening: Promise<PageTarget>, owner: PageOwner) {
    super()
    this.setMaxListeners(0) // Each load adds its own.
    this.#owner = owner
    this.#opened = opening.then((target) => this.#connect(target))
    this.#opened.catch(() => {}) // `loadURL` tells it.
    systemChanges.on('dark', this.#showTheme)
  }

  /** The page's name in the DevTools protocol. */
  get targetId(): string | undefined {
    return this.#target?.targetId
  }

  get partition(): string | undefined {
    return this.#owner.partition
  }

  getURL(): string {
    return this.#url
  }

  isDestroyed(): boolean {
    return this.#isDestroyed
  }

  /** Lost when no document is there yet, as with Electron. */
  send(channel: string, ...args: unknown[]): void {
    this.tell({ kind: 'event', channel, args })
  }

  /** Waits until the page has loaded. A new fragment of the same address only moves the page. */
  async loadURL(url: string): Promise<void> {
    this.emit('did-start-loading')
    const target = await this.#opened
    const loaded = new Promise<boolean>((resolve) => {
      this.once('did-finish-load', () => resolve(true))
      this.once('destroyed', () => resolve(false))
    })
    const { errorText, loaderId } = await target.send<{ errorText?: string; loaderId?: string }>('Page.navigate', {
      url,
    })
    if (errorText) throw this.#failLoad(errorText.replace('net::', ''), url)
    if (!loaderId) this.#finishLoad()
    else if (!(await loaded)) throw this.#failLoad('ERR_ABORTED', url)
  }

  reload(): void {
    void this.command('Page.reload')
  }

  setWindowOpenHandler(handler: WindowOpenHandler): void {
    this.#windowOpenHandler = handler
  }

  async executeJavaScript(code: string): Promise<unknown> {
    const target = await this.#opened
    const { result, exceptionDetails } = await target.send<{
      result: { value?: unknown }
      exceptionDetails?: { text: string; exception?: { description?: string } }
    }>('Runtime.evaluate', { expression: code, awaitPromise: true, returnByValue: true, userGesture: true })
    if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text)
    return result.value
  }

  async printToPDF(options: Electron.PrintToPDFOptions): Promise<Buffer<ArrayBuffer>> {
    const target = await this.#opened
    const { data } = await target.send<{ data: string }>('Page.printToPDF', toPrintSettings(options))
    return Buffer.from(data, 'base64')
  }

  getZoomLevel(): number {
    return this.#zoomLevel
  }

  /** Each level makes the page a fifth larger. */
  setZoomLevel(level: number): void {
    this.#zoomLevel = level
    this.fitZoom()
  }

  /** A larger page has fewer of its own pixels in the same window. */
  fitZoom(): void {
    const deviceScaleFactor = 1.2 ** this.#zoomLevel
    const { width, height } = this.#owner.contentSize()
    const size = { width: Math.round(width / deviceScaleFactor), height: Math.round(height / deviceScaleFactor) }
    if (this.#zoomLevel === 0) void this.command('Emulation.clearDeviceMetricsOverride')
    else void this.command('Emulation.setDeviceMetricsOverride', { ...size, deviceScaleFactor, mobile: false })
  }

  /** An editing command of the page engine, such as `copy`. */
  edit(command: string): void {
    void this.command('Input.dispatchKeyEvent', { type: 'keyDown', commands: [command] })
  }

  askForContextMenu(place: ContextMenuPlace): void {
    this.menuPlace = { x: place.x, y: place.y }
    this.emit('context-menu', newEvent(), { ...place, pageURL: this.#url })
  }

  /** Whether the program has refused to let the page go to this address. */
  isRefused(url: string): boolean {
    return this.#refusedUrl === url
  }

  tell(message: ToPage): void {
    this.#line?.tell(message)
  }

  /** Waits for the page to open. Failures mean that it is gone, which `destroyed` tells. */
  async command(method: string, params: object = {}): Promise<void> {
    await this.#opened.then((target) => target.send(method, params)).catch(() => {})
  }

  destroy(): void {
    if (this.#isDestroyed) return
    this.#isDestroyed = true
    systemChanges.off('dark', this.#showTheme)
    if (this.#target) pages.delete(this.#target.targetId)
    this.#target = null
    this.#line = null
    this.emit('destroyed')
  }

  async #connect(target: PageTarget): Promise<PageTarget> {
    if (this.#isDestroyed) return target
    pages.set(target.targetId, this)
    this.#target = target
    this.#line = new PageLine(target)
    this.#listen(target)
    const source = makePageScript(this.#owner.preload)
    await Promise.all([
      target.send('Page.enable'),
      target.send('Runtime.enable'),
      target.send('Runtime.addBinding', { name: PAGE_END }),
      target.send('Page.addScriptToEvaluateOnNewDocument', { source }),
      this.#sendTheme(target),
    ])
    return target
  }

  #listen(target: PageTarget): void {
    target.on<{ name: string; payload: string }>('Runtime.bindingCalled', ({ name, payload }) => {
      if (name === PAGE_END) this.#receive(readFromPage(payload))
    })
    target.on<{ frame: PageFrame }>('Page.frameNavigated', ({ frame }) => {
      if (frame.parentId) return
      this.#url = frame.url + (frame.urlFragment ?? '')
      this.emit('did-navigate', newEvent(), this.#url)
    })
    target.on<{ frameId: string; url: string }>('Page.navigatedWithinDocument', ({ frameId, url }) => {
      if (frameId !== target.targetId) return
      this.#url = url
      this.emit('did-navigate-in-page', newEvent(), url, true)
    })
    target.on<{ frameId: string; url: string; disposition: string }>('Page.frameRequestedNavigation', (request) => {
      if (request.frameId === target.targetId && request.disposition === 'currentTab') this.#askToNavigate(request.url)
    })
    target.on<{ url: string; windowName: string; windowFeatures: string[] }>('Page.windowOpen', (request) => {
      const { url, windowName: frameName, windowFeatures } = request
      this.#askToOpenWindow({ url, frameName, features: windowFeatures.join(',') })
    })
    target.on('Page.domContentEventFired', () => this.emit('dom-ready', newEvent()))
    target.on('Page.loadEventFired', () => this.#finishLoad())
    // Nobody sees such a box. A page that would rather not be left is left all the same.
    target.on<{ type: string }>('Page.javascriptDialogOpening', ({ type }) => {
      void this.command('Page.handleJavaScriptDialog', { accept: type === 'beforeunload' })
    })
    target.on('Inspector.targetCrashed', () => {
      this.emit('render-process-gone', newEvent(), { reason: 'crashed', exitCode: 1 })
    })
  }

  #askToNavigate(url: string): void {
    const event = Object.assign(newEvent(), { url, isSameDocument: false, isMainFrame: true, frame: null })
    this.emit('will-navigate', event, url)
    this.#refusedUrl = event.defaultPrevented ? url : null
  }

  #askToOpenWindow(request: WindowRequest): void {
    const referrer = { url: this.#url, policy: 'default' as const }
    this.#windowOpenHandler({ ...request, disposition: 'foreground-tab', referrer })
  }

  #finishLoad(): void {
    this.emit('did-finish-load')
    this.emit('did-stop-loading')
  }

  #failLoad(code: string, url: string): Error {
    this.emit('did-fail-load', newEvent(), -2, code, url, true)
    return Object.assign(new Error(`${code} loading '${url}'`), { code, url })
  }

  #receive(message: FromPage): void {
    switch (message.kind) {
      case 'invoke':
        void this.#answer(message.id, ipcMain.answer(this.#ipcEvent(), message))
        break
      case 'send':
        ipcMain.emit(message.channel, this.#ipcEvent(), ...message.args)
        break
      case 'filePaths':
        void this.#answer(message.id, this.#opened.then(findFilePaths))
        break
      case 'key':
        this.#owner.onKey(message.press)
        break
      case 'windowOpen':
        this.#askToOpenWindow(message.request)
        break
      case 'focus':
        this.#owner.onFocus(message.isFocused)
        break
      case 'menuChoice':
        this.#owner.onMenuChoice(message.path)
        break
      case 'contextMenu':
        this.askForContextMenu(message.place)
        break
    }
  }

  async #answer(id: number, answer: Promise<unknown>): Promise<void> {
    try {
      this.tell({ kind: 'reply', id, result: await answer })
    } catch (error) {
      this.tell({ kind: 'failure', id, message: String(error) })
    }
  }

  #ipcEvent(): object {
    return Object.assign(newEvent(), { sender: this, senderFrame: { url: this.#url } })
  }

  readonly #showTheme = () => {
    if (this.#target) void this.#sendTheme(this.#target)
  }

  async #sendTheme(target: PageTarget): Promise<void> {
    const features = [{ name: 'prefers-color-scheme', value: system.dark ? 'dark' : 'light' }]
    await target.send('Emulation.setEmulatedMedia', { features }).catch(() => {})
  }
}

WebContents satisfies new (
  ...args: never[]
) => Members<
  Electron.WebContents,
  | 'id'
  | 'getURL'
  | 'isDestroyed'
  | 'send'
  | 'loadURL'
  | 'reload'
  | 'setWindowOpenHandler'
  | 'executeJavaScript'
  | 'printToPDF'
  | 'getZoomLevel'
  | 'setZoomLevel'
>
