// Findings, and what a Word file shows of them, for tests.

import { strFromU8, unzipSync } from 'fflate'
import type { ReviewFinding } from '../../shared/review/report'

export function makeFinding(changes: Partial<ReviewFinding>): ReviewFinding {
  return {
    id: 'f',
    source: 'ai',
    clauseIndex: 1,
    clauseHeading: '第二条 付款',
    severity: 'high',
    title: '账期过长',
    analysis: '',
    originalText: '',
    suggestedText: '',
    lawRefs: [],
    ...changes,
  }
}

/** Each paragraph of a part with its marks: comments as ‹0 …0›, deletions as [-…-], insertions as [+…+], breaks as ¶. */
export function readPart(file: Uint8Array, part = 'document'): string[] {
  const xml = strFromU8(unzipSync(file)[`word/${part}.xml`] ?? new Uint8Array())
  return [...xml.matchAll(/<w:p(?:\s[^>]*)?>(.*?)<\/w:p>/gs)].map(([, paragraph = '']) =>
    paragraph
      .replace(/<w:commentRangeStart w:id="(\d+)"\/>/g, '‹$1 ')
      .replace(/<w:commentRangeEnd w:id="(\d+)"\/>/g, ' $1›')
      .replace(/<w:del (?:[^>]*)>/g, '[-')
      .replaceAll('</w:del>', '-]')
      .replace(/<w:ins (?:[^>]*)>/g, '[+')
      .replaceAll('</w:ins>', '+]')
      .replaceAll('<w:cr/>', '¶')
      .replace(/<[^>]+>/g, ''),
  )
}
