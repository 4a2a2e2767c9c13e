// Reads a law from a document or from a migration file, for the user to look at before anything is stored.

import path from 'node:path'
import type { Database } from 'better-sqlite3'
import type { ImportedLawMeta, LawImportPreview } from '../../shared/corpus/lawImport'
import { inferLawCategory } from '../../shared/corpus/lawPreamble'
import { parseLawParagraphs } from '../../shared/corpus/parseLaw'
import { extractDocument } from '../documents/extractDocument'
import { identifyArticles, keepStoredTexts } from './importedArticles'
import { readLawFile } from './lawFile'
import { calculateLawDiff } from './writeLaw'

/** Every failure is a sentence for the user. */
export async function buildLawImportPreview(db: Database, filePath: string): Promise<LawImportPreview> {
  const fileName = path.basename(filePath)
  const extension = path.extname(filePath)
  const fileTitle = path
    .basename(filePath, extension)
    .replace(/[_\s]+/g, ' ')
    .trim()
  const law =
    extension.toLowerCase() === '.json' ? readLawFile(filePath, fileTitle) : await readLawDocument(filePath, fileTitle)
  return { filePath, fileName, ...law, ...compareWithLibrary(db, law) }
}

type ReadLaw = Pick<LawImportPreview, 'format' | 'meta' | 'sections' | 'articles' | 'warnings'>

async function readLawDocument(filePath: string, fileTitle: string): Promise<ReadLaw> {
  const { format, paragraphs } = await extractDocument(filePath)
  const { titleGuess, preamble, metadata, sections, articles, warnings } = parseLawParagraphs(paragraphs)
  const name = chooseTitle(fileTitle, titleGuess)
  const [mark] = NO_LAW_IN_FORCE.exec(`${fileTitle}\n${preamble}`) ?? []
  const title = mark && !name.includes(mark) ? `${name}（${mark}）` : name
  const meta = { title, ...metadata, category: inferLawCategory(title), status: mark ? 'pending' : 'effective' }
  return { format, meta, sections, articles, warnings }
}

/** A text about a law or on its way to one never has the law's own title, by which it would take its place. */
const NO_LAW_IN_FORCE = /草案|征求意见稿|送审稿|释义|讲义/

/** The user has named the file after the law, perhaps by its short name or with a date added: then the document's own title
 *  is meant, by which the library knows the law. Any other word makes it another text. */
function chooseTitle(fileTitle: string, titleGuess: string): string {
  const shortTitle = titleGuess.replace('中华人民共和国', '')
  const rest = fileTitle.replace('中华人民共和国', '').replace(shortTitle, '')
  const isOwnTitle = fileTitle.includes(shortTitle) && VERSION.test(rest) && fileTitle !== `中华人民共和国${titleGuess}`
  return /[一-龥]/.test(fileTitle) && !(titleGuess && isOwnTitle) ? fileTitle : titleGuess || fileTitle
}

/** （2023年修正）, 20200528, 2018年修订版. */
const VERSION = /^[\d\s年月日()（）[\]【】._-]*(?:修正|修订)?版?[\s)）\]】]*$/

function compareWithLibrary(db: Database, { format, meta, articles }: ReadLaw) {
  // Of two laws with one title, the one in force is meant.
  const find = db.prepare<[string], StoredLaw>(`
    SELECT id, category, effective_date AS effectiveDate FROM laws WHERE title = ? AND is_deleted = 0
    ORDER BY status = 'effective' DESC, effective_date DESC`)
  const existing = find.get(meta.title)
  const isOld = existing && format !== 'json' && isEarlierText(meta, existing)
  if (!existing || isOld) return { existingLawId: null, existingDiff: null, meta: isOld ? nameOldText(meta) : meta }
  const { hadArticles: _, ...existingDiff } = calculateLawDiff(db, {
    id: existing.id,
    articles: keepStoredTexts(db, existing.id, identifyArticles(existing.id, articles)),
  })
  // That of a document is only read from its title.
  const category = (format !== 'json' && existing.category) || meta.category
  return { existingLawId: existing.id, existingDiff, meta: { ...meta, category } }
}

type StoredLaw = { id: string } & Pick<ImportedLawMeta, 'category' | 'effectiveDate'>

/** No law waits longer for its day. */
const LONGEST_WAIT_YEARS = 2

/** Whether a document holds the law as it was before the stored text. */
function isEarlierText({ promulgationDate, effectiveDate }: ImportedLawMeta, stored: StoredLaw): boolean {
  if (!promulgationDate || effectiveDate === stored.effectiveDate) return false
  const latest = `${Number(promulgationDate.slice(0, 4)) + LONGEST_WAIT_YEARS}${promulgationDate.slice(4)}`
  return latest < stored.effectiveDate
}

function nameOldText(meta: ImportedLawMeta): ImportedLawMeta {
  const year = (meta.promulgationDate || meta.effectiveDate).slice(0, 4)
  return { ...meta, title: `${meta.title}（${year}年）`, status: 'amended' }
}
