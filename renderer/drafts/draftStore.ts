// The draft that this window has open, and what the next one begins with. Both outlive the page: a click on a citation in a
// draft that is still being written costs nothing.

import { create } from 'zustand'
import { asRecord } from '../../shared/base/asRecord'
import { DRAFT_DOC_TYPES, type DraftDocType } from '../../shared/drafts/builtinTemplates'
import type { DraftEdits } from '../../shared/drafts/draftSlots'
import type { DraftTemplate } from '../../shared/drafts/draftTemplate'
import { keepInPage, readFromPage } from '../ui/pageStorage'

export type SetupValues = {
  /** Left out until one is chosen: the newest then. Null when the words belong to a folder that is gone. */
  folderId?: string | null
  docType: DraftDocType
  /** Of the user's own templates. */
  templateId: string | null
  facts: string
  demand: string
}

export type DraftContent =
  | { kind: 'slots'; template: DraftTemplate; edits: DraftEdits }
  /** Only a text. `isOld`: an early version has stored it so; else the model didn't keep to the template. */
  | { kind: 'text'; text: string; isOld: boolean }

export type OpenDraft = {
  /** Of this opening, not of the record: open editors, rewrites and the talk belong to it. */
  key: string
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

export const useDrafts = create<Drafts>(() => ({
  setup: readSetup(),
  isSetupOpen: true,
  isPreparing: false,
  draft: null,
  fields: {},
  isChatOpen: false,
}))

useDrafts.subscribe(({ setup }, old) => {
  if (setup !== old.setup) keepInPage(SETUP_KEY, JSON.stringify(setup))
})

/** Undefined once another draft is open. */
export function findDraft(key: string): OpenDraft | undefined {
  const { draft } = useDrafts.getState()
  return draft?.key === key ? draft : undefined
}

export function changeSetup(changes: Partial<SetupValues>): void {
  useDrafts.setState(({ setup }) => ({ setup: { ...setup, ...changes } }))
}

/** Typed facts wait here until a draft takes them. */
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
