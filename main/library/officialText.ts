// The one guard of official texts: what others cite and check against must not change unnoticed, neither by an edit nor by a
// deletion nor by a file that is brought in.

import type { Database } from 'better-sqlite3'
import { allowOfficialEdits } from '../base/preferences'
import { findSourceText } from './articleVersions'
import { isOfficialLaw } from './lawRows'

/** Whether the user may not change the law's text. */
export function isProtectedLaw(db: Database, lawId: string): boolean {
  return !allowOfficialEdits() && isOfficialLaw(db, lawId)
}

/** The same of one article. What the user has added to an official law is his own. */
export function requireEditableArticle(db: Database, articleId: string): void {
  const read = db.prepare<[string], { lawId: string; isUserModified: 0 | 1 }>(
    'SELECT law_id AS lawId, is_user_modified AS isUserModified FROM articles WHERE id = ?',
  )
  const article = read.get(articleId)
  const isAdded = article?.isUserModified === 1 && findSourceText(db, articleId) === undefined
  if (article && !isAdded && isProtectedLaw(db, article.lawId)) throw new Error(PROTECTED_LAW)
}

export const PROTECTED_LAW = '内置法规默认只读。若确需修正导入错字，请先在设置→数据中开启“允许修订内置法规”。'
