// Cases that everybody knows by their parties, such as 荣宝英诉王阳案: under a pseudonym no model could tell which one is meant.

import type { MaskTerm } from './maskTerms'
import { findSeparateWords } from './wordSearch'

/** `isCaseName` knows the cases of the library. Where a client is named like a party of one, all its names are replaced. */
export function withoutPublicParties(
  terms: MaskTerm[],
  corpus: string,
  isCaseName: (name: string) => boolean,
): MaskTerm[] {
  if (!/[诉案]/.test(corpus)) return terms
  const told = new Set(terms.flatMap(({ value, isFound }) => (isFound ? [] : value)))
  const places = findSeparateWords(
    corpus,
    terms.map(({ value }) => value),
  )
  const known = new Set<string>()
  let nextCase = -1
  for (const [index, { word, start }] of places.entries()) {
    const end = start + word.length
    if (nextCase < end) nextCase = corpus.indexOf('案', end)
    if (nextCase < 0) nextCase = corpus.length
    if (nextCase - end > TITLE_REACH && corpus.charAt(end) !== '诉') continue
    const next = places[index + 1]
    const behind = corpus.slice(end, end + TITLE_REACH)
    // The reader may have missed the other party.
    const titles = [WHOLE, SIDE].flatMap((pattern) => pattern.exec(behind)?.[0] ?? [])
    const isNext = next?.start === end + 1 && behind.startsWith('诉')
    const names = [...titles, ...(isNext ? [`诉${next.word}`] : [])].map((title) => word + title)
    const name = names.find(isCaseName)
    const parties = places.filter((one) => name && one.start >= start && one.start < start + name.length)
    if (parties.every((one) => !told.has(one.word))) for (const one of parties) known.add(one.word)
  }
  return terms.filter(({ value }) => !known.has(value))
}

const TITLE_REACH = 60
/** 诉王阳、某保险公司机动车交通事故责任纠纷案 */
const WHOLE = /^[^，。；：！？\s]*?案/
const SIDE = /^诉[^，。；：！？、\s案]{2,}/
