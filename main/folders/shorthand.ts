// The last step from pasted quick notes to a case folder: what the user confirmed is stored, all of it or nothing.

import type { Database } from 'better-sqlite3'
import type { ConfirmedShorthand, FolderDetail } from '../../shared/folders/folders'
import { addMissingAnchors } from './events'
import { saveFolderFact } from './facts'
import { getFolder } from './folderRows'
import { getFolderDetail } from './folders'

export function applyShorthandDraft(db: Database, folderId: string, draft: ConfirmedShorthand): FolderDetail {
  getFolder(db, folderId)
  const { facts = [], anchors = [] } = draft
  db.transaction(() => {
    for (const fact of facts) saveFolderFact(db, folderId, fact)
    addMissingAnchors(db, folderId, anchors)
  })()
  return getFolderDetail(db, folderId)
}
