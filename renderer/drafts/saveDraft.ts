// The way of a draft to its record. One write follows another, and what a lock holds up is written afterwards.

import { type DraftRecordPayload, draftText } from '../../shared/drafts/draftRecord'
import { type PlaceChanges, placeText } from '../../shared/drafts/mergeDraft'
import { dropUnsaved, hasUnsaved, keepUnsaved, listUnsaved, saveRescued, saveUnsaved } from '../base/autosave'
import { useAppStore } from '../base/store'
import { findDraft, type OpenDraft, setHasRecord } from './draftStore'
import { takeUpStored } from './readDraft'

type UnsavedDraft = { recordId: string; title: string; payload: DraftRecordPayload; changes: PlaceChanges }

const UNSAVED_PREFIX = 'draft-'
const unsavedKey = (id: string) => UNSAVED_PREFIX + id
/** What stands in open editors has a key of its own: it may still be taken back. */
const fieldsKey = (id: string) => `${UNSAVED_PREFIX}fields-${id}`

export function saveDraft(draft: OpenDraft, changes: PlaceChanges): void {
  holdDraft(draft, changes)
  saveHeldDraft(draft.id)
}

export function saveHeldDraft(id: string): void {
  saveUnsaved(unsavedKey(id))
}

/** Written when the window goes, or with the next save. */
export function holdDraft(draft: OpenDraft, changes: PlaceChanges): void {
  keepUnsaved(unsavedKey(draft.id), makeUnsaved(draft, addChanges(unsavedChanges(draft.id), changes)), write, follow)
}

/** The draft as it would be with the texts of its open editors, in case the window is lost. Null when they hold nothing new. */
export function keepFields(id: string, draft: OpenDraft | null, changes: PlaceChanges): void {
  if (draft) keepUnsaved(fieldsKey(id), makeUnsaved(draft, changes), write)
  else dropUnsaved(fieldsKey(id))
}

export function isDraftSaved(id: string): boolean {
  return !hasUnsaved(unsavedKey(id))
}

export function unsavedChanges(id: string): PlaceChanges {
  return listUnsaved<UnsavedDraft>(unsavedKey(id))[0]?.changes ?? {}
}

function addChanges(earlier: PlaceChanges, added: PlaceChanges): PlaceChanges {
  const joined = Object.entries(added).map(([id, texts]) => {
    const known = earlier[id] === undefined ? [] : earlier[id]
    return [id, known && texts && [...known, ...texts]] as const
  })
  return { ...earlier, ...Object.fromEntries(joined) }
}

/** No write that is still to come brings it back. */
export async function deleteDraft(draft: OpenDraft): Promise<void> {
  const { id } = draft
  dropUnsaved(unsavedKey(id))
  dropUnsaved(fieldsKey(id))
  try {
    await kestrane.deleteAiRecord(id)
  } catch (error) {
    const unsaved = makeUnsaved(draft, {})
    saveDraft(draft, listPlaces(unsaved.payload))
    throw error
  }
}

/** What a lost window had no time to write. */
export function saveRescuedDrafts(): Promise<void> {
  return saveRescued(UNSAVED_PREFIX, (key) => (unsaved: RescuedDraft) => {
    const { recordId = key.slice(UNSAVED_PREFIX.length), changes = listPlaces(unsaved.payload) } = unsaved
    return write({ ...unsaved, recordId, changes })
  })
}

/** An earlier version told neither what was changed in the draft nor the id of a record that was still to be made. */
type RescuedDraft = Omit<UnsavedDraft, 'changes' | 'recordId'> & Partial<UnsavedDraft>

function listPlaces({ edits }: DraftRecordPayload): PlaceChanges {
  return Object.fromEntries(Object.keys({ ...edits?.sections, ...edits?.blanks }).map((id) => [id, null]))
}

export function draftMarkdown({ content }: OpenDraft, options?: { hasLiterals: boolean }): string {
  return content.kind === 'text' ? content.text : draftText(content.template, content.edits, options)
}

function makeUnsaved(draft: OpenDraft, changes: PlaceChanges): UnsavedDraft {
  const { id: recordId, title, folder, docType, facts, demand, content, leftOut, doubts } = draft
  const payload = {
    folderName: folder.name,
    ...(folder.id && { folderId: folder.id }),
    docType,
    text: draftMarkdown(draft),
    ...(content.kind === 'slots' && { edits: content.edits, template: content.template }),
    facts,
    demand,
    leftOut,
    doubts,
  }
  return { recordId, title, payload, changes }
}

function follow(newer: UnsavedDraft, { payload: { template, edits } }: UnsavedDraft): UnsavedDraft {
  if (!template || !edits) return newer
  const changes = Object.entries(newer.changes).map(([id, from]) => [id, from && [placeText(template, edits, id)]])
  return { ...newer, changes: Object.fromEntries(changes) }
}

async function write(unsaved: UnsavedDraft): Promise<void> {
  const { recordId, title, payload, changes } = unsaved
  const record = await kestrane.saveDraft(recordId, title, payload, changes).catch(() => {
    throw new Error('改动没能写回存档，屏幕上的内容还在。继续编辑会再试一次；要紧的话先把文稿复制出来。')
  })
  const isNew = findDraft(recordId)?.hasRecord === false
  setHasRecord(recordId, true)
  const newer = listUnsaved<UnsavedDraft>(unsavedKey(recordId)).find((one) => one !== unsaved)
  takeUpStored(record, newer?.changes ?? {})
  // The list of drafts shows it.
  if (isNew) useAppStore.getState().markDataChanged()
}
