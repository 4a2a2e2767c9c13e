// A draft as the archive of AI results holds it. Records are outside data: earlier versions stored only the text.

import { asRecord, isRecord } from '../base/asRecord'
import { builtinTemplate } from './builtinTemplates'
import { assembleDraft, type DraftEdits } from './draftSlots'
import { type DraftTemplate, readDraftTemplate } from './draftTemplate'

export type DraftRecordPayload = {
  folderName: string
  folderId?: string
  docType: string
  /** The whole draft as Markdown. */
  text: string
  /** Absent when the model didn't keep to the template. */
  edits?: DraftEdits
  template?: DraftTemplate
  /** What the lawyer told of this case and wants to reach. */
  facts?: string
  demand?: string
  /** What the model wasn't given of the material, and its words that nothing bears out. */
  leftOut?: string[]
  doubts?: string[]
}

/** Null for a record that can only be read as plain text. */
export function draftEditsOf(payload: unknown): DraftEdits | null {
  const { sections, aiOriginal, blanks, caseBlanks } = asRecord(asRecord(payload).edits)
  if (!isRecord(sections)) return null
  return {
    sections: textsOf(sections),
    ...(aiOriginal !== undefined && { aiOriginal: textsOf(aiOriginal) }),
    ...(blanks !== undefined && { blanks: textsOf(blanks) }),
    ...(caseBlanks !== undefined && { caseBlanks: textsOf(caseBlanks) }),
  }
}

/** Null when the record names no template that this version can read. */
export function draftTemplateOf(payload: unknown): DraftTemplate | null {
  const { template, docType } = asRecord(payload)
  return template === undefined ? (builtinTemplate(String(docType)) ?? null) : readDraftTemplate(template)
}

export function draftText(template: DraftTemplate, edits: DraftEdits, options?: { hasLiterals: boolean }): string {
  return assembleDraft(template, edits, options).markdown.trim()
}

function textsOf(raw: unknown): Record<string, string> {
  return Object.fromEntries(Object.entries(asRecord(raw)).filter((entry) => typeof entry[1] === 'string')) as Record<
    string,
    string
  >
}
