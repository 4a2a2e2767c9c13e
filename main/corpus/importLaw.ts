// Laws that the user brings in from files: what a file holds, and then what the user confirmed of it.

import type { Database } from 'better-sqlite3'
import { localDateString } from '../../shared/base/dates'
import { compareEditions, mayReplace } from '../../shared/corpus/lawEdition'
import type {
  ImportedLawMeta,
  LawDiff,
  LawImportInput,
  LawImportPreviewResult,
  LawImportResult,
} from '../../shared/corpus/lawImport'
import type { ProcessedLaw } from '../../shared/library/laws'
import { chooseFile, chooseFiles } from '../base/chooseFiles'
import { logMainError } from '../base/crashLog'
import { getDatabase } from '../base/database'
import { toUserMessage } from '../base/userMessages'
import { isOfficialLaw } from '../library/lawRows'
import { makeLawId } from '../library/laws'
import { cleanLawTitle } from '../library/lawTitles'
import { isProtectedLaw, PROTECTED_LAW } from '../library/officialText'
import { rebuildCaseArticleLinks } from './caseLinks'
import { identifyArticles, keepStoredTexts } from './importedArticles'
import { buildLawImportPreview } from './importPreview'
import { calculateLawDiff, upsertLaw } from './writeLaw'

const LAW_DOCUMENTS = {
  title: '导入法规文档',
  filter: { name: '法规文件', extensions: ['docx', 'doc', 'pdf', 'pages', 'md', 'txt', 'json'] },
}

/** Without a path the user chooses a file. */
export async function previewLawImport(filePath?: string): Promise<LawImportPreviewResult> {
  const chosen = filePath || (await chooseFile(LAW_DOCUMENTS))
  if (!chosen) return { status: 'canceled' }
  try {
    return { status: 'ok', preview: await buildLawImportPreview(getDatabase(), chosen) }
  } catch (error) {
    logMainError('law import', error)
    return { status: 'failed', message: toUserMessage(error, '没能读出这份文件的内容，可能是格式不支持或文件已损坏') }
  }
}

/** Empty when the user cancels. */
export function pickLawDocuments(): Promise<string[]> {
  return chooseFiles(LAW_DOCUMENTS)
}

/** Writes the law whole or not at all. An official text gives way only to a newer one. */
export function commitLawImport(db: Database, { lawId, meta, sections, articles }: LawImportInput): LawImportResult {
  const title = cleanLawTitle(meta.title)
  if (!title) throw new Error('法规名称不能为空')
  const id = lawId?.trim() || makeLawId(db, title)
  const identified = keepStoredTexts(db, id, identifyArticles(id, articles))
  if (identified.length === 0) throw new Error('没有可导入的法条')
  const stored = db.prepare<[string], StoredMeta>(SELECT_META).get(id)
  const isNewText =
    stored !== undefined && mayReplace(compareEditions({ ...meta, articles }, stored, localDateString(Date.now())))
  if (stored && !isNewText && isProtectedLaw(db, id)) {
    const diff = calculateLawDiff(db, { id, articles: identified })
    if (diff.addedArticleCount + diff.updatedArticleCount > 0) throw new Error(PROTECTED_LAW)
    return { lawId: id, articleCount: identified.length, sectionCount: sections.length, ...diff }
  }
  // What a document doesn't say stays as it was.
  const keep = (name: keyof ImportedLawMeta & keyof StoredMeta) => meta[name].trim() || stored?.[name] || ''
  const law: ProcessedLaw = {
    id,
    title,
    officialId: keep('officialId'),
    category: keep('category'),
    issuingAuthority: keep('issuingAuthority'),
    promulgationDate: keep('promulgationDate'),
    effectiveDate: isNewText ? meta.effectiveDate.trim() : keep('effectiveDate'),
    status: meta.status.trim() || 'effective',
    region: stored?.region,
    sectionCount: sections.length,
    articleCount: identified.length,
    sections: sections.map((section, index) => ({
      ...section,
      id: `${id}-section-${String(index + 1).padStart(4, '0')}`,
    })),
    articles: identified,
  }
  const diff = db.transaction(() => {
    const written = writeOwnText(db, law, isNewText)
    rebuildCaseArticleLinks(db)
    return written
  })()
  return { lawId: id, articleCount: law.articleCount, sectionCount: law.sectionCount, ...diff }
}

/** Runs in the caller's transaction. An official law whose text the user replaces isn't official any more in what differs. */
export function writeOwnText(db: Database, law: ProcessedLaw, isWhole: boolean): LawDiff {
  const edited = isOfficialLaw(db, law.id) ? findEditedArticles(db, law) : []
  const diff = upsertLaw(db, law, 'import', { isWhole })
  db.prepare('UPDATE articles SET is_user_modified = 1 WHERE id IN (SELECT value FROM json_each(?))').run(
    JSON.stringify(edited),
  )
  return diff
}

type StoredMeta = Omit<ImportedLawMeta, 'title' | 'status'> & { region: string; articleCount: number }
const SELECT_META = `
  SELECT official_id AS officialId, category, issuing_authority AS issuingAuthority,
    promulgation_date AS promulgationDate, effective_date AS effectiveDate, region,
    article_count AS articleCount
  FROM laws WHERE id = ?`

function findEditedArticles(db: Database, law: ProcessedLaw): string[] {
  const read = db.prepare<[string], [string, string]>(
    'SELECT id, text FROM articles WHERE law_id = ? AND is_user_modified = 0',
  )
  const officialTexts = new Map(read.raw().all(law.id))
  return law.articles.filter(({ id, text }) => officialTexts.get(id) !== text).map(({ id }) => id)
}
