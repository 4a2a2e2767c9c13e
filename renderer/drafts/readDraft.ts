// What the archive holds of a draft, as the page shows it. Several windows may work on the same draft: what another has
// stored comes in around the places that are being changed here.

import type { AiRecord } from '../../shared/ai/records'
import { asRecord } from '../../shared/base/asRecord'
import { draftEditsOf, draftTemplateOf } from '../../shared/drafts/draftRecord'
import { type PlaceChanges, placeText, putPlaces } from '../../shared/drafts/mergeDraft'
import { keepEqual } from '../base/keepEqual'
import { type DraftContent, findDraft, type OpenDraft, type OpenField, useDrafts } from './draftStore'

export function readDraft({ id, title, payload }: AiRecord): OpenDraft {
  const { folderId, folderName, docType, text, facts, demand, leftOut, doubts } = asRecord(payload)
  const asText = (value: unknown) => (typeof value === 'string' ? value : '')
  const asTexts = (value: unknown) => (Array.isArray(value) ? value.filter((text) => typeof text === 'string') : [])
  const [template, edits] = [draftTemplateOf(payload), draftEditsOf(payload)]
  return {
    id,
    hasRecord: true,
    title,
    docType: asText(docType),
    folder: { name: asText(folderName), ...(typeof folderId === 'string' && folderId && { id: folderId }) },
    facts: asText(facts),
    demand: asText(demand),
    content:
      template && edits
        ? { kind: 'slots', template, edits }
        : { kind: 'text', text: asText(text), isOld: leftOut === undefined },
    isWriting: false,
    leftOut: asTexts(leftOut),
    doubts: asTexts(doubts),
  }
}

/** `unsaved` are the places that aren't stored as they stand here. */
export function takeUpStored(record: AiRecord, unsaved: PlaceChanges): void {
  const draft = findDraft(record.id)
  // The answer that is arriving writes all sections anew.
  if (!draft || draft.isWriting) return
  const { content, facts, demand, leftOut, doubts } = readDraft(record)
  const next = keepEqual(draft, {
    ...draft,
    content: joinContent(content, draft.content, Object.keys(unsaved)),
    facts,
    demand,
    leftOut,
    doubts,
  })
  const fields = Object.entries(useDrafts.getState().fields).map(([id, field]) => [id, followText(field, next, id)])
  useDrafts.setState({ draft: next, fields: Object.fromEntries(fields) })
}

function joinContent(stored: DraftContent, shown: DraftContent, unsavedIds: readonly string[]): DraftContent {
  // Nobody can change a text that has no places.
  if (shown.kind === 'text') return shown
  return stored.kind === 'slots' ? { ...stored, edits: putPlaces(stored.edits, shown.edits, unsavedIds) } : stored
}

/** An editor in which nothing was typed yet shows what stands there now. */
function followText(field: OpenField | undefined, draft: OpenDraft, id: string): OpenField | undefined {
  if (!field || field.typed !== field.from) return field
  const text = textAt(draft, id)
  return { typed: text, from: text }
}

/** What stands in a place. */
export function textAt({ content }: OpenDraft, id: string): string {
  return content.kind === 'slots' ? placeText(content.template, content.edits, id) : ''
}
