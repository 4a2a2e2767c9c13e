// Copies for readers outside the case: the parties carry pseudonyms, identifiers are labels, and nothing is ever put
// back. What cites a source stays word for word: statutes, case numbers, courts, dates. Stored data is not touched.

import { IMAGE_REFERENCE, withoutFormats } from '../../shared/base/markdown'
import type { FolderExportData, NotesExportItem } from '../../shared/documents/exportData'
import type { Folder } from '../../shared/folders/folders'
import type { CaseReference, Note } from '../../shared/notes/notes'
import type { EgressPreview } from '../../shared/privacy/egress'
import type { ContractClause } from '../../shared/review/contract'
import type { ReviewFinding, ReviewReport, ReviewWording } from '../../shared/review/report'
import { beginPass, joinNamesOfAll, moveFormatsOutOfWords } from './beginPass'
import { approveEgress } from './egressApprover'
import { listKnownIdentifiers } from './knownIdentifiers'
import { findSensitiveCategories, listRisks } from './maskAudit'
import { createMaskState, maskTermsForNames, maskText } from './masking'
import type { MaskRules, MaskTerm } from './maskTerms'

const FOLDER_NOTICE = '本件为化名版：已识别的当事人均已化名，证件号等标识符已替换'
/** Ends the summary of a report's copy. */
export const REVIEW_NOTICE = '（本件为匿名版：已识别的当事人均已按裁判文书风格化名，证件号等标识符已替换）'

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
  return makeCopy((mask) => items.map((item) => copyFields(item, NOTES_ITEM, mask)), rules)
}

export function anonymizeFolderExport(data: FolderExportData, rules: MaskRules): Copy<FolderExportData> {
  return makeCopy((mask) => {
    const { folder, ...rest } = copyFields(data, FOLDER_DATA, mask)
    const { description } = folder
    return {
      ...rest,
      folder: { ...folder, description: description ? `${description}（${FOLDER_NOTICE}）` : FOLDER_NOTICE },
    }
  }, rules)
}

/** The given parties take the first pseudonyms. Reports are archived as they stand, so older ones lack some fields. */
export function anonymizeReviewReport(report: ReviewReport, parties: string[], rules: MaskRules): Copy<ReviewReport> {
  const write = (mask: Mask) => {
    const copy = copyFields(report, REVIEW, mask)
    return { ...copy, summary: copy.summary + REVIEW_NOTICE }
  }
  return makeCopy(write, rules, maskTermsForNames(parties))
}

/** `isMarkdown` for what may be bold or coloured, also within a name. */
type Mask = (text: string, isMarkdown?: boolean) => string

/** `write` masks each text that the user has written. Names are looked for in these alone: a statute names no party. */
function makeCopy<Data>(write: (mask: Mask) => Data, rules: MaskRules, terms: MaskTerm[] = []): Copy<Data> {
  const texts: { text: string; isMarkdown: boolean }[] = []
  write((text, isMarkdown = false) => {
    texts.push({ text, isMarkdown })
    return text
  })
  const plain = texts.map(({ text, isMarkdown }) => (isMarkdown ? withoutFormats(text) : text))
  const read = joinNamesOfAll(plain, rules, terms)
  const corpus = read.filter(Boolean).join('\n')
  // A number that only a later note calls by its name is replaced in the earlier ones too.
  const search = createMaskState(listKnownIdentifiers())
  maskText(corpus, search)
  const state = beginPass(corpus, rules, terms, search.identifiers)
  const words = [...state.terms.keys(), ...state.identifiers.keys(), ...search.byValue.keys()]
  const formatted = texts.flatMap(({ text, isMarkdown }) => (isMarkdown ? text : []))
  const whole = changeAll(formatted, (text) => moveFormatsOutOfWords(words, text)).values()
  const written = texts.map(({ text, isMarkdown }) => (isMarkdown && whole.next().value) || text)
  const masked = changeAll(joinNamesOfAll(written, rules, terms), (text) => maskText(text, state))
  const rest = masked.values()
  const data = write(() => rest.next().value ?? '')
  const payload = masked.filter(Boolean).join('\n')
  const preview = {
    at: new Date().toISOString(),
    feature: '导出化名版',
    host: '',
    counters: state.counters,
    risks: listRisks(state, payload, rules.isStatuteVocabulary),
    categories: findSensitiveCategories(payload),
    payload,
    materialStart: 0,
    hasImage: false,
  }
  return { data, preview }
}

/** As one text: each search begins with all names and numbers of the copy, and a large case has thousands in hundreds of notes. */
function changeAll(texts: readonly string[], change: (text: string) => string): string[] {
  const between = '\n\u2029\n'
  const changed = change(texts.join(between)).split(between)
  return changed.length === texts.length ? changed : texts.map(change)
}

/** `string` holds a text, a key such as "high" none; of lists and records nobody knows. */
type HoldsText<Value> = string extends Value
  ? true
  : NonNullable<Value> extends string | number | boolean
    ? false
    : true
type Treatment<Value> = 'masked' | 'kept' | 'left out' | ((value: NonNullable<Value>, mask: Mask) => Value)
/** What a copy does with each field that may hold text. Whoever adds such a field is asked by the compiler: decide it here. */
type Treatments<Item> = {
  [Name in keyof Item as HoldsText<Item[Name]> extends true ? Name : never]-?: Treatment<Item[Name]>
}

/** In the order of the treatments: so the labels are numbered. */
function copyFields<Item extends object>(item: Item, treatments: Treatments<Item>, mask: Mask): Item {
  // The loop loses the types of the fields; `Treatments` has checked each pair.
  const copy = { ...item } as Record<string, unknown>
  for (const [name, treatment] of Object.entries(treatments) as [string, Treatment<unknown>][]) {
    const value = copy[name]
    if (treatment === 'left out') delete copy[name]
    else if (value !== null && value !== undefined) copy[name] = treat(value, treatment, mask)
  }
  return copy as Item
}

function treat(value: object | string | number | boolean, treatment: Treatment<unknown>, mask: Mask): unknown {
  if (typeof treatment === 'function') return treatment(value, mask)
  if (treatment !== 'masked') return value
  return Array.isArray(value) ? value.map((text) => mask(String(text))) : mask(String(value))
}

const eachOf =
  <Item extends object>(treatments: Treatments<Item>) =>
  (items: Item[], mask: Mask) =>
    items.map((item) => copyFields(item, treatments, mask))

const NOTE: Treatments<Note> = {
  id: 'kept',
  title: 'masked',
  content: (text, mask) => mask(withoutImages(text), true),
  // The words of a statute.
  anchorText: 'kept',
  tags: 'masked',
  linkedArticleIds: 'kept',
  archivedLinks: 'kept',
  createdAt: 'kept',
  updatedAt: 'kept',
}

const CASE_REFERENCE: Treatments<CaseReference> = {
  title: 'masked',
  summary: 'masked',
  relevance: 'masked',
  quote: 'masked',
  tags: 'masked',
  // 李军提供
  source: 'masked',
  // By these a reader finds the source.
  court: 'kept',
  caseNumber: 'kept',
  judgmentDate: 'kept',
  url: 'kept',
  id: 'kept',
  noteId: 'kept',
  createdAt: 'kept',
  updatedAt: 'kept',
}

const NOTES_ITEM: Treatments<NotesExportItem> = {
  // The editor's document holds the real names, and a writer may prefer it to the text.
  note: (note, mask) => ({ ...copyFields(note, NOTE, mask), contentRich: null }),
  linkedArticles: 'kept',
  caseReferences: eachOf(CASE_REFERENCE),
}

const FOLDER: Treatments<Folder> = {
  description: 'masked',
  name: 'masked',
  id: 'kept',
  createdAt: 'kept',
  updatedAt: 'kept',
}

const FOLDER_DATA: Treatments<FolderExportData> = {
  folder: (folder, mask) => copyFields(folder, FOLDER, mask),
  articles: 'kept',
  notes: eachOf(NOTES_ITEM),
}

const WORDING: Treatments<ReviewWording> = { title: 'masked', analysis: 'masked', suggestedText: 'masked' }

const FINDING: Treatments<ReviewFinding> = {
  id: 'kept',
  clauseHeading: 'masked',
  originalText: 'masked',
  ...WORDING,
  aiOriginal: (wording, mask) => copyFields(wording, WORDING, mask),
  lawRefs: 'kept',
}

const REVIEW: Treatments<ReviewReport> = {
  fileName: 'masked',
  filePath: 'left out',
  stanceLabel: 'masked',
  summary: 'masked',
  findings: eachOf(FINDING),
  clauses: eachOf<ContractClause>({ heading: 'masked', text: 'masked' }),
  missingSections: 'masked',
  parties: 'left out',
  maskSummary: 'left out',
  contractType: 'kept',
  reviewedAt: 'kept',
  model: 'kept',
}

/** Nobody can replace a name in a picture. */
function withoutImages(markdown: string): string {
  // Cut first: searched as a whole, a long text is read to its end from every "![" that nothing closes.
  return markdown
    .split(/(?=!\[)/)
    .map((text) => text.replace(IMAGE_AT_START, (_, alt: string) => `［图片未收入化名版${alt && `：${alt}`}］`))
    .join('')
}

const IMAGE_AT_START = new RegExp(`^${IMAGE_REFERENCE}`)
