// The difference of two wordings as a person would mark it: words and clauses change, not single letters.

import { type DiffRun, diffChars } from './diffChars'

/** Less that is the same is written anew with what is around it: many small changes can't be read. */
const MIN_KEPT_LENGTH = 6
/** Numbers and foreign words change as a whole: 30 and not the 3 of it. */
const NUMERAL = '(?:[\\w%％‰〇零一二三四五六七八九十百千万亿壹贰叁肆伍陆柒捌玖拾佰仟分之]|(?<=\\d)[.,，](?=\\d))'
const ENDS_IN_NUMERAL = new RegExp(`${NUMERAL}[.,，]?$`)
const BEGINS_WITH_NUMERAL = new RegExp(`^[.,，]?${NUMERAL}`)
const FIRST_NUMERAL = new RegExp(`^(?:[.,，](?=\\d))?${NUMERAL}*`)
const LAST_NUMERAL = new RegExp(`(?<!${NUMERAL})${NUMERAL}*(?:(?<=\\d)[.,，])?$`)

export type TextChange = { start: number; end: number; text: string }

/** What turns one text into the other, but for blanks. */
export function compareWordings(before: string, after: string): TextChange[] {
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

export function withoutBlanks(text: string): string {
  return text.replace(/\s/g, '')
}

/** The same, as runs to be shown. */
export function diffWordings(before: string, after: string): DiffRun[] {
  if (before === after) return diffChars(before, after)
  const runs: DiffRun[] = []
  let place = 0
  for (const { start, end, text } of compareWordings(before, after)) {
    runs.push(
      { type: 'same', text: before.slice(place, start) },
      { type: 'del', text: before.slice(start, end) },
      { type: 'add', text },
    )
    place = end
  }
  runs.push({ type: 'same', text: before.slice(place) })
  return runs.filter(({ text }) => text)
}
