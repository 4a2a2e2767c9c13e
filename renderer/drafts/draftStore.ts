// The draft that this window has open, and what the next one begins with. Both outlive the page: a click on a citation in a
// draft that is still being written costs nothing.

import { create } from 'zustand'
import { asRecord } from '../../shared/base/asRecord'
import { DRAFT_DOC_TYPES, type DraftDocType } from '../../shared/drafts/builtinTemplates'
import type { DraftEdits } from '../../shared/drafts/draftSlots'
import type { DraftTemplate } from '../../shared/drafts/draftTemplate'
import { openPlace, readText, typeText } from '../base/typedTexts'
import { keepInPage, readFromPage } from '../ui/pageStorage'

export type SetupValues = {
  /** Left out until one is chosen: the newest then. Null when the words belong to a folder that is gone. */
  folderId?: string | null
  docType: DraftDocType
  /** Of the user's own templates. */
  templateId: string | null
  facts: string
  /** What the case's records said when the lawyer began to write in the field for the facts, which holds `facts` alone from
   *  then on. Before that it begins with what they say now. */
  begunWith?: string
  demand: string
}

export type DraftContent =
  | { kind: 'slots'; template: DraftTemplate; edits: DraftEdits }
  /** Only a text. `isOld`: an early version has stored it so; else the model didn't keep to the template. */
  | { kind: 'text'; text: string; isOld: boolean }

export type OpenDraft = {
  /** Of its record, which the first save makes. Open editors, rewrites and the talk belong to it too. */
  id: string
  hasRecord: boolean
  title: string
  docType: string
  folder: { id?: string; name: string }
  /** The lawyer's own words on this case. Those in the setup may be of another. */
  facts: string
  demand: string
  content: DraftContent
  isWriting: boolean
  /** The section that the model has come to. */
  writtenSection?: string
  /** Of the material. */
  leftOut: string[]
  /** Words of the model that nothing bears out. A doubt counts as long as they stand in the draft. */
  doubts: string[]
  /** Why the document isn't whole, until the lawyer takes it in hand. */
  failure?: string
}

/** A place while the lawyer writes in it by hand. */
export type OpenField = {
  typed: string
  /** What stood there when its editor opened. */
  from: string
  /** What is selected at first: a gap that was pressed, as a piece of `from`. */
  gap?: { start: number; end: number }
}

type Drafts = {
  setup: SetupValues
  isSetupOpen: boolean
  /** The material of a new draft is being gathered. */
  isPreparing: boolean
  draft: OpenDraft | null
  /** The open editors, by slot. */
  fields: Record<string, OpenField | undefined>
  isChatOpen: boolean
}

const SETUP_KEY = 'kestrane-draft-setup'
const WORDS_PLACE = 'draft-words'
type SetupWords = Pick<SetupValues, 'folderId' | 'facts' | 'begunWith' | 'demand'>

export const useDrafts = create<Drafts>(() => ({
  setup: readSetup(),
  isSetupOpen: true,
  isPreparing: false,
  draft: null,
  fields: {},
  isChatOpen: false,
}))

useDrafts.subscribe(({ setup }, old) => {
  if (setup !== old.setup) keepSetup(setup)
})

/** The words are typed text, the rest is a choice. */
function keepSetup({ facts, begunWith, demand, ...choice }: SetupValues): void {
  const words: SetupWords = { folderId: choice.folderId, facts, begunWith, demand }
  typeText(WORDS_PLACE, facts || begunWith || demand ? words : undefined)
  keepInPage(SETUP_KEY, JSON.stringify(choice))
}

/** Typed facts wait here until a draft takes them. */
export async function takeUpWords(): Promise<void> {
  await openPlace(WORDS_PLACE)
  const words = readText(WORDS_PLACE) as SetupWords | undefined
  if (words) changeSetup(words)
}

// Those of an earlier version.
if (useDrafts.getState().setup.facts || useDrafts.getState().setup.demand) keepSetup(useDrafts.getState().setup)

/** Undefined once another draft is open. */
export function findDraft(id: string): OpenDraft | undefined {
  const { draft } = useDrafts.getState()
  return draft?.id === id ? draft : undefined
}

export function setHasRecord(id: string, hasRecord: boolean): void {
  const draft = findDraft(id)
  if (draft && draft.hasRecord !== hasRecord) useDrafts.setState({ draft: { ...draft, hasRecord } })
}

export function changeSetup(changes: Partial<SetupValues>): void {
  useDrafts.setState(({ setup }) => ({ setup: { ...setup, ...changes } }))
}

export function clearWords(): void {
  changeSetup({ facts: '', begunWith: undefined, demand: '' })
}

/** What stands in the field for the facts, where `known` is what the case's records say. */
export function shownFacts({ facts, begunWith }: SetupValues, known: string): string {
  return begunWith === undefined ? [known, facts].filter(Boolean).join('\n') : facts
}

/** An earlier version kept the words here too. */
function readSetup(): SetupValues {
  const stored = asRecord(readFromPage(SETUP_KEY))
  const text = (value: unknown) => (typeof value === 'string' ? value : '')
  return {
    folderId: stored.folderId === null ? null : text(stored.folderId) || undefined,
    docType: DRAFT_DOC_TYPES.find(({ id }) => id === stored.docType)?.id ?? 'complaint',
    templateId: text(stored.templateId) || null,
    facts: text(stored.facts),
    demand: text(stored.demand),
  }
}
