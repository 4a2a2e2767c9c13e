// Twenty years of a lawyer's work in one database: notes, half of them on the Civil Code, cases with their deadlines and
// files, and stored answers. Written row by row, so that the code which is measured has no part in it.

import type { Database } from 'better-sqlite3'
import { markdownToNoteDoc } from '../shared/notes/noteDocument'

/**
 * Must match the title in the laws table to the character, since addNotes compares the two for
 * equality.
 */
export const CIVIL_CODE = '中华人民共和国民法典'

const TAGS = ['合同', '担保', '时效', '证据', '执行', '公司', '劳动', '家事']
/**
 * All files go to the first ten folders: 10,000 notes bring 300 folders, of which ten hold 1000
 * files each. From 301 notes on there are ten folders to hold them.
 */
const FOLDERS_WITH_FILES = 10

/** `count` notes, and of all else as much as goes with them. */
export function addLongWork(db: Database, count: number): void {
  // Notes come first, since the folders refer to them by id. An error in any step undoes all of
  // them.
  db.transaction(() => {
    addNotes(db, count)
    addFolders(db, count)
    addAnswers(db, count)
  })()
}

function addNotes(db: Database, count: number): void {
  // Both sides of the comparison are 1 or 0. 'code' makes the right side 1 and picks the articles
  // of the Civil Code, another value makes it 0 and picks those of the other laws.
  const readArticles = db.prepare<[string], { id: string; text: string }>(`
    SELECT articles.id, text FROM articles JOIN laws ON laws.id = law_id
    WHERE (title = '${CIVIL_CODE}') = (? = 'code') AND length(text) > 20 ORDER BY law_id, sort_order LIMIT 10000`)
  const [inCode, elsewhere] = [readArticles.all('code'), readArticles.all('others')]
  const note = db.prepare(`
    INSERT INTO notes (id, title, content, content_rich, is_starred, created_at, updated_at) VALUES (?, ?, ?, ?, ?, ?, ?)`)
  const link = db.prepare('INSERT INTO note_article_links (note_id, article_id) VALUES (?, ?)')
  const tag = db.prepare('INSERT INTO note_tags (note_id, tag_id) SELECT ?, id FROM tags WHERE name = ?')
  const index = db.prepare('INSERT INTO notes_fts (note_id, title, body, tags) VALUES (?, ?, ?, ?)')
  // Where the insert is ignored because the tag is already there, the links still work: they look
  // up the tag's id by its name.
  const addTag = db.prepare("INSERT OR IGNORE INTO tags (id, name, created_at) VALUES (?, ?, '')")
  for (const name of TAGS) addTag.run(`bench-${name}`, name)
  for (let number = 0; number < count; number += 1) {
    const articles = number % 2 === 0 ? inCode : elsewhere
    // Halving the number walks both lists without gaps: notes 6 and 7 each take the fourth article
    // of their list. After the last article it starts over. An empty list gives the index NaN, so
    // no article, and the error below.
    const article = articles[(number >> 1) % articles.length]
    if (!article) throw new Error(`The library lacks ${CIVIL_CODE} or other laws`)
    const [id, title, time] = [`bench-note-${number}`, `办案笔记 ${number}`, timeOf(number / count)]
    // Articles have more than 20 characters, so four copies give at least 84, and from 125
    // characters on the full 500.
    const content = `**第 ${number} 条笔记**\n\n${article.text.repeat(4).slice(0, 500)}\n\n- 举证责任在谁\n- 期间从哪天起算`
    const tagName = TAGS[number % TAGS.length] ?? ''
    // One note in fifty is starred. The boolean becomes a number because better-sqlite3 doesn't
    // bind booleans.
    note.run(id, title, content, JSON.stringify(markdownToNoteDoc(content)), Number(number % 50 === 0), time, time)
    link.run(id, article.id)
    tag.run(id, tagName)
    index.run(id, title, content, tagName)
  }
}

function addFolders(db: Database, count: number): void {
  const folder = db.prepare('INSERT INTO folders (id, name, created_at, updated_at) VALUES (?, ?, ?, ?)')
  const item = db.prepare("INSERT INTO folder_items VALUES (?, 'note', ?, '')")
  const event = db.prepare(`
    INSERT INTO folder_events (id, folder_id, kind, date, title, status, created_at, updated_at)
    VALUES (?, ?, 'deadline', ?, '举证期限', ?, ?, ?)`)
  const file = db.prepare(`
    INSERT INTO folder_files (id, folder_id, path, name, ext, indexed_at) VALUES (?, ?, ?, ?, 'docx', '')`)
  const index = db.prepare("INSERT INTO folder_files_fts (file_id, folder_id, name, ext) VALUES (?, ?, ?, 'docx')")
  const folderCount = Math.ceil(count * 0.03)
  for (let number = 0; number < folderCount; number += 1) {
    const [id, time] = [`bench-folder-${number}`, timeOf(number / folderCount)]
    folder.run(id, `第 ${number} 号案件`, time, time)
    item.run(id, `bench-note-${number}`)
    for (let turn = 0; turn < 5; turn += 1) {
      // The last twentieth of the folders keeps its deadlines open: of 300 folders 15, with 75
      // open deadlines.
      event.run(`${id}-event-${turn}`, id, time.slice(0, 10), number < folderCount * 0.95 ? 'done' : 'open', time, time)
    }
  }
  for (let number = 0; number < count; number += 1) {
    const [id, folderId, name] = [
      `bench-file-${number}`,
      `bench-folder-${number % FOLDERS_WITH_FILES}`,
      `证据 ${number}.docx`,
    ]
    file.run(id, folderId, `/cases/${folderId}/${name}`, name)
    index.run(id, folderId, name)
  }
}

function addAnswers(db: Database, count: number): void {
  const add = db.prepare(
    "INSERT INTO ai_records (id, kind, title, payload_json, created_at) VALUES (?, 'digest', ?, ?, ?)",
  )
  for (let number = 0; number < count * 0.15; number += 1) {
    add.run(
      `bench-answer-${number}`,
      `要点 ${number}`,
      JSON.stringify({ text: '期间的计算'.repeat(200) }),
      timeOf(number / count),
    )
  }
}

/** Between the first day of twenty years and the last. */
function timeOf(share: number): string {
  // Months count from 0 here, so 11 is December. The callers' shares stay below 1, so the end
  // itself isn't reached.
  const [start, end] = [Date.UTC(2006, 11), Date.UTC(2026, 11)]
  return new Date(start + share * (end - start)).toISOString()
}
