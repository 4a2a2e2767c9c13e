// The page's line to the main process.

import { decode, encode } from '../codec'
import { type FromPage, PAGE_END, type ToPage } from '../pageMessages'

type Listener = (message: ToPage) => void
type Question = { kind: 'invoke'; channel: string; args: unknown[] } | { kind: 'filePaths' }

const LINE_END = 10

const waiting = new Map<number, { resolve(result: unknown): void; reject(error: Error): void }>()
const listeners: Listener[] = []
/** Not from 0: a late answer to the document that stood here before must find nobody waiting for it. */
let lastId = Math.floor(Math.random() * 2 ** 50)

const globals = window as unknown as Record<string, unknown>
const tellMain = globals[PAGE_END] as (text: string) => void

/** What the main process reaches of the page. */
const pageEnd = {
  hear: (text: string, base64: string) => receive(decode(text, Uint8Array.fromBase64(base64)) as ToPage),
  /** Takes the file of a message that is too long for `hear`. */
  inbox: Object.assign(document.createElement('input'), { type: 'file' }),
  readInbox,
  /** Files whose paths the main process is to find. */
  files: [] as File[],
}

/** Called in every frame, since each gets the way out. Only the window's own document keeps it. */
export function takeLine(): void {
  delete globals[PAGE_END]
  if (window === window.top) Object.defineProperty(window, PAGE_END, { value: pageEnd })
}

export function send(message: FromPage): void {
  const { text, bytes } = encode(message)
  tellMain(bytes.length ? `${text}\n${join(bytes).toBase64()}` : text)
}

export function ask(question: Question): Promise<unknown> {
  const id = ++lastId
  return new Promise((resolve, reject) => {
    send({ ...question, id })
    waiting.set(id, { resolve, reject })
  })
}

export function listen(listener: Listener): void {
  listeners.push(listener)
}

/** Puts the files where the main process can ask Chromium about them. */
export function offerFiles(files: File[]): void {
  pageEnd.files = files
}

/** A line of text, then its bytes. */
async function readInbox(): Promise<void> {
  const file = pageEnd.inbox.files?.[0]
  if (!file) return // It was meant for the document before this one.
  const content = new Uint8Array(await file.arrayBuffer())
  const end = content.indexOf(LINE_END)
  const text = new TextDecoder().decode(content.subarray(0, end))
  receive(decode(text, content.subarray(end + 1)) as ToPage)
}

function receive(message: ToPage): void {
  if (message.kind === 'reply') waiting.get(message.id)?.resolve(message.result)
  else if (message.kind === 'failure') waiting.get(message.id)?.reject(new Error(message.message))
  else for (const listener of listeners) listener(message)
  if ('id' in message) waiting.delete(message.id)
}

function join(parts: Uint8Array[]): Uint8Array {
  const whole = new Uint8Array(parts.reduce((sum, { length }) => sum + length, 0))
  let start = 0
  for (const part of parts) {
    whole.set(part, start)
    start += part.length
  }
  return whole
}
