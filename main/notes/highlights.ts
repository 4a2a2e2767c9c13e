// The coloured passages of articles. A highlight is never edited, and goes with its article.

import { randomUUID } from 'node:crypto'
import type { Database } from 'better-sqlite3'
import type { Highlight, HighlightInput } from '../../shared/notes/notes'
import { cleanAnchorStartOffset, cleanAnchorText } from '../base/textInput'

const DEFAULT_COLOR = '#facc15'

export function createHighlight(db: Database, input: HighlightInput): Highlight {
  const text = cleanAnchorText(input.text)
  const startOffset = cleanAnchorStartOffset(input.startOffset)
  if (text === null || startOffset === null) throw new Error('Invalid highlight input')
  const id = randomUUID()
  const now = new Date().toISOString()
  db.prepare(`
    INSERT INTO highlights (id, article_id, text, start_offset, color, created_at, updated_at)
    VALUES (?, ?, ?, ?, ?, ?, ?)`).run(
    id,
    input.articleId,
    text,
    startOffset,
    cleanHighlightColor(input.color),
    now,
    now,
  )
  return getHighlight(db, id)
}

export function getHighlight(db: Database, highlightId: string): Highlight {
  const highlight = db.prepare<[string], Highlight>(`${SELECT_HIGHLIGHT} WHERE id = ?`).get(highlightId)
  if (!highlight) throw new Error(`Highlight not found: ${highlightId}`)
  return highlight
}

/** The highlights of all articles or of one law's, each article's in reading order. */
export function listHighlights(db: Database, lawId?: string): Highlight[] {
  return db
    .prepare<{ lawId: string | null }, Highlight>(
      `${SELECT_HIGHLIGHT} WHERE @lawId IS NULL OR article_id IN (SELECT id FROM articles WHERE law_id = @lawId)
      ORDER BY article_id, start_offset, created_at`,
    )
    .all({ lawId: lawId ?? null })
}

export function deleteHighlight(db: Database, highlightId: string): void {
  db.prepare('DELETE FROM highlights WHERE id = ?').run(highlightId)
}

const SELECT_HIGHLIGHT = `
  SELECT id, article_id AS articleId, text, start_offset AS startOffset, color, created_at AS createdAt,
    updated_at AS updatedAt
  FROM highlights`

function cleanHighlightColor(color: string | undefined): string {
  return color && /^#[0-9a-f]{6}$/i.test(color) ? color : DEFAULT_COLOR
}
