// The program as a whole: its names and folders, its one instance, and its life from the first step to the last.

import type { ChildProcess } from 'node:child_process'
import { EventEmitter } from 'node:events'
import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import manifest from '../package.json'
import { closeBrowser, isHeadless, readDisplays, startBrowser } from './browser'
import { type Members, newEvent } from './electronTypes'
import { releaseInstanceLock, takeInstanceLock } from './instance'
import { openWindows, windowChanges } from './openWindows'
import { isReady, setReady } from './readiness'
import { interceptRequests } from './requests'
import { commandLine, switchValue } from './switches'
import { system } from './system'

type PathName = Parameters<Electron.App['getPath']>[0]

const PROJECT = findProject(__dirname)
const resources = switchValue('resources')

/** Where Electron puts an installed program's resources; in a checkout there are none. */
Object.assign(process, { resourcesPath: resources ? path.resolve(resources) : path.join(PROJECT, 'out/resources') })

class App extends EventEmitter {
  readonly isPackaged = resources !== undefined
  readonly commandLine = commandLine
  readonly name = manifest.productName
  readonly #paths = new Map<string, string>()
  #life: 'starting' | 'running' | 'quitting' | 'ended' = 'starting'
  #isStarted = false
  readonly #ready = new Promise<void>((resolve) => this.once('ready', () => resolve()))

  getVersion(): string {
    return manifest.version
  }

  getPath(name: PathName): string {
    return this.#paths.get(name) ?? this.#usualPath(name)
  }

  setPath(name: string, folder: string): void {
    this.#paths.set(name, folder)
  }

  /** Only Windows knows such ids. */
  setAppUserModelId(_id: string): void {}

  isReady(): boolean {
    return isReady()
  }

  /** Chromium starts with the first call and not on import, so that a unit test can load the main process without it. */
  whenReady(): Promise<void> {
    if (!this.#isStarted) setImmediate(() => this.#start())
    this.#isStarted = true
    return this.#ready
  }

  requestSingleInstanceLock(additionalData: Record<string, unknown> = {}): boolean {
    const start = { argv: process.argv, workingDirectory: process.cwd(), additionalData }
    return takeInstanceLock(path.join(this.getPath('userData'), 'instance'), start, (later) => {
      const tell = () => {
        this.emit('second-instance', newEvent(), later.argv, later.workingDirectory, later.additionalData)
      }
      if (isReady()) tell()
      else this.once('ready', tell)
    })
  }

  releaseSingleInstanceLock(): void {
    releaseInstanceLock()
  }

  /** Closes the windows first; one that stays open keeps the program alive. */
  quit(): void {
    if (this.#life === 'quitting' || this.#hasEnded()) return
    const event = newEvent()
    this.emit('before-quit', event)
    if (event.defaultPrevented) return
    this.#life = 'quitting'
    const windows = openWindows()
    for (const window of windows) window.close()
    if (!windows.length) this.#finishQuit()
  }

  /** At once: no window is asked, and only `quit` is told. */
  exit(code = 0): void {
    if (this.#hasEnded()) return
    this.#life = 'ended'
    for (const window of openWindows()) window.destroy()
    this.emit('quit', newEvent(), code)
    void closeBrowser().finally(() => process.exit(code))
  }

  async #start(): Promise<void> {
    if (this.#life !== 'starting') return
    for (const signal of ['SIGINT', 'SIGTERM'] as const) process.on(signal, () => this.quit())
    const browserStart = this.#startBrowser()
    // Without a screen the program can prepare its data while Chromium starts. With one, it must know the displays.
    if (!isHeadless) await browserStart
    if (this.#hasEnded()) return
    this.#life = 'running'
    setReady()
    this.emit('will-finish-launching')
    this.emit('ready', newEvent(), {})
  }

  async #startBrowser(): Promise<void> {
    try {
      const devtools = await startBrowser(path.join(this.getPath('sessionData'), 'chromium'))
      void devtools.ended.then(() => this.#endWithBrowser(devtools.process))
      await interceptRequests()
      if (!isHeadless) system.displays = await readDisplays()
    } catch (error) {
      if (this.#hasEnded()) return
      console.error('The windows of the program need Chromium, and it could not start:', error)
      this.exit(1)
    }
  }

  /** Electron and its Chromium are one process: neither goes on without the other. */
  #endWithBrowser({ exitCode, signalCode }: ChildProcess): void {
    if (this.#hasEnded()) return
    if (exitCode === 0) {
      setImmediate(() => this.quit()) // The user may have closed the last window, which the program hears of first.
      return
    }
    console.error(`Chromium has ended by ${signalCode ?? `code ${exitCode}`}, and the program with it.`)
    this.exit(1)
  }

  #hasEnded(): boolean {
    return this.#life === 'ended'
  }

  onAllWindowsClosed(): void {
    if (this.#life === 'quitting') this.#finishQuit()
    else if (this.#life === 'running' && !this.emit('window-all-closed')) this.quit()
  }

  keepRunning(): void {
    if (this.#life === 'quitting') this.#life = 'running'
  }

  #finishQuit(): void {
    const event = newEvent()
    this.emit('will-quit', event)
    if (event.defaultPrevented) this.keepRunning()
    else this.exit()
  }

  #usualPath(name: PathName): string {
    const home = os.homedir()
    switch (name) {
      case 'home':
        return home
      case 'appData':
        return process.env.XDG_CONFIG_HOME ?? path.join(home, '.config')
      case 'userData':
        return path.resolve(switchValue('user-data-dir') ?? path.join(this.getPath('appData'), this.name))
      case 'sessionData':
        return this.getPath('userData')
      case 'logs':
        return path.join(this.getPath('userData'), 'logs')
      case 'temp':
        return os.tmpdir()
      case 'exe':
        return process.execPath
      default:
        return path.join(home, name.charAt(0).toUpperCase() + name.slice(1))
    }
  }
}

export const app = new App() satisfies Members<
  Electron.App,
  | 'isPackaged'
  | 'name'
  | 'getVersion'
  | 'getPath'
  | 'setPath'
  | 'setAppUserModelId'
  | 'isReady'
  | 'whenReady'
  | 'requestSingleInstanceLock'
  | 'releaseSingleInstanceLock'
  | 'quit'
  | 'exit'
>

windowChanges.on('all-closed', () => app.onAllWindowsClosed())
windowChanges.on('close-refused', () => app.keepRunning())
windowChanges.on('created', (window) => app.emit('browser-window-created', newEvent(), window))
windowChanges.on('focus', (window) => app.emit('browser-window-focus', newEvent(), window))
windowChanges.on('blur', (window) => app.emit('browser-window-blur', newEvent(), window))

/** The bundle and the sources lie at different depths. */
function findProject(folder: string): string {
  const parent = path.dirname(folder)
  return folder === parent || fs.existsSync(path.join(folder, 'package.json')) ? folder : findProject(parent)
}
