// The text form of a case reference: what a lawyer pastes from a database of judgments, and edits afterwards.

import type { CaseCitation } from '../../shared/notes'

const CASE_NUMBER = /[（(][^）)\n]{2,}[）)][^\s，,。；;]*号/
const WRITTEN_DATE = /(?:19|20)\d{2}[年./-]\d{1,2}[月./-]\d{1,2}日?/
const WEB_ADDRESS = /https?:\/\/\S+/
const TAG = /#([\p{Script=Han}A-Za-z0-9_-]+)/gu

/** Reads the fields of a pasted text, whose first line is the title. Without any text the title is empty. */
export function parseCaseCitationText(text: string): CaseCitation {
  const lines = splitLines(text)
  const body = lines.join('\n')
  const caseNumber = CASE_NUMBER.exec(body)?.[0] ?? ''
  const writtenDate = WRITTEN_DATE.exec(body)?.[0] ?? ''
  const url = WEB_ADDRESS.exec(body)?.[0] ?? ''
  const isRead = (line: string) =>
    [caseNumber, writtenDate].some((part) => part && line.includes(part)) || line === url || line.startsWith('#')
  const remaining = lines.slice(1).filter((line) => !isRead(line))
  return {
    title: stripCasePrefix(lines.at(0) ?? ''),
    caseNumber,
    court: courtFromLines(lines, caseNumber, writtenDate),
    judgmentDate: normalizeCnDate(writtenDate),
    source: '',
    url,
    relevance: remaining.at(0) ?? '',
    summary: remaining.join('\n'),
    quote: holdingFromLines(remaining),
    tags: Array.from(body.matchAll(TAG), ([, tag = '']) => tag),
  }
}

/** Empty without a record. What the summary says already is not repeated. */
export function formatCaseCitation(citation: CaseCitation | null): string {
  if (!citation) return ''
  const { title, caseNumber, court, judgmentDate, relevance, summary, quote, url, tags } = citation
  const summaryLines = splitLines(summary)
  const isQuoteInSummary = summaryLines.includes(quote) || holdingFromLines(summaryLines) === quote
  const lines = [
    title,
    [caseNumber, court, judgmentDate].filter(Boolean).join(' · '),
    summaryLines.includes(relevance) ? '' : relevance,
    summary,
    isQuoteInSummary ? '' : quote,
    url,
    tags.map((tag) => `#${tag}`).join(' '),
  ]
  return lines.filter(Boolean).join('\n')
}

/**
 * The record after an edit of its text form; null when nothing changed. Fields that the user left alone keep their
 * values, those too that the text doesn't show or that can't be read back from it.
 */
export function editCaseCitation(citation: CaseCitation, text: string): CaseCitation | null {
  const shown = formatCaseCitation(citation)
  const before = parseCaseCitationText(shown)
  const after = parseCaseCitationText(text)
  if (splitLines(text).join('\n') === splitLines(shown).join('\n')) return null
  const keep = (field: 'title' | 'caseNumber' | 'court' | 'judgmentDate' | 'url') =>
    after[field] === before[field] ? citation[field] : after[field]
  const { relevance, summary, quote } = after.summary === before.summary ? citation : keepApart(citation, after)
  return {
    title: keep('title'),
    caseNumber: keep('caseNumber'),
    court: keep('court'),
    judgmentDate: keep('judgmentDate'),
    source: citation.source,
    url: keep('url'),
    relevance,
    summary,
    quote,
    tags: after.tags.join() === before.tags.join() ? citation.tags : after.tags,
  }
}

/** Relevance and quote with lines of their own keep them, so that these don't also stand in the summary. */
function keepApart(citation: CaseCitation, after: CaseCitation) {
  const lines = splitLines(after.summary)
  const summaryLines = splitLines(citation.summary)
  const relevance = lines.includes(citation.relevance) ? citation.relevance : citation.relevance && after.relevance
  const quote = lines.includes(citation.quote) ? citation.quote : after.quote
  const ownLines = [
    summaryLines.includes(citation.relevance) ? '' : relevance,
    summaryLines.includes(citation.quote) ? '' : quote,
  ]
  return { relevance, summary: lines.filter((line) => !ownLines.includes(line)).join('\n'), quote }
}

function splitLines(text: string): string[] {
  return text
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean)
}

function stripCasePrefix(line: string): string {
  return line.replace(/^案例[:：]\s*/, '').trim()
}

/** 2023年5月6日 becomes 2023-5-6. */
function normalizeCnDate(date: string): string {
  return date.replace('年', '-').replace('月', '-').replace('日', '').replace(/[/.]/g, '-')
}

function courtFromLines(lines: string[], caseNumber: string, writtenDate: string): string {
  const line = lines.find((candidate) => candidate.includes('法院')) ?? ''
  const rest = line
    .replace(caseNumber, '')
    .replace(writtenDate, '')
    .replace(/法院[:：]\s*/, '')
  const pieces = rest.split(/[·，,。；;]/).map((piece) => piece.trim())
  return pieces.find(Boolean) ?? ''
}

function holdingFromLines(lines: string[]): string {
  const line = lines.find((candidate) => /裁判观点|裁判要旨|法院认为/.test(candidate)) ?? ''
  return line.replace(/^(裁判观点|裁判要旨|法院认为)[:：]?\s*/, '').trim()
}
