// The numbers of the clauses, and what refers to them. When a clause is struck out, the others are renumbered and the
// references forgotten: 按第十七条第2款 in a contract of eleven clauses.

import { chineseNumeralToNumber } from '../../shared/base/chineseNumerals'
import type { ContractClause } from '../../shared/review/contract'
import { withPlainDigits } from './contractText'
import { type ContractRuleResult, excerpt, makeResult } from './ruleResult'

/** Two numbers alone show no order. */
const MIN_NUMBERED = 3

export function checkNumbering(clauses: ContractClause[]): ContractRuleResult[] {
  const numbered = clauses.flatMap((clause) => {
    const number = extractHeadingNumber(clause.heading)
    return number ? [{ clause, number }] : []
  })
  const slips = numbered.slice(1).flatMap(({ clause, number }, index) => {
    const previous = numbered[index]?.number ?? 0
    if (number === previous) {
      const analysis = `「${clause.heading}」与上一条编号重复，建议重新编号以免引用时产生歧义。`
      return makeResult(clause, { key: 'numbering', severity: 'low', title: '条款编号重复', analysis })
    }
    if (number <= previous + 1) return []
    const analysis = `编号从 ${previous} 跳到 ${number}，中间条款可能在编辑中被误删。`
    return makeResult(clause, { key: 'numbering', severity: 'low', title: '条款编号跳号', analysis })
  })
  return [...(numbered.length < MIN_NUMBERED ? [] : slips), ...checkReferences(clauses)]
}

const NUMERAL = '(?:[0-9]{1,3}|[零一二两三四五六七八九十百千]{1,6})'
const HEADING_NUMBER = new RegExp(`^\\s*第?\\s*(${NUMERAL})\\s*(?:条|[、.)）]|$)`)

/** Null for a heading without a number. */
function extractHeadingNumber(heading: string): number | null {
  const [, numeral = ''] = HEADING_NUMBER.exec(withPlainDigits(heading)) ?? []
  return chineseNumeralToNumber(numeral)
}

const REFERENCE = new RegExp(
  `(?<!\\n)第 ?(?:(\\d{1,2}\\.\\d{1,2}) ?[条款项]|(${NUMERAL}) ?条(?:第? ?[（(]?(${NUMERAL})[）)]? ?项)?)`,
  'g',
)
/** A verb or a preposition, as in 违反第五条. Whatever else stands before a number names another text: 民法典第五条. */
const OWN_TEXT = /本(?:合同|协议)的? ?$|[按照据依反守除因由与及和或在以见经合足行用对至述列于到从过就如即为] ?$/
/** An amendment quotes the clauses of another contract: there only 本合同 is sure. */
const AMENDED = /原(?:合同|协议)/
const NAMED_TEXT = /本(?:合同|协议)的? ?$/
/** Another reference to the same text: 第五百七十七条、第五百七十八条. */
const LIST_JOINT = /^[^，。；\n]{0,8}(?:[、和及与或至到]|以及|或者) ?$/

/** Also that of 3 付款, which may be the beginning of a table's cell: enough to be referred to. */
function readClauseNumber(line: string): number | null {
  return extractHeadingNumber(line) ?? chineseNumeralToNumber(/^\d{1,2}(?= \S)/.exec(withPlainDigits(line))?.[0] ?? '')
}

function checkReferences(clauses: ContractClause[]): ContractRuleResult[] {
  const items = new Map(clauses.map((clause) => [readClauseNumber(clause.heading), listItems(clause)]))
  if (clauses.filter(({ heading }) => readClauseNumber(heading)).length < MIN_NUMBERED) return []
  const lines = clauses.flatMap(({ text }) => withPlainDigits(text).split('\n'))
  // An inner numbering may run through the whole contract.
  const numbers = new Set(lines.map(readClauseNumber))
  const parts = new Set(lines.map((line) => /^\d{1,2}\.\d{1,2}(?!\d)/.exec(line)?.[0]))
  const isKnown = ([, part, numeral = '', item]: RegExpExecArray) => {
    // Without a first part the clause isn't numbered so, and neither are its items.
    if (part) return parts.has(part) || !parts.has(part.replace(/\..*/, '.1'))
    const number = chineseNumeralToNumber(numeral)
    const known = items.get(number)
    return known?.has(1) && item ? known.has(chineseNumeralToNumber(item)) : numbers.has(number)
  }
  const own = lines.some((line) => AMENDED.test(line)) ? NAMED_TEXT : OWN_TEXT
  return clauses.flatMap((clause) => {
    const missing = findReferences(withPlainDigits(clause.text), own).find((reference) => !isKnown(reference))
    if (!missing) return []
    return makeResult(clause, {
      key: 'reference',
      severity: 'medium',
      title: '引用的条款不存在',
      analysis: `合同里找不到「${missing[0]}」，条款可能在编辑中重新编号。请核对后更正。`,
      originalText: excerpt(clause.text, missing.index, missing[0].length),
    })
  })
}

/** Those before which such words stand. */
function findReferences(text: string, words: RegExp): RegExpExecArray[] {
  let isMeant = false
  let isOfLaw = false
  let end = 0
  return [...text.matchAll(REFERENCE)].filter((reference) => {
    const before = text.slice(end, reference.index)
    const sentence = before.split(/[。；\n]/).at(-1) ?? ''
    // 依《劳动合同法》第四十条解除的，按第四十七条补偿: the sentence stays with the law.
    isOfLaw = /》|法典|[法例] ?$/.test(sentence) || (isOfLaw && sentence === before)
    if (!LIST_JOINT.test(before)) {
      const isOwn = words.test(before.slice(-10)) || (words === OWN_TEXT && isPhrase(sentence))
      isMeant = isOwn && (!isOfLaw || NAMED_TEXT.test(before.slice(-10)))
    }
    end = reference.index + reference[0].length
    return isMeant
  })
}

/** 本协议终止后，第5条继续有效, but not 民法典规定，第五百七十七条… */
function isPhrase(sentence: string): boolean {
  return /[，：] ?$/.test(sentence) && !/[》法典例定]/.test(sentence)
}

const ITEM = new RegExp(`[（(](${NUMERAL})[）)]|(?:^|\\n)(${NUMERAL}) ?[.、]`, 'g')

function listItems({ text }: ContractClause): Set<number | null> {
  const items = withPlainDigits(text).matchAll(ITEM)
  return new Set(Array.from(items, ([, inBrackets, plain = '']) => chineseNumeralToNumber(inBrackets ?? plain)))
}
