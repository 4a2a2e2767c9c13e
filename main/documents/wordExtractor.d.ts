declare module 'word-extractor/lib/buffer-reader' {
  export default class BufferReader {
    constructor(bytes: Buffer)
  }
}

declare module 'word-extractor/lib/ole-allocation-table' {
  export default class AllocationTable {
    /** Which sector follows each; below 0 where none does. */
    _table: number[]
    getSecIdChain(first: number): number[]
  }
}

declare module 'word-extractor/lib/word-ole-extractor' {
  import type BufferReader from 'word-extractor/lib/buffer-reader'

  type Options = { filterUnicode?: boolean; includeHeadersAndFooters?: boolean }
  type Part = (options: Options) => string
  type Document = Record<'getBody' | 'getFootnotes' | 'getEndnotes' | 'getAnnotations' | 'getTextboxes', Part>
  /** Counted in characters from the beginning of the text, and where it begins in the stream, with the bytes of a character. */
  type Piece = { text: string; startCp: number; endCp: number; startFilePos: number; bpc: number }

  export default class WordOleExtractor {
    _pieces: Piece[]
    /** How long each part of the text is. */
    _boundaries: Record<string, number>
    extract(reader: BufferReader): Promise<Document>
    /** `document` is the compound file. A stream that it lacks is an empty one. */
    extractWordDocument(document: object, stream: Buffer): Promise<Document>
    documentStream(document: object, name: string): Promise<object>
    streamBuffer(stream: object): Promise<Buffer>
    writePieces(stream: Buffer, table: Buffer): void
    writeCharacterProperties(stream: Buffer, table: Buffer): void
    writeParagraphProperties(stream: Buffer, table: Buffer): void
    buildDocument(): Document
  }
}
