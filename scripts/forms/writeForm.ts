// Writes a court form as a Word file: one table, as courts like them. The same form gives the same bytes on every day.

import {
  AlignmentType,
  Document,
  Footer,
  HeightRule,
  type ITableCellOptions,
  Packer,
  PageNumber,
  Paragraph,
  Tab,
  Table,
  TableCell,
  TableLayoutType,
  TableRow,
  TextRun,
  VerticalAlign,
  WidthType,
} from 'docx'
import { strFromU8, strToU8, unzipSync, zipSync } from 'fflate'
import { PROPERTIES_PART } from '../../main/forms/wordXml'
import { classifyLabel } from './formCompiler'
import type { FormRow, OwnForm } from './ownForms'

const LATIN = { ascii: 'Times New Roman', hAnsi: 'Times New Roman', hint: 'eastAsia' }
const SONG = { ...LATIN, eastAsia: '宋体' }
const HEI = { ...LATIN, eastAsia: '黑体' }

/** In twentieths of a point, like all lengths here; sizes of letters are in half-points. */
const A4 = { width: 11906, height: 16838 }
const MARGINS = { top: 1300, bottom: 1200, left: 1450, right: 1450 }
const GROUP_WIDTH = 2100
const FIELD_WIDTH = A4.width - MARGINS.left - MARGINS.right - GROUP_WIDTH
const FULL_WIDTH = GROUP_WIDTH + FIELD_WIDTH
const CELL_MARGINS = { top: 50, bottom: 50, left: 110, right: 110 }

export async function writeForm(form: OwnForm): Promise<Uint8Array> {
  const [, cause] = /（(.+)）/.exec(form.name) ?? []
  const document = new Document({
    creator: 'Kestrane',
    lastModifiedBy: 'Kestrane',
    title: form.name,
    styles: { default: { document: { run: { font: SONG, size: 21, language: { eastAsia: 'zh-CN' } } } } },
    sections: [
      {
        properties: { page: { size: A4, margin: MARGINS } },
        footers: { default: new Footer({ children: [pageNumber()] }) },
        children: [
          centred(form.title, { font: HEI, size: 44, after: 60 }),
          ...(cause && cause !== '通用' ? [centred(`（${cause}）`, { size: 28, after: 60 })] : []),
          centred('', { size: 12 }),
          new Table({
            layout: TableLayoutType.FIXED,
            columnWidths: [GROUP_WIDTH, FIELD_WIDTH],
            width: { size: FULL_WIDTH, type: WidthType.DXA },
            rows: form.rows.map(writeRow),
          }),
        ],
      },
    ],
  })
  return withoutTimes(await Packer.toBuffer(document))
}

/** Rows that are kept together: no signature stands on a page of its own. */
const CLOSING_ROWS = 5

function writeRow(row: FormRow, index: number, rows: FormRow[]): TableRow {
  const left = rows.length - index
  const keepNext = 'heading' in row || (left > 1 && left <= CLOSING_ROWS && isShort(row.lines))
  if ('heading' in row) {
    const title = centred(row.heading, { font: HEI, size: 24, keepNext })
    return new TableRow({ cantSplit: true, children: [cell([title], FULL_WIDTH, { columnSpan: 2 })] })
  }
  const { group, lines, isSignature = false } = row
  const write = (width: number) => lines.map((line) => writeLine(line, width, keepNext))
  // Claims and reasons may take more than a page.
  if (group === undefined) {
    return new TableRow({ children: [cell(write(FULL_WIDTH), FULL_WIDTH, { columnSpan: 2 })] })
  }
  const names = group.split('|').map((words) => centred(words, { keepNext }))
  return new TableRow({
    cantSplit: isShort(lines),
    height: isSignature ? { value: 900, rule: HeightRule.ATLEAST } : undefined,
    children: [cell(names, GROUP_WIDTH), cell(write(FIELD_WIDTH), FIELD_WIDTH)],
  })
}

/** A list of evidence may take pages: if it had to stay together it would leave half a page empty. */
function isShort(lines: string[]): boolean {
  return lines.every((line) => line.split('|').every((field) => classifyLabel(field).type !== 'longText'))
}

function cell(children: Paragraph[], width: number, options: Partial<ITableCellOptions> = {}): TableCell {
  const size = { size: width, type: WidthType.DXA }
  const look = { verticalAlign: VerticalAlign.CENTER, margins: CELL_MARGINS }
  return new TableCell({ children, width: size, ...look, ...options })
}

/** Fields of one line stand at equal distances. */
function writeLine(line: string, width: number, keepNext: boolean): Paragraph {
  const fields = line.split('|')
  const position = (place: number) => Math.round(((width - 220) * place) / fields.length)
  return new Paragraph({
    keepNext,
    spacing: { before: 30, after: 30 },
    tabStops: fields.slice(1).map((_field, place) => ({ type: 'left', position: position(place + 1) })),
    children: fields.flatMap((field, place) => [
      ...(place > 0 ? [new TextRun({ children: [new Tab()] })] : []),
      new TextRun({ text: field }),
    ]),
  })
}

type Format = { font?: typeof SONG; size?: number; after?: number; keepNext?: boolean }

function centred(text: string, { after, keepNext, ...format }: Format = {}): Paragraph {
  return new Paragraph({
    alignment: AlignmentType.CENTER,
    spacing: { after },
    keepNext,
    children: [new TextRun({ text, ...format })],
  })
}

function pageNumber(): Paragraph {
  const text = ['第 ', PageNumber.CURRENT, ' 页　共 ', PageNumber.TOTAL_PAGES, ' 页']
  return new Paragraph({ alignment: AlignmentType.CENTER, children: [new TextRun({ size: 18, children: text })] })
}

function withoutTimes(bytes: Uint8Array): Uint8Array {
  const files = unzipSync(bytes)
  const properties = strFromU8(files[PROPERTIES_PART] ?? new Uint8Array())
  const timeless = properties.replace(/\d{4}-\d\d-\d\dT[\d:.]+Z/g, '2025-01-01T00:00:00Z')
  return zipSync({ ...files, [PROPERTIES_PART]: strToU8(timeless) }, { mtime: new Date(2025, 0, 1) })
}
