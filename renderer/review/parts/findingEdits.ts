// What the lawyer does with a finding. The wording of the review stays at hand, however often it is changed.

import { spansToMarkdown } from '../../../shared/base/markdown'
import type { NoteInput } from '../../../shared/notes/notes'
import type { ReviewFinding, ReviewWording } from '../../../shared/review/report'

const OWN_ID = 'own-'

function isOwnFinding({ id }: ReviewFinding): boolean {
  return id.startsWith(OWN_ID)
}

export function makeOwnId(now: number): string {
  return `${OWN_ID}${now}`
}

/** One that the lawyer adds, to be filled in. */
export function makeOwnFinding(id: string): ReviewFinding {
  return {
    id,
    source: 'ai',
    userState: 'added',
    clauseIndex: null,
    clauseHeading: '律师补充',
    severity: 'medium',
    title: '新的审查意见',
    analysis: '',
    originalText: '',
    suggestedText: '',
    lawRefs: [],
  }
}

/** A blank title keeps the one before. Also brings a dismissed finding back. Whoever saves the first wording has changed nothing. */
export function editFinding(finding: ReviewFinding, typed: ReviewWording): ReviewFinding {
  const wording = {
    title: typed.title.trim() || finding.title,
    analysis: typed.analysis,
    suggestedText: typed.suggestedText,
  }
  if (isOwnFinding(finding)) return { ...finding, ...wording, userState: 'added' }
  const { title, analysis, suggestedText } = finding
  const aiOriginal = finding.aiOriginal ?? { title, analysis, suggestedText }
  const isOriginal = (['title', 'analysis', 'suggestedText'] as const).every(
    (part) => wording[part] === aiOriginal[part],
  )
  if (isOriginal) return restoreWording({ ...finding, aiOriginal })
  return { ...finding, ...wording, userState: 'edited', aiOriginal }
}

export function restoreWording({ userState: _, aiOriginal, ...finding }: ReviewFinding): ReviewFinding {
  return { ...finding, ...aiOriginal }
}

export function dismissFinding(finding: ReviewFinding): ReviewFinding {
  return { ...finding, userState: 'dismissed' }
}

export function reviveFinding({ userState: _, ...finding }: ReviewFinding): ReviewFinding {
  if (isOwnFinding(finding)) return { ...finding, userState: 'added' }
  return finding.aiOriginal ? { ...finding, userState: 'edited' } : finding
}

/** `fileName` is that of the loaded contract. */
export function makeFindingNote(finding: ReviewFinding, fileName = '合同'): NoteInput {
  const { clauseHeading, title, analysis, originalText, suggestedText, lawRefs } = finding
  const citations = lawRefs.map(({ lawTitle, displayNumber }) => `《${lawTitle}》${displayNumber}`).join('；')
  const parts = [
    `> 来源：《${fileName}》审查 · ${clauseHeading}`,
    analysis,
    originalText && `原文：${originalText}`,
    suggestedText && boldLines(`建议：${suggestedText}`),
    citations && `依据：${citations}`,
  ]
  return {
    title: `[合同审查] ${title}`,
    content: parts.filter((part, index) => index === 1 || part).join('\n\n'),
    tags: ['合同审查'],
    articleIds: lawRefs.flatMap(({ articleId }) => articleId ?? []),
  }
}

/** In a note a bold text ends with its line. */
function boldLines(text: string): string {
  const lines = text.split('\n').map((line) => spansToMarkdown([{ text: line, bold: true, italic: false }]))
  return lines.join('\n')
}
