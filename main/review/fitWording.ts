// A suggested wording among the words around its place. Models quote a few words and write their whole sentence anew, or quote
// a whole clause and leave out its number.

import { escapeForPattern } from '../privacy/anyWord'
import { findLineNumber, NUMBER } from './contractText'
import { findRewritten, type Stretch } from './rewrittenWords'

const LAST_SIGN = /[，。；：、]$/

/** The wording is null without a sure place. */
export type FittedWording = Stretch & { wording: string | null }

/** What to write, and in which place of the text, so that nothing stands there twice and no number or sign is lost. Empty when
 *  the suggestion says only what stands around the quotation. */
export function fitWording(suggestion: string, text: string, quotation: Stretch): FittedWording {
  const words = dropRepeated(suggestion, text, quotation)
  if (!words) return { ...quotation, wording: '' }
  const rewritten = findRewritten(words, text, quotation)
  if (!rewritten) return { ...quotation, wording: null }
  const { start, end } = rewritten
  const [before, quoted] = [text.slice(0, start), text.slice(start, end)]
  const [behind = ''] = text.slice(end).split('\n', 1)
  const isWhole = !behind && suggestion.replace(LAST_SIGN, '').endsWith(words)
  const [sign = ''] = LAST_SIGN.exec(quoted) ?? (isWhole ? LAST_SIGN.exec(suggestion) : null) ?? []
  return { start, end, wording: (/[^\n]$/.test(before) ? words : keepNumbers(words, quoted + behind)) + sign }
}

/** Without what stands right before and behind the quotation anyway. */
function dropRepeated(suggestion: string, text: string, { start, end }: Stretch): string {
  const [before, behind] = [text.slice(0, start), text.slice(end)]
  const heads = Array.from(before.matchAll(/(?<![^，。；：\s])[^，。；：\s]/g), ({ index }) => before.slice(index))
  const tails = Array.from(behind.matchAll(/(?<=[^，。；：\n])(?=[，。；：\n]|$)/g), ({ index }) =>
    behind.slice(0, index),
  )
  const anyOf = (phrases: string[]) =>
    phrases
      .filter(({ length }) => length <= suggestion.length)
      .map(toPattern)
      .join('|')
  return suggestion
    .replace(LAST_SIGN, '')
    .replace(new RegExp(`^(?:${anyOf(heads)})`), '')
    .replace(new RegExp(`(?:${anyOf(tails)})$`), '')
    .replace(LAST_SIGN, '')
}

/** A title may stand in the same line as its clause, but 保证 is no part of 保证人 below it. */
function toPattern(words: string): string {
  return escapeForPattern(words).replace(/\s+/g, (blanks) => (blanks.includes('\n') ? '[\\s：]+' : '[\\s：]*'))
}

function keepNumbers(wording: string, quoted: string): string {
  const [title = '', ...clause] = quoted.split('\n')
  const number = findLineNumber(title)
  if (number && clause.length && !/[，。；：]/.test(title)) {
    const body = wording.replace(new RegExp(`^${toPattern(title)}(?:[\\s：]+|$)`), '')
    const isTitleChanged = body === wording && wording.startsWith(number.trim())
    if (!isTitleChanged) return `${title}\n${keepNumbers(body, clause.join('\n'))}`
  }
  const lines = wording.split(/\n\s*/)
  // One line for several is a row of cells, or joins them.
  if (lines.length === 1 && clause.length) return wording
  const numbers = [title, ...clause].map(findLineNumber)
  return lines.map((line, index) => (NUMBER.test(line) ? line : (numbers[index] ?? '') + line)).join('\n')
}
