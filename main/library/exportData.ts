// A law as it leaves the program: what the Word and PDF writers lay out, and the migration file that the program can
// import again.

import type { Database } from 'better-sqlite3'
import type { LawExportData } from '../../shared/documents/exportData'
import { KESTRANE_FILE_VERSION, LAW_FILE_KIND } from '../../shared/documents/fileKinds'
import type { ProcessedLaw } from '../../shared/library/laws'
import { getLaw, IS_OF_PRESENT_TEXT } from './lawRows'

export function getLawExportData(db: Database, lawId: string): LawExportData {
  const law = getLaw(db, lawId)
  const sections = readSections(db, lawId).map(({ title, level, order }) => ({
    order,
    item: { kind: 'section' as const, title, level },
  }))
  const articles = readArticles(db, lawId).map(({ displayNumber, text, order }) => ({
    order,
    item: { kind: 'article' as const, displayNumber, text },
  }))
  // The sort is stable: at the same place a heading stands before its article.
  const inOrder = [...sections, ...articles].sort((left, right) => left.order - right.order)
  return { law, items: inOrder.map(({ item }) => item) }
}

/** The text of the migration file. The number of the issuing document isn't part of it. */
export function exportLawJson(db: Database, lawId: string): string {
  const { region: _, ...law } = readWholeLaw(db, lawId)
  return JSON.stringify({ kind: LAW_FILE_KIND, version: KESTRANE_FILE_VERSION, ...law, officialId: '' }, null, 2)
}

/** The law as the write path takes it. */
export function readWholeLaw(db: Database, lawId: string): ProcessedLaw {
  const law = getLaw(db, lawId)
  const sections = readSections(db, lawId)
  const articles = readArticles(db, lawId)
  return {
    id: law.id,
    officialId: law.officialId,
    title: law.title,
    category: law.category,
    issuingAuthority: law.issuingAuthority,
    promulgationDate: law.promulgationDate,
    effectiveDate: law.effectiveDate,
    status: law.status,
    region: law.region,
    sectionCount: sections.length,
    articleCount: articles.length,
    sections: sections.map(({ id, title, level, pathJson, order }) => {
      return { id, title, level, path: JSON.parse(pathJson), order }
    }),
    articles: articles.map(({ id, articleNumber, displayNumber, pathJson, text, order }) => {
      return { id, articleNumber, displayNumber, path: JSON.parse(pathJson), text, order }
    }),
  }
}

type SectionRow = { id: string; title: string; level: number; pathJson: string; order: number }

function readSections(db: Database, lawId: string): SectionRow[] {
  const sections = db.prepare<[string], SectionRow>(`
    SELECT id, title, level, path_json AS pathJson, sort_order AS "order"
    FROM law_sections WHERE law_id = ? ORDER BY sort_order`)
  return sections.all(lawId)
}

type ExportedArticleRow = {
  id: string
  articleNumber: number
  displayNumber: string
  pathJson: string
  text: string
  order: number
}

/** Without those that the library only keeps for the notes on them, since a newer text of the law lacks them: a reader
 *  elsewhere would take them for valid. */
function readArticles(db: Database, lawId: string): ExportedArticleRow[] {
  const articles = db.prepare<[string], ExportedArticleRow>(`
    SELECT id, article_number AS articleNumber, display_number AS displayNumber, path_json AS pathJson, text,
      sort_order AS "order"
    FROM articles WHERE law_id = ? AND ${IS_OF_PRESENT_TEXT} ORDER BY sort_order`)
  return articles.all(lawId)
}
