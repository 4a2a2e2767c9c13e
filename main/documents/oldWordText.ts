// The text of old Word files (.doc): the body, and behind it the notes and text boxes. The package that reads them would lose
// and invent some of it: what leads it astray is kept from it.

import BufferReader from 'word-extractor/lib/buffer-reader'
import WordOleExtractor from 'word-extractor/lib/word-ole-extractor'

export async function readOldWordText(bytes: Buffer): Promise<string> {
  const document = await new OldWordReader().extract(new BufferReader(bytes))
  // The filter would turn “ and — into their ASCII cousins.
  const options = { filterUnicode: false, includeHeadersAndFooters: false }
  return [
    document.getBody(options),
    document.getFootnotes(options),
    document.getEndnotes(options),
    document.getTextboxes(options),
  ].join('\n')
}

/** What marks a run of text as deleted, among its properties. */
const DELETED = Buffer.of(0x00, 0x08, 0x01)

class OldWordReader extends WordOleExtractor {
  /** Two hyphens of Word's own: the first never ends a line, the other shows only there and would read "undefined". */
  override writePieces(stream: Buffer, table: Buffer): void {
    super.writePieces(stream, table)
    for (const piece of this._pieces) piece.text = piece.text.replaceAll('\u001e', '-').replaceAll('\u001f', '\0')
  }

  /** The package takes every odd letter spacing for a deletion. Here only deleted runs keep their properties. */
  override writeCharacterProperties(stream: Buffer, table: Buffer): void {
    const known = Buffer.from(stream)
    const [start, length] = [stream.readUInt32LE(0xfa), stream.readUInt32LE(0xfe)]
    // The table lists places in the text, one more than there are pages, and then the numbers of those pages.
    const count = (length - 4) / 8
    for (let index = 0; index < count; index++) {
      const number = table.readUInt32LE(start + 4 * (count + 1 + index))
      const page = known.subarray(512 * number, 512 * (number + 1))
      const runs = page.readUInt8(511)
      for (let place = 4 * (runs + 1); place < 5 * runs + 4; place++) {
        const properties = 2 * page.readUInt8(place)
        const end = properties + 1 + page.readUInt8(properties)
        if (!page.subarray(properties + 1, end).includes(DELETED)) page.writeUInt8(0, place)
      }
    }
    super.writeCharacterProperties(known, table)
  }
}
