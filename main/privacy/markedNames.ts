// Many write 上海“蓝鲸”贸易有限公司, with any quotation marks, for 上海蓝鲸贸易有限公司. JSON has a backslash before straight ones.

import { escapeForPattern } from './anyWord'
import { findWords } from './wordSearch'

export const ANY_MARK = '\\\\?["“”＂「」『』]'
const MARKS = new RegExp(ANY_MARK, 'g')
const FIRST_MARK = new RegExp(`^${ANY_MARK}`)
const PAIRS = ['“”', '「」', '『』', '""', '＂＂']
const hasPairs = (text: string) =>
  PAIRS.every(([open = '', close = '']) => {
    const count = text.split(open).length - 1
    return open === close ? count % 2 === 0 : count === text.split(close).length - 1
  })
const MARKED = new RegExp(
  `${ANY_MARK}([\\p{L}\\d]{2,8})${ANY_MARK}(?=[^\\P{Script=Han}的与和及是向被系为]{0,14}(?:公司|事务所|合作社|合伙企业|[厂店]))`,
  'gu',
)

export function withoutMarks(name: string): string {
  return name.replace(MARKS, '')
}

/** Takes the marks off the names alone. */
export function withoutMarksInNames(text: string): string {
  return text.replace(MARKED, '$1')
}

/** How the text writes each company with marks, or without those that its name has. */
export function findMarkedForms(companies: readonly string[], text: string): Map<string, string[]> {
  const plain = withoutMarksInNames(text)
  const marked = companies.filter((name) => plain !== text || withoutMarks(name) !== name)
  if (marked.length === 0) return new Map()
  const names = marked.map(withoutMarks)
  // Nearly all stand without marks wherever they stand, and each search reads the whole text.
  const [asWritten, inAll] = [countPlaces(text, names), countPlaces(withoutMarks(text), names)]
  const others = marked.filter((name) => name !== withoutMarks(name) || asWritten.get(name) !== inAll.get(name))
  const present = countPlaces(plain, others.map(withoutMarks))
  return new Map(
    others.flatMap((name): [string, string[]][] => {
      const bare = withoutMarks(name)
      if (!present.has(bare)) return []
      const pattern = new RegExp(`(?:${ANY_MARK})?${[...bare].map(escapeForPattern).join(`(?:${ANY_MARK})?`)}`, 'g')
      // “蓝鲸”店, but 蓝鲸店 of “蓝鲸店”
      return [[name, (text.match(pattern) ?? []).map((form) => (hasPairs(form) ? form : form.replace(FIRST_MARK, '')))]]
    }),
  )
}

function countPlaces(text: string, words: readonly string[]): ReadonlyMap<string, number> {
  const counts = new Map<string, number>()
  for (const { word } of findWords(text, words)) counts.set(word, (counts.get(word) ?? 0) + 1)
  return counts
}
