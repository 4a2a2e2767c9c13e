// Holds the laws that a finding cites against the library: whether the article is there, is in force, and says what is quoted.
// Models name laws in their text too, without listing them.

import { extractLawRefs, type LawRefSpan } from '../../shared/library/lawRefSpans'
import type { ResolvedLawRef } from '../../shared/library/search'
import type { ReviewFinding, ReviewLawRef } from '../../shared/review/report'
import { withUsualMarks } from '../ai/quotations'
import type { LawRefResolver } from './reviewReply'

/** Looks up the citations of all findings at once. Words that the contract itself has are no quotation of a law. */
export function checkCitations(
  findings: ReviewFinding[],
  contractText: string,
  resolveRefs: LawRefResolver,
): ReviewFinding[] {
  const cited = findings.map(({ lawRefs, analysis }) => ({
    listed: lawRefs.map(({ lawTitle, displayNumber }) => extractLawRefs(`《${lawTitle}》${displayNumber}`)[0]),
    written: extractLawRefs(analysis).filter(({ articleNumber }) => articleNumber !== undefined),
  }))
  const wanted = cited.flatMap(({ listed, written }) => [...listed.filter((ref) => ref !== undefined), ...written])
  const resolved = new Map(wanted.length > 0 ? resolveRefs(wanted).map((ref) => [keyOf(ref), ref]) : [])
  const find = (ref?: LawRefSpan) => ref && resolved.get(keyOf(ref))
  return findings.map((finding, index) => {
    const { listed = [], written = [] } = cited[index] ?? {}
    const quotations = readQuotations(finding.analysis, contractText)
    const citations: Citation[] = finding.lawRefs.map((lawRef, place) => ({ lawRef, article: find(listed[place]) }))
    for (const ref of written) {
      const article = find(ref)
      const known = citations.find(({ lawRef }) => isSame(lawRef, ref, article))
      if (known) known.start ??= ref.start
      else citations.push({ lawRef: describe(ref, article), article, start: ref.start })
    }
    return { ...finding, lawRefs: citations.map((citation) => judge(citation, citations, quotations)) }
  })
}

type Citation = {
  lawRef: ReviewLawRef
  article?: ResolvedLawRef
  /** Where the analysis names it. */
  start?: number
}

function keyOf({ lawTitle, articleNumber }: { lawTitle: string; articleNumber?: number }): string {
  return `${lawTitle.trim()} ${articleNumber}`
}

function isSame(lawRef: ReviewLawRef, { lawTitle, text }: LawRefSpan, article?: ResolvedLawRef): boolean {
  if (article?.articleId) return lawRef.articleId === article.articleId
  return lawRef.lawTitle.endsWith(lawTitle) && text.endsWith(lawRef.displayNumber)
}

function describe({ lawTitle, text }: LawRefSpan, article?: ResolvedLawRef): ReviewLawRef {
  if (article?.articleId && article.displayNumber) {
    const { resolvedLawTitle, displayNumber, articleId, isUserModified } = article
    return { lawTitle: resolvedLawTitle, displayNumber, articleId, ...(isUserModified && { isUserModified }) }
  }
  return { lawTitle, displayNumber: /第[^第]*$/.exec(text)?.[0] ?? '', articleId: null }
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
  if (!article?.text || !lawRef.articleId) return lawRef
  const { text, status } = article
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
