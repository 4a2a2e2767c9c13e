// Answers of models by the fingerprint of their request, for `replayCache.ts`.

import type { Database } from 'better-sqlite3'

export type AiCacheEntry = { fingerprint: string; model: string; feature: string; response: string; createdAt: string }

const MAX_AI_CACHE_ROWS = 500

/** Answers how many answers there were. */
export function clearAiCache(db: Database): number {
  return db.prepare('DELETE FROM ai_cache').run().changes
}

/** Counts the hit. */
export function getAiCacheEntry(db: Database, fingerprint: string): AiCacheEntry | null {
  const entry = db
    .prepare<[string, string], AiCacheEntry>(
      `UPDATE ai_cache SET hits = hits + 1, last_hit_at = ? WHERE fingerprint = ?
      RETURNING fingerprint, model, feature, response, created_at AS createdAt`,
    )
    .get(now(), fingerprint)
  return entry ?? null
}

export function putAiCacheEntry(db: Database, entry: Omit<AiCacheEntry, 'createdAt'>): void {
  db.transaction(() => {
    db.prepare(
      `INSERT INTO ai_cache (fingerprint, model, feature, response, created_at) VALUES (?, ?, ?, ?, ?)
      ON CONFLICT (fingerprint) DO UPDATE SET response = excluded.response, created_at = excluded.created_at`,
    ).run(entry.fingerprint, entry.model, entry.feature, entry.response, now())
    trimAiCache(db, entry.fingerprint)
  })()
}

/** The answer just stored stays even when the clock was set back and others look newer. */
function trimAiCache(db: Database, storedFingerprint: string): void {
  db.prepare(
    `DELETE FROM ai_cache WHERE rowid IN (
      SELECT rowid FROM ai_cache WHERE fingerprint <> ? ORDER BY created_at DESC, rowid DESC LIMIT -1 OFFSET ?
    )`,
  ).run(storedFingerprint, MAX_AI_CACHE_ROWS - 1)
}

function now(): string {
  return new Date().toISOString()
}
