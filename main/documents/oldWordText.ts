// The text of old Word files (.doc): the body, and behind it the notes and text boxes. The package that reads them would lose
// and invent some of it: what leads it astray is kept from it.

import BufferReader from 'word-extractor/lib/buffer-reader'
import WordOleExtractor from 'word-extractor/lib/word-ole-extractor'
import { STRUCK, STRUCK_END } from './docxPieces'
import { toSuperscript } from './superscript'
import { readEquation, readPrivateSigns } from './wordSymbols'

export async function readOldWordText(bytes: Buffer): Promise<string> {
  const reader = new OldWordReader()
  const document = await reader.extract(new BufferReader(bytes))
  // The filter would turn “ and — into their ASCII cousins.
  const options = { filterUnicode: false, includeHeadersAndFooters: false }
  const parts = [
    document.getBody(options),
    document.getFootnotes(options),
    document.getEndnotes(options),
    document.getTextboxes(options),
  ]
  return readPrivateSigns(reader.readStruck(parts.join('\n')))
}

/** What marks a run of text as deleted, raised or struck out, among its properties. */
const DELETED = Buffer.of(0x00, 0x08, 0x01)
const RAISED = Buffer.of(0x48, 0x2a, 0x01)
const STRUCK_BY = [Buffer.of(0x37, 0x08, 0x01), Buffer.of(0x53, 0x2a, 0x01)]
/** What makes its brackets a sign of a symbol font. The number of the font follows, and then the sign. */
const SYMBOL = Buffer.of(0x09, 0x6a)

/** One without a text of its own. */
// biome-ignore lint/suspicious/noControlCharactersInRegex: these mark its beginning and its end.
const FIELD = /\u0013([^\u0013-\u0015]*)\u0014?\u0015/g

/** From here on characters of the private area stand for the struck ones, each for its own. */
const FIRST_STRUCK = 0xe000
const MAX_STRUCK = 0x1000

class OldWordReader extends WordOleExtractor {
  #struck = ''

  /** Writes marks around what was struck out. */
  readStruck(text: string): string {
    const read = (sign: string) => this.#struck.charAt(sign.charCodeAt(0) - FIRST_STRUCK)
    return text.replace(/[\ue000-\uefff]+/g, (signs) => STRUCK + signs.replace(/./g, read) + STRUCK_END)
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
    const [list, length] = [stream.readUInt32LE(0xfa), stream.readUInt32LE(0xfe)]
    // The table lists places in the text, one more than there are pages, and then the numbers of those pages.
    const count = (length - 4) / 8
    for (let index = 0; index < count; index++) {
      const number = table.readUInt32LE(list + 4 * (count + 1 + index))
      const page = known.subarray(512 * number, 512 * (number + 1))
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
        if (STRUCK_BY.some((mark) => properties.includes(mark))) {
          this.#changeText(start, end, (text) => this.#hideStruck(text))
        }
        if (!properties.includes(DELETED)) page.writeUInt8(0, place)
      }
    }
    super.writeCharacterProperties(known, table)
  }

  #hideStruck(text: string): string {
    if (!text.trim() || this.#struck.length + text.length > MAX_STRUCK) return text
    const first = FIRST_STRUCK + this.#struck.length
    this.#struck += text
    return text.replace(/[^\r\n\v\f\0]/g, (_character, index: number) => String.fromCharCode(first + index))
  }

  /** Between two places of the stream. The text must keep its length. */
  #changeText(start: number, end: number, change: (text: string) => string): void {
    for (const piece of this._pieces) {
      const [from, to] = [start, end].map((place) => Math.max((place - piece.startFilePos) / piece.bpc, 0))
      const { text } = piece
      piece.text = text.slice(0, from) + change(text.slice(from, to)) + text.slice(to)
    }
  }
}
