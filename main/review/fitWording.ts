// A suggested wording among the words around its place. Models quote a few words and write their whole sentence anew, or quote
// a whole clause and leave out its number.

import { escapeForPattern } from '../privacy/anyWord'
import { findLineNumber, NUMBER } from './contractText'

const LAST_SIGN = /[，。；：、]$/

/** What to write between the two places of the text, so that nothing stands there twice and no number or sign is lost. Empty
 *  when the wording says only what stands around them. */
export function fitWording(suggestion: string, text: string, start: number, end: number): string {
  const [before, quoted] = [text.slice(0, start), text.slice(start, end)]
  const [behind = ''] = text.slice(end).split('\n', 1)
  const heads = Array.from(before.matchAll(/(?<![^，。；：\s])[^，。；：\s]/g), ({ index }) => before.slice(index))
  const tails = Array.from(behind.matchAll(/(?<=[^，。；：])(?=[，。；：]|$)/g), ({ index }) => behind.slice(0, index))
  const anyOf = (phrases: string[]) =>
    phrases
      .filter(({ length }) => length <= suggestion.length)
      .map(toPattern)
      .join('|')
  const wording = dropTitle(suggestion, before)
    .replace(LAST_SIGN, '')
    .replace(new RegExp(`^(?:${anyOf(heads)})`), '')
    .replace(new RegExp(`(?:${anyOf(tails)})$`), '')
    .replace(LAST_SIGN, '')
  if (!wording) return ''
  const [sign = ''] = LAST_SIGN.exec(quoted) ?? (behind ? [] : (LAST_SIGN.exec(suggestion) ?? []))
  return (/[^\n]$/.test(before) ? wording : keepNumbers(wording, quoted + behind)) + sign
}

/** The title above the words stays, also where the suggestion has another one. */
function dropTitle(suggestion: string, before: string): string {
  const [title = '', ...behind] = before.split('\n')
  const number = behind.length ? findLineNumber(title) : ''
  return number ? suggestion.replace(new RegExp(`^${toPattern(number)}[^，。；：\n]*[：\n]\\s*`), '') : suggestion
}

/** A title may stand in the same line as its clause. */
function toPattern(words: string): string {
  return escapeForPattern(words).replace(/\s+/g, '[\\s：]*')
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
