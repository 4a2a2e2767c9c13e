// The body of a note as the editor holds it: a tree of nodes with formatting marks, stored as JSON text. What the
// editor writes beyond the nodes and marks named here is kept and passed over.

import { isRecord } from '../base/asRecord'
import { ATTACHMENT_PROTOCOL, type MarkdownSpan, type NoteBlock, parseMarkdown } from '../base/markdown'
import { parseJson } from '../base/parseJson'

export type NoteNode = {
  type: string
  attrs?: Record<string, unknown>
  content?: NoteNode[]
  /** Never empty: the editor refuses a document with an empty text. */
  text?: string
  marks?: NoteMark[]
}

export type NoteMark = { type: string; attrs?: Record<string, unknown> }

/** The root, normally of the type "doc". */
export type NoteDoc = NoteNode

export const NOTE_IMAGE_NODE = 'imageResize'

/** Null for whatever isn't a document: the caller then reads the note's Markdown. */
export function parseNoteDoc(stored: string | null): NoteDoc | null {
  if (!stored) return null
  const value = parseJson(stored)
  return isNoteNode(value) ? normalizeNoteDoc(value) : null
}

/** A copy with the current names of marks that were renamed: the editor would drop formatting that it doesn't know. */
export function normalizeNoteDoc(node: NoteNode): NoteNode {
  const copy = { ...node }
  if (node.marks) copy.marks = node.marks.map(renameLegacyMark)
  if (node.content) copy.content = node.content.map(normalizeNoteDoc)
  return copy
}

/** The document of a note that has only Markdown. */
export function markdownToNoteDoc(markdown: string): NoteDoc {
  const content: NoteNode[] = []
  for (const block of parseMarkdown(markdown)) {
    addBlockNode(content, makeBlockNode(block), 'items' in block ? block.level : 0)
  }
  return { type: 'doc', content }
}

/** For a text that is no Markdown: each line is a paragraph, whatever it looks like. */
export function plainTextToNoteDoc(text: string): NoteDoc {
  const makeLine = (line: string) => makeParagraph(line ? [{ text: line, bold: false, italic: false }] : [])
  return { type: 'doc', content: text.split('\n').map(makeLine) }
}

/** One line for each paragraph, list item and described image that holds any text. */
export function noteDocToPlainText(doc: NoteNode): string {
  const lines: string[] = []
  let line = ''

  function finishLine(): void {
    if (line.trim()) lines.push(line.trim())
    line = ''
  }

  function visit(node: NoteNode): void {
    if (isImage(node)) {
      const alt = node.attrs?.alt
      if (typeof alt !== 'string' || !alt) return
      finishLine()
      line = alt
      finishLine()
      return
    }
    if (node.type === 'text') line += node.text ?? ''
    if (node.type === 'hardBreak') line += ' '
    for (const child of node.content ?? []) visit(child)
    if (node.type !== 'doc' && !INLINE_NODE_TYPES.has(node.type)) finishLine()
  }

  visit(doc)
  finishLine()
  return lines.join('\n')
}

export function hasImageNode(node: NoteNode): boolean {
  return isImage(node) || (node.content ?? []).some(hasImageNode)
}

/** An image alone is content, with or without a description. */
export function isNoteDocEmpty(doc: NoteDoc | null): boolean {
  return !doc || !holdsContent(doc)
}

/** Asked at every letter: it stops at the first word. */
function holdsContent(node: NoteNode): boolean {
  return isImage(node) || Boolean(node.text?.trim()) || (node.content ?? []).some(holdsContent)
}

export const INLINE_NODE_TYPES = new Set(['text', 'hardBreak'])

const LEGACY_MARK_ALIASES = new Map([['noteUnderline', 'underline']])

function renameLegacyMark(mark: NoteMark): NoteMark {
  return { ...mark, type: LEGACY_MARK_ALIASES.get(mark.type) ?? mark.type }
}

export function isImage(node: NoteNode): boolean {
  return node.type === NOTE_IMAGE_NODE || node.type === 'image'
}

const MAX_IMAGE_WIDTH = 960

/** In pixels; null when the image has its full width. */
export function noteImageWidth({ attrs = {} }: NoteNode): number | null {
  // Older documents carry it in a style.
  const shown = /width: *([\d.]+)px/.exec(`${attrs.containerStyle};${attrs.style}`)?.[1] ?? attrs.width
  const pixels = Math.min(Math.round(Number(shown)), MAX_IMAGE_WIDTH)
  return pixels >= 40 ? pixels : null
}

/** The whole tree is checked, so that no reader of a document meets a damaged part. */
function isNoteNode(value: unknown): value is NoteNode {
  if (!isTyped(value)) return false
  const { text, marks, content } = value
  return (
    (text === undefined || typeof text === 'string') &&
    (marks === undefined || (Array.isArray(marks) && marks.every(isTyped))) &&
    (content === undefined || (Array.isArray(content) && content.every(isNoteNode)))
  )
}

function isTyped(value: unknown): value is Record<string, unknown> & { type: string } {
  return isRecord(value) && typeof value.type === 'string'
}

/** Points below a point stand within it. Behind them the outer list goes on. */
function addBlockNode(content: NoteNode[], node: NoteNode, level = 0): void {
  const last = content.at(-1)
  const items = last?.content ?? []
  const lastItem = items.at(-1)?.content
  const isSameList = last?.type === node.type && node.type.endsWith('List')
  const isNext = node.type === 'bulletList' || node.attrs?.start === Number(last?.attrs?.start) + items.length
  if (level > 0 && lastItem) addBlockNode(lastItem, node, level - 1)
  else if (isSameList && isNext) items.push(...(node.content ?? []))
  else content.push(node)
}

function makeBlockNode(block: NoteBlock): NoteNode {
  switch (block.kind) {
    case 'paragraph':
      return makeParagraph(block.spans)
    case 'quote':
      return { type: 'blockquote', content: [makeParagraph(block.spans)] }
    case 'bullet':
      return { type: 'bulletList', content: block.items.map(makeListItem) }
    case 'ordered':
      return { type: 'orderedList', attrs: { start: block.start }, content: block.items.map(makeListItem) }
    case 'image': {
      const { attachmentId, alt, width } = block
      return { type: NOTE_IMAGE_NODE, attrs: { src: ATTACHMENT_PROTOCOL + attachmentId, alt, ...(width && { width }) } }
    }
  }
}

function makeListItem(spans: MarkdownSpan[]): NoteNode {
  return { type: 'listItem', content: [makeParagraph(spans)] }
}

function makeParagraph(spans: MarkdownSpan[]): NoteNode {
  return spans.length > 0 ? { type: 'paragraph', content: spans.map(makeTextNode) } : { type: 'paragraph' }
}

function makeTextNode({ text, color, ...format }: MarkdownSpan): NoteNode {
  const marks: NoteMark[] = (['bold', 'italic', 'strike', 'underline'] as const)
    .filter((name) => format[name])
    .map((type) => ({ type }))
  if (color) marks.push({ type: 'noteColor', attrs: { color } })
  return marks.length > 0 ? { type: 'text', text, marks } : { type: 'text', text }
}
