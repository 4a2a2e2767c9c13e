// What in a text can be checked against another one: dates, hours, sums, shares, spans of time, articles, and the numbers of
// persons, cases and accounts. Each has a key that is the same however it is written: 五万元 and 50,000元, 138 0013 8000 and 13800138000.

import { formatNumber, parseSum } from '../../shared/documents/amounts'
import { extractByRules } from '../../shared/documents/extraction'
import { writeNumeralsInFigures } from '../../shared/documents/figures'

export type CheckableFact = {
  key: string
  /** As it stands in the text, with its numerals in figures. */
  written: string
}

/** Each stretch of the text is read once, by the first rule that knows it. */
export function listFacts(text: string): CheckableFact[] {
  const facts: CheckableFact[] = []
  let rest = takeExtracted(writeNumeralsInFigures(text).replace(/\+86[\s-]*/g, ''), facts)
  for (const { pattern, readKeys } of RULES) {
    rest = rest.replace(pattern, (written, ...groups) => {
      const keys = readKeys([written, ...groups])
      for (const key of keys ?? []) facts.push({ key, written: written.trim() })
      return keys ? '\n' : written
    })
  }
  return facts
}

/** Takes what the rules of extraction know, and answers the rest of the text. */
function takeExtracted(text: string, facts: CheckableFact[]): string {
  const rest: string[] = []
  let end = 0
  for (const { field, value, sourceText = '', sourceOffset } of extractByRules(text)) {
    if (field === 'interestRate') continue
    facts.push({ key: field === 'amount' ? sumKey(value) : value.toUpperCase(), written: sourceText.trim() })
    if (sourceOffset > end) rest.push(text.slice(end, sourceOffset))
    end = Math.max(end, sourceOffset + sourceText.length)
  }
  return [...rest, text.slice(end)].join('\n')
}

/** The keys of all facts, and of what they tell besides: a full date also names its month. */
export function listKnownKeys(text: string): string[] {
  return listFacts(text).flatMap(({ key }) => {
    const [, year, month = '', day = ''] = /^(\d{4})-(\d\d)-(\d\d)$/.exec(key) ?? []
    if (year) return [key, dayKey(key), `${year}-${month}`, `${year}年`, `${Number(day)}日`]
    const [, number] = /^([\d.]+)(?:[%‰‱年岁倍分厘日]|个月)$/.exec(key) ?? []
    return number ? [key, number] : [key]
  })
}

/** Of a date "YYYY-MM-DD": the key of the same day written without its year. */
export function dayKey(date: string): string {
  return date.slice(5)
}

function sumKey(sum: string): string {
  return formatNumber(parseSum(sum))
}

type Rule = {
  pattern: RegExp
  /** None for what says nothing of the case; undefined to leave it to the next rules. */
  readKeys: (match: string[]) => string[] | undefined
}

const NUMBER = '[A-Za-z]*\\d[\\dA-Za-z]*'

const RULES: Rule[] = [
  {
    pattern: /(?:《[^《》\n]{2,40}》|[一-龥]{1,12}(?:法典?|条例|规定|解释))?第\s*(\d+)\s*条/g,
    readKeys: ([, number]) => [`第${number}条`],
  },
  { pattern: /第\s*\d+\s*[款项]/g, readKeys: () => [] },
  {
    pattern: /(\d{4})\s*年\s*(\d{1,2})\s*月/g,
    readKeys: ([, year, month = '']) => [`${year}-${month.padStart(2, '0')}`],
  },
  {
    pattern: /(?<!\d)(\d{1,2})\s*月\s*(\d{1,2})\s*[日号]/g,
    readKeys: ([, month = '', day = '']) => [`${month.padStart(2, '0')}-${day.padStart(2, '0')}`],
  },
  {
    pattern:
      /([上下中]午|早上|晚上)?\s*(?<!\d)(\d{1,2})\s*(?:[:：]\s*(?=\d\d)|时(?![间候效限])|点)\s*(\d{1,2}(?!\d)|[半整钟])?/g,
    readKeys([written = '', period, hour, minutes]) {
      // 3点 alone may count arguments.
      if (!period && !minutes && written.includes('点')) return undefined
      return [`${Number(hour) % 12}:${minutes === '半' ? 30 : Number.parseInt(minutes ?? '', 10) || 0}`]
    },
  },
  {
    pattern: /\d[\d,.]*\s*[万亿](?:\s*\d[\d,.]*\s*万?)?|\d{1,3}(?:,\d{3})+(?:\.\d+)?/g,
    readKeys: ([sum = '']) => [sumKey(sum)],
  },
  { pattern: /第\s*(\d+)[^\d\s，。；]{0,4}?庭/g, readKeys: ([, number]) => [`${number}庭`] },
  // No day of the month: 指导案例24号 and 4521号.
  { pattern: /案例\s*第?\s*(\d+)\s*号|(\d{3,})\s*号/g, readKeys: ([, example, file]) => [example ?? file ?? ''] },
  {
    pattern: /(\d+(?:\.\d+)?)\s*([%％‰‱年天岁倍分厘日号]|周岁|个月)/g,
    readKeys: ([, number, unit = '']) => [`${Number(number)}${SAME_UNITS.get(unit) ?? unit}`],
  },
  { pattern: /\d+\.\d+/g, readKeys: ([number = '']) => [sumKey(number)] },
  { pattern: new RegExp(`${NUMBER}(?:[ \\u00a0-]${NUMBER})*`, 'g'), readKeys: ([groups = '']) => joinGroups(groups) },
]

const SAME_UNITS = new Map([
  ['％', '%'],
  ['号', '日'],
  ['天', '日'],
  ['周岁', '岁'],
])

/** A mobile number has so many digits: what is as long stands for itself. */
const WHOLE_NUMBER_CHARS = 11

/** People part a long number by blanks and hyphens. No part of it is a number of its own. */
function joinGroups(written: string): string[] {
  const groups = written.toUpperCase().split(/[ \u00a0-]/)
  return groups.some((group) => group.length >= WHOLE_NUMBER_CHARS) ? groups : [groups.join('')]
}
