// Reads a document's own text, whatever its format. Runs in a worker thread: a big file takes seconds.

import fs from 'node:fs'
import WordExtractor from 'word-extractor'
import { normalizeSpaces } from '../../shared/corpus/statuteLines'
import type { DocumentFormat } from '../../shared/documents/documents'
import { openArchive } from './archive'
import { decodeText } from './decodeText'
import { extractDocxParagraphs } from './docxText'
import { readPdfText } from './pdfText'

export type DocumentSource = { filePath: string; format: DocumentFormat; keepBreaks?: boolean }

/** Some 2,500 pages. More would hold up every window on its way there. */
const MAX_CHARACTERS = 2_000_000

/**
 * One paragraph a line, in one text: a list of them would take the main process ten times as long to receive. Null for a
 * PDF without a text layer.
 */
export async function readDocument(source: DocumentSource): Promise<string | null> {
  const text = (await readParagraphs(source))?.join('\n') ?? null
  refuseEndless(text?.length ?? 0)
  return text
}

function readParagraphs({ filePath, format, keepBreaks }: DocumentSource) {
  switch (format) {
    case 'docx':
      return extractDocxParagraphs(filePath, keepBreaks)
    case 'doc':
      return readDocParagraphs(filePath, keepBreaks)
    case 'pdf':
      return readPdfText(fs.readFileSync(filePath))
    case 'pages':
      return readPdfText(readPagesPreview(filePath))
    case 'markdown':
    case 'txt':
      // No character takes more than four bytes.
      refuseEndless(fs.statSync(filePath).size / 4)
      return splitLines(decodeText(fs.readFileSync(filePath)), keepBreaks)
  }
}

async function readDocParagraphs(filePath: string, keepBreaks?: boolean): Promise<string[]> {
  // Newer Word files are often named .doc.
  const bytes = fs.readFileSync(filePath)
  if (bytes.toString('latin1', 0, 2) === 'PK') return extractDocxParagraphs(filePath, keepBreaks)
  const document: { getBody: (options: { filterUnicode: boolean }) => string } = await new WordExtractor().extract(
    bytes,
  )
  // The filter would turn “ and — into their ASCII cousins. U+001E is Word's hyphen that never ends a line.
  return splitLines(document.getBody({ filterUnicode: false }).replaceAll('\u001e', '-'))
}

function readPagesPreview(filePath: string): Uint8Array {
  const archive = openArchive(fs.readFileSync(filePath))
  const name =
    archive.names.find((entry) => /(?:^|\/)quicklook\/preview\.pdf$/i.test(entry)) ??
    archive.names.find((entry) => /preview[^/]*\.pdf$/i.test(entry))
  const preview = name && archive.read(name)
  if (!preview) throw new Error('该 Pages 文档不包含可解析的预览内容，请在 Pages 中导出为 PDF 或 Word 后再导入')
  return preview
}

/** With `keepBreaks` columns stay apart: only so one sees that a line of a text file is a row and no half of a sentence. */
function splitLines(text: string, keepBreaks = false): string[] {
  refuseEndless(text.length)
  const lines = text.split(/\r?\n/)
  return lines.map((line) => (keepBreaks ? line.trim() : normalizeSpaces(line))).filter(Boolean)
}

function refuseEndless(length: number): void {
  if (length > MAX_CHARACTERS) throw new Error('这份文档超过 200 万字，没有读入。请拆成几份再试。')
}
