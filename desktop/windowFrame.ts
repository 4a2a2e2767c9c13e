// The frame of one window: where it stands and how. The program and the user both move it. Without a screen nobody sees
// more of it than the page's size.

import { isHeadless, type PageTarget } from './browser'
import { screen } from './screen'

type State = 'normal' | 'minimized' | 'maximized' | 'fullscreen'
type ChromiumBounds = { left: number; top: number; width: number; height: number; windowState: State }
type Change =
  'move' | 'resize' | 'minimize' | 'restore' | 'maximize' | 'unmaximize' | 'enter-full-screen' | 'leave-full-screen'

/** Without a screen Chromium still keeps this much room for an address bar. */
const HEADLESS_BARS_HEIGHT = 87
const FOLLOW_MS = 500

export class WindowFrame {
  isMinimized = false
  isMaximized = false
  isFullScreen = false
  #isHidden = true
  #normalBounds: Electron.Rectangle
  readonly #minimum: { width: number; height: number }
  readonly #onChange: (change: Change) => void
  #target: PageTarget | null = null
  #sending: Promise<unknown> = Promise.resolve()

  constructor(
    bounds: Electron.Rectangle,
    minimum: { width: number; height: number },
    onChange: (change: Change) => void,
  ) {
    this.#minimum = minimum
    this.#onChange = onChange
    this.#normalBounds = this.#atLeastMinimum(bounds)
  }

  get bounds(): Electron.Rectangle {
    const display = screen.getDisplayMatching(this.#normalBounds)
    if (this.isFullScreen) return { ...display.bounds }
    return { ...(this.isMaximized ? display.workArea : this.#normalBounds) }
  }

  /** Also while it is maximised or fills the screen. */
  get normalBounds(): Electron.Rectangle {
    return { ...this.#normalBounds }
  }

  /** What Chromium must be asked for, so that the page fills the frame. */
  get chromiumSize(): { width: number; height: number } {
    const { width, height } = this.bounds
    return { width, height: isHeadless ? height + HEADLESS_BARS_HEIGHT : height }
  }

  show(): void {
    this.#isHidden = false
    this.#apply()
  }

  setBounds(change: Partial<Electron.Rectangle>): void {
    const before = this.bounds
    this.isMaximized = false
    this.#normalBounds = this.#atLeastMinimum({ ...before, ...change })
    this.#report(before)
    this.#apply()
  }

  /** Only what really changes is told. */
  change(flag: 'isMinimized' | 'isMaximized' | 'isFullScreen', value: boolean): void {
    if (this[flag] === value) return
    this[flag] = value
    this.#apply()
    // As on a real desktop, the change is told when it is done.
    setImmediate(() => this.#onChange(CHANGES[flag][value ? 0 : 1]))
  }

  connect(target: PageTarget): void {
    this.#target = target
    this.#apply()
    if (!isHeadless) this.#followUser(target)
  }

  #atLeastMinimum(bounds: Electron.Rectangle): Electron.Rectangle {
    const width = Math.max(bounds.width, this.#minimum.width)
    return { ...bounds, width, height: Math.max(bounds.height, this.#minimum.height) }
  }

  #report(before: Electron.Rectangle): void {
    const { x, y, width, height } = this.bounds
    if (x !== before.x || y !== before.y) setImmediate(() => this.#onChange('move'))
    if (width !== before.width || height !== before.height) setImmediate(() => this.#onChange('resize'))
  }

  #apply(): void {
    const target = this.#target
    if (!target) return
    const { x: left, y: top } = this.#normalBounds
    const windowState = this.#state()
    const size = isHeadless ? this.chromiumSize : this.#normalBounds
    this.#sending = this.#sending.then(async () => {
      const { windowId } = await target.send<{ windowId: number }>('Browser.getWindowForTarget')
      const set = (bounds: object) => target.send('Browser.setWindowBounds', { windowId, bounds })
      if (isHeadless) return set({ width: size.width, height: size.height })
      // Chromium moves a window only in its normal state.
      await set({ windowState: 'normal' })
      await set({ left, top, width: size.width, height: size.height })
      if (windowState !== 'normal') await set({ windowState })
    })
    this.#sending = this.#sending.catch(() => {}) // The window has closed meanwhile.
  }

  /** Chromium can't hide a window; minimised, it is nearly gone. */
  #state(): State {
    if (this.isMinimized || this.#isHidden) return 'minimized'
    if (this.isFullScreen) return 'fullscreen'
    return this.isMaximized ? 'maximized' : 'normal'
  }

  /** Chromium tells nobody that a window has moved. */
  #followUser(target: PageTarget): void {
    const timer = setInterval(async () => {
      const pending = this.#sending
      const answer = await target.send<{ bounds: ChromiumBounds }>('Browser.getWindowForTarget').catch(() => null)
      // What the program has asked for since then is not what Chromium answered.
      if (answer && pending === this.#sending && !this.#isHidden) this.#take(answer.bounds)
    }, FOLLOW_MS)
    void target.closed.then(() => clearInterval(timer))
  }

  #take({ left: x, top: y, width, height, windowState }: ChromiumBounds): void {
    const flags = {
      isMinimized: windowState === 'minimized',
      isFullScreen: windowState === 'fullscreen',
      isMaximized: windowState === 'maximized' || (windowState === 'minimized' && this.isMaximized),
    }
    for (const [name, value] of Object.entries(flags)) {
      const flag = name as keyof typeof flags
      if (this[flag] === value) continue
      this[flag] = value
      this.#onChange(CHANGES[flag][value ? 0 : 1])
    }
    if (windowState !== 'normal') return
    const before = this.bounds
    this.#normalBounds = { x, y, width, height }
    this.#report(before)
  }
}

const CHANGES = {
  isMinimized: ['minimize', 'restore'],
  isMaximized: ['maximize', 'unmaximize'],
  isFullScreen: ['enter-full-screen', 'leave-full-screen'],
} as const
