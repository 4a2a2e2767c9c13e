// A client of the DevTools protocol over two pipes of a Chromium that this process starts. When this process dies, even
// by signal 9, the pipes close and Chromium ends by itself. When Chromium closes them, it is ended here.

import { type ChildProcess, spawn } from 'node:child_process'
import { EventEmitter } from 'node:events'
import type { Readable, Writable } from 'node:stream'

export type Parameters = Record<string, unknown>
type Message = {
  id?: number
  method?: string
  params?: Parameters
  result?: unknown
  error?: { message: string }
  sessionId?: string
}
type Waiting = { method: string; sessionId?: string; resolve(result: unknown): void; reject(error: Error): void }

const LAST_WORDS_LENGTH = 2000

/** A longer message would make Chromium close its pipes. */
const LONGEST_MESSAGE = 100 * 2 ** 20

/** Chromium still writes what the pages have stored. */
const END_GRACE_MS = 3000

export class DevTools {
  readonly process: ChildProcess
  readonly ended: Promise<void>
  readonly #events = new EventEmitter().setMaxListeners(0)
  readonly #waiting = new Map<number, Waiting>()
  #lastId = 0
  #lastWords = ''
  #hasEnded = false

  constructor(program: string, args: string[]) {
    this.process = spawn(program, ['--remote-debugging-pipe', ...args], {
      stdio: ['ignore', 'ignore', 'pipe', 'pipe', 'pipe'],
      // Control+C in a terminal is meant for the program, which closes its windows first.
      detached: true,
      // On Linux Chromium asks this variable alone for its language.
      env: { ...process.env, LANGUAGE: 'zh_CN' },
    })
    this.ended = new Promise((resolve) => {
      this.process.once('close', () => resolve())
      this.process.once('error', (error) => {
        this.#lastWords = error.message
        resolve()
      })
    })
    void this.ended.then(() => this.#finish())
    this.#input.on('error', () => {}) // The pipe has closed, as told below.
    const output = this.process.stdio[4] as Readable
    output.once('close', () => {
      this.#finish()
      setTimeout(() => this.process.kill('SIGKILL'), END_GRACE_MS).unref()
    })
    this.#read(output)
    process.once('exit', () => this.process.kill('SIGKILL'))
    this.process.stderr?.on('data', (output) => {
      this.#lastWords = `${this.#lastWords}${output}`.slice(-LAST_WORDS_LENGTH)
    })
  }

  get #input(): Writable {
    return this.process.stdio[3] as Writable
  }

  /** A command to the browser, or to one page by its session. */
  send<Result = Parameters>(method: string, params: object = {}, sessionId?: string): Promise<Result> {
    return new Promise((resolve, reject) => {
      const id = ++this.#lastId
      const message = Buffer.from(`${JSON.stringify({ id, method, params, sessionId })}\0`)
      if (this.#hasEnded) throw new Error(`${method}: Chromium has ended`)
      if (message.length > LONGEST_MESSAGE) throw new Error(`${method}: ${message.length} bytes are too many`)
      this.#waiting.set(id, { method, sessionId, resolve: resolve as Waiting['resolve'], reject })
      this.#input.write(message)
    })
  }

  on<Params = Parameters>(method: string, listener: (params: Params) => void, sessionId = ''): void {
    this.#events.on(`${sessionId} ${method}`, listener)
  }

  /** Ends all waiting for an answer, or that on one page's session. */
  refuseWaiting(reason: string, endedSession?: string): void {
    for (const [id, { method, sessionId, reject }] of this.#waiting) {
      if (endedSession && sessionId !== endedSession) continue
      this.#waiting.delete(id)
      reject(new Error(`${method}: ${reason}`))
    }
  }

  #finish(): void {
    this.#hasEnded = true
    this.refuseWaiting(`Chromium has ended. Its last output:\n${this.#lastWords}`)
  }

  #read(output: Readable): void {
    let parts: Buffer[] = []
    output.on('data', (chunk: Buffer) => {
      let rest = chunk
      for (let end = rest.indexOf(0); end >= 0; end = rest.indexOf(0)) {
        parts.push(rest.subarray(0, end))
        rest = rest.subarray(end + 1)
        const text = Buffer.concat(parts).toString()
        parts = []
        this.#receive(JSON.parse(text))
      }
      if (rest.length) parts.push(rest)
    })
  }

  #receive({ id, method, params, result, error, sessionId }: Message): void {
    if (id === undefined) {
      this.#events.emit(`${sessionId ?? ''} ${method}`, params)
      return
    }
    const waiting = this.#waiting.get(id)
    this.#waiting.delete(id)
    if (error) waiting?.reject(new Error(`${waiting.method}: ${error.message}`))
    else waiting?.resolve(result)
  }
}
