// Copies for readers outside the case: the parties carry pseudonyms, identifiers are labels, and nothing is ever put
// back. What cites a source stays word for word: statutes, case numbers, courts, dates. Stored data is not touched.

import type { FolderExportData, NotesExportItem } from '../../shared/documents/exportData'
import type { CaseReference, Note, WholeNote } from '../../shared/notes/notes'
import { listKnownIdentifiers } from './knownIdentifiers'
import { createMaskState, type MaskState, maskTermsForNames, maskText, seedMaskTerms, seedRedactions } from './masking'
import type { MaskRules } from './maskTerms'
import { discoverMaskTerms } from './partyDiscovery'

const FOLDER_NOTICE = '本件为化名版：当事人已化名，证件号等标识符已替换'
/** Ends the summary of a report's copy. */
export const REVIEW_NOTICE = '（本件为匿名版：当事人已按裁判文书风格化名，证件号等标识符已替换）'

export function anonymizeNotesExport(items: NotesExportItem[], rules: MaskRules): NotesExportItem[] {
  const mask = createMask(listNoteTexts(items), rules)
  return items.map((item) => maskNotesItem(item, mask))
}

export function anonymizeFolderExport(
  { folder, articles, notes }: FolderExportData,
  rules: MaskRules,
): FolderExportData {
  const mask = createMask([folder.name, folder.description, ...listNoteTexts(notes)], rules)
  // Labels are numbered in this order.
  const description = mask(folder.description)
  const name = mask(folder.name)
  return {
    folder: { ...folder, name, description: description ? `${description}（${FOLDER_NOTICE}）` : FOLDER_NOTICE },
    articles,
    notes: notes.map((item) => maskNotesItem(item, mask)),
  }
}

type Mask = (text: string) => string

/** Only what the user has written is searched for names: a statute names no party. */
function createMask(texts: string[], rules: MaskRules): Mask {
  const corpus = texts.filter(Boolean).join('\n')
  const state = createCopyState(corpus)
  seedRedactions(state, rules.redact, corpus)
  const terms = [...rules.force, ...discoverMaskTerms(corpus, rules.isStatuteVocabulary)]
  seedMaskTerms(state, terms, corpus, rules.isStatuteVocabulary)
  return (text) => maskText(text, state)
}

/** A number that only a later note calls by its name is replaced in the earlier ones too. */
function createCopyState(corpus: string): MaskState {
  const search = createMaskState(listKnownIdentifiers())
  maskText(corpus, search)
  return createMaskState(search.identifiers)
}

function listNoteTexts(items: NotesExportItem[]): string[] {
  return items.flatMap(({ note, caseReferences }) => [
    ...[note.title, note.content, ...note.tags],
    ...caseReferences.flatMap(({ title, summary, relevance, quote, tags }) => [
      title,
      summary,
      relevance,
      quote,
      ...tags,
    ]),
  ])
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

/** Replaces the given parties, the words that never leave, and identifiers; no other name. */
export function anonymizeReviewReport<Report extends ReviewTexts>(
  report: Report,
  parties: { name: string }[],
  { isStatuteVocabulary, redact = [] }: Partial<Pick<MaskRules, 'isStatuteVocabulary' | 'redact'>> = {},
): Report {
  const corpus = JSON.stringify(report)
  const state = createCopyState(corpus)
  const terms = maskTermsForNames(parties.map(({ name }) => name))
  seedRedactions(state, redact, corpus)
  seedMaskTerms(state, terms, corpus, isStatuteVocabulary)
  const mask: Mask = (text) => maskText(text, state)
  const copy = { ...report, fileName: mask(report.fileName) }
  if (copy.stanceLabel) copy.stanceLabel = mask(copy.stanceLabel)
  copy.summary = mask(copy.summary) + REVIEW_NOTICE
  copy.findings = copy.findings.map((finding) => maskFinding(finding, mask))
  copy.clauses = copy.clauses?.map((clause) => ({ ...clause, heading: mask(clause.heading), text: mask(clause.text) }))
  delete copy.parties
  delete copy.maskSummary
  return copy
}

function maskFinding(finding: ReviewFindingTexts, mask: Mask): ReviewFindingTexts {
  const { clauseHeading, title, analysis, originalText, suggestedText, aiOriginal } = finding
  return {
    ...finding,
    clauseHeading: mask(clauseHeading),
    title: mask(title),
    analysis: mask(analysis),
    originalText: mask(originalText),
    suggestedText: mask(suggestedText),
    ...(aiOriginal && {
      aiOriginal: {
        title: mask(aiOriginal.title),
        analysis: mask(aiOriginal.analysis),
        suggestedText: mask(aiOriginal.suggestedText),
      },
    }),
  }
}
