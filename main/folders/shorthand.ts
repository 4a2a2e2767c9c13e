// The last step from pasted quick notes to a case folder: what the user confirmed is stored, all of it or nothing.

import type { Database } from 'better-sqlite3'
import type { ConfirmedShorthand, FolderDetail } from '../../shared/folders/folders'
import { plainTextToNoteDoc } from '../../shared/notes/noteDocument'
import { noteDocToMarkdown } from '../../shared/notes/noteMarkdown'
import type { Note } from '../../shared/notes/notes'
import { createNote } from '../notes/notes'
import { addMissingAnchors } from './events'
import { saveFolderFact } from './facts'
import { getFolder } from './folderRows'
import { addFolderItem, getFolderDetail } from './folders'

export function applyShorthandDraft(db: Database, folderId: string, draft: ConfirmedShorthand): FolderDetail {
  getFolder(db, folderId)
  const { facts = [], anchors = [], record } = draft
  db.transaction(() => {
    for (const fact of facts) saveFolderFact(db, folderId, fact)
    addMissingAnchors(db, folderId, anchors)
    if (record) keepRecord(db, folderId, record)
  })()
  return getFolderDetail(db, folderId)
}

/** Every line as it was pasted. A case keeps it once; another one that it concerns gets its own. */
function keepRecord(db: Database, folderId: string, { title, text }: { title: string; text: string }): void {
  const doc = plainTextToNoteDoc(text)
  const content = noteDocToMarkdown(doc)
  const isSame = (note: Note) => note.title === title.trim() && note.content === content.trim()
  if (getFolderDetail(db, folderId).notes.some(isSame)) return
  const note = createNote(db, { title, content, contentRich: JSON.stringify(doc), tags: [], articleIds: [] })
  addFolderItem(db, folderId, 'note', note.id)
}
