// Which words of a clause a suggestion writes anew. Models quote a few of them and rewrite the whole sentence or clause: in the
// place of the quotation alone, it would stand beside the very words that it changes.

import { findLineNumber } from './contractText'

export type Stretch = { start: number; end: number }

/** For a character that goes without having been quoted: how much it may count at least, and at most. */
const COSTS_OF_LOSS = [1, 3]
/** In characters. With less in common the wording changes no other words. */
const MIN_LIKENESS = 4
const PHRASE = /[^，。；：\s][^，。；：\n]*/g

/** The stretch around the quotation that the wording changes least. It begins and ends with a phrase. Null where other words are
 *  a little like the wording: they might go for a chance likeness, or stand there twice. */
export function findRewritten(wording: string, text: string, quotation: Stretch): Stretch | null {
  const body = Math.min(findBody(wording, text), quotation.start)
  const others = `${text.slice(body, quotation.start)}\n${text.slice(quotation.end)}`
  const isLike = Array.from(wording, (_, index) => wording.slice(index, index + MIN_LIKENESS)).some(
    (words) => words.length === MIN_LIKENESS && others.includes(words),
  )
  if (!isLike) return takeRepeated(wording, text, quotation)
  const [one, other] = COSTS_OF_LOSS.map((cost) => findLeastChanged(wording, text, quotation, { body, cost }))
  return one && one.start === other?.start && one.end === other.end ? takeRepeated(wording, text, one) : null
}

/** With the rest of its sentence where the wording has that too, be it with other numbers, and with the bracket that it closes:
 *  they would stand there twice. */
function takeRepeated(wording: string, text: string, { start, end }: Stretch): Stretch {
  const isClosed = /^[）)]/.test(text.slice(end)) && wording.split(/[）)]/).length > wording.split(/[（(]/).length
  const closedEnd = isClosed ? end + 1 : end
  const [before = ''] = /(?<![^。；\n])(?:[^，。；：\n]+[，：])+$/.exec(text.slice(0, start)) ?? []
  const [behind = ''] = /^(?:[，：][^，。；：\n]+)+(?=[。；\n]|$)/.exec(text.slice(closedEnd)) ?? []
  const written = splitPhrases(wording)
  const known = splitPhrases(text)
  // Of 许工，电话1390…；老魏，电话1380… each has his own, and something else must take the place of the quotation itself.
  const isRepeated = (rest: string, others: string[]) =>
    splitPhrases(rest).every((phrase) => others.includes(phrase) && known.indexOf(phrase) === known.lastIndexOf(phrase))
  return {
    start: before && isRepeated(before, written.slice(0, -1)) ? start - before.length : start,
    end: behind && isRepeated(behind, written.slice(1)) ? closedEnd + behind.length : closedEnd,
  }
}

function splitPhrases(text: string): string[] {
  const phrases = text.replace(/\d+/g, '0').split(/[，。；：\n]/)
  return phrases.map((phrase) => phrase.trim()).filter(Boolean)
}

/** Behind the clause's title. Many a clause repeats its words: only a wording with the same number writes it anew. */
function findBody(wording: string, text: string): number {
  const [title = '', ...clause] = text.split('\n')
  const number = findLineNumber(title).trim()
  const isTitle = clause.length > 0 && number !== '' && !/[，。；：]/.test(title)
  return isTitle && !wording.startsWith(number) ? title.length + 1 : 0
}

type Search = {
  /** Where it may begin. */
  body: number
  /** Of a character that goes without having been quoted. */
  cost: number
}

function findLeastChanged(wording: string, text: string, quotation: Stretch, { body, cost: costOfLoss }: Search) {
  const written = wording.replace(/\s/g, '')
  // What it rewrites is hardly longer than itself.
  const first = Math.max(body, quotation.start - 2 * wording.length)
  const last = quotation.end + 2 * wording.length
  const places = Array.from(text.matchAll(/\S/g), ({ index }) => index).filter(
    (place) => place >= first && place < last,
  )
  const phrases = Array.from(text.matchAll(PHRASE), ({ index, 0: { length } }) => ({
    start: index,
    end: index + length,
  }))
  const starts = new Set([quotation, ...phrases].map(({ start }) => start).filter((start) => start <= quotation.start))
  const ends = new Set([quotation, ...phrases].map(({ end }) => end).filter((end) => end >= quotation.end))
  // What it costs to make the beginnings of the wording, each a character longer, of the text up to here.
  let row: Way[] = Array(written.length + 1).fill(NO_WAY)
  let best = { ...quotation, cost: Number.POSITIVE_INFINITY }
  for (const place of places) {
    const begun = starts.has(place) ? [{ cost: 0, start: place }, ...row.slice(1)] : row
    const ready = withAdditions(begun)
    const loss = place >= quotation.start && place < quotation.end ? 1 : costOfLoss
    row = ready.map(({ cost, start }, index) => {
      const kept = text[place] === written[index - 1] ? ready[index - 1] : undefined
      return cheaper({ cost: cost + loss, start }, kept ?? NO_WAY)
    })
    const { cost, start } = withAdditions(row).at(-1) ?? NO_WAY
    if (ends.has(place + 1) && cost < best.cost) best = { start, end: place + 1, cost }
  }
  return best
}

type Way = { cost: number; start: number }
const NO_WAY: Way = { cost: Number.POSITIVE_INFINITY, start: 0 }

/** Of two that cost the same, the one that begins nearer to the quotation. */
function cheaper(one: Way, other: Way): Way {
  return one.cost < other.cost || (one.cost === other.cost && one.start >= other.start) ? one : other
}

function withAdditions(row: Way[]): Way[] {
  let last = NO_WAY
  return row.map((way) => {
    last = cheaper(way, { cost: last.cost + 1, start: last.start })
    return last
  })
}
