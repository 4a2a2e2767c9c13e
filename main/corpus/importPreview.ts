// Reads a law from a document or from a migration file, for the user to look at before anything is stored.

import path from 'node:path'
import type { Database } from 'better-sqlite3'
import type { ImportedLawMeta, LawImportPreview, ParsedArticle } from '../../shared/corpus/lawImport'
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
  const { titleGuess, metadata, sections, articles, warnings } = parseLawParagraphs(paragraphs)
  const title = chooseTitle(fileTitle, titleGuess)
  const meta = { title, ...metadata, category: inferLawCategory(title), status: 'effective' }
  return { format, meta, sections, articles, warnings }
}

/** The user has named the file after the law, perhaps by its short name or with a date added: then the document's own title
 *  is meant, by which the library knows the law. */
function chooseTitle(fileTitle: string, titleGuess: string): string {
  const shortTitle = titleGuess.replace('中华人民共和国', '')
  const isOwnTitle = shortTitle !== '' && fileTitle.includes(shortTitle) && fileTitle !== `中华人民共和国${titleGuess}`
  return /[一-龥]/.test(fileTitle) && !isOwnTitle ? fileTitle : titleGuess || fileTitle
}

function compareWithLibrary(db: Database, { meta, articles }: { meta: ImportedLawMeta; articles: ParsedArticle[] }) {
  // Of two laws with one title, the one in force is meant.
  const find = db.prepare<[string], { id: string }>(
    "SELECT id FROM laws WHERE title = ? AND is_deleted = 0 ORDER BY status = 'effective' DESC, effective_date DESC",
  )
  const existingLawId = find.get(meta.title)?.id ?? null
  if (!existingLawId) return { existingLawId, existingDiff: null }
  const { hadArticles: _, ...existingDiff } = calculateLawDiff(db, {
    id: existingLawId,
    articles: keepStoredTexts(db, existingLawId, identifyArticles(existingLawId, articles)),
  })
  return { existingLawId, existingDiff }
}
