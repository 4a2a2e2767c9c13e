// The text of old Word files (.doc): the body, and behind it the notes and text boxes. The package that reads them would lose
// and invent some of it: what leads it astray is kept from it.

import BufferReader from 'word-extractor/lib/buffer-reader'
import AllocationTable from 'word-extractor/lib/ole-allocation-table'
import WordOleExtractor from 'word-extractor/lib/word-ole-extractor'
import { EMPTY_CELL, NUMBER } from '../../shared/documents/emptyCells'
import { type Numbering, numberParagraphs } from './docxNumbers'
import { STRUCK, STRUCK_END } from './docxPieces'
import { findFormatPages, type OldParagraph, readOldNumbering, readOldParagraphs } from './oldWordNumbers'
import { countLargeAnchored, showsLargePicture } from './oldWordPictures'
import { toSuperscript } from './superscript'
import { type Span, showBlanks } from './underlinedBlanks'
import { readEquation, readPrivateSigns } from './wordSymbols'

/** In a damaged file sectors may follow each other in a circle. The package would go round until it has ended the program. */
AllocationTable.prototype.getSecIdChain = function getSecIdChain(first) {
  const chain = new Set<number>()
  for (let sector = first; sector >= 0 && !chain.has(sector); sector = this._table[sector] ?? -1) chain.add(sector)
  return [...chain]
}

type OldWordText = { text: string; largePictures: number; hasComments: boolean }

type Options = { withoutStruck?: boolean; marksEmpty?: boolean }

/** With `marksEmpty` an empty cell before a number is told. */
export async function readOldWordText(bytes: Buffer, options: Options): Promise<OldWordText> {
  const reader = new OldWordReader(options)
  const document = await reader.extract(new BufferReader(bytes))
  // The filter would turn “ and — into their ASCII cousins.
  const shape = { filterUnicode: false, includeHeadersAndFooters: false }
  const parts = [
    document.getBody(shape),
    document.getFootnotes(shape),
    document.getEndnotes(shape),
    document.getTextboxes(shape),
  ]
  return {
    text: readPrivateSigns(parts.join('\n')),
    largePictures: reader.largePictures,
    hasComments: document.getAnnotations(shape).trim() !== '',
  }
}

/** What marks a run of text as deleted, raised, underlined or struck out, among its properties. The kind of line follows. */
const DELETED = Buffer.of(0x00, 0x08, 0x01)
const RAISED = Buffer.of(0x48, 0x2a, 0x01)
const UNDERLINED = Buffer.of(0x3e, 0x2a)
const STRUCK_BY = [Buffer.of(0x37, 0x08, 0x01), Buffer.of(0x53, 0x2a, 0x01)]
/** What makes its brackets a sign of a symbol font. The number of the font follows, and then the sign. */
const SYMBOL = Buffer.of(0x09, 0x6a)

/** One without a text of its own. */
// biome-ignore lint/suspicious/noControlCharactersInRegex: these mark its beginning and its end.
const FIELD = /\u0013([^\u0013-\u0015]*)\u0014?\u0015/g

/** What parts lines and cells. */
// biome-ignore lint/suspicious/noControlCharactersInRegex: these do.
const WORDS = /[^\0\x07\t\r\n\v\f]+/g

// biome-ignore lint/suspicious/noControlCharactersInRegex: these part lines and cells.
const LINES = /[^\0\x07\r\n\v\f]+/g

const CELL_END = '\u0007'

/** The parts of the text in their order, by the names that the package gives their lengths. */
const PARTS = ['ccpText', 'ccpFtn', 'ccpHdd', 'ccpAtn', 'ccpEdn', 'ccpTxbx', 'ccpHdrTxbx']

type Piece = WordOleExtractor['_pieces'][number]
/** Goes in before a character of its piece. */
type Insertion = { index: number; text: string }

class OldWordReader extends WordOleExtractor {
  largePictures = 0
  /** The stream in which pictures lie. */
  #data: Buffer = Buffer.alloc(0)
  readonly #insertions = new Map<Piece, Insertion[]>()
  readonly #options: Options

  constructor(options: Options) {
    super()
    this.#options = options
  }

  override async extractWordDocument(document: object, stream: Buffer) {
    const data = await this.documentStream(document, 'Data')
    // The text is sound without it.
    this.#data = await this.streamBuffer(data).catch(() => this.#data)
    return super.extractWordDocument(document, stream)
  }

  /** Only here does the package no longer count characters, so that some can be added. */
  override buildDocument() {
    let added = 0
    for (const piece of this._pieces) {
      piece.startCp += added
      let text = ''
      let done = 0
      for (const insertion of this.#insertionsOf(piece).toSorted((one, other) => one.index - other.index)) {
        text += piece.text.slice(done, insertion.index)
        done = insertion.index
        this.#lengthenPart(piece.startCp + text.length, insertion.text.length)
        text += insertion.text
        added += insertion.text.length
      }
      piece.text = text + piece.text.slice(done)
      piece.endCp += added
    }
    return super.buildDocument()
  }

  /** The one that holds this character. */
  #lengthenPart(character: number, length: number): void {
    let end = 0
    for (const part of PARTS) {
      const own = this._boundaries[part] ?? 0
      end += own
      if (character >= end) continue
      this._boundaries[part] = own + length
      return
    }
  }

  #insertionsOf(piece: Piece): Insertion[] {
    const known = this.#insertions.get(piece) ?? []
    this.#insertions.set(piece, known)
    return known
  }

  /** Two hyphens of Word's own: the first never ends a line, the other shows only there and would read "undefined". And fields
   *  that draw a sign, which the package leaves out. */
  override writePieces(stream: Buffer, table: Buffer): void {
    super.writePieces(stream, table)
    for (const piece of this._pieces) {
      piece.text = piece.text
        .replaceAll('\u001e', '-')
        .replaceAll('\u001f', '\0')
        .replace(FIELD, (field, instruction) => readEquation(instruction).padEnd(field.length, '\0'))
    }
  }

  /** The package takes every odd letter spacing for a deletion, and knows neither signs nor raised figures. These are written
   *  here, and only deleted runs keep their properties. */
  override writeCharacterProperties(stream: Buffer, table: Buffer): void {
    const known = Buffer.from(stream)
    this.largePictures = countLargeAnchored(known, table)
    const underlined = new Map<Piece, Span[]>()
    for (const page of findFormatPages(known, table, 0xfa)) {
      const runs = page.readUInt8(511)
      for (let run = 0; run < runs; run++) {
        const place = 4 * (runs + 1) + run
        const first = 2 * page.readUInt8(place)
        const properties = page.subarray(first + 1, first + 1 + (first && page.readUInt8(first)))
        const [start, end] = [page.readUInt32LE(4 * run), page.readUInt32LE(4 * run + 4)]
        const symbol = properties.indexOf(SYMBOL)
        if (symbol >= 0) {
          const sign = String.fromCharCode(properties.readUInt16LE(symbol + 4))
          this.#changeText(start, end, (text) => text.replaceAll('(', sign))
        }
        if (properties.includes(RAISED)) this.#changeText(start, end, toSuperscript)
        if (properties.includes(DELETED)) continue
        const line = properties.indexOf(UNDERLINED)
        if (line >= 0 && properties[line + 2]) this.#addLines(underlined, start, end)
        if (showsLargePicture(properties, this.#data) && this.#isInText(start)) this.largePictures += 1
        if (STRUCK_BY.some((mark) => properties.includes(mark))) this.#markStruck(start, end)
        page.writeUInt8(0, place)
      }
    }
    if (!this.#options.withoutStruck) {
      for (const [piece, spans] of underlined) piece.text = showBlanks(piece.text, spans)
    }
    super.writeCharacterProperties(known, table)
  }

  /** Each line on its own. */
  #addLines(spans: Map<Piece, Span[]>, start: number, end: number): void {
    for (const { piece, from, to } of this.#findText(start, end)) {
      const own = spans.get(piece) ?? []
      spans.set(piece, own)
      for (const { 0: line, index } of piece.text.slice(from, to).matchAll(LINES)) {
        own.push({ start: from + index, end: from + index + line.length })
      }
    }
  }

  /** Pictures beside the text have another sign in it. */
  #isInText(start: number): boolean {
    return this.#findText(start, start + 1).some(({ piece, from }) => piece.text[from] === '\u0001')
  }

  #markStruck(start: number, end: number): void {
    if (this.#options.withoutStruck) {
      this.#changeText(start, end, (text) => text.replace(WORDS, (words) => '\0'.repeat(words.length)))
      return
    }
    for (const { piece, from, to } of this.#findText(start, end)) {
      const insertions = this.#insertionsOf(piece)
      for (const { 0: words, index } of piece.text.slice(from, to).matchAll(WORDS)) {
        if (!words.trim()) continue
        // Behind a change of format the same words may go on.
        const isOn = insertions.at(-1)?.index === from + index
        if (isOn) insertions.pop()
        else insertions.push({ index: from + index, text: STRUCK })
        insertions.push({ index: from + index + words.length, text: STRUCK_END })
      }
    }
  }

  override writeParagraphProperties(stream: Buffer, table: Buffer): void {
    super.writeParagraphProperties(stream, table)
    try {
      const paragraphs = readOldParagraphs(stream, table, this.#data)
      this.#endRows(paragraphs)
      this.#addNumbers(paragraphs, readOldNumbering(stream, table))
    } catch (error) {
      // The text is sound without them.
      console.error('The rows and numbers of an old Word file were not read:', error)
    }
  }

  /** The package knows no ends of wide rows: they would run on into the text below. Each piece is written once, however many
   *  rows it has. */
  #endRows(paragraphs: OldParagraph[]): void {
    const ends = new Map<Piece, Set<number>>()
    for (const { start, end, row } of paragraphs) {
      if (!row) continue
      for (const { piece, from } of this.#findText(start, end)) {
        ends.set(piece, (ends.get(piece) ?? new Set()).add(from))
        if (this.#options.marksEmpty) this.#markEmptyCells(piece, from, row)
      }
    }
    for (const [piece, places] of ends) {
      piece.text = Array.from(piece.text.split(''), (sign, place) => (places.has(place) ? '\n' : sign)).join('')
    }
  }

  /** Of the row that ends there. */
  #markEmptyCells(piece: Piece, rowEnd: number, isMerged: boolean[]): void {
    let isBeforeNumber = false
    let cellEnd = rowEnd - 1
    // The first cell may have several paragraphs, and before it nothing can be mistaken.
    for (let cell = isMerged.length - 1; cell > 0; cell--) {
      const cellStart = piece.text.lastIndexOf(CELL_END, cellEnd - 1) + 1
      const text = piece.text.slice(cellStart, cellEnd).replaceAll('\0', '').trim()
      if (text) isBeforeNumber = NUMBER.test(text)
      else if (isBeforeNumber && !isMerged[cell]) this.#insertionsOf(piece).push({ index: cellEnd, text: EMPTY_CELL })
      cellEnd = cellStart - 1
    }
  }

  /** Those that Word sets itself. The cells of a table may hold nothing else. */
  #addNumbers(all: OldParagraph[], numbering: Numbering): void {
    const paragraphs = all.flatMap(({ start, end, place }) => {
      const [first] = this.#findText(start, end)
      return first ? { ...first, place, order: this._pieces.indexOf(first.piece) } : []
    })
    // A file that was saved in a hurry has its text in another order.
    paragraphs.sort((one, other) => one.order - other.order || one.from - other.from)
    const numbers = numberParagraphs(
      paragraphs.map(({ place }) => place),
      numbering,
    )
    for (const [index, { piece, from, to }] of paragraphs.entries()) {
      const text = numbers[index]
      if (text && /[^\0\s]/.test(piece.text.slice(from, to))) this.#insertionsOf(piece).unshift({ index: from, text })
    }
  }

  /** Between two places of the stream. The text must keep its length. */
  #changeText(start: number, end: number, change: (text: string) => string): void {
    for (const { piece, from, to } of this.#findText(start, end)) {
      piece.text = piece.text.slice(0, from) + change(piece.text.slice(from, to)) + piece.text.slice(to)
    }
  }

  #findText(start: number, end: number): { piece: Piece; from: number; to: number }[] {
    return this._pieces.flatMap((piece) => {
      const [from = 0, to = 0] = [start, end].map((place) =>
        Math.min(Math.max((place - piece.startFilePos) / piece.bpc, 0), piece.text.length),
      )
      return from < to ? { piece, from, to } : []
    })
  }
}
