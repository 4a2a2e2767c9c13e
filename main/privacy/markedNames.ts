// Many write 上海“蓝鲸”贸易有限公司, with any quotation marks, for 上海蓝鲸贸易有限公司. JSON has a backslash before straight ones.

import { escapeForPattern } from './anyWord'
import { findWords } from './wordSearch'

export const ANY_MARK = '\\\\?["“”＂「」『』]'
const MARKS = new RegExp(ANY_MARK, 'g')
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
  const present = new Set(findWords(plain, marked.map(withoutMarks)).map(({ word }) => word))
  return new Map(
    marked.flatMap((name): [string, string[]][] => {
      const letters = [...withoutMarks(name)].map(escapeForPattern)
      const pattern = new RegExp(letters.join(`(?:${ANY_MARK})?`), 'g')
      return present.has(withoutMarks(name)) ? [[name, text.match(pattern) ?? []]] : []
    }),
  )
}
