// Holds the laws that a finding cites against the library: whether the article is there, is in force, and says what is quoted.
// Models name laws in their text too, without listing them.

import { isRecord } from '../../shared/base/asRecord'
import { numberToChineseNumeral } from '../../shared/base/chineseNumerals'
import { extractLawRefs } from '../../shared/library/lawRefSpans'
import type { LawRef, ResolvedLawRef } from '../../shared/library/search'
import type { ReviewFinding, ReviewLawRef } from '../../shared/review/report'
import { withUsualMarks } from '../ai/quotations'

/** Where the library holds these articles. Those that it lacks are left out. */
export type LawRefResolver = (refs: LawRef[]) => ResolvedLawRef[]

/** Looks up the citations of all findings at once: each request of the library reads the titles of all its laws. `raws` are the
 *  findings as the model has written them. Words that the contract itself has are no quotation of a law. */
export function checkCitations(
  findings: ReviewFinding[],
  raws: Record<string, unknown>[],
  contractText: string,
  resolveRefs: LawRefResolver,
): ReviewFinding[] {
  const cited = findings.map(({ analysis }, index) => [...readListed(raws[index]?.lawRefs), ...readWritten(analysis)])
  const resolved = new Map(resolveRefs(cited.flat()).map((ref) => [keyOf(ref), ref]))
  return findings.map((finding, index) => {
    const citations: Citation[] = []
    for (const ref of cited[index] ?? []) {
      const article = resolved.get(keyOf(ref))
      const lawRef = describe(ref, article)
      const known = citations.find((citation) => isSame(citation.lawRef, lawRef))
      if (known) known.start ??= ref.start
      else citations.push({ lawRef, article, start: ref.start })
    }
    const quotations = readQuotations(finding.analysis, contractText)
    return { ...finding, lawRefs: citations.map((citation) => judge(citation, citations, quotations)) }
  })
}

type CitedRef = Required<Pick<LawRef, 'lawTitle' | 'articleNumber'>> & {
  displayNumber: string
  /** Where the analysis names it. */
  start?: number
}

const MAX_LISTED = 5

function readListed(lawRefs: unknown): CitedRef[] {
  const refs = Array.isArray(lawRefs) ? lawRefs.filter(isRecord) : []
  return refs
    .flatMap(({ lawTitle, articleNumber }): CitedRef[] => {
      if (typeof lawTitle !== 'string' || typeof articleNumber !== 'number') return []
      return [{ lawTitle, articleNumber, displayNumber: `第${articleNumeral(articleNumber)}条` }]
    })
    .slice(0, MAX_LISTED)
}

/** As given when no article can have such a number. */
function articleNumeral(articleNumber: number): string {
  const isArticleNumber = Number.isInteger(articleNumber) && articleNumber >= 1 && articleNumber <= 99_999
  return isArticleNumber ? numberToChineseNumeral(articleNumber) : String(articleNumber)
}

function readWritten(analysis: string): CitedRef[] {
  return extractLawRefs(analysis).flatMap(({ lawTitle, articleNumber, text, start }): CitedRef[] => {
    if (articleNumber === undefined) return []
    return [{ lawTitle, articleNumber, displayNumber: /第[^第]*$/.exec(text)?.[0] ?? '', start }]
  })
}

type Citation = Pick<CitedRef, 'start'> & { lawRef: ReviewLawRef; article?: ResolvedLawRef }

/** The library answers with trimmed titles. */
function keyOf({ lawTitle, articleNumber }: LawRef): string {
  return `${lawTitle.trim()} ${articleNumber}`
}

function isSame(known: ReviewLawRef, { articleId, lawTitle, displayNumber }: ReviewLawRef): boolean {
  if (articleId || known.articleId) return known.articleId === articleId
  return known.lawTitle.endsWith(lawTitle) && known.displayNumber === displayNumber
}

function describe({ lawTitle, displayNumber }: CitedRef, article?: ResolvedLawRef): ReviewLawRef {
  if (!article?.articleId || !article.displayNumber) {
    return { lawTitle: lawTitle.replace(/[《》]/g, ''), displayNumber, articleId: null }
  }
  const { resolvedLawTitle, articleId, isUserModified } = article
  const found = { lawTitle: resolvedLawTitle, displayNumber: article.displayNumber, articleId }
  return { ...found, ...(isUserModified && { isUserModified }) }
}

type Quotation = { text: string; start: number }

function readQuotations(analysis: string, contractText: string): Quotation[] {
  const quotations = withUsualMarks(analysis).matchAll(/“([^“”]{8,})”/g)
  return Array.from(quotations, ({ 1: text = '', index }) => ({ text, start: index })).filter(
    ({ text }) => !holds(contractText, text),
  )
}

/** A quotation belongs to the article that has its words, else to the one that was named last before it. */
function judge({ lawRef, article, start }: Citation, all: Citation[], quotations: Quotation[]): ReviewLawRef {
  if (!article || !lawRef.articleId) return lawRef
  const { text = '', isYounger } = article
  const status = isYounger ? 'amended' : article.status
  const isQuoted = quotations.some((quotation) => holds(text, quotation.text))
  const isMisquoted = quotations.some((quotation) => {
    const places = all.flatMap((citation) => citation.start ?? [])
    const owner = Math.max(...places.filter((place) => place < quotation.start))
    const isOwn = owner === start || (all.length === 1 && places.length === 0)
    return isOwn && !text.endsWith('…') && !all.some((other) => holds(other.article?.text ?? '', quotation.text))
  })
  return {
    ...lawRef,
    ...(status !== 'effective' && { status }),
    ...(isMisquoted ? { quotation: 'differs' as const } : isQuoted && { quotation: 'matches' as const }),
  }
}

function holds(text: string, words: string): boolean {
  const bare = (written: string) => written.replace(/[^\p{L}\p{N}]/gu, '')
  return bare(text).includes(bare(words))
}
