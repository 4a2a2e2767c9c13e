// A sum in words beside the same sum in figures: 人民币壹万元整（¥10,000）. When they differ, courts go by the words.

import { readNumber } from '../../shared/base/numbers'
import { findFacts } from '../../shared/documents/facts'
import type { ContractClause } from '../../shared/review/contract'
import { type ContractRuleResult, makeResult } from './ruleResult'

type Sum = { isInWords: boolean; value: number; start: number; end: number }

/** Also 12万 and 15 000.00, but not the footnote in 4260万元2（大写…）. */
const IN_FIGURES =
  /(?<![\d.,，元])(?:\d{1,3}(?:[,， ]\d{3})+(?!\d)|\d+)(?:\.\d+)?(?: ?[万亿](?:\d+万?)?)?(?![\d万亿%％]|[,，.]\d)/g

export function checkAmounts(clause: ContractClause): ContractRuleResult[] {
  // Of two lines each has its own.
  const lines = [...clause.text.matchAll(/.+/g)]
  return lines.flatMap(({ 0: line }) => {
    const sums = findSums(line)
    return sums.flatMap((sum, index) => {
      const next = sums[index + 1]
      const isPair = next && sum.isInWords !== next.isInWords && isRestated(line, sum, next)
      return isPair && sum.value !== next.value ? reportPair(clause, line, sum, next) : []
    })
  })
}

function findSums(line: string): Sum[] {
  const facts = findFacts(line, ['caseNumber', 'date', 'amount'])
  const inWords = facts
    .filter(({ kind, start, end }) => kind === 'amount' && !/\d/.test(line.slice(start, end)))
    .map(({ value, start, end }) => ({ isInWords: true, value: Number(value), start, end }))
  // Without words there is nothing to compare.
  if (!inWords.length) return []
  const others = facts.filter(({ kind }) => kind !== 'amount')
  const figures = findFigures(line).filter(
    (sum) => !others.some(({ start, end }) => start <= sum.start && sum.end <= end),
  )
  return [...inWords, ...figures].sort((one, other) => one.start - other.start)
}

export function findFigures(text: string): Sum[] {
  return [...text.matchAll(IN_FIGURES)].map(({ 0: found, index }) => {
    return { isInWords: false, value: readNumber(found.replace(/[， ]/g, '')), start: index, end: index + found.length }
  })
}

const CURRENCY = '(?:人民币|RMB|CNY|[¥￥])'
/** What may stand before a sum that says the one before it again. */
const LABEL = `(?:${CURRENCY}|[大小]写|金额|合?计|即|为|[（）()：: _])*`
/** ¥ or a word says so: 伍万元整，¥50,000 and 50,000元，大写伍万元整. */
const MARKED = new RegExp(
  `^[ _]*[元整正]*(?:[（(][^（）()]{0,20}[）)])?[ ，,]*(?=${LABEL}(?:[大小]写|[¥￥]|RMB|即))${LABEL}$`,
)
const IN_BRACKETS = new RegExp(`^[ _]*[元整正]* ?[（(]${LABEL}$`)
const BRACKET_END = /^[ _]*元?[整正]?[ _]*[）)]/
/** 陆拾捌万元整（86万元，含税） is the same sum with a remark. */
const REMARK_BEHIND = /^[ _]*元?[整正]?[ _]*(?:[，,；;]|含)/
const REMARK_BEFORE = /含税[总合]?[价计]?[：:，,]?/

/** 伍万元，3日内付清 and 伍元（3日内付清） hold one sum, 伍拾元（5元/天） a price, and 伍万元（2） begins an item. */
function isRestated(line: string, sum: Sum, next: Sum): boolean {
  const joint = line.slice(sum.end, next.start)
  if (joint.length > 40) return false
  const behind = line.slice(next.end, next.end + 5)
  const hasUnit = next.isInWords || /^ ?元(?! ?[/／每×])/.test(behind) || /[¥￥]|RMB|CNY/.test(joint)
  // 伍万元（2024） tells its year.
  const isLong = next.end - next.start > 2 && !/^(?:19|20)\d\d$/.test(line.slice(next.start, next.end))
  // With and without tax it is two sums.
  const canHaveRemark = !line.includes('不含税')
  if (IN_BRACKETS.test(canHaveRemark ? joint.replace(REMARK_BEFORE, '') : joint)) {
    if (BRACKET_END.test(behind)) return hasUnit || isLong
    return hasUnit && ((canHaveRemark && isLong && REMARK_BEHIND.test(behind)) || MARKED.test(joint))
  }
  return hasUnit && (MARKED.test(joint) || /^[整正]$/.test(joint))
}

function reportPair(clause: ContractClause, line: string, sum: Sum, next: Sum): ContractRuleResult {
  const [first, second] = [sum, next].map(({ isInWords, value }) => {
    const name = isInWords ? '中文大写金额' : '数字金额'
    return `${name}为 ${value.toLocaleString('en-US')} 元`
  })
  const [before = ''] = new RegExp(`${CURRENCY} ?$`).exec(line.slice(0, sum.start)) ?? []
  const [behind = ''] = /^ ?元?[整正]?(?: ?[）)])?/.exec(line.slice(next.end)) ?? []
  return makeResult(clause, {
    key: 'amount',
    severity: 'high',
    title: '大小写金额不一致',
    analysis: `${first}，紧随其后的${second}，两者不符。发生争议时通常以大写为准，务必核对后统一。`,
    originalText: line.slice(sum.start - before.length, next.end + behind.length).trim(),
  })
}
