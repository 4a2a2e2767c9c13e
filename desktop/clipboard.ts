// The clipboard is that of Chromium, so that what the program copies can be pasted in a page, and the other way round.

import { setTimeout as wait } from 'node:timers/promises'
import type { Members } from './electronTypes'
import { focusedWindow, openWindows } from './openWindows'

/** Chromium lets only a page reach its clipboard. While none answers, the last known text stands. */
let lastText = ''

/** A page that has crashed never answers. */
const PAGE_ANSWER_MS = 3000

export const clipboard = {
  async readText() {
    const text = await evaluate('navigator.clipboard.readText()')
    if (typeof text === 'string') lastText = text
    return lastText
  },
  async writeText(text) {
    lastText = text
    await evaluate(`navigator.clipboard.writeText(${JSON.stringify(text)})`)
  },
} satisfies Members<Electron.Clipboard, 'readText' | 'writeText'>

async function evaluate(expression: string): Promise<unknown> {
  const window = focusedWindow() ?? openWindows()[0]
  const answer = window?.webContents.executeJavaScript(expression).catch(() => undefined)
  return Promise.race([answer, wait(PAGE_ANSWER_MS, undefined, { ref: false })])
}
