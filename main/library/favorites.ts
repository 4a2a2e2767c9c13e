// Favourites: articles shown on the dashboard, laws pinned on the desk. The id is not checked: a favourite of nothing
// is never shown.

import { randomUUID } from 'node:crypto'
import type { Database } from 'better-sqlite3'

/** Answers whether the article is a favourite now. */
export function toggleArticleFavorite(db: Database, articleId: string): boolean {
  return toggleFavorite(db, 'article', articleId)
}

/** Answers whether the law is pinned now. */
export function toggleLawFavorite(db: Database, lawId: string): boolean {
  return toggleFavorite(db, 'law', lawId)
}

function toggleFavorite(db: Database, targetType: 'article' | 'law', targetId: string): boolean {
  const removed = db
    .prepare('DELETE FROM favorites WHERE target_type = ? AND target_id = ?')
    .run(targetType, targetId).changes
  if (removed > 0) return false
  db.prepare('INSERT INTO favorites (id, target_type, target_id, created_at) VALUES (?, ?, ?, ?)').run(
    randomUUID(),
    targetType,
    targetId,
    new Date().toISOString(),
  )
  return true
}
