// A document template: fixed text and the lawyer's blanks, which stand in every draft whatever the model answers, and the
// sections that a model writes.

import { asRecord } from '../base/asRecord'

export const DRAFT_CATEGORIES = ['litigation', 'appeal', 'arbitration', 'advisory'] as const
export type DraftCategory = (typeof DRAFT_CATEGORIES)[number]

export type DraftLawRef = {
  lawTitle: string
  displayNumber: string
  /** Words of that article. Another version of the law has another one under its number. */
  mentions?: string
}

export type FixedSlot = {
  kind: 'fixed'
  /** Markdown. After "# " stands the document's title, after "## " a heading. */
  text: string
}
export type BlankSlot = {
  kind: 'blank'
  id: string
  /** Short: it stands in the placeholder. What the law asks for in full is the hint. */
  label: string
  hint?: string
  /** Stands before the value, on the same line. */
  prefix?: string
  lawRef?: DraftLawRef
}
export type AiSlot = {
  kind: 'ai'
  /** The model writes it as a marker line, so it is an ASCII word. */
  id: string
  title: string
  /** What the model is told to write. */
  brief: string
  lawRef?: DraftLawRef
}
export type DraftSlot = FixedSlot | BlankSlot | AiSlot

export type DraftTemplate = {
  title: string
  category: DraftCategory
  /** The article that lists what this document has to contain. */
  lawRef?: DraftLawRef
  slots: DraftSlot[]
}

/** Whatever is still missing is written like this, in drafts, prompts and Word files. */
export function renderBlank(label: string): string {
  return `【待补充：${label}】`
}

export function lawRefText({ lawTitle, displayNumber }: DraftLawRef): string {
  return `《${lawTitle}》${displayNumber}`
}

/** The sections that the model writes. */
export function aiSlotsOf(template: DraftTemplate): AiSlot[] {
  return template.slots.filter((slot) => slot.kind === 'ai')
}

/** Whether the lawyer fills this place in, and not the model. */
export function isBlank(template: DraftTemplate, id: string): boolean {
  return template.slots.some((slot) => slot.kind === 'blank' && slot.id === id)
}

/** A stored template; null for one that is damaged. */
export function readDraftTemplate(raw: unknown): DraftTemplate | null {
  const { title, category, lawRef, slots } = asRecord(raw)
  if (typeof title !== 'string' || !Array.isArray(slots) || !slots.every(isSlot)) return null
  const ids = slots.flatMap((slot) => (slot.kind === 'fixed' ? [] : [slot.id]))
  if (new Set(ids).size < ids.length) return null
  return {
    title,
    category: DRAFT_CATEGORIES.find((known) => known === category) ?? 'advisory',
    ...(isLawRef(lawRef) && { lawRef }),
    slots,
  }
}

function isSlot(raw: unknown): raw is DraftSlot {
  const { kind, id, text, label, title, brief, hint, prefix, lawRef } = asRecord(raw)
  const areTexts = (...values: unknown[]) => values.every((value) => typeof value === 'string')
  if (lawRef !== undefined && !isLawRef(lawRef)) return false
  if (kind === 'blank') return areTexts(id, label, hint ?? '', prefix ?? '')
  return kind === 'ai' ? areTexts(id, title, brief) : kind === 'fixed' && areTexts(text)
}

function isLawRef(raw: unknown): raw is DraftLawRef {
  const { lawTitle, displayNumber, mentions = '' } = asRecord(raw)
  return [lawTitle, displayNumber, mentions].every((value) => typeof value === 'string')
}

/** One that the user has made of a draft. */
export type SavedDraftTemplate = { id: string; name: string; baseType: string; template: unknown; createdAt: string }
export type DraftTemplateInput = { name: string; baseType: string; template: unknown }
