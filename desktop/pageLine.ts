// What the main process tells one page, in order. Chromium takes a long text from its pipe slowly, and one of 100 MB not
// at all: such a message goes into a file, which the page reads.

import fs from 'node:fs'
import path from 'node:path'
import { handoverFolder, type PageTarget } from './browser'
import { decode, type Encoded, encode } from './codec'
import { type FromPage, PAGE_END, type ToPage } from './pageMessages'

/** Where both ways take the same time. */
const LONGEST_IN_PIPE = 100_000

let lastFile = 0

export class PageLine {
  readonly #target: PageTarget
  #last: Promise<unknown> = Promise.resolve()

  constructor(target: PageTarget) {
    this.#target = target
  }

  /** The values are taken as they are now. Lost when no document is there to hear it. */
  tell(message: ToPage): void {
    const encoded = encode(message)
    const length = encoded.bytes.reduce((sum, { byteLength }) => sum + byteLength, encoded.text.length)
    const send = length > LONGEST_IN_PIPE ? this.#sendByFile(encoded) : this.#sendByPipe(encoded)
    this.#last = this.#last.then(send).catch(() => {})
  }

  #sendByPipe({ text, bytes }: Encoded): () => void {
    const base64 = Buffer.concat(bytes).toString('base64')
    const expression = `window.${PAGE_END}?.hear(${JSON.stringify(text)}, '${base64}')`
    return () => void this.#target.send('Runtime.evaluate', { expression }).catch(() => {})
  }

  /** Later messages wait until the page has read the file. */
  #sendByFile({ text, bytes }: Encoded): () => Promise<void> {
    const file = path.join(handoverFolder(), String(++lastFile))
    const descriptor = fs.openSync(file, 'w', 0o600)
    for (const part of [`${text}\n`, ...bytes]) fs.writeFileSync(descriptor, part)
    fs.closeSync(descriptor)
    return async () => {
      try {
        const inbox = await this.#evaluate(`window.${PAGE_END}?.inbox`)
        await this.#target.send('DOM.setFileInputFiles', { objectId: inbox.objectId, files: [file] })
        await this.#evaluate(`window.${PAGE_END}?.readInbox()`)
      } finally {
        fs.rmSync(file)
      }
    }
  }

  async #evaluate(expression: string): Promise<{ objectId?: string }> {
    const answer = await this.#target.send<{ result: { objectId?: string } }>('Runtime.evaluate', {
      expression,
      awaitPromise: true,
    })
    return answer.result
  }
}

/** The page's messages are short: they come over the pipe, bytes as a second line. */
export function readFromPage(payload: string): FromPage {
  const [text = '', base64 = ''] = payload.split('\n')
  return decode(text, new Uint8Array(Buffer.from(base64, 'base64'))) as FromPage
}
