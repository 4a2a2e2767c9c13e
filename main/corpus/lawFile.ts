// Reads a law from JSON: the migration file that the program writes, or a file of the corpus.

import fs from 'node:fs'
import { asRecord, isRecord } from '../../shared/base/asRecord'
import { parseJson } from '../../shared/base/parseJson'
import type { ImportedLawMeta, LawImportPreview } from '../../shared/corpus/lawImport'
import { inferLawCategory } from '../../shared/corpus/lawPreamble'
import { detectFileKind, LAW_FILE_KIND, wrongKindMessage } from '../../shared/documents/fileKinds'
import { decodeText } from '../documents/decodeText'
import { printedNumber } from './importedArticles'

/**
 * Turns a JSON file into the parts of an import preview, or stops with a message. `readLawFile`
 * decodes and parses the bytes, `isLaw` decides whether the value is a law at all, and the small
 * readers then take each field, putting a fallback where the type is wrong instead of failing.
 * Once the file has been accepted as a law, only a missing title or a lack of usable articles
 * still ends the import.
 */
type LawFile = Pick<LawImportPreview, 'format' | 'meta' | 'sections' | 'articles' | 'warnings'>
type Fields = Record<string, unknown>

/** `fileTitle` serves when the file names none. Ids and counts in the file are ignored. */
export function readLawFile(filePath: string, fileTitle: string): LawFile {
  const file = parseJson(decodeText(fs.readFileSync(filePath)))
  if (file === undefined) throw new Error('JSON 文件格式无效')
  if (!isLaw(file)) throw new Error(wrongKindMessage(file, LAW_FILE_KIND))
  // An article without a numeric number goes in as 0, and those that end up without a positive
  // number or with blank text are dropped. `order` falls back to the place in the unfiltered list:
  // if the second of three articles is blank, the others keep 0 and 2.
  const articles = readList(file.articles)
    .map((article, index) => ({
      articleNumber: printedNumber(readNumber(article.articleNumber, 0)),
      displayNumber: readText(article.displayNumber),
      path: readPath(article.path),
      text: typeof article.text === 'string' ? article.text : '',
      order: readNumber(article.order, index),
    }))
    .filter(({ articleNumber, text }) => articleNumber > 0 && text.trim())
  const meta = readMeta(file, fileTitle)
  if (articles.length === 0) throw new Error('法规文件里没有可导入的法条')
  return { format: 'json', meta, sections: readSections(file), articles, warnings: [] }
}

function isLaw(file: unknown): file is Fields {
  if (detectFileKind(file) === LAW_FILE_KIND) return true
  // A file that states a kind which wasn't recognised as a law is refused, however much it looks
  // like one. Only a file without `kind` is judged by its shape.
  if (!isRecord(file) || 'kind' in file) return false
  const { title, articles } = file
  // An empty or absent list leaves `first` undefined, which makes the test below false. Later
  // articles aren't looked at here: the filter in `readLawFile` sorts them out.
  const [first] = readList(articles)
  return Boolean(readText(title)) && typeof first?.articleNumber === 'number' && typeof first.text === 'string'
}

function readMeta(file: Fields, fileTitle: string): ImportedLawMeta {
  // A title of nothing but spaces is trimmed to an empty string and so gives way to `fileTitle`
  // too.
  const title = readText(file.title) || fileTitle
  if (!title) throw new Error('法规文件里没有法规名称')
  return {
    title,
    officialId: readText(file.officialId),
    category: readText(file.category) || inferLawCategory(title),
    issuingAuthority: readText(file.issuingAuthority),
    promulgationDate: readText(file.promulgationDate),
    effectiveDate: readText(file.effectiveDate),
    status: readText(file.status) || 'effective',
  }
}

function readSections(file: Fields): LawFile['sections'] {
  return readList(file.sections).map((section, index) => ({
    title: readText(section.title),
    level: readNumber(section.level, 0),
    path: readPath(section.path),
    order: readNumber(section.order, index),
  }))
}

function readList(value: unknown): Fields[] {
  // Anything but an array counts as an empty list, so a law without sections can still be read.
  return Array.isArray(value) ? value.map(asRecord) : []
}

function readText(value: unknown): string {
  return typeof value === 'string' ? value.trim() : ''
}

function readNumber(value: unknown, fallback: number): number {
  return typeof value === 'number' ? value : fallback
}

function readPath(value: unknown): string[] {
  // Items that aren't strings are left out, and the rest move up: ['A', 3, 'B'] becomes ['A',
  // 'B'].
  return Array.isArray(value) ? value.filter((item) => typeof item === 'string') : []
}
