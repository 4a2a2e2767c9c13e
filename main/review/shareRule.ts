// Sums that must agree with one another: the instalments of a price with their shares of it, and a price with its tax.

import type { ContractClause } from '../../shared/review/contract'
import { findFigures } from './amountRule'
import { type ContractRuleResult, excerpt, makeResult } from './ruleResult'

export function checkShares(clause: ContractClause): ContractRuleResult[] {
  return [...checkInstalments(clause), ...checkTax(clause)]
}

type Part = { text: string; index: number; share: number; amount: number }

const SHARE = '(?<![\\d.])(?<share>\\d{1,2}(?:\\.\\d+)?) ?[%％]'
const AMOUNT = '(?:人民币|[¥￥])? ?(?<![\\d.,，])(?<amount>\\d[\\d,，]*(?:\\.\\d+)?(?: ?万)?)(?![\\d.%％‰]) ?元?'
/** 30%，即5,460元, and 出资35万元，占注册资本的35%. */
const WORDED = [
  new RegExp(`${SHARE}[，,（(]?(?:即|计|共计|为|合计?)[：:]?${AMOUNT}`, 'g'),
  new RegExp(`${AMOUNT}[，,]?(?:占|持有?)[^，。；\\d\\n]{0,12}${SHARE}`, 'g'),
]
/** The last cells of a row in which no other share stands. */
const ROW = [new RegExp(`(?<= )${SHARE} ${AMOUNT}$`, 'g'), new RegExp(`(?<= )${AMOUNT} ${SHARE}$`, 'g')]
const MAX_ROW_LENGTH = 100

function findParts(text: string): Part[] {
  return [...text.matchAll(/.+/g)].flatMap(({ 0: line, index: start }) => {
    const isRow = line.length <= MAX_ROW_LENGTH && line.split(/[%％]/).length === 2
    const found = [...WORDED, ...(isRow ? ROW : [])].flatMap((pattern) => [...line.matchAll(pattern)])
    return found.map(({ 0: part, index, groups = {} }) => {
      const [sum] = findFigures(groups.amount ?? '')
      return { text: part, index: start + index, share: Number(groups.share), amount: sum?.value ?? Number.NaN }
    })
  })
}

/** Where shares or amounts make up the whole, all amounts come from one price. */
function checkInstalments(clause: ContractClause): ContractRuleResult[] {
  const parts = findParts(clause.text)
  const figures = findFigures(clause.text).map(({ value }) => value)
  const prices = parts.map(({ share, amount }) => (amount / share) * 100)
  // A wrong one may be that of half the price, which another instalment is too: the price is what most agree on.
  const countNear = (one: number) => [...prices, ...prices, ...figures].filter((other) => isNear(one, other)).length
  const [price = 0] = prices.toSorted((one, other) => countNear(other) - countNear(one))
  // Itself counts twice.
  if (countNear(price) < 3) return []
  const shares = parts.reduce((sum, { share }) => sum + share, 0)
  const amounts = parts.reduce((sum, { amount }) => sum + amount, 0)
  if (!isNear(shares, 100) && !isNear(amounts, price)) return []
  return parts.flatMap(({ text, index, share, amount }) => {
    const expected = Math.round(price * share) / 100
    if (isNear(expected, amount)) return []
    const analysis = `按同一条里的其他各项推算，${share}% 应为 ${expected.toLocaleString('en-US')} 元，这里写的是 ${amount.toLocaleString('en-US')} 元。请核对比例和金额。`
    const originalText = excerpt(clause.text, index, text.length)
    return makeResult(clause, { key: 'amount', severity: 'medium', title: '比例与金额不符', analysis, originalText })
  })
}

/** Shares are rounded: 33.3%. */
function isNear(one: number, other: number): boolean {
  return Math.abs(one - other) <= Math.max(one, other) / 500
}

const NET = /不含税[^，。；\d]{0,12}([\d,，.]+(?: ?万)?) ?元/
const TAX = /(?<!含)税[额款金]?(?:[（(][^（）()]*[）)])?[^，。；\d]{0,8}([\d,，.]+(?: ?万)?) ?元/

function checkTax(clause: ContractClause): ContractRuleResult[] {
  return clause.text.split('\n').flatMap((line) => {
    const [net, tax] = [NET, TAX].map((pattern) => findFigures(pattern.exec(line)?.[1] ?? '')[0]?.value)
    if (!net || !tax) return []
    const totals = findFigures(line)
      .map(({ value }) => value)
      .filter((value) => value > net && value < net * 1.2)
    const [total] = totals
    if (!total || totals.some((value) => Math.abs(value - net - tax) < 0.05)) return []
    const analysis = `不含税金额 ${net.toLocaleString('en-US')} 元加税额 ${tax.toLocaleString('en-US')} 元，不等于 ${total.toLocaleString('en-US')} 元。请核对后统一。`
    const originalText = excerpt(clause.text, clause.text.indexOf(line), line.length)
    return makeResult(clause, { key: 'amount', severity: 'medium', title: '税额与总额不符', analysis, originalText })
  })
}
