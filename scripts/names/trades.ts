// What companies do, as their names in the texts tell: 吊装, 重工 and 旅行社 stand behind a brand, and 蓝鲸 is one.

import { findPlaceEnds } from '../../main/privacy/places'
import { divideIntoWords } from '../../main/privacy/textWords'
import type { AnnotatedText } from './lessons'

/** Each stands in several names, and hardly ever first. */
export function listTrades(texts: readonly AnnotatedText[]): string[] {
  const names = new Set(texts.flat().flatMap(({ kind, text }) => (kind === 'c' && text.length > 4 ? text : [])))
  const brands = new Map<string, number>()
  const trades = new Map<string, number>()
  const count = (words: Map<string, number>, word: string) => words.set(word, (words.get(word) ?? 0) + 1)
  for (const name of names) {
    const core = name.slice(findPlaceEnds(name)[0]).replace(/(?:集团|股份|有限|责任|公司)+$/, '')
    const [first = '', ...others] = divideIntoWords(core)
    count(brands, first)
    // Of 鑫 步 鞋业 the second belongs to the brand.
    for (const word of others.slice(first.length === 1 ? 1 : 0)) count(trades, word)
  }
  const found = [...trades].flatMap(([word, times]) =>
    /^\p{Script=Han}{2,}$/u.test(word) && times > 1 && times > 2 * (brands.get(word) ?? 0) ? word : [],
  )
  return found.sort()
}
