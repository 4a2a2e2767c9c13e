// A draft is a template, what the model wrote for its sections, and what the lawyer typed. Here the three come together:
// the page, the archive and the Word file all get the same text.

import { type DraftSlot, type DraftTemplate, renderBlank } from './draftTemplate'
import { asLiteral } from './literalText'

type Texts = Record<string, string>

export type DraftEdits = {
  /** The present text of each section. Ids that the template lacks are carried along. */
  sections: Texts
  /** The model's first text of each section that the lawyer has changed. Absent when there is none. */
  aiOriginal?: Texts
  /** Absent when no blank is filled. */
  blanks?: Texts
  /** What the case has put into blanks. Until the lawyer writes something else there he has changed nothing. */
  caseBlanks?: Texts
}

export const EMPTY_EDITS: DraftEdits = { sections: {} }

export type ResolvedSlot = {
  slot: DraftSlot
  /** Markdown. */
  text: string
  isPending: boolean
  isStreaming: boolean
  isEdited: boolean
}

type ReplyBlock = { id: string; text: string }

/** A line that names the section below it, alone or as the prompts list it: "### claims（诉讼请求）". Models like to set it in
 *  bold or as code. A heading of the text itself, such as "## 一、诉讼请求", is none. */
export function readSectionMarker(line: string): string | undefined {
  return SECTION_MARKER.exec(line.replace(/[*`]/g, '').trim())?.[1]
}
const SECTION_MARKER = /^#{1,4}\s*([A-Za-z_][\w-]*)(?:\s*[（(][^（）()]*[）)])?$/

/** The sections of a reply, which may still be arriving. */
export function extractDraftSections(reply: string): Texts {
  const written = cutReply(reply).filter(({ text }) => text)
  return Object.fromEntries(written.map(({ id, text }) => [id, text]))
}

/** The section that a reply has come to. */
export function findOpenSection(reply: string): string | undefined {
  return cutReply(reply).at(-1)?.id
}

function cutReply(reply: string): ReplyBlock[] {
  const blocks: { id: string; lines: string[] }[] = []
  const bare = reply
    .replace(/```[a-z]*\n?/gi, '')
    // The beginning of the next marker.
    .replace(/(^|\n)[^\S\n]*#{1,4}[^\S\n]*$/, '')
    // In the row of a table a line break would end it.
    .replace(/.*<br.*/gi, (line) => line.replace(/[^\S\n]*<br *\/?>[^\S\n]*/gi, /^\s*\|/.test(line) ? ' ' : '\n'))
  for (const line of bare.split('\n')) {
    const id = readSectionMarker(line)
    if (id) blocks.push({ id, lines: [] })
    else blocks.at(-1)?.lines.push(line)
  }
  return blocks.map(({ id, lines }) => ({ id, text: lines.join('\n').replace(RULES, '').trim() }))
}
/** Models like to draw lines between the sections, and within them. */
const RULES = /(?:^|\n+)[^\S\n]*-{3,}[^\S\n]*(?=\n|$)/g

type ResolveOptions = {
  isStreaming?: boolean
  /** For a reader of Markdown that knows `readLiteral`. */
  hasLiterals?: boolean
}

/** One for each slot of the template. */
export function resolveSlots(
  template: DraftTemplate,
  edits: DraftEdits = EMPTY_EDITS,
  options: ResolveOptions = {},
): ResolvedSlot[] {
  return template.slots.map((slot) => ({ ...resolveSlot(slot, edits, options), slot }))
}

function resolveSlot(
  slot: DraftSlot,
  edits: DraftEdits,
  { isStreaming = false, hasLiterals = false }: ResolveOptions,
): Omit<ResolvedSlot, 'slot'> {
  const state = { isPending: false, isStreaming: false, isEdited: false }
  if (slot.kind === 'fixed') return { ...state, text: slot.text }
  if (slot.kind === 'blank') {
    const value = edits.blanks?.[slot.id]?.trim() ?? ''
    const shown = (hasLiterals ? asLiteral(value) : value) || renderBlank(slot.label)
    const text = (slot.prefix ?? '') + shown
    return {
      ...state,
      text,
      isPending: !value,
      isEdited: value !== '' && value !== edits.caseBlanks?.[slot.id]?.trim(),
    }
  }
  const text = edits.sections[slot.id]?.trim()
  if (text) return { ...state, text, isEdited: Boolean(edits.aiOriginal?.[slot.id]) }
  const placeholder = isStreaming ? streamingPlaceholder(slot.title) : neverGenerated(slot.title)
  return { ...state, text: placeholder, isPending: true, isStreaming }
}

export function streamingPlaceholder(title: string): string {
  return `*（正在生成：${title}…）*`
}

function neverGenerated(title: string): string {
  return renderBlank(`${title}（未生成）`)
}

/** For a text that was taken while it was still being written. */
export function settleStreamingPlaceholders(markdown: string): string {
  return markdown.replace(STREAMING_PLACEHOLDER, (_, title: string) => neverGenerated(title))
}
const STREAMING_PLACEHOLDER = new RegExp(streamingPlaceholder('(.*?)').replace(/^\*|\*$/g, '\\*'), 'gs')

export type AssembleResult = {
  markdown: string
  /** How many sections have a text. With none, the reply didn't keep to the template. */
  matched: number
}

/** The whole document. Takes the bare sections too. */
export function assembleDraft(
  template: DraftTemplate,
  edits: DraftEdits | Texts = EMPTY_EDITS,
  options?: ResolveOptions,
): AssembleResult {
  const slots = resolveSlots(template, hasSections(edits) ? edits : { sections: edits }, options)
  return {
    markdown: slots.map(({ text }) => text).join('\n\n'),
    matched: slots.filter(({ slot, isPending }) => slot.kind === 'ai' && !isPending).length,
  }
}

function hasSections(edits: DraftEdits | Texts): edits is DraftEdits {
  return typeof edits.sections === 'object'
}

export function draftProgress(slots: ResolvedSlot[]): { pending: number; edited: number; total: number } {
  const open = slots.filter(({ slot }) => slot.kind !== 'fixed')
  return {
    pending: open.filter(({ isPending }) => isPending).length,
    edited: open.filter(({ isEdited }) => isEdited).length,
    total: open.length,
  }
}

/** What the document still lacks, as it stands in a text: a missing fact, or a word that was never sent to the model. */
export const GAP = /【(?:待补充[^】]*|已隐去\d*)】/g

/** Counts the gaps inside sections too, which `draftProgress` doesn't. */
export function countGaps(slots: ResolvedSlot[]): number {
  return slots.reduce((sum, { text, isStreaming }) => sum + (isStreaming ? 1 : (text.match(GAP)?.length ?? 0)), 0)
}

/** The model's first text is remembered at the first change. Typing it back ends the change. */
export function applySectionEdit(edits: DraftEdits, id: string, text: string): DraftEdits {
  const original = edits.aiOriginal?.[id] ?? edits.sections[id] ?? ''
  if (text.trim() === original.trim()) return revertSectionEdit(edits, id)
  return {
    ...edits,
    sections: { ...edits.sections, [id]: text },
    aiOriginal: { ...edits.aiOriginal, [id]: original },
  }
}

/** A text by the model. Where it had written none before, this is the one to come back to. */
export function adoptSectionText(edits: DraftEdits, id: string, text: string): DraftEdits {
  if (edits.aiOriginal?.[id] ?? edits.sections[id]?.trim()) return applySectionEdit(edits, id, text)
  return withTexts({ ...edits, sections: { ...edits.sections, [id]: text } }, 'aiOriginal', id, undefined)
}

/** Back to what the model wrote first. */
export function revertSectionEdit(edits: DraftEdits, id: string): DraftEdits {
  const original = edits.aiOriginal?.[id]
  if (original === undefined) return edits
  return withTexts({ ...edits, sections: { ...edits.sections, [id]: original } }, 'aiOriginal', id, undefined)
}

/** An empty value opens the blank again. */
export function applyBlankEdit(edits: DraftEdits, id: string, value: string): DraftEdits {
  return withTexts(edits, 'blanks', id, value.trim() || undefined)
}

function withTexts(edits: DraftEdits, field: 'aiOriginal' | 'blanks', id: string, text?: string): DraftEdits {
  const { [field]: old, ...others } = edits
  const texts = Object.entries(old ?? {}).filter(([key]) => key !== id)
  if (text !== undefined) texts.push([id, text])
  return texts.length > 0 ? { ...others, [field]: Object.fromEntries(texts) } : others
}
