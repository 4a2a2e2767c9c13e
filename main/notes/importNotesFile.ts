// Takes in the file that another installation has written of its notes: every note of it, or none. Thousands take many seconds
// in which the user goes on working, so they are stored in portions. First all of them are laid by; from then on even a kill
// only postpones the rest to the next start.

import type { Database } from 'better-sqlite3'
import type { NotesImportResult } from '../../shared/notes/notes'
import { nextTurn } from '../base/pause'
import { runJob } from '../base/runJob'
import { prepareOnce } from '../base/sql'
import { asUserError } from '../base/userMessages'
import { type LinkSearch, prepareLinkSearch } from './articleLinks'
import { storeImportedNote } from './notes'

/** Notes that are written in one go: the windows' requests come in between. */
const NOTES_A_TURN = 50

/** A note that is here already gets the file's text, also out of the trash. Its own text then lies there. */
export async function importNotes(db: Database, filePath: string): Promise<NotesImportResult> {
  const { notes, skippedCount } = await runJob('readNotesFile', filePath).catch((error) => {
    throw asUserError(error, '这个文件读不出来，可能已被移走，或没有读取权限。笔记没有变化。')
  })
  const importId = db.prepare('INSERT INTO note_imports DEFAULT VALUES').run().lastInsertRowid
  const layBy = db.prepare('INSERT INTO notes_to_import (import_id, note_json) VALUES (?, ?)')
  for (let start = 0; start < notes.length; start += NOTES_A_TURN) {
    db.transaction(() => {
      for (const note of notes.slice(start, start + NOTES_A_TURN)) layBy.run(importId, note)
    })()
    await nextTurn()
  }
  db.prepare('UPDATE note_imports SET is_whole = 1 WHERE id = ?').run(importId)
  const findArticle = prepareLinkSearch(db)
  let replacedCount = 0
  for (;;) {
    const portion = storeWaitingNotes(db, findArticle)
    if (!portion) return { importedCount: notes.length, skippedCount, replacedCount }
    replacedCount += portion.replacedCount
    await nextTurn()
  }
}

/** At a start: completes the imports whose notes are all there, and forgets those that were cut off before. */
export function completeImports(db: Database): void {
  if (!db.prepare('SELECT 1 FROM note_imports').get()) return
  try {
    db.prepare('DELETE FROM note_imports WHERE is_whole = 0').run()
    const findArticle = prepareLinkSearch(db)
    while (storeWaitingNotes(db, findArticle));
  } catch (error) {
    // On a full disk the library must open all the same. The next start tries again.
    console.error('Imported notes are still to be stored:', error)
  }
}

/** Null when none waited. */
function storeWaitingNotes(db: Database, findArticle: LinkSearch): { replacedCount: number } | null {
  const readNext = prepareOnce<[], { number: number; note: string }>(
    db,
    `SELECT notes_to_import.rowid AS number, note_json AS note FROM note_imports JOIN notes_to_import ON import_id = id
    WHERE is_whole = 1 ORDER BY import_id, number LIMIT ${NOTES_A_TURN}`,
  )
  const forget = prepareOnce(db, 'DELETE FROM notes_to_import WHERE rowid = ?')
  return db.transaction(() => {
    const waiting = readNext.all()
    let replacedCount = 0
    for (const { number, note } of waiting) {
      if (storeImportedNote(db, JSON.parse(note), findArticle)) replacedCount += 1
      forget.run(number)
    }
    if (waiting.length > 0) return { replacedCount }
    db.prepare('DELETE FROM note_imports WHERE is_whole = 1').run()
    return null
  })()
}
