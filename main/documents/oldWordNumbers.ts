// How old Word files tell what numbers stand before their paragraphs. The stream of the text begins with a list of places in
// the stream of tables; there lie the schemes, the lists that follow them, and the styles.

import type { ListPlace, Numbering } from './docxNumbers'

/** A paragraph, by where it begins and ends in the stream of the text. */
export type OldParagraph = {
  start: number
  end: number
  place: ListPlace
  /** Of the sign that ends a row of a table: for each of its cells, whether it goes on with the one above. */
  row?: boolean[]
}

/** Long properties, as those of wide tables, lie in the stream of data. */
export function readOldParagraphs(stream: Buffer, table: Buffer, data: Buffer): OldParagraph[] {
  return findFormatPages(stream, table, 0x102).flatMap((page) => readPage(page, data))
}

/** The pages with the formats of paragraphs or characters. The table lists places in the text, one more than there are pages,
 *  and then the numbers of those pages. */
export function findFormatPages(stream: Buffer, table: Buffer, place: number): Buffer[] {
  const [list, length] = [stream.readUInt32LE(place), stream.readUInt32LE(place + 4)]
  const count = (length - 4) / 8
  return Array.from({ length: count }, (_, index) => {
    const number = table.readUInt32LE(list + 4 * (count + 1 + index))
    return stream.subarray(512 * number, 512 * (number + 1))
  })
}

function readPage(page: Buffer, data: Buffer): OldParagraph[] {
  const count = page.readUInt8(511)
  return Array.from({ length: count }, (_, index) => {
    const place = 2 * page.readUInt8(4 * (count + 1) + 13 * index)
    const words = page.readUInt8(place)
    const properties = words
      ? page.subarray(place + 1, place + 2 * words)
      : page.subarray(place + 2, place + 2 + 2 * page.readUInt8(place + 1))
    const [start, end] = [page.readUInt32LE(4 * index), page.readUInt32LE(4 * index + 4)]
    return { start, end, place: readPlace(properties), row: readRow(properties.subarray(2), data) }
  })
}

/** Name the place in the data where long properties lie, and where those of a table do. */
const ELSEWHERE = [0x6646, 0x646b]
const ROW_END = 0x2417
const CELLS = 0xd608

function readRow(own: Buffer, data: Buffer): boolean[] | undefined {
  const lists = [own]
  const find = (name: number) => lists.flatMap((list) => findProperty(list, name) ?? [])[0]
  for (const name of ELSEWHERE) {
    const there = data.subarray(find(name)?.readUInt32LE() ?? data.length)
    if (there.length > 2) lists.push(there.subarray(2, 2 + there.readUInt16LE()))
  }
  if (!find(ROW_END)) return undefined
  const cells = find(CELLS)
  const count = cells?.readUInt8(2) ?? 0
  // First the places of their edges, one more than there are cells.
  return Array.from({ length: count }, (_, index) => {
    const place = 3 + 2 * (count + 1) + 20 * index
    return cells !== undefined && place + 2 <= cells.length && ((cells.readUInt16LE(place) >> 5) & 3) === 1
  })
}

const LEVEL = 0x260a
const LIST = 0x460b

/** The number of a style, and then what differs from it. */
function readPlace(properties: Buffer): ListPlace {
  const own = readProperties(properties.subarray(2))
  return { style: String(properties.readUInt16LE(0)), list: own.get(LIST)?.toString(), level: own.get(LEVEL) }
}

/** By the upper three bits of its name. The sixth kind tells it itself. */
const PROPERTY_LENGTHS = [1, 1, 2, 4, 2, 2, 0, 3]

function* listProperties(bytes: Buffer): Generator<{ name: number; value: Buffer }> {
  for (let place = 0; place + 2 < bytes.length; ) {
    const name = bytes.readUInt16LE(place)
    const known = PROPERTY_LENGTHS[name >> 13] || 1 + bytes.readUInt8(place + 2)
    // The cells of a row may need a longer one.
    const length = name === CELLS && place + 4 <= bytes.length ? 1 + bytes.readUInt16LE(place + 2) : known
    if (place + 2 + length <= bytes.length) yield { name, value: bytes.subarray(place + 2, place + 2 + length) }
    place += 2 + length
  }
}

function findProperty(bytes: Buffer, wanted: number): Buffer | undefined {
  for (const { name, value } of listProperties(bytes)) if (name === wanted) return value
  return undefined
}

/** The numbers among them, of two bytes at most. */
function readProperties(bytes: Buffer): Map<number, number> {
  const numbers = [...listProperties(bytes)].filter(({ value }) => value.length <= 2)
  return new Map(numbers.map(({ name, value }) => [name, value.readUIntLE(0, value.length)]))
}

export function readOldNumbering(stream: Buffer, table: Buffer): Numbering {
  const find = (place: number) => table.subarray(stream.readUInt32LE(place))
  const hasLists = stream.readUInt32LE(0x2e6) > 0 && stream.readUInt32LE(0x2ee) > 0
  if (!hasLists) return { schemes: new Map(), lists: new Map(), styles: new Map() }
  return {
    schemes: readSchemes(new TableReader(find(0x2e2))),
    lists: readLists(new TableReader(find(0x2ea))),
    styles: readStyles(new TableReader(find(0xa2))),
  }
}

class TableReader {
  place = 0
  constructor(readonly bytes: Buffer) {}
  read(length: 1 | 2 | 4): number {
    this.place += length
    return this.bytes.readUIntLE(this.place - length, length)
  }
  take(length: number): Buffer {
    this.place += length
    return this.bytes.subarray(this.place - length, this.place)
  }
  /** A damaged file may ask for billions. */
  takeAll(count: number, length: number): Buffer[] {
    if (count * length > this.bytes.length) throw new Error('The table is shorter than it says')
    return Array.from({ length: count }, () => this.take(length))
  }
}

/** First all schemes, then the levels of each. */
function readSchemes(table: TableReader): Numbering['schemes'] {
  const heads = table.takeAll(table.read(2), 28)
  return new Map(
    heads.map((head) => {
      const count = head.readUInt8(26) & 1 ? 1 : 9
      const levels = Array.from({ length: count }, (_, index) => {
        const level = readLevel(table)
        return [index, level.set('w:pStyle', String(head.readUInt16LE(8 + 2 * index)))] as const
      })
      return [String(head.readInt32LE(0)), { levels: new Map(levels) }]
    }),
  )
}

/** With the names that new files have for the same settings. */
function readLevel(table: TableReader): Map<string, string> {
  const head = table.take(28)
  table.take(head.readUInt8(24) + head.readUInt8(25))
  const text = table.take(2 * table.read(2)).toString('utf16le')
  const flags = head.readUInt8(5)
  return new Map([
    ['w:start', String(head.readInt32LE(0))],
    ['w:numFmt', FORMATS.get(head.readUInt8(4)) ?? 'decimal'],
    // The numbers of the levels stand there as the characters from 0 to 8.
    // biome-ignore lint/suspicious/noControlCharactersInRegex: these.
    ['w:lvlText', text.replace(/[\0-\x08]/g, (level) => `%${level.charCodeAt(0) + 1}`)],
    ['w:suff', head.readUInt8(15) === 2 ? 'nothing' : 'tab'],
    ...(flags & 4 ? [['w:isLgl', ''] as const] : []),
    ...(flags & 8 ? [['w:lvlRestart', '0'] as const] : []),
  ])
}

const FORMATS = new Map([
  [1, 'upperRoman'],
  [2, 'lowerRoman'],
  [3, 'upperLetter'],
  [4, 'lowerLetter'],
  [10, 'ideographDigital'],
  [11, 'japaneseCounting'],
  [14, 'decimalFullWidth'],
  [18, 'decimalEnclosedCircle'],
  [22, 'decimalZero'],
  [23, 'bullet'],
  [28, 'decimalEnclosedCircleChinese'],
  [30, 'ideographTraditional'],
  [31, 'ideographZodiac'],
  [33, 'taiwaneseCounting'],
  [35, 'taiwaneseCountingThousand'],
  [37, 'chineseCounting'],
  [38, 'chineseLegalSimplified'],
  [39, 'chineseCountingThousand'],
  [255, 'bullet'],
])

/** First all lists, which paragraphs name by their order, then where each begins with another number. */
function readLists(table: TableReader): Numbering['lists'] {
  const heads = table.takeAll(table.read(4), 16)
  return new Map(
    heads.map((head, index) => {
      table.take(4)
      const starts = Array.from({ length: head.readUInt8(12) }, (): [number, number] => {
        const [start, flags] = [table.read(4), table.read(4)]
        const level = flags & 32 ? readLevel(table) : undefined
        return [flags & 16 ? flags & 15 : -1, Number(level?.get('w:start') ?? start)]
      })
      const scheme = String(head.readInt32LE(0))
      return [String(index + 1), { scheme, starts: starts.filter(([level]) => level >= 0) }]
    }),
  )
}

const NO_STYLE = 0xfff

/** Each has a head, its name, and then its properties, those of the paragraph first. */
function readStyles(table: TableReader): Numbering['styles'] {
  const head = table.take(table.read(2))
  const [count, headLength] = [head.readUInt16LE(0), head.readUInt16LE(2)]
  const styles: Numbering['styles'] = new Map()
  for (let index = 0; index < count; index++) {
    const bytes = table.take(table.read(2))
    table.take(bytes.length % 2)
    const isOfParagraph = bytes.length > headLength && (bytes.readUInt16LE(2) & 15) === 1
    if (!isOfParagraph) continue
    const style = new TableReader(bytes)
    style.take(headLength)
    style.take(2 * style.read(2) + 2)
    const { list, level } = readPlace(style.take(style.read(2)))
    const basedOn = bytes.readUInt16LE(2) >> 4
    styles.set(String(index), { list, level, ...(basedOn !== NO_STYLE && { basedOn: String(basedOn) }) })
  }
  return styles
}
