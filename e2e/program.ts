// Starts the program as a user does and works with it from outside: its pages through the debugging port, the desktop
// around it through the stand-in's door (desktop/README.md). README.md shows how a test is written.

import { type ChildProcess, spawn } from 'node:child_process'
import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { createInterface } from 'node:readline'
import { setTimeout as wait } from 'node:timers/promises'
import { type Browser, chromium, type Page } from 'playwright-core'
import { onTestFailed, onTestFinished, test as plainTest } from 'vitest'
import type { Bridge } from '../shared/operations'

declare const kestrane: Bridge

const project = path.resolve(import.meta.dirname, '..')
const KESTRANE = path.join(project, 'out/standin/main.cjs')

/** On a machine with much else to do, a start alone may take half of it. */
const PATIENCE_MS = 60_000

/** The first window of a shared program stays, so that the program does. */
const HOME_WINDOW = 1

export type DesktopEvent = { event: string; [detail: string]: unknown }
export type WindowState = {
  id: number
  bounds: { x: number; y: number; width: number; height: number }
  focused: boolean
  url: string
  targetId: string
  minimized: boolean
  maximized: boolean
  fullScreen: boolean
}
export type DesktopState = { windows: WindowState[]; menu: unknown[]; clipboard: string }

export type StartOptions = {
  /** A new temporary folder when left out. The database lies there too. */
  userDataDir?: string
  /** A prepared database, of which the program gets a copy. */
  database?: string
  /** Runs the program as an installed one whose resources lie there. */
  resources?: string
  env?: Record<string, string>
  args?: string[]
  /** The bundle of another main process. */
  main?: string
}

/**
 * The tests of a file share one `program`, which starts with the first that asks for it. After each test all windows but
 * the first are closed; the data stays. `test.override('options', { … })` at the top of a file starts it in another way.
 */
export const test = plainTest
  .extend('options', { scope: 'file' }, {} as StartOptions)
  .extend('running', { scope: 'file' }, async ({ options }, { onCleanup }) => {
    const folder = makeFolder()
    const program = new Program({ userDataDir: folder, ...options })
    onCleanup(async () => {
      await program.kill()
      await removeFolder(folder)
    })
    return program
  })
  .extend('program', async ({ running, onTestFailed }, { onCleanup }) => {
    onTestFailed(() => running.printOutput())
    onCleanup(() => running.tidyUp())
    return running
  })

/** A program of the test's own, for tests of its start, its lock and its end. */
export function startProgram(options: StartOptions = {}): Program {
  const program = new Program({ ...options, userDataDir: options.userDataDir ?? makeTemporaryFolder() })
  onTestFinished(() => program.kill())
  onTestFailed(() => program.printOutput())
  return program
}

/** Goes when the test is done. */
export function makeTemporaryFolder(): string {
  const folder = makeFolder()
  onTestFinished(() => removeFolder(folder))
  return folder
}

export class Program {
  /** All that the desktop has told so far, in this test. */
  readonly events: DesktopEvent[] = []
  /** All other lines that the program has written. */
  readonly output: string[] = []
  readonly userDataDir: string
  readonly process: ChildProcess
  readonly exited: Promise<number | null>
  #lastId = 0
  #lastOpened: Promise<unknown> = Promise.resolve()
  #browser: Promise<Browser> | null = null
  readonly #answers = new Map<unknown, (answer: Record<string, unknown>) => void>()
  readonly #debuggingAddress: Promise<string>

  constructor(options: StartOptions & { userDataDir: string }) {
    this.userDataDir = options.userDataDir
    const databasePath = path.join(this.userDataDir, 'kestrane.db')
    if (options.database) fs.copyFileSync(options.database, databasePath)
    const args = [
      options.main ?? KESTRANE,
      `--user-data-dir=${this.userDataDir}`,
      '--remote-debugging-port=0',
      '--control',
      ...(options.resources ? [`--resources=${options.resources}`] : []),
      ...(options.args ?? []),
    ]
    // An installed program finds the place by itself.
    const database = options.resources ? {} : { KESTRANE_DB_PATH: databasePath }
    // Without a display the windows don't disturb the developer.
    // The account's file lies in the home folder.
    const home = { HOME: this.userDataDir, USERPROFILE: this.userDataDir }
    const env = { ...process.env, DISPLAY: '', ...home, ...database, ...options.env }
    this.process = spawn(process.execPath, args, { env })
    // Not at its exit: its last lines may come after that.
    this.exited = new Promise((resolve) => this.process.once('close', resolve))
    this.#debuggingAddress = new Promise((resolve) => {
      this.#readLines('stdout', (line) => this.#takeLine(line))
      this.#readLines('stderr', (line) => {
        const address = /^DevTools listening on (\S+)/.exec(line)?.[1]
        if (address) resolve(address)
        else this.output.push(line)
      })
    })
  }

  /** A new window on this route. */
  async open(route = '/'): Promise<Page> {
    // One after another, to know whose it is.
    const opened = this.#lastOpened.then(async () => {
      await this.ask(() => kestrane.openWindow())
      return (await this.state()).windows.at(-1)?.id
    })
    this.#lastOpened = opened
    const page = await this.#findPage(await opened)
    // While it loads, so that nothing else is drawn first.
    if (route !== '/') await page.evaluate(`location.replace(${JSON.stringify(`#${route}`)})`)
    await page.waitForLoadState()
    return page
  }

  /** Runs the function in a page of the program, where it finds `kestrane`. Only its text travels, and the argument. */
  async ask<Result, Argument = undefined>(
    run: (argument: Argument) => Result | Promise<Result>,
    argument?: Argument,
  ): Promise<Result> {
    const page = await this.page()
    return (await page.evaluate(run as never, argument)) as Result
  }

  /** The loaded page of the window with this number; windows count from 1. */
  async page(windowId = HOME_WINDOW): Promise<Page> {
    const page = await this.#findPage(windowId)
    await page.waitForLoadState()
    return page
  }

  async #findPage(windowId: number | undefined): Promise<Page> {
    this.#browser ??= this.#debuggingAddress.then((address) => chromium.connectOverCDP(address))
    const browser = await this.#browser
    const page = await until(`the page of window ${windowId}`, async () => {
      const window = (await this.state()).windows.find(({ id }) => id === windowId)
      for (const page of browser.contexts().flatMap((context) => context.pages())) {
        const isLoaded = page.url() !== 'about:blank'
        if (isLoaded && window?.targetId === (await targetOf(page))) return page
      }
    })
    page.setDefaultTimeout(PATIENCE_MS)
    return page
  }

  /** The user chooses these files in the next dialog for files to open. */
  answerOpenDialog(...filePaths: string[]): void {
    this.control({ answer: 'showOpenDialog', value: { canceled: false, filePaths } })
  }

  /** The user saves to this file in the next dialog for it. */
  answerSaveDialog(filePath: string): void {
    this.control({ answer: 'showSaveDialog', value: { canceled: false, filePath } })
  }

  /** The user presses this button of the next message box, counted from 0. */
  answerMessageBox(button: number): void {
    this.control({ answer: 'showMessageBox', value: { response: button } })
  }

  /** Acts as the user or the system. */
  control(command: object): void {
    this.process.stdin?.write(`${JSON.stringify(command)}\n`)
  }

  async state(): Promise<DesktopState> {
    const id = ++this.#lastId
    const answer = new Promise<Record<string, unknown>>((resolve) => this.#answers.set(id, resolve))
    this.control({ do: 'state', id })
    const ended = this.exited.then((code) => Promise.reject(new Error(`The program has ended with code ${code}`)))
    return (await Promise.race([answer, ended])).state as DesktopState
  }

  /** Waits for something that the desktop tells, a `notification` for example, and that was not taken before. */
  async take(name: string): Promise<DesktopEvent> {
    const index = await until(`the event ${name}`, () => {
      const found = this.events.findIndex(({ event }) => event === name)
      return found < 0 ? undefined : { found }
    })
    return this.events.splice(index.found, 1)[0] as DesktopEvent
  }

  /** As the user does it. Answers with the exit code. */
  async quit(): Promise<number | null> {
    this.control({ do: 'quit' })
    return this.exited
  }

  /** By signal 9, at any moment. */
  async kill(): Promise<void> {
    this.process.kill('SIGKILL')
    await this.exited
  }

  /** For the next test: no window but the first, nothing told, no answer in wait, and the pages' settings forgotten. */
  async tidyUp(): Promise<void> {
    for (const { id } of (await this.state()).windows) {
      if (id !== HOME_WINDOW) this.control({ do: 'close', window: id })
    }
    this.control({ do: 'reset' })
    await until('the windows to close', async () => (await this.state()).windows.length === 1)
    await this.ask(() => localStorage.clear())
    this.events.length = 0
    this.output.length = 0
  }

  /** The reason of a failure is often told there, a wrong command through the door among others. */
  printOutput(): void {
    console.error(this.output.join('\n'))
  }

  #readLines(stream: 'stdout' | 'stderr', take: (line: string) => void): void {
    const input = this.process[stream]
    if (input) createInterface({ input }).on('line', take)
  }

  #takeLine(line: string): void {
    if (!line.startsWith('{')) {
      this.output.push(line)
      return
    }
    const message = JSON.parse(line)
    if (message.event) this.events.push(message)
    else if (this.#answers.has(message.id)) this.#answers.get(message.id)?.(message)
    else this.output.push(line)
  }
}

/** Asks again and again until there is an answer. */
export async function until<Answer>(
  what: string,
  ask: () => Answer | undefined | Promise<Answer | undefined>,
  timeoutMs = PATIENCE_MS,
): Promise<Answer> {
  const deadline = Date.now() + timeoutMs
  while (Date.now() < deadline) {
    const answer = await ask()
    if (answer) return answer
    await wait(20)
  }
  throw new Error(`Waited in vain for ${what}`)
}

const targets = new WeakMap<Page, string>()

async function targetOf(page: Page): Promise<string> {
  const known = targets.get(page)
  if (known) return known
  const session = await page.context().newCDPSession(page)
  const { targetInfo } = await session.send('Target.getTargetInfo')
  await session.detach()
  targets.set(page, targetInfo.targetId)
  return targetInfo.targetId
}

function makeFolder(): string {
  return fs.mkdtempSync(path.join(os.tmpdir(), 'kestrane-e2e-'))
}

/** The Chromium of a killed program still writes for a moment, and so brings the folder back. */
async function removeFolder(folder: string): Promise<void> {
  await until(`${folder} to go`, async () => {
    await fs.promises.rm(folder, { recursive: true, force: true }).catch(() => {})
    await wait(100)
    return !fs.existsSync(folder)
  })
}
