// Starts the program as a user does and works with it from outside: its pages through the debugging port, the desktop
// around it through the stand-in's door (desktop/README.md).

import { type ChildProcess, spawn } from 'node:child_process'
import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { createInterface } from 'node:readline'
import { setTimeout as wait } from 'node:timers/promises'
import { type Browser, chromium, type Page } from 'playwright-core'
import { onTestFailed, onTestFinished } from 'vitest'

const project = path.resolve(import.meta.dirname, '..')
const KESTRANE = path.join(project, 'out/standin/main.cjs')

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

type Options = {
  /** A new temporary folder when left out. */
  userDataDir?: string
  databasePath?: string
  /** Runs the program as an installed one whose resources lie there. */
  resources?: string
  env?: Record<string, string>
  args?: string[]
  /** The bundle of another main process. */
  main?: string
}

/** Goes when the test is done. */
export function makeTemporaryFolder(): string {
  const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'kestrane-e2e-'))
  onTestFinished(() => removeFolder(folder))
  return folder
}

/** The Chromium of a killed program still writes for a moment, and so brings the folder back. */
async function removeFolder(folder: string): Promise<void> {
  await until(`${folder} to go`, async () => {
    await fs.promises.rm(folder, { recursive: true, force: true }).catch(() => {})
    await wait(100)
    return !fs.existsSync(folder)
  })
}

export class Program {
  /** All that the desktop has told so far. */
  readonly events: DesktopEvent[] = []
  /** All other lines that the program has written. */
  readonly output: string[] = []
  readonly userDataDir: string
  readonly process: ChildProcess
  readonly exited: Promise<number | null>
  #lastId = 0
  #browser: Promise<Browser> | null = null
  readonly #answers = new Map<unknown, (answer: Record<string, unknown>) => void>()
  readonly #debuggingAddress: Promise<string>

  constructor(options: Options) {
    this.userDataDir = options.userDataDir ?? makeTemporaryFolder()
    const args = [
      options.main ?? KESTRANE,
      `--user-data-dir=${this.userDataDir}`,
      '--remote-debugging-port=0',
      '--control',
      ...(options.resources ? [`--resources=${options.resources}`] : []),
      ...(options.args ?? []),
    ]
    const database = options.databasePath && { KESTRANE_DB_PATH: options.databasePath }
    // Without a display the windows don't disturb the developer.
    const env = { ...process.env, DISPLAY: '', ...database, ...options.env }
    this.process = spawn(process.execPath, args, { env })
    // Not at its exit: its last lines may come after that.
    this.exited = new Promise((resolve) => this.process.once('close', resolve))
    onTestFinished(() => this.kill())
    // The reason is often told there, a wrong command through the door among others.
    onTestFailed(() => console.error(this.output.join('\n')))
    this.#debuggingAddress = new Promise((resolve) => {
      this.#readLines('stdout', (line) => this.#takeLine(line))
      this.#readLines('stderr', (line) => {
        const address = /^DevTools listening on (\S+)/.exec(line)?.[1]
        if (address) resolve(address)
        else this.output.push(line)
      })
    })
  }

  /** Acts as the user or the system, or answers the next dialog. */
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

  /** Waits for an event that was not taken before. */
  async take(name: string): Promise<DesktopEvent> {
    const index = await until(`the event ${name}`, () => {
      const found = this.events.findIndex(({ event }) => event === name)
      return found < 0 ? undefined : { found }
    })
    return this.events.splice(index.found, 1)[0] as DesktopEvent
  }

  /** The loaded page of the window with this number; windows count from 1. */
  async page(windowId = 1): Promise<Page> {
    this.#browser ??= this.#debuggingAddress.then((address) => chromium.connectOverCDP(address))
    const browser = await this.#browser
    const page = await until(`the page of window ${windowId}`, async () => {
      const window = (await this.state()).windows.find(({ id }) => id === windowId)
      for (const page of browser.contexts().flatMap((context) => context.pages())) {
        const isLoaded = page.url() !== 'about:blank'
        if (isLoaded && window?.targetId === (await targetOf(page))) return page
      }
    })
    await page.waitForLoadState()
    return page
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

export function startProgram(options: Options = {}): Program {
  return new Program(options)
}

/** Asks again and again until there is an answer. */
export async function until<Answer>(
  what: string,
  ask: () => Answer | undefined | Promise<Answer | undefined>,
  timeoutMs = 15_000,
): Promise<Answer> {
  const deadline = Date.now() + timeoutMs
  while (Date.now() < deadline) {
    const answer = await ask()
    if (answer) return answer
    await wait(20)
  }
  throw new Error(`Waited in vain for ${what}`)
}

async function targetOf(page: Page): Promise<string> {
  const session = await page.context().newCDPSession(page)
  const { targetInfo } = await session.send('Target.getTargetInfo')
  await session.detach()
  return targetInfo.targetId
}
