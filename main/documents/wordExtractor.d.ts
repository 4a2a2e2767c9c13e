declare module 'word-extractor/lib/buffer-reader' {
  export default class BufferReader {
    constructor(bytes: Buffer)
  }
}

declare module 'word-extractor/lib/word-ole-extractor' {
  import type BufferReader from 'word-extractor/lib/buffer-reader'

  type Options = { filterUnicode?: boolean; includeHeadersAndFooters?: boolean }
  type Part = (options: Options) => string

  export default class WordOleExtractor {
    /** Where each begins in the stream, and how many bytes its characters have there. */
    _pieces: { text: string; startFilePos: number; bpc: number }[]
    extract(reader: BufferReader): Promise<Record<'getBody' | 'getFootnotes' | 'getEndnotes' | 'getTextboxes', Part>>
    writePieces(stream: Buffer, table: Buffer): void
    writeCharacterProperties(stream: Buffer, table: Buffer): void
  }
}
