// The way of a draft to its record, which comes into being with the first save. One write follows another, and what a lock
// holds up is written afterwards.

import { create } from 'zustand'
import { type DraftRecordPayload, draftText } from '../../shared/drafts/draftRecord'
import type { PlaceChanges } from '../../shared/drafts/mergeDraft'
import { hasUnsaved, keepUnsaved, saveRescued, saveUnsaved } from '../base/autosave'
import { useAppStore } from '../base/store'
import type { OpenDraft } from './draftStore'
import { takeUpStored } from './readDraft'

/** By the key of the open draft. */
const useRecordIds = create<Record<string, string | undefined>>(() => ({}))

export function useRecordId(draftKey: string | undefined): string | undefined {
  return useRecordIds((ids) => (draftKey === undefined ? undefined : ids[draftKey]))
}

export function findRecordId(draftKey: string): string | undefined {
  return useRecordIds.getState()[draftKey]
}

/** Undefined when the record is gone: the next save makes another. */
export function setRecordId(draftKey: string, recordId: string | undefined): void {
  useRecordIds.setState({ [draftKey]: recordId })
}

export function saveDraft(draft: OpenDraft, changes: PlaceChanges): void {
  holdDraft(draft, changes)
  saveHeldDraft(draft.key)
}

export function saveHeldDraft(draftKey: string): void {
  saveUnsaved(unsavedKey(draftKey))
}

/** Written when the window goes, or with the next save. */
export function holdDraft(draft: OpenDraft, changes: PlaceChanges): void {
  const unsaved: UnsavedDraft = {
    recordId: findRecordId(draft.key),
    title: draft.title,
    payload: draftPayload(draft),
    changes: addChanges(unsavedChanges(draft.key), changes),
  }
  held.set(draft.key, unsaved)
  keepUnsaved(unsavedKey(draft.key), unsaved, writeFor(unsavedKey(draft.key)))
}

export function isDraftSaved(draftKey: string): boolean {
  return !hasUnsaved(unsavedKey(draftKey))
}

export function unsavedChanges(draftKey: string): PlaceChanges {
  return isDraftSaved(draftKey) ? {} : (held.get(draftKey)?.changes ?? {})
}

function addChanges(earlier: PlaceChanges, added: PlaceChanges): PlaceChanges {
  const joined = Object.entries(added).map(([id, texts]) => {
    const known = earlier[id] === undefined ? [] : earlier[id]
    return [id, known && texts && [...known, ...texts]] as const
  })
  return { ...earlier, ...Object.fromEntries(joined) }
}

/** No write that is still to come brings it back. */
export async function deleteDraft(draftKey: string): Promise<void> {
  const recordId = findRecordId(draftKey)
  deleted.add(draftKey)
  try {
    if (recordId) await kestrane.deleteAiRecord(recordId)
  } catch (error) {
    deleted.delete(draftKey)
    throw error
  }
  // What couldn't be written earlier is let go.
  saveHeldDraft(draftKey)
}

/** What was typed before the program was closed while locked. */
export function saveRescuedDrafts(): void {
  saveRescued(UNSAVED_PREFIX, (key) => async (unsaved: RescuedDraft, isClosing) => {
    await writeFor(key)({ changes: listPlaces(unsaved.payload), ...unsaved }, isClosing)
    // The draft may be open again, as it was before.
    useAppStore.getState().markDataChanged()
  })
}

/** An earlier version didn't tell what was changed in the draft. */
type RescuedDraft = Omit<UnsavedDraft, 'changes'> & Partial<UnsavedDraft>

function listPlaces({ edits }: DraftRecordPayload): PlaceChanges {
  return Object.fromEntries(Object.keys({ ...edits?.sections, ...edits?.blanks }).map((id) => [id, null]))
}

export function draftMarkdown({ content }: OpenDraft, options?: { hasLiterals: boolean }): string {
  return content.kind === 'text' ? content.text : draftText(content.template, content.edits, options)
}

type UnsavedDraft = { recordId?: string; title: string; payload: DraftRecordPayload; changes: PlaceChanges }

/** What was last given to be written, by the key of the draft. */
const held = new Map<string, UnsavedDraft>()
const deleted = new Set<string>()

const UNSAVED_PREFIX = 'draft-'
const unsavedKey = (draftKey: string) => UNSAVED_PREFIX + draftKey

function draftPayload(draft: OpenDraft): DraftRecordPayload {
  const { folder, docType, facts, demand, content, leftOut, doubts } = draft
  return {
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
}

/** The drafts whose record is just being made. */
const firstSaves = new Map<string, UnsavedDraft>()

function writeFor(key: string) {
  const draftKey = key.slice(UNSAVED_PREFIX.length)
  return async (unsaved: UnsavedDraft, isClosing: boolean) => {
    const recordId = findRecordId(draftKey) ?? unsaved.recordId
    if (recordId) {
      const record = await kestrane.updateDraft(recordId, unsaved.payload, unsaved.changes).catch(() => {
        throw new Error('改动没能写回存档，屏幕上的内容还在。继续编辑会再试一次；要紧的话先把文稿复制出来。')
      })
      const isLatest = held.get(draftKey) === unsaved
      if (record) takeUpStored(draftKey, record, isLatest ? {} : unsavedChanges(draftKey))
      // Another window may have deleted the record, but not what is typed here.
      if (record || deleted.has(draftKey)) return
    }
    if (isClosing && firstSaves.get(draftKey) === unsaved) return
    firstSaves.set(draftKey, unsaved)
    try {
      const record = await kestrane.saveAiRecord('draft', unsaved.title, unsaved.payload)
      setRecordId(draftKey, record.id)
      // The list of drafts shows it.
      useAppStore.getState().markDataChanged()
    } catch {
      throw new Error('存档失败，关闭页面后将丢失')
    } finally {
      firstSaves.delete(draftKey)
    }
  }
}
