// A sum in words with the same sum in figures behind it: 人民币壹万元整（¥10,000）. When they differ, courts go by the words.

import { parseSum } from '../../shared/documents/amounts'
import type { ContractClause } from '../../shared/review/contract'
import { type ContractRuleResult, makeResult } from './ruleResult'

const MONEY_DIGITS = new Map([
  ...[...'零一二三四五六七八九'].map((char, value): [string, number] => [char, value]),
  ...[...'〇壹贰叁肆伍陆柒捌玖'].map((char, value): [string, number] => [char, value]),
  ['两', 2],
])
const MONEY_UNITS = new Map([
  ...[...'拾佰仟'].map((char, index): [string, number] => [char, 10 ** (index + 1)]),
  ...[...'十百千'].map((char, index): [string, number] => [char, 10 ** (index + 1)]),
])
const MONEY_SECTIONS = new Map([
  ['万', 10_000],
  ['亿', 100_000_000],
])

const WORD_CHARS = `[${[...MONEY_DIGITS.keys(), ...MONEY_UNITS.keys(), ...MONEY_SECTIONS.keys()].join('')}]`
const FIGURES = '((?:\\d{1,3}(?:[,，]\\d{3})+|\\d+)(?:\\.\\d+)?(?:\\s*[万亿](?:\\d+[万]?)?)?)(?![\\d万亿]|[,，.]\\d)'
/** Figures are a sum only by their ¥, their 元 or brackets of their own: 伍万元，3日内付清 and 伍元（3日内付清） hold one sum,
 *  伍拾元（5元/天） a price. */
const AMOUNT_PAIR = new RegExp(
  `(?:人民币\\s?)?(?<!${WORD_CHARS})(${WORD_CHARS}{2,})\\s*[元圆][整正]?\\s*` +
    `(?:[（(]\\s*)?(?:小写\\s*[：:]?\\s*)?(?:人民币\\s*)?(?:(?:[¥￥]|RMB)\\s*${FIGURES}\\s*元?|${FIGURES}\\s*元(?!\\s*[/／每×])|(?<=[（(]\\s?)${FIGURES}(?=\\s*[）)]))` +
    '(?:\\s*[）)])?',
  'g',
)

export function checkAmounts(clause: ContractClause): ContractRuleResult[] {
  return [...clause.text.matchAll(AMOUNT_PAIR)].flatMap(([originalText, ...parts]) => {
    const [words = '', ...figures] = parts
    const inWords = parseChineseMoney(words)
    const inFigures = parseSum(figures.find(Boolean)?.replaceAll('，', ',') ?? '')
    if (inWords === null || Number.isNaN(inFigures) || inWords === inFigures) return []
    return makeResult(clause, {
      key: 'amount',
      severity: 'high',
      title: '大小写金额不一致',
      analysis: `中文大写金额为 ${inWords.toLocaleString('en-US')} 元，紧随其后的数字金额为 ${inFigures.toLocaleString('en-US')} 元，两者不符。发生争议时通常以大写为准，务必核对后统一。`,
      originalText: originalText.trim(),
    })
  })
}

/** A bare unit counts as one of it: 拾万 is 100,000. Null when the text is no such sum. */
export function parseChineseMoney(text: string): number | null {
  let total = 0
  let section = 0
  let digit = 0
  let hasNumeral = false
  for (const char of text) {
    if (/[元圆整正]/.test(char)) break
    const next = MONEY_DIGITS.get(char)
    const unit = MONEY_UNITS.get(char)
    const sectionUnit = MONEY_SECTIONS.get(char)
    if (next !== undefined) {
      digit = next
    } else if (unit) {
      section += (digit || 1) * unit
      digit = 0
    } else if (sectionUnit) {
      total += (section + digit) * sectionUnit
      section = 0
      digit = 0
    } else {
      return null
    }
    hasNumeral ||= !sectionUnit
  }
  return hasNumeral ? total + section + digit : null
}
