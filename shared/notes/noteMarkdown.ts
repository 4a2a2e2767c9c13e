// The Markdown of a note, derived from the editor's document: what exports, prompts and previews read. Each line that
// the editor shows becomes a line of its own, since marks and numbers end with theirs.

import { ATTACHMENT_PROTOCOL, type MarkdownSpan, NOTE_COLORS, parseMarkdown, spansToMarkdown } from '../base/markdown'
import { INLINE_NODE_TYPES, isImage, type NoteNode, noteImageWidth } from './noteDocument'

export function noteDocToMarkdown(doc: NoteNode): string {
  const lines: string[] = []
  for (const { text, isParagraph } of writeBlocks(doc.content)) {
    const isReadAsWritten = !isParagraph || parseMarkdown(`${lines.at(-1) ?? ''}\n${text}`).at(-1)?.kind === 'paragraph'
    lines.push(isReadAsWritten ? text : PARAGRAPH_MARK + text)
  }
  return lines.join('\n')
}

/** The text without what only this program needs to read it. */
export function withoutParagraphMarks(markdown: string): string {
  return markdown.replaceAll(PARAGRAPH_MARK, '')
}

/** An empty tag leaves no trace where it is read. Before >500万元 it keeps the sign, which would make a quote of the line. */
const PARAGRAPH_MARK = '<u></u>'

/** An image is read only on a line of its own, outside lists and quotes. */
type Line = { text: string; isImage?: true; isParagraph?: true }

function writeBlocks(nodes: NoteNode[] = []): Line[] {
  return nodes.flatMap(writeBlock)
}

function writeBlock(node: NoteNode): Line[] {
  const content = node.content ?? []
  if (isImage(node)) return writeImage(node)
  if (isList(node)) return writeList(node, '')
  if (node.type === 'blockquote') {
    return writeBlocks(content).map((line) => (line.isImage ? line : { text: `> ${line.text}` }))
  }
  if (node.type === 'tableRow') return joinLines(writeBlocks(content))
  const isTextBlock = content.length === 0 || content.some(({ type }) => INLINE_NODE_TYPES.has(type))
  return isTextBlock ? writeTextBlock(node) : writeBlocks(content)
}

function isList({ type }: NoteNode): boolean {
  return type === 'bulletList' || type === 'orderedList'
}

function writeList({ type, attrs, content = [] }: NoteNode, indentation: string): Line[] {
  const start = Number(attrs?.start) || 1
  return content.flatMap(({ content: parts = [] }, index) => {
    const marker = type === 'orderedList' ? `${start + index}. ` : '- '
    const [item, ...images] = joinLines(writeBlocks(parts.filter((part) => !isList(part))))
    return [
      { text: `${indentation}${marker}${item?.text ?? ''}` },
      ...images,
      ...parts.filter(isList).flatMap((list) => writeList(list, `${indentation}  `)),
    ]
  })
}

/** One line of all texts, then the images. */
function joinLines(lines: Line[]): [Line, ...Line[]] {
  const texts = lines.filter(({ isImage }) => !isImage).map(({ text }) => text.trim())
  return [{ text: texts.filter(Boolean).join(' ') }, ...lines.filter(({ isImage }) => isImage)]
}

/** A paragraph, a heading (in bold) or any other block that holds text. */
function writeTextBlock({ type, content = [] }: NoteNode): Line[] {
  const lines: Line[] = []
  let spans: MarkdownSpan[] = []

  function finishLine(): void {
    lines.push({ text: spansToMarkdown(spans), isParagraph: true })
    spans = []
  }

  for (const node of content.flatMap(listInlineNodes)) {
    if (isImage(node)) {
      if (spans.length > 0) finishLine()
      lines.push(...writeImage(node))
      continue
    }
    const format = { ...readFormat(node), ...(type === 'heading' && { bold: true }) }
    const texts = node.type === 'hardBreak' ? ['', ''] : (node.text ?? '').split(/\r?\n/)
    for (const [index, text] of texts.entries()) {
      if (index > 0) finishLine()
      if (text) spans.push({ text, ...format })
    }
  }
  if (spans.length > 0 || lines.length === 0) finishLine()
  return lines
}

/** Text may stand within inline nodes that the program doesn't know. */
function listInlineNodes(node: NoteNode): NoteNode[] {
  return node.content ? node.content.flatMap(listInlineNodes) : [node]
}

function readFormat({ marks = [] }: NoteNode): Omit<MarkdownSpan, 'text'> {
  const has = (name: string) => marks.some(({ type }) => type === name)
  const colorName = marks.find(({ type }) => type === 'noteColor')?.attrs?.color
  const color = NOTE_COLORS.find((name) => name === colorName)
  return {
    bold: has('bold'),
    italic: has('italic'),
    ...(has('strike') && { strike: true }),
    ...(has('underline') && { underline: true }),
    ...(color && { color }),
  }
}

/** Nothing for an image that isn't stored in the database. */
function writeImage(node: NoteNode): Line[] {
  const { attrs = {} } = node
  const { src, alt } = attrs
  if (typeof src !== 'string' || !IMAGE_ADDRESS.test(src)) return []
  const description = typeof alt === 'string' ? alt.replace(/[\]\r\n]/g, ' ') : ''
  const width = noteImageWidth(node)
  return [{ text: `![${description}](${src}${width ? ` =${width}x` : ''})`, isImage: true }]
}

const IMAGE_ADDRESS = new RegExp(`^${ATTACHMENT_PROTOCOL}[A-Za-z0-9-]+$`)
