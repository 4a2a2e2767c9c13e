// What was replaced once stays replaced wherever it stands again: the number of a passport is a number like any other one
// sentence later, or in the note that an assistant has written of it.

import { toSimplified } from './simplified'
import { findSeparateWords } from './wordSearch'

/** An attachment's address or a record's id: one in some thousands contains what looks like a mobile number. */
export const RECORD_ID = /[\da-f]{8}-[\da-f]{4}-[\da-f]{4}-[\da-f]{4}-[\da-f]{12}/gi

/** Shorter ones, and words alone, mean many things. */
export function isRemembered(value: string): boolean {
  return value.length >= 6 && /\d/.test(value)
}

/** 中山路10号 tells the house, once 南京市鼓楼区中山路10号 has been named. 中山路 alone is anybody's. */
export const houseOf = (address: string): string[] => HOUSE.exec(address)?.slice(1) ?? []

const HOUSE =
  /(?:[省市县区镇乡]|街道)((?:(?!街道|[市县区])[\u4e00-\u9fa5]){1,6}?(?:[路街巷弄里]|大道|胡同)[\u4e00-\u9fa5]{0,2}\d+[号弄])/

export function replaceRepeats(text: string, values: readonly string[], replace: (value: string) => string): string {
  const places = findSeparateWords(toSimplified(text), values).filter(({ word, start }) =>
    standsAlone(text, word, start),
  )
  if (places.length === 0) return text
  const records = [...text.matchAll(RECORD_ID)].map(({ index, 0: id }) => ({ start: index, end: index + id.length }))
  let result = ''
  let position = 0
  for (const { word, start } of places) {
    if (records.some((record) => record.start <= start && start < record.end)) continue
    result += text.slice(position, start) + replace(text.slice(start, start + word.length))
    position = start + word.length
  }
  return result + text.slice(position)
}

/** Not within a longer number, and no sum or date: 300000元 is none, though an invoice has that number. */
function standsAlone(text: string, value: string, start: number): boolean {
  const [before, after] = [
    text.slice(Math.max(0, start - 2), start),
    text.slice(start + value.length, start + value.length + 4),
  ]
  if (/^[\dA-Za-z]/.test(value) && /[\dA-Za-z]$/.test(before)) return false
  if (/[\dA-Za-z]$/.test(value) && /^[\dA-Za-z]/.test(after)) return false
  // The groups of a sum have three figures: a comma stands between two cells. And the 1. before a long number begins a list.
  const isFraction = value.length < 7 && /\d\.$/.test(before)
  const isAmount = isFraction || /[¥￥$第]$/.test(before) || /^ ?(?:[年月日元万亿%％条股]|\.\d)/.test(after)
  return !isAmount || !/^\d+$/.test(value)
}
