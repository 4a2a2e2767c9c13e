// A note as a Markdown document for readers outside the program.

import type { NotesExportItem } from '../../shared/documents/exportData'
import { withoutParagraphMarks } from '../../shared/notes/noteMarkdown'
import type { CaseReference } from '../../shared/notes/notes'

/** Ends with a line break. Outside the note's own text no two empty lines follow each other. */
export function exportNoteMarkdown({ note, linkedArticles, caseReferences }: NotesExportItem): string {
  const hasLinks = linkedArticles.length > 0
  const links = linkedArticles.map(({ displayNumber, path }) => `- ${displayNumber} (${path.join(' / ')})`)
  const parts = [
    note.title && `# ${note.title}`,
    '',
    note.tags.length > 0 ? `标签：${note.tags.map((tag) => `#${tag}`).join(' ')}` : '',
    `更新时间：${note.updatedAt}`,
    '',
    hasLinks ? '## 关联法条' : '',
    links.join('\n'),
    '',
    note.anchorText ? '## 针对片段' : '',
    note.anchorText ? `> ${note.anchorText}` : '',
    '',
    '## 笔记',
    '',
    withoutParagraphMarks(note.content),
    '',
    ...caseReferencesMarkdown(caseReferences),
  ]
  return parts.filter((part, index) => part || parts[index - 1]).join('\n')
}

/** The last section; nothing without case references. */
export function caseReferencesMarkdown(caseReferences: CaseReference[]): string[] {
  if (caseReferences.length === 0) return []
  return ['## 关联案例', '', ...caseReferences.flatMap(writeCaseReference)]
}

function writeCaseReference(reference: CaseReference): string[] {
  const { title, caseNumber, court, judgmentDate, source, relevance, summary, quote, url } = reference
  const lines = [
    [court, judgmentDate, source].filter(Boolean).join(' · '),
    relevance && `关联点：${relevance}`,
    summary && `要旨：${summary}`,
    quote && `> ${quote}`,
    url,
  ]
  return [`### ${[title, caseNumber].filter(Boolean).join('｜') || '未命名案例'}`, ...lines.filter(Boolean), '']
}
