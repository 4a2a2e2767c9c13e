// A draft as a Word file in the layout of Chinese court documents. What the lawyer sees on the page stands in the file. Sizes
// of letters are in half points, distances in twentieths of a point, line spacing in 240ths of a line.

import {
  AlignmentType,
  BorderStyle,
  Document,
  type IParagraphOptions,
  type IRunOptions,
  LineRuleType,
  Packer,
  Paragraph,
  Table,
  TableCell,
  TableRow,
  TextRun,
  WidthType,
} from 'docx'
import { type MarkdownBlock, type MarkdownSpan, parseDisplayMarkdown } from '../../shared/base/markdown'
import { GAP } from '../../shared/drafts/draftSlots'
import { isLiteral, readLiteral } from '../../shared/drafts/literalText'
import { makePageNumber } from '../documents/exportWord'
import { dropForbidden } from '../documents/runText'

const DRAFT_BODY_FONT = 'FangSong'
const TITLE_FONT = 'SimHei'
const BODY_SIZE = 32
const TITLE_SIZE = 44
const QUOTE_SIZE = 28
/** The first in which no sum or date is broken. */
const TABLE_SIZES = [24, 21, 18, 15]
/** Two characters. */
const FIRST_LINE_INDENT = { firstLine: 640 }
const GAP_COLOR = 'C0392B'
/** Of one without its mark: about two lines. */
const MAX_HEADING_LENGTH = 40

/** The margins of official documents. */
const PAGE = { size: { width: 11_906, height: 16_838 }, margin: { top: 2098, bottom: 1984, left: 1587, right: 1474 } }
const TEXT_WIDTH = PAGE.size.width - PAGE.margin.left - PAGE.margin.right

const RIGHT_ALIGN_PREFIXES = ['此致', '具状人', '起草人', '律师：', '律师事务所', '日期', '年月日', '【待补充：律师']

export async function draftToDocxBuffer(markdown: string): Promise<Buffer> {
  // A bold word within a gap would part it, and leave it black.
  const lines = readDraftLines(markdown.replace(GAP, (gap) => gap.replaceAll('**', '')))
  const signoff = findSignoff(lines)
  const document = new Document({
    creator: 'Kestrane',
    lastModifiedBy: 'Kestrane',
    styles: { default: { document: { run: { language: { value: 'en-US', eastAsia: 'zh-CN' } } } } },
    sections: [
      {
        properties: { page: PAGE },
        footers: { default: makePageNumber({ size: 28, font: DRAFT_BODY_FONT }) },
        children: lines.flatMap((line, index) =>
          makeLine(line, { isSignoff: index >= signoff, keepNext: staysWithNext(lines, index, signoff) }),
        ),
      },
    ],
  })
  return Packer.toBuffer(document)
}

/** Whether a line begins as one below which somebody signs. */
export function isSignoffLine(text: string): boolean {
  return RIGHT_ALIGN_PREFIXES.some((prefix) => text.startsWith(prefix))
}

/** What is still missing is red, so that nobody files it like that. */
export function draftRuns(spans: Pick<MarkdownSpan, 'text' | 'bold'>[], size: number, font?: string): TextRun[] {
  return spans.flatMap(({ text, bold }) =>
    readLiteral(text)
      .split(new RegExp(`(${GAP.source})`))
      .filter(Boolean)
      .map((piece) =>
        makeRun(piece, {
          size,
          font,
          ...(bold && { bold }),
          ...(/^【(?:待补充|已隐去)/.test(piece) && { color: GAP_COLOR }),
        }),
      ),
  )
}

/** A title or heading is taken as written; the rest is read as on the page. */
type DraftLine = { kind: 'title' | 'heading'; text: string } | MarkdownBlock

function readDraftLines(markdown: string): DraftLine[] {
  const lines: DraftLine[] = []
  let body: string[] = []
  function addBody() {
    if (body.length > 0) for (const block of parseDisplayMarkdown(body.join('\n'))) lines.push(readHeading(block))
    body = []
  }
  // The writer drops control characters: a pasted one would glue two lines together.
  for (const line of markdown.split(/\r\n?|[\n\v\f\u0085\u2028\u2029]/)) {
    const [, hashes, text = ''] = /^(##?)\s+(.*)$/.exec(line.trim()) ?? []
    if (!hashes) {
      body.push(line)
      continue
    }
    addBody()
    lines.push({ kind: hashes === '#' ? 'title' : 'heading', text: text.trim() })
  }
  addBody()
  return lines
}

/** A short paragraph that begins like 三、 is a heading without its mark. 一、二审裁判均认定…。 is a sentence. */
function readHeading(block: MarkdownBlock): DraftLine {
  const text = plainText(block)
  const isHeading = block.kind === 'paragraph' && /^[一二三四五六七八九十]{1,3}、[^。；]*$/.test(text)
  return isHeading && text.length <= MAX_HEADING_LENGTH ? { kind: 'heading', text } : block
}

function plainText(line: DraftLine): string {
  if ('text' in line) return line.text
  return 'spans' in line ? readLiteral(line.spans.map(({ text }) => text).join('')).trim() : ''
}

/** Where the court and the signature begin. */
function findSignoff(lines: DraftLine[]): number {
  const addressee = lines.findLastIndex((line) => line.kind === 'paragraph' && plainText(line).startsWith('此致'))
  if (addressee >= 0) return addressee
  // A letter is addressed at its top. What was typed below a name, such as an address, belongs to it.
  const lastOther = lines.findLastIndex((line) => !isEmpty(line) && !isFurtherLine(line) && !isSignature(line))
  const signature = lines.findIndex((line, index) => index > lastOther && isSignature(line))
  return signature < 0 ? lines.length : signature
}

function isFurtherLine(line: DraftLine): boolean {
  return line.kind === 'paragraph' && isLiteral(line.spans[0]?.text ?? '')
}

/** 日期为4月1日的借条。 is a sentence. */
function isSignature(line: DraftLine): boolean {
  const text = plainText(line)
  return line.kind === 'paragraph' && isSignoffLine(text) && !/[。；]$/.test(text)
}

/** A heading stays with its text, and the signature with the last words before it. Empty lines don't part them. */
function staysWithNext(lines: DraftLine[], index: number, signoff: number): boolean {
  const next = lines.findIndex((line, place) => place > index && !isEmpty(line))
  const own = lines.findLast((line, place) => place <= index && !isEmpty(line))
  return next >= signoff || (own !== undefined && isHeading(own))
}

function isEmpty(line: DraftLine): boolean {
  return line.kind === 'paragraph' && plainText(line) === ''
}

/** On the page a lower heading is a bold line. */
function isHeading(line: DraftLine): boolean {
  return line.kind === 'heading' || (line.kind === 'paragraph' && line.spans.every(({ bold }) => bold))
}

type Place = { isSignoff: boolean; keepNext: boolean }

function makeLine(line: DraftLine, { isSignoff, keepNext }: Place): (Paragraph | Table)[] {
  switch (line.kind) {
    case 'title':
      return [
        makeParagraph(draftRuns([{ text: line.text, bold: true }], TITLE_SIZE, TITLE_FONT), {
          alignment: AlignmentType.CENTER,
          spacing: { before: 120, after: 360 },
        }),
      ]
    case 'heading':
      return [
        makeParagraph(draftRuns([{ text: line.text, bold: true }], BODY_SIZE), {
          spacing: { before: 200, after: 120, line: 480 },
          keepNext,
        }),
      ]
    case 'paragraph':
      return [
        makeParagraph(draftRuns(withoutIndent(line.spans), BODY_SIZE), {
          spacing: { after: 100, line: 480 },
          keepNext,
          ...(isSignoff
            ? { alignment: AlignmentType.RIGHT }
            : { alignment: AlignmentType.JUSTIFIED, indent: FIRST_LINE_INDENT }),
        }),
      ]
    case 'quote':
      return [
        makeParagraph(draftRuns(line.spans, QUOTE_SIZE), {
          indent: { left: 480 },
          spacing: { after: 100, line: 440 },
        }),
      ]
    case 'bullet':
      return line.items.map((item, index) =>
        makeItem('• ', item, { level: line.level, keepNext: keepNext && index === line.items.length - 1 }),
      )
    case 'ordered':
      return line.items.map((item, index) =>
        makeItem(`${line.start + index}. `, item, {
          level: line.level,
          keepNext: keepNext && index === line.items.length - 1,
        }),
      )
    case 'code':
      return line.text
        .split('\n')
        .map((text) =>
          makeParagraph(draftRuns([{ text, bold: false }], BODY_SIZE), { spacing: { after: 100, line: 480 } }),
        )
    case 'table':
      return [makeTable(line.header, line.rows, keepNext)]
    case 'image':
      return []
  }
}

/** Pasted paragraphs bring two wide blanks along, which would indent them twice. */
function withoutIndent([first, ...others]: MarkdownSpan[]): MarkdownSpan[] {
  return first ? [{ ...first, text: readLiteral(first.text).trimStart() }, ...others] : []
}

type ItemPlace = { level?: number; keepNext: boolean }

function makeItem(marker: string, item: MarkdownSpan[], { level = 0, keepNext }: ItemPlace): Paragraph {
  return makeParagraph([makeRun(marker, { size: BODY_SIZE }), ...draftRuns(item, BODY_SIZE)], {
    // Points below a point, whose numbers begin anew, stand under its text.
    indent: { ...FIRST_LINE_INDENT, ...(level && { left: level * FIRST_LINE_INDENT.firstLine }) },
    spacing: { after: 80, line: 480 },
    keepNext,
  })
}

type Cells = MarkdownSpan[][]

function makeTable(header: Cells, rows: Cells[], keepNext: boolean): Table {
  const { widths, size } = layOutColumns([header, ...rows])
  const makeRow = (cells: Cells, isHeader: boolean, isKept: boolean) =>
    new TableRow({
      tableHeader: isHeader,
      cantSplit: true,
      children: widths.map((width, column) => {
        const spans = (cells[column] ?? []).map((span) => ({ ...span, bold: isHeader || span.bold }))
        return new TableCell({
          width: { size: width, type: WidthType.DXA },
          margins: { top: 60, bottom: 60, left: CELL_MARGIN * size, right: CELL_MARGIN * size },
          children: [makeParagraph(draftRuns(spans, size), { spacing: { line: 320 }, keepNext: isKept })],
        })
      }),
    })
  const border = { style: BorderStyle.SINGLE, size: 4, color: '000000' }
  return new Table({
    width: { size: TEXT_WIDTH, type: WidthType.DXA },
    columnWidths: widths,
    borders: {
      top: border,
      bottom: border,
      left: border,
      right: border,
      insideHorizontal: border,
      insideVertical: border,
    },
    rows: [
      makeRow(header, true, true),
      ...rows.map((row, index) => makeRow(row, false, keepNext && index === rows.length - 1)),
    ],
  })
}

/** Each column has room for two characters and for its longest sum. The rest goes by its longest text, so that numbers leave
 *  it to the others. */
function layOutColumns(rows: Cells[]): { widths: number[]; size: number } {
  // A row may have more cells than the header: none is left out.
  const count = Math.max(...rows.map(({ length }) => length))
  const columns = Array.from({ length: count }, (_, column) =>
    rows.map((row) => readLiteral((row[column] ?? []).map(({ text }) => text).join(''))),
  )
  const measure = (size: number) =>
    columns.map((texts) => Math.max(...texts.map((text) => measureLongestNumber(text, size))))
  const sum = (numbers: number[]) => numbers.reduce((total, number) => total + number, 0)
  const size = TABLE_SIZES.find((one) => sum(measure(one)) <= TEXT_WIDTH) ?? Math.min(...TABLE_SIZES)
  const least = measure(size)
  const scale = Math.min(1, TEXT_WIDTH / sum(least))
  const lengths = columns.map((texts) => Math.min(Math.max(...texts.map(({ length }) => length), 1), 24))
  const rest = Math.max(TEXT_WIDTH - sum(least), 0)
  return {
    size,
    widths: least.map((width, index) => Math.floor(width * scale + (rest * (lengths[index] ?? 0)) / sum(lengths))),
  }
}

/** Of the size, in twentieths of a point. */
const CELL_MARGIN = 4

/** With the margins of its cell. A figure is half as wide as high, in the fonts that stand in for a missing one two thirds. */
function measureLongestNumber(text: string, size: number): number {
  const numbers = text.match(/[0-9][0-9,.:/%-]{0,23}/g) ?? []
  return Math.max(4, ...numbers.map(({ length }) => length)) * 6.5 * size + 2 * CELL_MARGIN * size
}

type ParagraphFormat = Omit<IParagraphOptions, 'children' | 'spacing'> & {
  spacing: { before?: number; after?: number; line?: number }
}

function makeParagraph(children: TextRun[], { spacing, ...format }: ParagraphFormat): Paragraph {
  // Without the rule LibreOffice takes the line spacing for an exact height.
  return new Paragraph({ ...format, spacing: { ...spacing, lineRule: LineRuleType.AUTO }, children })
}

type RunFormat = Omit<IRunOptions, 'font'> & { font?: string }

function makeRun(text: string, { font = DRAFT_BODY_FONT, ...format }: RunFormat): TextRun {
  // Without the hint Word sets quotation marks, dashes and dots in another font.
  return new TextRun({
    ...format,
    font: { ascii: font, hAnsi: font, eastAsia: font, cs: font, hint: 'eastAsia' },
    text: dropForbidden(text),
  })
}
