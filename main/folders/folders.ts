// Case folders and the articles and notes placed in them. A folder owns what is entered in it, never the articles and
// notes themselves.

import { randomUUID } from 'node:crypto'
import type { Database } from 'better-sqlite3'
import { joinTexts } from '../../shared/base/mergeTexts'
import type { Folder, FolderDetail, FolderInput, FolderTargetType, FoundFolder } from '../../shared/folders/folders'
import { forgetDeletedWords } from '../base/sql'
import { queryArticles } from '../library/articleRows'
import { cleanQuery, containsWords, isSearchable, shortenCompany, splitWords } from '../library/searchQuery'
import { queryNotes } from '../notes/noteRows'
import { brandOf } from '../privacy/companyForms'
import { countNewFolderFiles, listFolderDirs, newFolderFiles } from './directories'
import { listFolderEvents } from './events'
import { listFolderFacts } from './facts'
import { changeFolder, getFolder, queryFolders } from './folderRows'
import { keepRemainingNames } from './knownNames'
import { changeMatter, readMatter } from './startedDeadlines'
import { listFolderNames, listFolderSubjects, suggestSubjects } from './subjects'

/** The most recently updated first. */
export function listFolders(db: Database): Folder[] {
  return queryFolders(db, 'ORDER BY updated_at DESC, rowid DESC')
}

/** SQLite takes no condition of a thousand parts, and no case holds all words of a pasted judgment. */
const MAX_WORDS = 500

/** Whether a client or a matter is known here: the folders that hold all of the words, the most recently updated first. */
export function findFolders(db: Database, query: string): FoundFolder[] {
  // 张三、李四 are two, and the dot in 阿依古丽·买买提 is written in several ways.
  const spread = cleanQuery(query)
    .replace(/[、，,；;·•‧・-]+/g, ' ')
    .trim()
  const words = splitWords(spread).map((word) => shortenCompany(word) || withoutCompany(word))
  if (words.length > MAX_WORDS || !words.every(isSearchable)) return []
  // The other side's wife may stand only in the sentence that told a number, or a witness beside a hearing.
  const texts = [
    '(SELECT group_concat(value, char(10)) FROM folder_subjects WHERE folder_id = folders.id)',
    '(SELECT group_concat(value || char(10) || source, char(10)) FROM folder_facts WHERE folder_id = folders.id)',
    '(SELECT group_concat(basis, char(10)) FROM folder_events WHERE folder_id = folders.id)',
  ]
  // The roster may say 宏发五金厂 for 昆山市宏发五金厂.
  const hasShorter = 'EXISTS (SELECT 1 FROM folder_subjects WHERE folder_id = folders.id AND instr(?, value))'
  const matches = words.map((word) => ({ word, ...containsWords(['name', 'description', ...texts], [word]) }))
  const condition = matches.map(({ sql }) => `(${sql} OR ${hasShorter})`).join(' AND ')
  const bound = matches.flatMap(({ word, values }) => [...values, word])
  const listBases = db
    .prepare<[string], string>(`SELECT basis FROM folder_events WHERE folder_id = ? AND kind = 'anchor' ORDER BY date`)
    .pluck()
  return queryFolders(db, `WHERE ${condition} ORDER BY updated_at DESC, rowid DESC`, ...bound).map((folder) => {
    const names = listFolderSubjects(db, folder.id).map(({ value }) => value)
    const isFound = (value: string) =>
      words.some((word) => value.includes(word) || (names.includes(value) && word.includes(value)))
    const facts = listFolderFacts(db, folder.id).map(({ value, source }) => (isFound(value) ? value : source))
    const values = new Set([...names, ...facts, ...listBases.all(folder.id)])
    return { ...folder, matches: [...values].filter(isFound) }
  })
}

/** 恒裕物业公司 is 宁波恒裕物业服务有限公司 on the roster. 保险公司 is any insurer. */
function withoutCompany(word: string): string {
  return brandOf(word).length > 1 ? word.replace(/公司$/, '') : word
}

export function createFolder(db: Database, input: FolderInput): Folder {
  const folderId = randomUUID()
  const now = new Date().toISOString()
  db.prepare('INSERT INTO folders (id, name, description, created_at, updated_at) VALUES (?, ?, ?, ?, ?)').run(
    folderId,
    cleanName(input.name),
    input.description?.trim() ?? '',
    now,
    now,
  )
  return getFolder(db, folderId)
}

/** `from` is what the user began with: what another window has written since stays. Whom only the old name has told is still
 *  replaced where other texts hold him. */
export function updateFolder(db: Database, folderId: string, input: FolderInput, from?: FolderInput): Folder {
  changeFolder(db, folderId, () => {
    const stored = getFolder(db, folderId)
    const names = listFolderNames(db, stored)
    changeMatter(db, folderId, () => {
      const { name, description = stored.description } = input
      db.prepare('UPDATE folders SET name = ?, description = ? WHERE id = ?').run(
        cleanName(name === from?.name ? stored.name : name),
        joinTexts(from?.description ?? stored.description, stored.description, description).trim(),
        folderId,
      )
    })
    const known = new Set(listFolderNames(db, getFolder(db, folderId)).map(({ value }) => value))
    const gone = names.filter(({ value }) => !known.has(value))
    // It looks through all texts.
    if (gone.length > 0) keepRemainingNames(db, gone)
  })
  return getFolder(db, folderId)
}

/** Everything entered in the folder goes with it. The names that other texts hold are still replaced in what leaves. */
export function deleteFolder(db: Database, folderId: string): void {
  const names = queryFolders(db, 'WHERE id = ?', folderId).flatMap((folder) => listFolderNames(db, folder))
  db.transaction(() => {
    // Foreign keys take the other tables' rows along, but not those of a full-text table.
    db.prepare('DELETE FROM folder_files_fts WHERE folder_id = ?').run(folderId)
    db.prepare('DELETE FROM folders WHERE id = ?').run(folderId)
    forgetDeletedWords(db, 'folder_files_fts')
    keepRemainingNames(db, names)
  })()
}

/** Adding an item a second time changes nothing. */
export function addFolderItem(db: Database, folderId: string, targetType: FolderTargetType, targetId: string): void {
  checkTargetType(targetType)
  getFolder(db, folderId)
  changeFolder(db, folderId, () => {
    db.prepare(
      `INSERT INTO folder_items (folder_id, target_type, target_id, created_at) VALUES (?, ?, ?, ?)
      ON CONFLICT DO NOTHING`,
    ).run(folderId, targetType, targetId, new Date().toISOString())
  })
}

export function removeFolderItem(db: Database, folderId: string, targetType: FolderTargetType, targetId: string): void {
  checkTargetType(targetType)
  changeFolder(db, folderId, () => {
    db.prepare('DELETE FROM folder_items WHERE folder_id = ? AND target_type = ? AND target_id = ?').run(
      folderId,
      targetType,
      targetId,
    )
  })
}

/** The ids of the folders that hold the article or note. */
export function foldersForTarget(db: Database, targetType: FolderTargetType, targetId: string): string[] {
  checkTargetType(targetType)
  return db
    .prepare<[string, string], string>('SELECT folder_id FROM folder_items WHERE target_type = ? AND target_id = ?')
    .pluck()
    .all(targetType, targetId)
}

/** Everything that the folder's page shows. */
export function getFolderDetail(db: Database, folderId: string): FolderDetail {
  const folder = getFolder(db, folderId)
  const notes = queryNotes(
    db,
    `JOIN folder_items ON target_type = 'note' AND target_id = notes.id
    WHERE folder_id = ? AND is_deleted = 0 ORDER BY notes.updated_at DESC`,
    folderId,
  )
  const subjects = listFolderSubjects(db, folderId)
  return {
    folder,
    matter: readMatter(db, folderId),
    articles: queryArticles(
      db,
      `JOIN folder_items ON target_type = 'article' AND target_id = articles.id
      WHERE folder_id = ? ORDER BY laws.title, laws.id, articles.sort_order`,
      folderId,
    ),
    notes,
    subjects,
    subjectSuggestions: suggestSubjects(db, folder, notes, subjects),
    facts: listFolderFacts(db, folderId),
    events: listFolderEvents(db, folderId),
    dirs: listFolderDirs(db, folderId),
    newFiles: newFolderFiles(db, folderId),
    newFileCount: countNewFolderFiles(db, folderId),
  }
}

function cleanName(name: string): string {
  const cleaned = name.trim()
  if (!cleaned) throw new Error('案件夹名称不能为空')
  return cleaned
}

function checkTargetType(targetType: string): void {
  if (targetType !== 'article' && targetType !== 'note') throw new Error('Invalid folder target type')
}
