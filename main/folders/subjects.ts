// The parties of a case. Every name on any folder's roster is replaced by a pseudonym in what leaves the machine for a
// model service; companies are lettered by their place on it, so the order of rosters never changes by itself.

import type { Database } from 'better-sqlite3'
import type { Folder, FolderSubject, FolderSubjectInput, KnownName } from '../../shared/folders/folders'
import type { Note } from '../../shared/notes/notes'
import { sha256 } from '../base/hash'
import { ftsPhrase, prepareOnce } from '../base/sql'
import { IS_OFFICIAL_LAW } from '../library/lawRows'
import { findTitleParties, readKind } from '../privacy/caseTitles'
import { withoutOthers } from '../privacy/cleanName'
import type { MaskTerm } from '../privacy/maskTerms'
import { discoverMaskTerms } from '../privacy/partyDiscovery'
import { changeFolder, getFolder, momentAtEnd } from './folderRows'
import { keepRemainingNames } from './knownNames'
import { readTypedParties } from './typedParties'

const MAX_SUGGESTIONS = 12

/** In the order of entry. */
export function listFolderSubjects(db: Database, folderId: string): FolderSubject[] {
  return db
    .prepare<[string], FolderSubject>(
      'SELECT value, kind, role, created_at AS createdAt FROM folder_subjects WHERE folder_id = ? ORDER BY created_at, rowid',
    )
    .all(folderId)
}

/** Also several typed at once: 张伟、李娜. A name that the roster holds already gets the new kind and role and keeps its place.
 *  Answers the roster. */
export function addFolderSubject(db: Database, folderId: string, input: FolderSubjectInput): FolderSubject[] {
  getFolder(db, folderId)
  const isKnown = listFolderSubjects(db, folderId).some(({ value }) => value === input.value)
  const parties = isKnown ? [{ value: input.value, role: '' }] : readTypedParties(input.value)
  changeFolder(db, folderId, () => {
    const add = db.prepare(
      `INSERT INTO folder_subjects (folder_id, value, kind, role, created_at) VALUES (?, ?, ?, ?, ?)
      ON CONFLICT (folder_id, value) DO UPDATE SET kind = excluded.kind, role = excluded.role`,
    )
    for (const { value, role } of parties) {
      const kind = input.kind ?? readKind(withoutOthers(value))
      const createdAt = input.createdAt ?? momentAtEnd(db, 'folder_subjects', folderId)
      add.run(folderId, value, kind, input.role?.trim() || role, createdAt)
    }
  })
  return listFolderSubjects(db, folderId)
}

export function removeFolderSubject(db: Database, folderId: string, value: string): FolderSubject[] {
  const removed = listFolderSubjects(db, folderId).filter((subject) => subject.value === value)
  changeFolder(db, folderId, () => {
    db.prepare('DELETE FROM folder_subjects WHERE folder_id = ? AND value = ?').run(folderId, value)
    keepRemainingNames(db, removed)
  })
  return listFolderSubjects(db, folderId)
}

/** The roster of a folder, and whom its title names. */
export function listFolderNames(db: Database, { id, name }: Folder): KnownName[] {
  const roster = listFolderSubjects(db, id)
  return [...roster, ...findTitleParties(name, (term) => isStatuteVocabulary(db, term), roster)]
}

/** The parties of all folders, each name once: as the folder last worked on has it, which comes first of its `folderIds`. */
export function listAllSubjects(db: Database): (FolderSubject & { folderIds: string[] })[] {
  const rows = db
    .prepare<[], FolderSubject & { folderId: string }>(
      `SELECT folder_id AS folderId, value, kind, role FROM folder_subjects JOIN folders ON folders.id = folder_id
      ORDER BY folders.updated_at DESC, folders.rowid DESC, folder_subjects.created_at, folder_subjects.rowid`,
    )
    .all()
  const subjects = new Map<string, FolderSubject & { folderIds: string[] }>()
  for (const { folderId, ...subject } of rows) {
    const known = subjects.get(subject.value)
    if (known) known.folderIds.push(folderId)
    else subjects.set(subject.value, { ...subject, folderIds: [folderId] })
  }
  return [...subjects.values()]
}

/** Names found in the folder's texts that its roster doesn't hold. They count for nothing until the user adds them. */
export function suggestSubjects(db: Database, folder: Folder, notes: Note[], roster: FolderSubject[]): FolderSubject[] {
  const texts = [`${folder.name}\n${folder.description}`, ...notes.map(({ title, content }) => `${title}\n${content}`)]
  const told = roster.map(({ value, kind }) => ({ value, kind }))
  const known = namesByText.get(folder.id)
  const found = new Map(
    texts.map((text) => {
      const key = sha256(JSON.stringify([text, told]))
      return [key, known?.get(key) ?? discoverMaskTerms(text, (term) => isStatuteVocabulary(db, term), told)]
    }),
  )
  namesByText.set(folder.id, found)
  const kinds = new Map([...found.values()].flat().map(({ value, kind }) => [value, kind]))
  return [...kinds]
    .map(([value, kind]) => ({ value, kind, role: '' }))
    .sort((one, other) => one.kind.localeCompare(other.kind))
    .slice(0, MAX_SUGGESTIONS)
}

/** Who stands in which text of a folder. To read all of a large case takes seconds, and its page asks after each click. */
const namesByText = new Map<string, ReadonlyMap<string, MaskTerm[]>>()

/** True for a term printed in an official statute, which is then no party's name; the by-laws of a company that the user
 *  has imported name parties. When in doubt it is false: a legal term behind a pseudonym does less harm than a name without
 *  one. */
export function isStatuteVocabulary(db: Database, term: string): boolean {
  // The index finds nothing shorter.
  if (term.length < 3 || term.includes('"')) return false
  try {
    const find = prepareOnce<[string]>(
      db,
      `SELECT 1 FROM articles_fts WHERE articles_fts MATCH ?
        AND EXISTS (SELECT 1 FROM laws WHERE laws.id = articles_fts.law_id AND ${IS_OFFICIAL_LAW}) LIMIT 1`,
    )
    return find.get(ftsPhrase(term)) !== undefined
  } catch {
    return false
  }
}
