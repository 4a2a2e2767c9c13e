// The one Markdown dialect of notes and model answers, read into blocks of formatted runs. It knows no HTML: besides
// its two tags, <u> and <c colour>, whatever stands in angle brackets is text.

/** The text colours of notes. Each has one meaning: deleted, added, changed, important. */
export const NOTE_COLORS = ['red', 'green', 'orange', 'blue'] as const
export type NoteColor = (typeof NOTE_COLORS)[number]

/** The address of a note image is this and the id of the stored image. */
export const ATTACHMENT_PROTOCOL = 'kestrane-att://'

/** A reference to a stored image, as a pattern whose groups are its description, the image's id and the shown width. */
export const IMAGE_REFERENCE = `!\\[([^\\]]*)\\]\\(${ATTACHMENT_PROTOCOL}([A-Za-z0-9-]+)(?: =(\\d{2,4})x)?\\)`

/** A run of text with one formatting throughout. Its text is never empty. */
export type MarkdownSpan = {
  text: string
  bold: boolean
  italic: boolean
  underline?: true
  strike?: true
  color?: NoteColor
}

/** Points below points have a level of their own: 1 for those of an item, 2 for theirs. */
export type NoteBlock =
  | { kind: 'paragraph' | 'quote'; spans: MarkdownSpan[] }
  | { kind: 'bullet'; items: MarkdownSpan[][]; level?: number }
  | { kind: 'ordered'; start: number; items: MarkdownSpan[][]; level?: number }
  | { kind: 'image'; attachmentId: string; alt: string; width?: number }

/** Code and tables stand only in text for display. */
export type MarkdownBlock = NoteBlock | CodeOrTable
type CodeOrTable =
  { kind: 'code'; lang: string; text: string } | { kind: 'table'; header: MarkdownSpan[][]; rows: MarkdownSpan[][][] }

/** Reads the body of a note. Every text is valid: a line without markup is a paragraph. */
export function parseMarkdown(markdown: string): NoteBlock[] {
  const blocks: NoteBlock[] = []
  /** How deep the items stand that the next one may belong to. */
  let depths: number[] = []
  let lastNumber = 0
  for (const line of splitLines(markdown)) {
    const list = findList(blocks)
    const block = parseImage(line) ?? parseListItem(line, list !== undefined)
    if (!block || !('items' in block)) {
      if (block) blocks.push(block)
      else if (list && /^[^\S\u3000]{2,}\S/.test(line)) continueItem(list.items.at(-1) ?? [], line)
      else blocks.push(parseTextLine(line))
      continue
    }
    const depth = line.search(/[\S\u3000]/)
    depths = [...(list ? depths.filter((outer) => outer < depth - 1) : []), depth]
    const level = depths.length - 1
    const isCountedOn = block.kind === 'bullet' || followsNumber(block, lastNumber)
    // Behind the points 1 and 2 of item 1, item 2 keeps its number.
    if (list?.kind === block.kind && (list.level ?? 0) === level && isCountedOn) append(list.items, block.items)
    else blocks.push(level ? { ...block, level } : block)
    if (block.kind === 'ordered') lastNumber = block.start
  }
  return blocks
}

/** Clause 8 behind clause 5 keeps its number, and 12. 20 behind 12. 5 its month. Only who writes 1. before each item leaves the
 *  counting to others. */
function followsNumber({ start, items }: Extract<NoteBlock, { kind: 'ordered' }>, last: number): boolean {
  return start === last + 1 || (start === 1 && last === 1 && !/^\d/.test(items[0]?.[0]?.text ?? ''))
}

/** The text of a note without its markup. An image counts with its description. */
export function stripMarkdown(markdown: string): string {
  return parseMarkdown(markdown).map(readBlockText).filter(Boolean).join('\n')
}

/** Not *, with which a bank prints 冼*坤. */
export const hasFormats = (text: string) => /\*\*|~~|<[uc][ >]/.test(text)

/** The lines as they are, without what makes their words bold, struck out or coloured. */
export function withoutFormats(markdown: string): string {
  return markdown
    .split('\n')
    .map((line) => joinTexts(parseSpans(line)))
    .join('\n')
}

/** `findWords` tells of the words in the text without formats. One that begins or ends within a word does so beside it. */
export function moveFormatsOutOf(
  findWords: (text: string) => { start: number; end: number }[],
  markdown: string,
): string {
  const lines = markdown.split('\n')
  const read = lines.map((line) => parseSpans(line))
  if (read.every((spans) => spans.length < 2)) return markdown
  const cuts = new Map<number, number>()
  for (const { start, end } of findWords(read.map(joinTexts).join('\n'))) {
    for (let place = start + 1; place < end; place++) cuts.set(place, end)
  }
  let position = 0
  return lines
    .map((line, index) => {
      const spans = read[index] ?? []
      if (spans.length < 2) {
        position += joinTexts(spans).length + 1
        return line
      }
      const moved: MarkdownSpan[] = []
      let isMoved = false
      for (const span of spans) {
        const last = moved.at(-1)
        const rest = last ? span.text.slice(0, Math.max(0, (cuts.get(position) ?? 0) - position)) : ''
        if (last && rest) {
          last.text += rest
          isMoved = true
        }
        if (rest !== span.text) moved.push({ ...span, text: span.text.slice(rest.length) })
        position += span.text.length
      }
      position++
      return isMoved ? spansToMarkdown(moved) : line
    })
    .join('\n')
}

/** The Markdown that reads as these runs again. They stand on one line. */
export function spansToMarkdown(spans: MarkdownSpan[]): string {
  const markdown = joinSpans(spans)
  // 张**与李** names two people by their surnames. Most texts have no such signs, and stay as they are.
  const isRead = !/[*~\\]/.test(joinTexts(spans)) || isSameText(parseSpans(markdown), spans)
  return isRead ? markdown : joinSpans(spans.map((span) => ({ ...span, text: escapeMarks(span.text) })))
}

/** For a text that is no Markdown: its signs are read as signs. */
export function escapeMarks(text: string): string {
  return text.replace(/[*~]/g, '\\$&')
}

/** What an escaped text shows. */
export function readEscapes(text: string): string {
  return text.replace(ESCAPES, '$1')
}
const ESCAPES = /\\([*~])/g

function isSameText(read: MarkdownSpan[], spans: MarkdownSpan[]): boolean {
  // A blank looks the same in bold.
  const show = (runs: MarkdownSpan[]) =>
    runs.flatMap(({ text, bold, italic }) => Array.from(text, (char) => char + (char.trim() && `${bold} ${italic}`)))
  const [shown, wanted] = [show(read), show(spans)]
  return shown.length === wanted.length && shown.every((char, index) => char === wanted[index])
}

function joinSpans(spans: MarkdownSpan[]): string {
  return spans.reduce((markdown, span) => {
    const written = spanToMarkdown(span)
    const before = /.?\**$/.exec(markdown.slice(-4))?.[0] ?? ''
    const after = /^\**.?/.exec(written)?.[0] ?? ''
    // An empty tag leaves no trace, and keeps a mark from being read as an asterisk between digits.
    const isJoined = (before + after).search(LITERAL_ASTERISKS) >= 0 || /\\[*~]/.test(before + after)
    return markdown + (isJoined ? '<u></u>' : '') + written
  }, '')
}

/** Reads a model's answer: the dialect of notes, with code blocks and tables, and headings as bold lines. */
export function parseDisplayMarkdown(markdown: string): MarkdownBlock[] {
  const blocks: MarkdownBlock[] = []
  for (const part of splitDisplayMarkdown(markdown)) {
    if (typeof part === 'string') append(blocks, parseMarkdown(part))
    else blocks.push(part)
  }
  return blocks
}

/** The code blocks and tables of a model's answer, and between them its lines in the dialect of notes. */
export function splitDisplayMarkdown(markdown: string): (string | CodeOrTable)[] {
  const lines = unwrapAnswer(splitLines(markdown))
  const parts: (string | CodeOrTable)[] = []
  let noteLines: string[] = []
  let isInMarkdownFence = false

  function addBlock(block?: CodeOrTable): void {
    if (noteLines.length > 0) parts.push(noteLines.join('\n'))
    noteLines = []
    if (block) parts.push(block)
  }

  for (let index = 0; index < lines.length; index++) {
    const line = lines[index] ?? ''
    const fence = readFence(line)
    if (fence === 'markdown' || fence === 'md') {
      isInMarkdownFence = true
    } else if (fence === '' && isInMarkdownFence) {
      isInMarkdownFence = false
    } else if (fence !== null) {
      const end = findEnd(lines, index + 1, (next) => readFence(next) === null)
      addBlock({ kind: 'code', lang: fence, text: lines.slice(index + 1, end).join('\n') })
      index = end
    } else if (TABLE_ROW.test(line) && TABLE_DELIMITER.test((lines[index + 1] ?? '').trimEnd())) {
      const end = findEnd(lines, index + 2, (next) => TABLE_ROW.test(next))
      addBlock(parseTable(line, lines.slice(index + 2, end)))
      index = end - 1
    } else {
      noteLines.push(...keepMasks(line.replace(NEEDLESS_ESCAPES, '$1')).split(HTML_BREAK).map(embolden))
    }
  }
  addBlock()
  return parts
}

/** An answer that is still arriving, with the unfinished markup at its end hidden or closed. Only for display. */
export function completeStreamingMarkdown(received: string): string {
  let text = hideOpenCitation(received)
    .replace(/(?:^|\n)[^\S\n]*(?:[-*+•·–—]|\d+[.、)）]|#{1,6})[^\S\n]*$/, '')
    // Half of a closing "**" goes before the whole one is added.
    .replace(/(?<!\*)\*$/, '')
  const marked = text.split('\n').map(keepMasks).join('\n').replace(LITERALS, '')
  if (marked.split('**').length % 2 === 0) text += '**'
  text = text.replace(/(^|\n)[^\S\n]{0,3}\|[^\n]*$/, '$1').replace(/(^|\n)[^\S\n]*(?:`{1,2}|~{1,2})[^\S\n]*$/, '$1')
  const fences = text.match(/^[^\S\n]{0,3}(?:`{3}|~{3})/gm) ?? []
  return fences.length % 2 === 0 ? text : `${text}\n\`\`\``
}

function splitLines(text: string): string[] {
  return text.split(/\r?\n/)
}

/** For lists of any length: a call takes only so many arguments, which `push(...added)` would exceed. */
function append<Item>(list: Item[], added: Item[]): void {
  for (const item of added) list.push(item)
}

/** The list that the next line may belong to. */
function findList(blocks: NoteBlock[]) {
  const last = blocks.at(-1)
  return last && 'items' in last ? last : undefined
}

const IMAGE_LINE = new RegExp(`^${IMAGE_REFERENCE}\\s*$`)

/** An image inside a line of text stays text. */
function parseImage(line: string): NoteBlock | null {
  const [, alt, attachmentId, width] = IMAGE_LINE.exec(line) ?? []
  if (alt === undefined || attachmentId === undefined) return null
  return { kind: 'image', attachmentId, alt, ...(width && { width: Number(width) }) }
}

/** A list of one item. Only behind another it may stand deep. */
function parseListItem(line: string, isInList: boolean): NoteBlock | null {
  if (!isInList && /^\s{4}/.test(line)) return null
  const bullet = /^\s*[-*+•·–—]\s+(.*)$/s.exec(line)
  if (bullet) return { kind: 'bullet', items: [parseSpans(bullet[1] ?? '')] }
  // 2025. 3. 12 is a day.
  const numbered = /^\s*(\d{1,3})[.、)）]\s+(.*)$/s.exec(line)
  return numbered && { kind: 'ordered', start: Number(numbered[1]) || 1, items: [parseSpans(numbered[2] ?? '')] }
}

/** A wrapped line joins its item, with a blank between Latin words and without one inside Chinese text. */
function continueItem(item: MarkdownSpan[], line: string): void {
  const added = parseSpans(line.trim())
  const before = item.at(-1)?.text.at(-1) ?? ''
  const after = added[0]?.text[0] ?? ''
  if (/^[A-Za-z0-9]{2}$/.test(before + after)) item.push({ text: ' ', ...PLAIN })
  append(item, added)
}

function parseTextLine(line: string): NoteBlock {
  // >500万元 is more than that.
  const quote = /^>(?![\d=¥￥])\s?(.*)$/s.exec(line)
  return quote ? { kind: 'quote', spans: parseSpans(quote[1] ?? '') } : { kind: 'paragraph', spans: parseSpans(line) }
}

type Format = Omit<MarkdownSpan, 'text'>

const PLAIN: Format = { bold: false, italic: false }

/** In the order in which they are tried at one place. Only the tags may stand around nothing. */
const MARKS: { open: string; close: string; minLength: number; format: Partial<Format> }[] = [
  { open: '***', close: '***', minLength: 1, format: { bold: true, italic: true } },
  { open: '**', close: '**', minLength: 1, format: { bold: true } },
  { open: '*', close: '*', minLength: 1, format: { italic: true } },
  { open: '~~', close: '~~', minLength: 1, format: { strike: true } },
  { open: '<u>', close: '</u>', minLength: 0, format: { underline: true } },
  ...NOTE_COLORS.map((color) => ({ open: `<c ${color}>`, close: '</c>', minLength: 0, format: { color } })),
]

/** A product such as 3*4 or (1+5%)*3, or a masked number such as 138****1234. */
export const LITERAL_ASTERISKS = /(?<=\d)\*+(?=\d)|(?<=[\d%％)）])\*(?=[\d(（])/g

/** Signs that mark nothing. */
export const LITERALS = new RegExp(`${ESCAPES.source}|${LITERAL_ASTERISKS.source}`, 'g')

/** Neither a sign nor a blank. */
const HIDDEN = '\u0000'

/** Marks nest in any order; one that is never closed stays text. */
function parseSpans(text: string, outer = PLAIN): MarkdownSpan[] {
  // As most lines.
  if (!/[*~<]/.test(text)) return text ? [{ text, ...outer }] : []
  const spans: MarkdownSpan[] = []
  const marked = text.replace(LITERALS, (signs) => HIDDEN.repeat(signs.length))
  const unclosed = new Set<string>()
  let done = 0

  function addPlainText(end: number): void {
    if (end > done) spans.push({ text: readEscapes(text.slice(done, end)), ...outer })
  }

  for (const { index } of marked.matchAll(/[*~<]/g)) {
    const run = index >= done && findMarkedRun(marked, index, unclosed)
    if (!run) continue
    addPlainText(index)
    append(spans, parseSpans(text.slice(run.start, run.end), { ...outer, ...run.format }))
    done = run.end + run.close.length
  }
  addPlainText(text.length)
  return spans
}

/** `unclosed` remembers the closing marks that don't come any more, so that a long text isn't searched for each again. */
function findMarkedRun(text: string, index: number, unclosed: Set<string>) {
  for (const { open, close, minLength, format } of MARKS) {
    if (unclosed.has(close) || !text.startsWith(open, index)) continue
    const start = index + open.length
    // A multiplication sign: 5 * 4.
    if (open === '*' && /\s/.test(text[start] ?? '')) continue
    const end = text.indexOf(close, start + minLength)
    if (end >= 0) return { start, end, close, format }
    unclosed.add(close)
  }
  return null
}

/** Each run has its own marks, so that no two overlap. Blanks stay outside the asterisks, which wouldn't open before one;
 *  underlined ones are places to fill in. */
function spanToMarkdown({ text, bold, italic, strike, underline, color }: MarkdownSpan): string {
  const asterisks = '*'.repeat((bold ? 2 : 0) + (italic ? 1 : 0))
  const words = text.trim()
  // The mark behind C:\ would be read as a sign.
  const end = words.endsWith('\\') ? '<u></u>' : ''
  const emphasized = words && asterisks ? text.replace(words, () => asterisks + words + end + asterisks) : text
  const struck = strike ? `~~${emphasized}${end}~~` : emphasized
  const underlined = underline ? `<u>${struck}</u>` : struck
  return color ? `<c ${color}>${underlined}</c>` : underlined
}

function readBlockText(block: NoteBlock): string {
  if (block.kind === 'image') return block.alt
  return 'items' in block ? block.items.map(joinTexts).join('\n') : joinTexts(block.spans)
}

function joinTexts(spans: MarkdownSpan[]): string {
  return spans.map((span) => span.text).join('')
}

/** The language of a line that opens or closes a code block, '' for none; null for any other line. */
function readFence(line: string): string | null {
  // Cut first: a pattern that also ends in blanks would try every split of a long run of them.
  return /^\s{0,3}(?:`{3,}|~{3,})\s*([^\s`~]*)$/.exec(line.trimEnd())?.[1]?.toLowerCase() ?? null
}

/** Models like to wrap a whole answer in one fence. */
function unwrapAnswer(lines: string[]): string[] {
  const first = lines.findIndex((line) => line.trim())
  const last = lines.findLastIndex((line) => line.trim())
  const isWrapped = first < last && readFence(lines[first] ?? '') === '' && readFence(lines[last] ?? '') === ''
  const inner = lines.slice(first + 1, last)
  return isWrapped && inner.every((line) => readFence(line) === null) ? inner : lines
}

/** The index of the first line from `start` on that no longer belongs. */
function findEnd(lines: string[], start: number, belongs: (line: string) => boolean): number {
  let end = start
  while (end < lines.length && belongs(lines[end] ?? '')) end++
  return end
}

const TABLE_ROW = /^\s{0,3}\|/
/** For a line without the blanks at its end. */
const TABLE_DELIMITER = /^\s{0,3}\|?(?:\s*:?-+:?\s*\|)+\s*:?-*:?\|?$/

function parseTable(headerLine: string, rowLines: string[]): CodeOrTable {
  const header = parseCells(headerLine)
  const rows = rowLines.map(parseCells).map((cells) => [...cells, ...header.slice(cells.length).map(() => [])])
  return { kind: 'table', header, rows }
}

function parseCells(line: string): MarkdownSpan[][] {
  const cells = line
    .trim()
    .replace(/^\|/, '')
    .replace(/(?<!\\)\|$/, '')
    .split(/(?<!\\)\|/)
  return cells.map((cell) =>
    parseSpans(keepMasks(cell.trim().replace(NEEDLESS_ESCAPES, '$1')).replace(HTML_BREAK, ' ').trim()),
  )
}

/** Models escape signs that mark something elsewhere: 签字：\_\_\_, \[2024\]. In a table a bar needs it. */
const NEEDLESS_ESCAPES = /\\([|_#[\]])/g

/** What a bank has hidden stays hidden: without its asterisks 李*明、王*芳 or 张**、李** would name others. Models write no
 *  italics within Chinese words, and no mark opens before a comma. */
function keepMasks(line: string): string {
  let isBold = false
  return line.replace(ITALICS_OR_MARKS, (marks, index: number) => {
    const [before, behind] = [line.charAt(index - 1), line.charAt(index + marks.length)]
    const isLiteral = (before + marks + behind).search(LITERAL_ASTERISKS) >= 0
    // Behind a blank it is a bullet, or times.
    if (/[^*]/.test(marks) || isLiteral || !before.trim()) {
      if (/^\*{2,3}$/.test(marks)) isBold = !isBold
      return marks
    }
    if (marks === '*' || (!isBold && !/[^\s，。；：、！？）》”」】]/.test(behind))) return escapeMarks(marks)
    isBold = !isBold
    return marks
  })
}

const ITALICS_OR_MARKS =
  /(?<![\p{Script=Han}*\\])\*(?![\s*，。；：、）)])[^*]*[^*\s：，、（(]\*(?![\p{Script=Han}*])|(?<!\\)\*+/gu

/** The one HTML tag that models write, since the cell of a table can't have lines otherwise. */
const HTML_BREAK = /<br\s*\/?>/gi

/** A heading becomes a bold line. Bold marks of its own would end that early. */
function embolden(line: string): string {
  const heading = /^\s{0,3}#{1,6}\s+(.*)$/s.exec(line)
  if (!heading) return line
  const text = (heading[1] ?? '').replaceAll('**', '')
  return text && `**${text}**`
}

function hideOpenCitation(text: string): string {
  const start = text.lastIndexOf('【')
  const isOpen = start >= 0 && !text.includes('】', start) && text.length - start < 12
  return isOpen ? text.slice(0, start) : text
}
