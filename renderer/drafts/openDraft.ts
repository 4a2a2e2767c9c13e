// Drafts come from the archive and go back to it. One is open at a time.

import { DRAFT_DOC_TYPES } from '../../shared/drafts/builtinTemplates'
import type { Folder } from '../../shared/folders/folders'
import { useAppStore } from '../base/store'
import { toast } from '../ui/toast'
import { changeSetup, clearWords, type OpenDraft, setHasRecord, useDrafts } from './draftStore'
import { saveFields } from './editDraft'
import { readDraft, takeUpStored } from './readDraft'
import { deleteDraft, isDraftSaved, unsavedChanges } from './saveDraft'
import { stopDraft } from './writeDraft'

/** Reads the record anew: another window may have worked on it. */
export async function openDraftRecord(recordId: string): Promise<void> {
  const { draft: old } = useDrafts.getState()
  if (old?.id === recordId) {
    useDrafts.setState({ isSetupOpen: false })
    return
  }
  leaveDraft()
  const record = await kestrane.getAiRecord(recordId)
  if (!record) {
    toast('这份草稿已经删除', { tone: 'danger' })
    return
  }
  useDrafts.setState({ draft: readDraft(record), isSetupOpen: false })
}

/** Takes up what another window has stored since. */
export async function refreshDraft(): Promise<void> {
  const { draft } = useDrafts.getState()
  if (!draft?.hasRecord) return
  const record = await kestrane.getAiRecord(draft.id)
  // A change of the meantime brings the record along once it is stored.
  if (useDrafts.getState().draft !== draft) return
  // A deleted one stays on the screen, and a change stores it again.
  if (!record) setHasRecord(draft.id, false)
  else takeUpStored(record, unsavedChanges(draft.id))
}

export function closeDraft(): void {
  leaveDraft()
  useDrafts.setState({ draft: null, isSetupOpen: true })
}

/** The open draft, with all that was typed. */
export async function deleteOpenDraft(): Promise<void> {
  stopDraft()
  const { draft } = useDrafts.getState()
  if (!draft) return
  await deleteDraft(draft)
  if (hasStoredWords()) clearWords()
  useDrafts.setState({ draft: null, isSetupOpen: true, fields: {} })
  useAppStore.getState().markDataChanged()
}

/** Stores what is open. */
function leaveDraft(): void {
  stopDraft()
  saveFields()
  if (hasStoredWords()) clearWords()
}

/** The story of one client doesn't go along to another's folder. */
export function chooseFolder(folderId: string): void {
  if (folderId !== useDrafts.getState().draft?.folder.id && hasStoredWords()) clearWords()
  const { facts, begunWith = '' } = useDrafts.getState().setup
  const ofOther = new Set(begunWith.split('\n').filter(Boolean))
  const ownLines = facts.split('\n').filter((line) => !ofOther.has(line))
  changeSetup({ folderId, facts: ownLines.join('\n'), begunWith: undefined })
}

/** Whether the setup only repeats what the open draft's record holds. */
function hasStoredWords(): boolean {
  const { draft, setup } = useDrafts.getState()
  if (!draft || setup.demand !== draft.demand) return false
  // Without a word of the lawyer's it began with what the case knew.
  if (setup.begunWith === undefined ? !draft.facts.endsWith(setup.facts) : setup.facts !== draft.facts) return false
  return draft.hasRecord || !isDraftSaved(draft.id)
}

/** Back to the setup, which begins with what this draft was made of. */
export function redraft(folders: Folder[]): void {
  saveFields()
  const { draft, setup } = useDrafts.getState()
  useDrafts.setState({ isSetupOpen: true })
  if (!draft || setup.facts || setup.begunWith || setup.demand) return
  const folderId = draft.folder.id ?? findFolder(folders, draft)?.id ?? null
  const docType = DRAFT_DOC_TYPES.find(({ id }) => id === draft.docType)?.id ?? setup.docType
  const { facts, demand } = draft
  changeSetup({ folderId, docType, templateId: null, facts, begunWith: facts || undefined, demand })
}

/** By its name only for a record of a time that stored no id: another client's folder may have the same one. */
export function findFolder(folders: Folder[], { folder }: OpenDraft): Folder | undefined {
  return folders.find(({ id, name }) => (folder.id ? id === folder.id : name === folder.name))
}
