// A sum in words with the same sum in figures behind it: 人民币壹万元整（¥10,000）. When they differ, courts go by the words.

import { parseSum } from '../../shared/documents/amounts'
import { capitalIntegerToNumber } from '../../shared/documents/capitalAmounts'
import type { ContractClause } from '../../shared/review/contract'
import { type ContractRuleResult, makeResult } from './ruleResult'

const WORD_CHARS = '[零〇一二两三四五六七八九壹贰叁肆伍陆柒捌玖十百千拾佰仟万亿]'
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
  const [words = ''] = text
    .replaceAll('〇', '零')
    .replaceAll('两', '二')
    .split(/[元圆整正]/)
  const sum = words ? capitalIntegerToNumber(words) : Number.NaN
  return Number.isNaN(sum) ? null : sum
}
