// The page's line to the main process.

import { makeCodec } from '../codec'
import { type FromPage, PAGE_END, type ToPage } from '../pageMessages'

type Listener = (message: ToPage) => void
type Question = { kind: 'invoke'; channel: string; args: unknown[] } | { kind: 'filePaths' }
type PageEnd = ((text: string) => void) & { files: File[] }

const { encode, decode } = makeCodec({
  encode: (bytes) => bytes.toBase64(),
  decode: (text) => Uint8Array.fromBase64(text),
})

const waiting = new Map<number, { resolve(result: unknown): void; reject(error: Error): void }>()
const listeners: Listener[] = []
let lastId = 0

const globals = window as unknown as Record<string, unknown>
const tellMain = globals[PAGE_END] as (text: string) => void

/** Called in every frame, since each gets the way out. Only the window's own document keeps it. */
export function takeLine(): void {
  delete globals[PAGE_END]
  if (window !== window.top) return
  const pageEnd: PageEnd = Object.assign((text: string) => receive(decode(text) as ToPage), { files: [] })
  Object.defineProperty(window, PAGE_END, { value: pageEnd })
}

export function send(message: FromPage): void {
  tellMain(encode(message))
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
  const pageEnd = globals[PAGE_END] as PageEnd
  pageEnd.files = files
}

function receive(message: ToPage): void {
  if (message.kind === 'reply') waiting.get(message.id)?.resolve(message.result)
  else if (message.kind === 'failure') waiting.get(message.id)?.reject(new Error(message.message))
  else for (const listener of listeners) listener(message)
  if ('id' in message) waiting.delete(message.id)
}
