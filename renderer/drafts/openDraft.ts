// Drafts come from the archive and go back to it. One is open at a time.

import type { AiRecord } from '../../shared/ai/records'
import { asRecord } from '../../shared/base/asRecord'
import { DRAFT_DOC_TYPES } from '../../shared/drafts/builtinTemplates'
import { draftEditsOf, draftTemplateOf } from '../../shared/drafts/draftRecord'
import type { Folder } from '../../shared/folders/folders'
import { keepEqual } from '../base/keepEqual'
import { useAppStore } from '../base/store'
import { toast } from '../ui/toast'
import { changeSetup, type OpenDraft, useDrafts } from './draftStore'
import { saveFields } from './editDraft'
import { findRecordId, isDraftSaved, setRecordId } from './saveDraft'
import { stopDraft } from './writeDraft'

/** Reads the record anew: another window may have worked on it. */
export async function openDraftRecord(recordId: string): Promise<void> {
  const { draft: old } = useDrafts.getState()
  if (old && findRecordId(old.key) === recordId) {
    useDrafts.setState({ isSetupOpen: false })
    return
  }
  leaveDraft()
  const record = await kestrane.getAiRecord(recordId)
  if (!record) {
    toast('这份草稿已经删除', { tone: 'danger' })
    return
  }
  const draft = readRecord(crypto.randomUUID(), record)
  setRecordId(draft.key, record.id)
  useDrafts.setState({ draft, isSetupOpen: false })
}

function readRecord(key: string, { title, payload }: AiRecord): OpenDraft {
  const { folderId, folderName, docType, text, facts, demand } = asRecord(payload)
  const asText = (value: unknown) => (typeof value === 'string' ? value : '')
  const [template, edits] = [draftTemplateOf(payload), draftEditsOf(payload)]
  return {
    key,
    title,
    docType: asText(docType),
    folder: { name: asText(folderName), ...(typeof folderId === 'string' && folderId && { id: folderId }) },
    facts: asText(facts),
    demand: asText(demand),
    content: template && edits ? { kind: 'slots', template, edits } : { kind: 'text', text: asText(text), isOld: true },
    isWriting: false,
  }
}

/** Takes up what another window has stored since, unless something is being changed here. */
export async function refreshDraft(): Promise<void> {
  const draft = useDrafts.getState().draft
  const recordId = draft && findRecordId(draft.key)
  if (!recordId || !isUntouched(draft)) return
  const record = await kestrane.getAiRecord(recordId)
  if (useDrafts.getState().draft !== draft || !isUntouched(draft)) return
  // A deleted one stays on the screen, and a change stores it again.
  if (!record) setRecordId(draft.key, undefined)
  else useDrafts.setState({ draft: withStored(draft, readRecord(draft.key, record)) })
}

/** Only what another window can have changed. */
function withStored(draft: OpenDraft, { content, facts, demand }: OpenDraft): OpenDraft {
  const isSameText = content.kind === 'text' && draft.content.kind === 'text' && content.text === draft.content.text
  return keepEqual(draft, { ...draft, content: isSameText ? draft.content : content, facts, demand })
}

function isUntouched({ key, isWriting }: OpenDraft): boolean {
  const hasFields = Object.values(useDrafts.getState().fields).some((text) => text !== undefined)
  return !isWriting && !hasFields && isDraftSaved(key)
}

export function closeDraft(): void {
  leaveDraft()
  useDrafts.setState({ draft: null, isSetupOpen: true })
}

/** With the open draft itself, when it is that one's record. */
export async function deleteDraftRecord(recordId: string): Promise<void> {
  leaveDraft()
  await kestrane.deleteAiRecord(recordId)
  useDrafts.setState({ draft: null, isSetupOpen: true, fields: {} })
  useAppStore.getState().markDataChanged()
}

/** Stores what is open. */
function leaveDraft(): void {
  stopDraft()
  saveFields()
  if (hasStoredWords()) changeSetup({ facts: '', demand: '' })
}

/** The story of one client doesn't go along to another's folder. */
export function chooseFolder(folderId: string): void {
  const isOfDraft = folderId !== useDrafts.getState().draft?.folder.id && hasStoredWords()
  changeSetup({ folderId, ...(isOfDraft && { facts: '', demand: '' }) })
}

/** Whether the setup only repeats what the open draft's record holds. */
function hasStoredWords(): boolean {
  const { draft, setup } = useDrafts.getState()
  if (!draft || setup.facts !== draft.facts || setup.demand !== draft.demand) return false
  return findRecordId(draft.key) !== undefined || !isDraftSaved(draft.key)
}

/** Back to the setup, which begins with what this draft was made of. */
export function redraft(folders: Folder[]): void {
  saveFields()
  const { draft, setup } = useDrafts.getState()
  useDrafts.setState({ isSetupOpen: true })
  if (!draft || setup.facts || setup.demand) return
  const folderId = findFolder(folders, draft)?.id ?? setup.folderId
  const docType = DRAFT_DOC_TYPES.find(({ id }) => id === draft.docType)?.id ?? setup.docType
  changeSetup({ folderId, docType, templateId: null, facts: draft.facts, demand: draft.demand })
}

/** By its name only for a record of a time that stored no id: another client's folder may have the same one. */
export function findFolder(folders: Folder[], { folder }: OpenDraft): Folder | undefined {
  return folders.find(({ id, name }) => (folder.id ? id === folder.id : name === folder.name))
}
