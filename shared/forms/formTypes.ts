// A court form as data: the places to fill (slots), and the text of its table rows (blocks). The schema files have this
// shape, and so has what a page receives. In the Word template and in the blocks a marker stands for each slot.

import type { OcrSummary } from '../documents/documents'
import type { Asked } from './asked'

export type SlotType =
  'text' | 'idCard' | 'phone' | 'caseNumber' | 'address' | 'amount' | 'date' | 'longText' | 'enum' | 'table'

export type FormSlot = {
  /** ASCII letters, digits and "_". */
  key: string
  /** "原告·联系电话": the row's group and the field. The field alone in a row without a group. */
  label: string
  type: SlotType
  required: boolean
  /** The fact of a case that belongs here. 当事人 is a party's name. */
  carryFrom?: string
  asks?: Asked
  /** Of a choice, in the order of its boxes. */
  options?: string[]
  /** Of a table. */
  columns?: { key: string }[]
  /** Of its table row. */
  blockIndex: number
  hint?: string
  /** What the sheet has in this place to be written by hand, such as "  年  月  日". It stays where no value is given. */
  blank?: string
}

export type FormBlock = {
  /** Place of the row among all table rows. */
  index: number
  text: string
  slots: string[]
}

export type FormSchema = {
  schemaVersion: 1
  /** The Word file's name without its extension. */
  id: string
  name: string
  category: string
  /** Where a court published the form. Empty for the program's own forms. */
  sourceUrl: string
  sourceFile: string
  /** SHA-256 of the template. */
  sourceHash: string
  convertedFromDoc?: true
  slots: FormSlot[]
  blocks: FormBlock[]
}

/** A text, or the rows of a table. */
export type FormValue = string | string[][]
/** By slot key. */
export type FormValues = Record<string, FormValue>

export type FormSummary = {
  id: string
  name: string
  category: string
  /** Published by a court; the others are the program's own. */
  isOfficial: boolean
  fieldCount: number
  requiredCount: number
  convertedFromDoc?: true
  /** Of a case: how many fields it fills by itself. */
  carriedCount?: number
}

export type FormIssue = {
  slotKey: string
  label: string
  message: string
  /** No form leaves the program while an error remains; a warning only asks the user to look. */
  severity: 'error' | 'warning'
}

/** How a form stands with the values that it was asked with. */
export type FormSession = {
  schema: FormSchema
  values: FormValues
  issues: FormIssue[]
  filled: number
  total: number
  preview: string
  /** The labels of what this very call took from the case folder, and from the lawyer's own details. */
  carried: string[]
  fixed: string[]
  /** By slot key: what the case knows and only the lawyer can place, for fields that are empty. */
  offers: Record<string, string[]>
  /** The case folder was deleted meanwhile, and the form goes on without it. */
  isCaseGone?: true
}

/** What a lawyer has put into a form, by hand or from a document. It waits with its case for the next visit. */
export type KeptForm = {
  values: FormValues
  /** By slot key, for each value that a document gave: the party whose it is, or an empty text. */
  owners: Record<string, string>
}

/** What one window has changed in a kept form. Another may have changed other fields of it meanwhile. */
export type FormChanges = {
  /** All that was there is forgotten first. */
  isCleared?: boolean
  /** By slot key. Null for a field that is as if nobody had filled it. */
  fields: Record<string, FieldChange | null>
}
/** `owner` as in `KeptForm`. `isLawyers`: it came from the lawyer's own details. */
export type KeptField = { value: FormValue; owner?: string; isLawyers?: true }
/** `from` is what the window had there before. */
export type FieldChange = KeptField & { from?: string }

export type OpenedFormSession = FormSession & { kept: KeptForm }

/** Where a value was found in a document. */
export type FoundValue = {
  /** Where in the text it begins. */
  offset: number
  /** The party whose it is, by name or role; empty for what belongs to no one. */
  owner: string
  /** Of the document: what a later one tells counts. */
  date?: string
}

/** A form filled from the text of a document. */
export type FilledFormSession = FormSession & {
  /** By slot key: the values that the document gave. */
  found: Record<string, FoundValue>
  /** By slot key: what the other side writes of the client, for the lawyer to take over if it is still so. */
  opposing: Record<string, string>
}

/** Together with the document that the user has chosen. */
export type ExtractedFormSession = FilledFormSession & {
  /** A paragraph a line. */
  sourceText: string
  sourceFilePath: string
  ocr?: OcrSummary
  /** The offer of the model service's recognition, after a weak result of this machine's. */
  cloudSuggestion?: string
}

/** A scan that this machine couldn't read, with the same offer. */
export type UnreadFormSource = { message: string; sourceFilePath: string; cloudSuggestion: string }

/** Types whose values a check character or a format can prove. They come from rules or from the user, never from a model. */
export const DETERMINISTIC_SLOT_TYPES: readonly SlotType[] = ['date', 'amount', 'idCard', 'phone', 'caseNumber']

export function isDeterministicSlot(type: SlotType): boolean {
  return DETERMINISTIC_SLOT_TYPES.includes(type)
}

export function isOfficialForm({ sourceUrl }: FormSchema): boolean {
  return sourceUrl !== ''
}

export function summarizeFormSchema(schema: FormSchema): FormSummary {
  const { id, name, category, slots, convertedFromDoc } = schema
  return {
    id,
    name,
    category,
    isOfficial: isOfficialForm(schema),
    fieldCount: slots.length,
    requiredCount: slots.filter(({ required }) => required).length,
    ...(convertedFromDoc && { convertedFromDoc }),
  }
}

/** Anything else between double braces is ordinary text. */
export const SLOT_MARKER = /\{\{([A-Za-z0-9_]+)\}\}/g

export function slotMarker(key: string): string {
  return `{{${key}}}`
}

/** The key in the marker of one box of a choice. */
export function boxKey(key: string, option: number): string {
  return `${key}__o${option}`
}

/** The keys of all markers, repeated ones too. */
export function slotsInText(text: string): string[] {
  return Array.from(text.matchAll(SLOT_MARKER), ([, key = '']) => key)
}

/** Behind the last "·", since a group may hold one. */
export function splitSlotLabel(label: string): { group: string; field: string } {
  const end = label.lastIndexOf('·')
  return { group: label.slice(0, Math.max(end, 0)), field: label.slice(end + 1) }
}

/** A text without anything but blanks, and a table without rows, are empty. */
export function isEmptyValue(value: FormValue | undefined): boolean {
  return typeof value === 'string' ? value.trim() === '' : !value?.length
}
