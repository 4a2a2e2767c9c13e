// The facts of a case, found by rule, proposed by a model or typed in. A field may hold several facts with different
// values: two parties each have a phone number.

import { randomUUID } from 'node:crypto'
import type { Database } from 'better-sqlite3'
import { isDeterministicField } from '../../shared/documents/extractionFields'
import type { FolderFact, FolderFactInput } from '../../shared/folders/folders'
import { changeFolder, getFolder, momentAtEnd } from './folderRows'
import { changeMatter } from './startedDeadlines'

/** In the order of entry. */
export function listFolderFacts(db: Database, folderId: string): FolderFact[] {
  return db
    .prepare<[string], FolderFact>(
      `SELECT id, field, value, source, method, confidence, created_at AS createdAt, updated_at AS updatedAt
      FROM folder_facts WHERE folder_id = ? ORDER BY created_at, rowid`,
    )
    .all(folderId)
}

/** The same value in the same field is the same fact and gets the new source, method and confidence. Answers all facts. */
export function saveFolderFact(db: Database, folderId: string, input: FolderFactInput): FolderFact[] {
  getFolder(db, folderId)
  const field = input.field.trim()
  const value = input.value.trim()
  const { source = '', method = 'manual', confidence = 1 } = input
  if (!field || !value) throw new Error('事实的字段名与值都不能为空')
  if (method === 'llm' && isDeterministicField(field)) {
    throw new Error(`「${field}」是可校验字段，不接受模型直接给的值；请用规则抽取或手工填写。`)
  }
  changeFacts(db, folderId, () => {
    const now = new Date().toISOString()
    const { changes } = db
      .prepare(
        `UPDATE folder_facts SET source = ?, method = ?, confidence = ?, updated_at = ?
        WHERE folder_id = ? AND field = ? AND value = ?`,
      )
      .run(source, method, confidence, now, folderId, field, value)
    if (changes > 0) return
    const createdAt = input.createdAt ?? momentAtEnd(db, 'folder_facts', folderId)
    db.prepare(
      `INSERT INTO folder_facts (id, folder_id, field, value, source, method, confidence, created_at, updated_at)
      VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)`,
    ).run(randomUUID(), folderId, field, value, source, method, confidence, createdAt, now)
  })
  return listFolderFacts(db, folderId)
}

export function deleteFolderFact(db: Database, folderId: string, factId: string): FolderFact[] {
  changeFacts(db, folderId, () => {
    db.prepare('DELETE FROM folder_facts WHERE folder_id = ? AND id = ?').run(folderId, factId)
  })
  return listFolderFacts(db, folderId)
}

/** A case number tells which periods hold. */
function changeFacts(db: Database, folderId: string, write: () => void): void {
  changeFolder(db, folderId, () => changeMatter(db, folderId, write))
}
