// Reads what the model answered. Nothing of it is taken on trust: each finding is brought into shape, and a cited article
// counts as verified only when the library holds a law of that very title.

import { randomUUID } from 'node:crypto'
import { isRecord } from '../../shared/base/asRecord'
import { numberToChineseNumeral } from '../../shared/base/chineseNumerals'
import type { LawRef, ResolvedLawRef } from '../../shared/library/search'
import { readJsonReply } from '../../shared/questions/readJsonReply'
import type { ContractClause } from '../../shared/review/contract'
import type { ReviewFinding, ReviewLawRef, ReviewSeverity } from '../../shared/review/report'
import { makeQuotationCheck, makeQuotationPlacer } from './quotations'

type RawFinding = Record<string, unknown>
type ArticleRef = Required<LawRef>
/** Where the library holds these articles. Those that it lacks are left out. */
export type LawRefResolver = (refs: LawRef[]) => ResolvedLawRef[]

const MAX_LAW_REFS = 5
/** Its advice may still be right. */
const INVENTED_NOTE = '（模型为这条意见引用的文字，合同里没有，已经去掉。请对照合同核实。）'

/** Null for a reply that can't be used. One without findings can. */
export function parseReviewResponse(raw: string): RawFinding[] | null {
  const findings = readJsonReply(raw)?.findings
  return Array.isArray(findings) ? findings.filter(isRecord) : null
}

/** Looks up the citations of all findings at once: each request of the library reads the titles of all its laws. */
export function normalizeFindings(
  raws: RawFinding[],
  clauses: ContractClause[],
  resolveRefs: LawRefResolver,
  partyForms: string[][] = [],
): ReviewFinding[] {
  const placeQuotation = makeQuotationPlacer(clauses, partyForms)
  const isInContract = makeQuotationCheck(clauses, partyForms)
  const resolved = new Map(resolveRefs(raws.flatMap(readLawRefs)).map((ref) => [keyOf(ref), ref]))
  return raws.map((raw) => {
    const named = typeof raw.clauseIndex === 'number' ? clauses[raw.clauseIndex] : undefined
    const claimed = readText(raw.originalText)
    const isInvented = !isInContract(claimed)
    const quoted = isInvented ? '' : claimed
    // A clause that the contract lacks would take the place of words that are only mentioned.
    const isMissing = raw.clauseIndex === null
    const { clause, quotation } = isMissing ? { quotation: quoted } : placeQuotation(quoted, named)
    const wording = readWording(raw.suggestedText)
    return {
      id: randomUUID(),
      source: 'ai',
      clauseIndex: clause?.index ?? null,
      clauseHeading: clause?.heading ?? '整体/缺失',
      severity: isSeverity(raw.severity) ? raw.severity : 'medium',
      title: readText(raw.title) || '审查意见',
      analysis: readText(raw.analysis) + (isInvented ? INVENTED_NOTE : ''),
      originalText: quotation,
      // The words that stand there already are no change to the contract.
      suggestedText: wording === quotation ? '' : wording,
      lawRefs: readLawRefs(raw).map((ref) => describeRef(ref, resolved.get(keyOf(ref)))),
    }
  })
}

function readLawRefs({ lawRefs }: RawFinding): ArticleRef[] {
  if (!Array.isArray(lawRefs)) return []
  return lawRefs
    .filter((ref): ref is ArticleRef => typeof ref?.lawTitle === 'string' && typeof ref.articleNumber === 'number')
    .slice(0, MAX_LAW_REFS)
}

function describeRef({ lawTitle, articleNumber }: ArticleRef, found?: ResolvedLawRef): ReviewLawRef {
  if (!found?.articleId || !found.displayNumber) {
    const number = articleNumeral(articleNumber)
    return { lawTitle: lawTitle.replace(/[《》]/g, ''), displayNumber: `第${number}条`, articleId: null }
  }
  const { resolvedLawTitle, displayNumber, articleId, isUserModified } = found
  return { lawTitle: resolvedLawTitle, displayNumber, articleId, ...(isUserModified && { isUserModified }) }
}

/** As given when no article can have such a number. */
function articleNumeral(articleNumber: number): string {
  const isArticleNumber = Number.isInteger(articleNumber) && articleNumber >= 1 && articleNumber <= 99_999
  return isArticleNumber ? numberToChineseNumeral(articleNumber) : String(articleNumber)
}

/** The library answers with trimmed titles. */
function keyOf({ lawTitle, articleNumber }: LawRef): string {
  return `${lawTitle.trim()} ${articleNumber}`
}

function isSeverity(value: unknown): value is ReviewSeverity {
  return value === 'high' || value === 'medium' || value === 'low'
}

/** 建议修改为：“…”: only what stands in the quotation marks is to go into the contract. */
function readWording(value: unknown): string {
  const text = readText(value)
  const wording = text.replace(
    /^(?:建议)?(?:将?[该本此][条款句项处]{1,2})?(?:修改|修订|改|调整|变更|替换)为(?:[：:]\s*|(?=“))/,
    '',
  )
  return wording === text ? text : wording.replace(/^“([^“”]+)”[。.]?$/, '$1')
}

function readText(value: unknown): string {
  return typeof value === 'string' ? value.trim() : ''
}
