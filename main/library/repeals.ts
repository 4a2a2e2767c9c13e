// What laws in force say of those before them: 《中华人民共和国合同法》同时废止.

import type { Database } from 'better-sqlite3'
import { citedTitleCandidates } from '../../shared/library/lawCitations'
import { makeFtsQuery } from './searchQuery'

/** Whether a law on the desk has repealed the text, a later one where its day is known. */
export function isRepealed(db: Database, title: string, promulgationDate = ''): boolean {
  const inMarks = citedTitleCandidates(title.replace(/[《》]/g, (mark) => (mark === '《' ? '〈' : '〉'))).map(
    (name) => `《${name}》`,
  )
  const clauses = db
    .prepare<[string, string], string>(
      `SELECT text FROM articles_fts JOIN articles ON articles.id = article_id JOIN laws ON laws.id = articles.law_id
      WHERE articles_fts MATCH ? AND text LIKE '%废止%' AND laws.status = 'effective' AND laws.promulgation_date > ?`,
    )
    .pluck()
    .all(`body : (${makeFtsQuery(inMarks)})`, promulgationDate)
  return clauses
    .flatMap((text) => text.split(/[。\n]/))
    .some((sentence) => sentence.includes('废止') && inMarks.some((name) => sentence.includes(name)))
}
