// Copies for readers outside the case: the parties carry pseudonyms, identifiers are labels, and nothing is ever put
// back. What cites a source stays word for word: statutes, case numbers, courts, dates. Stored data is not touched.

import type { FolderExportData, NotesExportItem } from '../../shared/documents/exportData'
import type { CaseReference, Note, WholeNote } from '../../shared/notes/notes'
import type { EgressPreview } from '../../shared/privacy/egress'
import { beginPass, joinNames } from './beginPass'
import { approveEgress } from './egressApprover'
import { listKnownIdentifiers } from './knownIdentifiers'
import { findMaskRisks, findSensitiveCategories } from './maskAudit'
import { createMaskState, maskTermsForNames, maskText } from './masking'
import type { MaskRules, MaskTerm } from './maskTerms'

const FOLDER_NOTICE = '本件为化名版：当事人已化名，证件号等标识符已替换'
/** Ends the summary of a report's copy. */
export const REVIEW_NOTICE = '（本件为匿名版：当事人已按裁判文书风格化名，证件号等标识符已替换）'

export type Copy<Data> = { data: Data; preview: EgressPreview }

/** A copy is shown like a request when it may still name somebody. Null when the user doesn't want it so. */
export async function approveCopy<Data>(makeCopy: () => Copy<Data>): Promise<Data | null> {
  for (let isReworked = false; ; isReworked = true) {
    const { data, preview } = makeCopy()
    const decision = await approveEgress(preview, { isReworked })
    if (decision !== 'rework') return decision === 'send' ? data : null
  }
}

export function anonymizeNotesExport(items: NotesExportItem[], rules: MaskRules): Copy<NotesExportItem[]> {
  return makeCopy((mask) => items.map((item) => maskNotesItem(item, mask)), rules)
}

export function anonymizeFolderExport(
  { folder, articles, notes }: FolderExportData,
  rules: MaskRules,
): Copy<FolderExportData> {
  return makeCopy((mask) => {
    // Labels are numbered in this order.
    const description = mask(folder.description)
    const name = mask(folder.name)
    return {
      folder: { ...folder, name, description: description ? `${description}（${FOLDER_NOTICE}）` : FOLDER_NOTICE },
      articles,
      notes: notes.map((item) => maskNotesItem(item, mask)),
    }
  }, rules)
}

type Mask = (text: string) => string

/** `write` masks each text that the user has written. Names are looked for in these alone: a statute names no party. */
function makeCopy<Data>(write: (mask: Mask) => Data, rules: MaskRules, terms: MaskTerm[] = []): Copy<Data> {
  const texts: string[] = []
  write((text) => {
    texts.push(joinNames(text, rules, terms))
    return text
  })
  const corpus = texts.filter(Boolean).join('\n')
  // A number that only a later note calls by its name is replaced in the earlier ones too.
  const search = createMaskState(listKnownIdentifiers())
  maskText(corpus, search)
  const state = beginPass(corpus, rules, terms, search.identifiers)
  const masked: string[] = []
  const data = write((text) => {
    masked.push(maskText(joinNames(text, rules, terms), state))
    return masked.at(-1) ?? ''
  })
  const payload = masked.filter(Boolean).join('\n')
  const preview = {
    at: new Date().toISOString(),
    feature: '导出化名版',
    host: '',
    counters: state.counters,
    risks: [...state.doubts, ...findMaskRisks(payload, [...state.byToken.keys()], rules.isStatuteVocabulary)],
    categories: findSensitiveCategories(payload),
    payload,
    materialStart: 0,
    hasImage: false,
  }
  return { data, preview }
}

function maskNotesItem({ note, linkedArticles, caseReferences }: NotesExportItem, mask: Mask): NotesExportItem {
  return {
    note: maskNote(note, mask),
    linkedArticles,
    caseReferences: caseReferences.map((reference) => maskCaseReference(reference, mask)),
  }
}

function maskNote(note: Note, mask: Mask): WholeNote {
  return {
    ...note,
    title: mask(note.title),
    content: mask(note.content),
    tags: note.tags.map(mask),
    // The editor's document holds the real names, and a writer may prefer it to the text.
    contentRich: null,
  }
}

function maskCaseReference(reference: CaseReference, mask: Mask): CaseReference {
  return {
    ...reference,
    title: mask(reference.title),
    summary: mask(reference.summary),
    relevance: mask(reference.relevance),
    quote: mask(reference.quote),
    tags: reference.tags.map(mask),
  }
}

type ReviewFindingTexts = Wording & { clauseHeading: string; originalText: string; aiOriginal?: Wording }
type Wording = { title: string; analysis: string; suggestedText: string }

/** What the copy changes of a review's report. Reports are archived as they stand, so older ones lack some fields. */
type ReviewTexts = {
  fileName: string
  stanceLabel?: string
  summary: string
  findings: ReviewFindingTexts[]
  clauses?: { heading: string; text: string }[]
  parties?: unknown
  maskSummary?: unknown
}

/** The given parties take the first pseudonyms. */
export function anonymizeReviewReport<Report extends ReviewTexts>(
  report: Report,
  parties: string[],
  rules: MaskRules,
): Copy<Report> {
  const write = (mask: Mask) => {
    const copy = { ...report, fileName: mask(report.fileName) }
    if (copy.stanceLabel) copy.stanceLabel = mask(copy.stanceLabel)
    copy.summary = mask(copy.summary) + REVIEW_NOTICE
    copy.findings = copy.findings.map((finding) => maskFinding(finding, mask))
    copy.clauses = copy.clauses?.map((clause) => ({
      ...clause,
      heading: mask(clause.heading),
      text: mask(clause.text),
    }))
    delete copy.parties
    delete copy.maskSummary
    return copy
  }
  return makeCopy(write, rules, maskTermsForNames(parties))
}

function maskFinding(finding: ReviewFindingTexts, mask: Mask): ReviewFindingTexts {
  const { clauseHeading, originalText, aiOriginal } = finding
  return {
    ...finding,
    clauseHeading: mask(clauseHeading),
    originalText: mask(originalText),
    ...maskWording(finding, mask),
    ...(aiOriginal && { aiOriginal: maskWording(aiOriginal, mask) }),
  }
}

function maskWording({ title, analysis, suggestedText }: Wording, mask: Mask): Wording {
  return { title: mask(title), analysis: mask(analysis), suggestedText: mask(suggestedText) }
}
