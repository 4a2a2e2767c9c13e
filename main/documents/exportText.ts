// The wording that Word files and printed pages share.

import { localDateString } from '../../shared/base/dates'
import type { MarkdownSpan, NoteColor } from '../../shared/base/markdown'
import type { FolderExportData, NotesExportItem } from '../../shared/documents/exportData'
import { archivedLabel } from '../../shared/library/lawStatus'
import type { Law } from '../../shared/library/laws'
import type { CaseReference, Note } from '../../shared/notes/notes'

export const NOTE_COLOR_HEX: Record<NoteColor, string> = {
  red: 'C24137',
  green: '168044',
  orange: 'B46400',
  blue: '2B5BC7',
}

/** Empty for a law of which nothing but the title is known. */
export function lawMetaLine(law: Law): string {
  const { category, issuingAuthority, promulgationDate, effectiveDate, status } = law
  const promulgated = promulgationDate && `${promulgationDate} 公布`
  return joinPresent([
    archivedLabel(status) ?? '',
    category,
    issuingAuthority,
    promulgated,
    effectiveDate && `自 ${effectiveDate} 起施行`,
  ])
}

/** On paper too nobody should take a repealed article for valid. */
export function articleHeading({ lawTitle, displayNumber, status }: FolderExportData['articles'][number]): string {
  return `《${lawTitle}》${displayNumber}${markArchived(status)}`
}

function markArchived(status: string): string {
  const label = archivedLabel(status)
  return label ? `（${label}）` : ''
}

/** A heading of a note is a bold line. It stays with what follows. */
export function isBoldLine(spans: MarkdownSpan[]): boolean {
  return spans.length > 0 && spans.every(({ text, bold }) => bold || !text.trim())
}

/** The paragraphs of an article. Law texts from the web hold lines of invisible blanks. */
export function splitLines(text: string): string[] {
  return text
    .split('\n')
    .map((line) => line.replaceAll('\u200b', '').trim())
    .filter(Boolean)
}

export function noteMetaLine({ tags, updatedAt }: Note): string {
  return joinPresent([tags.map((tag) => `#${tag}`).join(' '), `更新于 ${localDateString(new Date(updatedAt))}`])
}

/** Empty without linked articles. */
export function linkedArticlesLine(articles: NotesExportItem['linkedArticles']): string {
  const labels = articles.map(
    ({ lawTitle, displayNumber, status }) => `${lawTitle} ${displayNumber}${markArchived(status)}`,
  )
  return labels.length > 0 ? `关联法条：${labels.join('；')}` : ''
}

export function caseReferenceLines(reference: CaseReference): { heading: string; body: string[] } {
  const { title, caseNumber, court, judgmentDate, source, relevance, summary, quote, url } = reference
  const lines = [
    joinPresent([court, judgmentDate, source]),
    relevance && `关联点：${relevance}`,
    summary && `要旨：${summary}`,
    quote && `裁判要点：${quote}`,
    url,
  ]
  return { heading: joinPresent([title, caseNumber], '｜') || '未命名案例', body: lines.filter(Boolean) }
}

/** Stands in place of an image that is gone. */
export function imagePlaceholder(alt: string): string {
  return alt ? `［图片：${alt}］` : '［图片］'
}

function joinPresent(texts: string[], separator = ' · '): string {
  return texts.filter(Boolean).join(separator)
}
