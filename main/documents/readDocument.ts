// Reads a document's own text, whatever its format. Runs in a worker thread: a big file takes seconds.

import fs from 'node:fs'
import { normalizeSpaces } from '../../shared/corpus/statuteLines'
import type { DocumentFormat } from '../../shared/documents/documents'
import { markEmptyCells } from '../../shared/documents/emptyCells'
import { noteForModel } from '../../shared/notes/noteForModel'
import { type Archive, openArchive } from './archive'
import { decodeText } from './decodeText'
import { hasComments } from './docxComments'
import { countLargePictures } from './docxPictures'
import { extractDocxParagraphs } from './docxText'
import { readOldWordText } from './oldWordText'
import { readPdfText } from './pdfText'

export type DocumentSource = {
  filePath: string
  format: DocumentFormat
  keepBreaks?: boolean
  /** Whether a Markdown file stays one. Else it is read as a model reads notes. */
  keepMarkdown?: boolean
  /** Whether what was struck out is marked in the text, and named at its end what isn't in it: a PDF's watermarks and pages
   *  without text, pictures and comments in a Word file. Else all that is left out. */
  addsRemarks?: boolean
}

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

function readParagraphs(source: DocumentSource) {
  const { filePath, format, keepBreaks, keepMarkdown, addsRemarks } = source
  const marksEmpty = addsRemarks && !keepBreaks
  switch (format) {
    case 'docx':
    case 'doc':
      return readWordParagraphs(source)
    case 'pdf':
      return readPdfText(fs.readFileSync(filePath), addsRemarks, marksEmpty)
    case 'pages':
      return readPdfText(readPagesPreview(filePath), addsRemarks, marksEmpty)
    case 'markdown': {
      const text = readTextFile(filePath)
      if (keepMarkdown) return splitLines(text, { keepBreaks, keepIndentation: true })
      const plain = noteForModel(text)
      return splitLines(keepBreaks ? plain.replace(LINE_MARK, '') : plain, { keepBreaks })
    }
    case 'txt': {
      const text = readTextFile(filePath)
      return splitLines(marksEmpty ? markEmptyIn(text) : text, { keepBreaks })
    }
  }
}

/** A heading, a point or a quotation. A numbered item keeps its number. */
const LINE_MARK = /^[ \t]*(?:#{1,6}|[-*+>])[ \t]+/gm

/** A spreadsheet that was saved as text has a tab between its cells, and a line in which all are filled: their titles. */
function markEmptyIn(text: string): string {
  if (!text.includes('\t\t')) return text
  const rows = text.split(/\r?\n/).map((line) => line.split('\t'))
  const widths = new Set(rows.filter((cells) => cells.every((cell) => cell.trim())).map(({ length }) => length))
  return rows
    .map((cells) => (cells.length > 2 && widths.has(cells.length) ? markEmptyCells(cells) : cells).join('\t'))
    .join('\n')
}

function readTextFile(filePath: string): string {
  // No character takes more than four bytes.
  refuseEndless(fs.statSync(filePath).size / 4)
  return decodeText(fs.readFileSync(filePath))
}

/** Either kind is often named like the other. */
async function readWordParagraphs({ filePath, keepBreaks, addsRemarks }: DocumentSource): Promise<string[]> {
  const bytes = fs.readFileSync(filePath)
  if (isLockedWordFile(bytes)) {
    throw new Error('这份 Word 文件要输密码才能打开，没有读入。请先用密码打开，另存为不带密码的文件再试。')
  }
  const isOld = bytes.subarray(0, 4).equals(OLD_WORD)
  const options = { withoutStruck: !addsRemarks, marksEmpty: addsRemarks && !keepBreaks }
  const old = isOld ? await readOldWordText(bytes, options) : null
  const paragraphs = old ? splitLines(old.text) : extractDocxParagraphs(filePath, keepBreaks, !addsRemarks)
  // A contract's lines must be those of its file, where its review is written.
  if (!addsRemarks || keepBreaks || !paragraphs.length) return paragraphs
  const { largePictures, hasComments } = old ?? readLeftOut(openArchive(bytes))
  if (largePictures) paragraphs.push(`（文档里有 ${largePictures} 张图片，图上的内容不在这里。）`)
  if (hasComments) paragraphs.push('（文档里有批注，批注的内容不在这里。）')
  return paragraphs
}

function readLeftOut(archive: Archive) {
  return { largePictures: countLargePictures(archive), hasComments: hasComments(archive) }
}

/** How the compound files begin in which old Word files and locked new ones lie. */
const OLD_WORD = Buffer.from('d0cf11e0', 'hex')

function isLockedWordFile(bytes: Buffer): boolean {
  if (!bytes.subarray(0, 4).equals(OLD_WORD)) return false
  if (bytes.includes(Buffer.from('EncryptedPackage', 'utf16le'))) return true
  // An old file tells it in its first flags, which begin a sector. The smallest have 64 bytes.
  for (let place = 512; place < bytes.length - 12; place += 64) {
    if (bytes.readUInt16LE(place) === 0xa5ec) return (bytes.readUInt16LE(place + 10) & 0x100) !== 0
  }
  return false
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

type LineOptions = { keepBreaks?: boolean; keepIndentation?: boolean }

/** With `keepBreaks` columns stay apart: only so one sees that a line of a text file is a row and no half of a sentence. */
function splitLines(text: string, { keepBreaks, keepIndentation }: LineOptions = {}): string[] {
  refuseEndless(text.length)
  return text.split(/\r?\n/).flatMap((line) => {
    const words = keepBreaks ? line.trim() : normalizeSpaces(line)
    const indentation = keepIndentation ? (/^[ \t]*/.exec(line)?.[0].replaceAll('\t', '    ') ?? '') : ''
    return words ? indentation + words : []
  })
}

function refuseEndless(length: number): void {
  if (length > MAX_CHARACTERS) throw new Error('这份文档超过 200 万字，没有读入。请拆成几份再试。')
}
