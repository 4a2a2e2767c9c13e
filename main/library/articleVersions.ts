// The history of article texts. Every text that an article has held stays stored as a version.

import { randomUUID } from 'node:crypto'
import type { Database } from 'better-sqlite3'
import type { ArticleVersion } from '../../shared/library/laws'
import { sha256 } from '../base/hash'
import type { ArticleCondition } from './articleRows'

/** The newest first. */
export function listArticleVersions(db: Database, articleId: string): ArticleVersion[] {
  const versions = db.prepare<[string], ArticleVersion>(`
    SELECT id, article_id AS articleId, text, effective_date AS effectiveDate, created_at AS createdAt
    FROM article_versions WHERE article_id = ? ORDER BY created_at DESC, rowid DESC`)
  return versions.all(articleId)
}

/** The text that the article's source gave it last. Undefined for one that the user has added. */
export function findSourceText(db: Database, articleId: string): string | undefined {
  // The user's versions bear the day on which they were written, and no id of the law's.
  const find = db.prepare<[string], string>(`
    SELECT article_versions.text FROM article_versions JOIN articles ON articles.id = article_id
    WHERE article_id = ? AND (instr(article_versions.id, law_id || '-') = 1 OR effective_date <> substr(created_at, 1, 10))
    ORDER BY created_at DESC, article_versions.rowid DESC LIMIT 1`)
  return find.pluck().get(articleId)
}

/** Where the words stand now that an article had at a time. Another text of the law may have given its number away. */
export function findPresentArticle(db: Database, articleId: string, at: string): string {
  // A version keeps the id that its article had, and goes where the words go.
  const find = db.prepare<[object], string>(`
    SELECT article_id FROM article_versions AS version
    JOIN articles ON articles.id = article_id JOIN laws ON laws.id = law_id
    WHERE version.id > @articleId || '-' AND version.id < @articleId || '-~'
      AND length(version.id) IN (length(@articleId || '-2018-10-26'), length(@articleId || '-current'))
      AND created_at <= @at AND laws.updated_at > @at
    ORDER BY created_at DESC, version.rowid DESC LIMIT 1`)
  return find.pluck().get({ articleId, at }) ?? articleId
}

/** Runs in the transaction that stores the text. */
export function insertArticleVersion(db: Database, articleId: string, text: string): void {
  const now = new Date().toISOString()
  insertVersion(db, { articleId, text, effectiveDate: now.slice(0, 10), createdAt: now })
}

/** To be called before texts are replaced: an official text that was corrected under its old date is in no version yet. */
export function keepCurrentTexts(db: Database, condition: ArticleCondition, id: string): void {
  const unkept = db.prepare<[string], Omit<ArticleVersion, 'id'>>(`
    SELECT articles.id AS articleId, text, effective_date AS effectiveDate, updated_at AS createdAt
    FROM articles JOIN laws ON laws.id = law_id
    WHERE ${condition} AND NOT EXISTS (
      SELECT 1 FROM article_versions WHERE article_id = articles.id AND article_versions.text = articles.text
    )`)
  for (const version of unkept.all(id)) insertVersion(db, version)
}

function insertVersion(db: Database, { articleId, text, effectiveDate, createdAt }: Omit<ArticleVersion, 'id'>): void {
  const insert = db.prepare(`
    INSERT INTO article_versions (id, article_id, text, effective_date, source_hash, created_at)
    VALUES (?, ?, ?, ?, ?, ?)`)
  insert.run(randomUUID(), articleId, text, effectiveDate, sha256(text), createdAt)
}
