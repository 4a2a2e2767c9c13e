// Reads what the model answered. Nothing of it is taken on trust: each finding is brought into shape.

import { randomUUID } from 'node:crypto'
import { isRecord } from '../../shared/base/asRecord'
import { chineseNumeralToNumber } from '../../shared/base/chineseNumerals'
import { readJsonReply } from '../../shared/questions/readJsonReply'
import type { ContractClause } from '../../shared/review/contract'
import type { ReviewFinding, ReviewSeverity } from '../../shared/review/report'
import { findLineNumber } from './contractText'
import { makeQuotationCheck, makeQuotationPlacer } from './quotations'

type RawFinding = Record<string, unknown>

/** Its advice may still be right. */
const INVENTED_NOTE = '（模型为这条意见引用的文字，合同里没有，已经去掉。请对照合同核实。）'

/** Null for a reply that can't be used. One without findings can. */
export function parseReviewResponse(raw: string): RawFinding[] | null {
  const findings = readJsonReply(raw)?.findings
  return Array.isArray(findings) ? findings.filter(isRecord) : null
}

/** Without their citations, which have to be looked up. */
export function normalizeFindings(
  raws: RawFinding[],
  clauses: ContractClause[],
  partyForms: string[][] = [],
): ReviewFinding[] {
  const placeQuotation = makeQuotationPlacer(clauses, partyForms)
  const isInContract = makeQuotationCheck(clauses, partyForms)
  return raws.map((raw) => {
    const named = typeof raw.clauseIndex === 'number' ? clauses[raw.clauseIndex] : undefined
    const claimed = readText(raw.originalText)
    const isInvented = !isInContract(claimed)
    const quoted = isInvented ? '' : claimed
    // A clause that the contract lacks would take the place of words that are only mentioned.
    const isMissing = raw.clauseIndex === null
    const { clause, quotation } = isMissing ? { quotation: quoted } : placeQuotation(quoted, named)
    const wording = readWording(raw.suggestedText, quotation)
    return {
      id: randomUUID(),
      source: 'ai',
      clauseIndex: clause?.index ?? null,
      clauseHeading: clause?.heading ?? '整体/缺失',
      severity: isSeverity(raw.severity) ? raw.severity : 'medium',
      title: readText(raw.title) || '审查意见',
      analysis: readText(raw.analysis) + (isInvented ? INVENTED_NOTE : ''),
      originalText: quotation,
      suggestedText: isNextItem(wording, quotation, clause?.text) ? `增加：${wording}` : wording,
      lawRefs: [],
    }
  })
}

function isSeverity(value: unknown): value is ReviewSeverity {
  return value === 'high' || value === 'medium' || value === 'low'
}

/** 建议修改为：“…”: only what stands in the quotation marks is to go into the contract. Empty for the words that stand there
 *  already. */
function readWording(value: unknown, quotation: string): string {
  const wording = readText(value).replace(
    /^(?:建议)?(?:将?[该本此][条款句项处]{1,2})?(?:修改|修订|改|调整|变更|替换)(?:为|后|如下)(?:[：:]\s*|(?=“))/,
    '',
  )
  if (wording === quotation) return ''
  return quotation.startsWith('“') ? wording : wording.replace(/^“([^“”]+)”[。.]?$/, '$1')
}

/** 2.3 for words of 2.2 is to stand behind them, not in their place. */
function isNextItem(wording: string, quotation: string, text = ''): boolean {
  const number = findLineNumber(wording).trim()
  const end = text.indexOf(quotation) + quotation.split('\n', 1).join().length
  const numbers = text
    .slice(0, end)
    .split('\n')
    .map((line) => findLineNumber(line).trim())
  const own = numbers.findLast((one) => one.replace(NUMERAL, '') === number.replace(NUMERAL, ''))
  return own !== undefined && orderOf(number) > orderOf(own)
}

/** The last numeral in a number: 3 in 2.3. */
const NUMERAL = /[\d一二三四五六七八九十百]+(?=\D*$)/

function orderOf(number: string): number {
  return chineseNumeralToNumber(NUMERAL.exec(number)?.[0] ?? '') ?? 0
}

function readText(value: unknown): string {
  return typeof value === 'string' ? value.trim() : ''
}
