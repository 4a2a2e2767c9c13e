// A suggested wording in the place of the quoted words. Each line stays in its own paragraph or table cell, and what the
// wording leaves as it was isn't touched: a defined term stays bold, a footnote stays at its word.

import { diffChars } from '../../shared/base/diffChars'
import { TAB } from '../documents/docxPieces'
import { canReplace, type Stretch } from '../documents/docxRuns'
import { NUMBER } from './contractText'
import { type Quotation, withoutBlanks } from './originalContract'

export type Change = { stretch: Stretch; text: string }

/**
 * Null when the wording can't take the place of the words: it has fewer lines, joins two columns, or changes what Word
 * keeps itself, such as a number or a field. Neither may a paragraph lose all its words, since its number would stay.
 */
export function findChanges(quotations: Quotation[], wording: string): Change[] | null {
  const written = wording.trim().split(/\s*\n\s*/)
  // A model may write the cells of a row side by side.
  const cells = wording.trim().split(/\s+/)
  const lines = written.length === 1 && cells.length === quotations.length ? cells : written
  if (!quotations.length || lines.length < quotations.length) return null
  // What has no counterpart goes on in the last line.
  const texts = [...lines.splice(0, quotations.length - 1), lines.join('\n')]
  const changes = quotations.map((quotation, index) => findLineChanges(quotation, texts[index] ?? ''))
  return changes.includes(null) ? null : changes.flatMap((change) => change ?? [])
}

function findLineChanges({ text, stretch, number }: Quotation, wording: string): Change[] | null {
  if (withoutBlanks(wording) === withoutBlanks(text)) return []
  const { pieces, start, end } = stretch
  const written = pieces.map((piece) => piece.text).join('')
  if (!wording && !withoutBlanks(written.slice(0, start) + written.slice(end))) return null
  const words = start < end ? dropNumber(wording, number) : null
  if (words === null) return null
  const changes = compareWordings(written.slice(start, end), words).map((change) =>
    leaveTabs(written, { text: change.text, start: start + change.start, end: start + change.end }),
  )
  const isPossible = changes.every(
    (change) => !written.slice(change.start, change.end).includes(TAB) && canReplace({ ...change, pieces }),
  )
  return isPossible
    ? changes.map(({ text: added, ...place }) => ({ stretch: { ...place, pieces }, text: added }))
    : null
}

/** Without the number that Word sets. A wording may leave it out. Null when it changes it. */
function dropNumber(wording: string, number: string): string | null {
  const words = withoutBlanks(wording)
  if (words.startsWith(number)) return wording.replace(new RegExp(`^(?:\\s*\\S){${number.length}}`), '')
  const [count = number] = /[\d一二三四五六七八九十百]+/.exec(number) ?? []
  const isLeftOut = !NUMBER.test(wording) && !words.startsWith(count) && !words.includes(number)
  return isLeftOut && NUMBER.test(`${number} `) ? wording : null
}

/** The columns stay apart: a change at the edge of one ends before the tab. */
function leaveTabs(written: string, { start, end, text }: TextChange): TextChange {
  const words = written.slice(start, end)
  if (!words.includes(TAB)) return { start, end, text }
  const last = start + words.trimEnd().length
  return { start: Math.min(last, end - words.trimStart().length), end: last, text: text.trim() }
}

/** Less that is the same is written anew with what is around it: many small changes can't be read. */
const MIN_KEPT_LENGTH = 6
/** Numbers and foreign words change as a whole: 30 and not the 3 of it. */
const NUMERAL = '(?:[\\w%％‰〇零一二三四五六七八九十百千万亿壹贰叁肆伍陆柒捌玖拾佰仟分之]|(?<=\\d)[.,，](?=\\d))'
const ENDS_IN_NUMERAL = new RegExp(`${NUMERAL}[.,，]?$`)
const BEGINS_WITH_NUMERAL = new RegExp(`^[.,，]?${NUMERAL}`)
const FIRST_NUMERAL = new RegExp(`^(?:[.,，](?=\\d))?${NUMERAL}*`)
const LAST_NUMERAL = new RegExp(`(?<!${NUMERAL})${NUMERAL}*(?:(?<=\\d)[.,，])?$`)

type TextChange = { start: number; end: number; text: string }

/** What turns one text into the other, but for blanks. */
function compareWordings(before: string, after: string): TextChange[] {
  const [from, to] = [findWords(before), findWords(after)]
  const changes: TextChange[] = []
  // Where the last kept stretch has ended in both.
  let [start, written] = [0, 0]
  const change = (end: number, writtenEnd: number) => {
    if (end > start || writtenEnd > written) changes.push({ start, end, text: after.slice(written, writtenEnd) })
  }
  let [i, j] = [0, 0]
  const runs = diffChars(withoutBlanks(before), withoutBlanks(after))
  for (const [index, { type, text }] of runs.entries()) {
    // Between two kept runs something may have gone and something come.
    const isCutBefore = runs.slice(Math.max(index - 2, 0), index).some((run) => ENDS_IN_NUMERAL.test(run.text))
    const isCutBehind = runs.slice(index + 1, index + 3).some((run) => BEGINS_WITH_NUMERAL.test(run.text))
    const first = isCutBefore ? measure(FIRST_NUMERAL, text) : 0
    const last = text.length - 1 - (isCutBehind ? measure(LAST_NUMERAL, text) : 0)
    if (type === 'same' && last - first >= MIN_KEPT_LENGTH - 1) {
      change(from(i + first), to(j + first))
      start = from(i + last) + 1
      written = to(j + last) + 1
    }
    if (type !== 'add') i += text.length
    if (type !== 'del') j += text.length
  }
  change(before.length, after.length)
  return changes
}

/** Tells where in the text its nth character stands, blanks not counted. */
function findWords(text: string): (count: number) => number {
  const places = Array.from(text.matchAll(/\S/g), ({ index }) => index)
  return (count) => places[count] ?? text.length
}

function measure(pattern: RegExp, text: string): number {
  return pattern.exec(text)?.[0].length ?? 0
}
