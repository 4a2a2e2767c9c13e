// The clipboard is that of Chromium, so that what the program copies can be pasted in a page, and the other way round.

import type { Members } from './electronTypes'
import { focusedWindow, openWindows } from './openWindows'

/** Chromium lets only a page reach its clipboard; without one the text stays here. */
let textWithoutPage = ''

export const clipboard = {
  async readText() {
    const text = await evaluate('navigator.clipboard.readText()')
    return typeof text === 'string' ? text : textWithoutPage
  },
  async writeText(text) {
    textWithoutPage = text
    await evaluate(`navigator.clipboard.writeText(${JSON.stringify(text)})`)
  },
} satisfies Members<Electron.Clipboard, 'readText' | 'writeText'>

async function evaluate(expression: string): Promise<unknown> {
  const window = focusedWindow() ?? openWindows()[0]
  return window?.webContents.executeJavaScript(expression).catch(() => undefined)
}
