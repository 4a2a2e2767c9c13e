// Notes on their way to another installation and back, and to readers outside the program.

import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import type { Database } from 'better-sqlite3'
import { dialog } from 'electron'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { stripMarkdown } from '../../shared/base/markdown'
import { closeDatabase } from '../base/database'
import type { Task } from '../base/serve'
import { migrateDatabase } from '../database/migrate'
import { openTestDatabase, useTestDatabase } from '../database/testDatabase'
import { permanentlyDeleteLaw } from '../library/laws'
import { makeTestLaw, storeTestLaw } from '../library/testLaw'
import { createCaseReference } from './caseReferences'
import { getNotesExportData } from './exportData'
import { exportNotesDocument, exportNotesJsonFile } from './exportNotes'
import { importNoteDocuments } from './importNotes'
import { importNotes } from './importNotesFile'
import { exportNoteMarkdown } from './noteMarkdown'
import { getNote } from './noteRows'
import { createNote, deleteNote, listAllNotes, listDeletedNotes, updateNote } from './notes'
import { exportNotes } from './notesFile'

vi.mock('electron', () => ({ dialog: { showSaveDialog: vi.fn(), showOpenDialog: vi.fn() } }))

let db: Database
let folder: string

beforeEach(() => {
  folder = fs.mkdtempSync(path.join(os.tmpdir(), 'kestrane-'))
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-01-01T00:00:00.000Z') })
  db = useTestDatabase()
  storeTestLaw(db, makeTestLaw('law', '租赁条例', ['第一章 总则', 1, 2]))
})

afterEach(() => {
  vi.useRealTimers()
  closeDatabase()
  fs.rmSync(folder, { recursive: true })
})

function importText(library: Database, text: string) {
  const file = path.join(folder, 'notes.json')
  fs.writeFileSync(file, text)
  return importNotes(library, file)
}

/** Too deep to be read: its note is found by the Markdown. */
const DEEP_DOCUMENT = `${'{"type":"doc","content":['.repeat(20_000)}${']}'.repeat(20_000)}`

const note = { title: '押金', content: '可以**返还**。', tags: ['合同', '租赁'], articleIds: ['law-0001', 'law-0002'] }

test('every live note reaches another library whole, with the links that lead somewhere there', async () => {
  const contentRich = '{"type":"doc"}'
  const { id } = createNote(db, { ...note, contentRich, anchorText: '押金', anchorStartOffset: 3, isStarred: true })
  deleteNote(db, createNote(db, { ...note, title: '删掉的' }).id)
  const other = openTestDatabase()
  storeTestLaw(other, makeTestLaw('law', '租赁条例', [1]))
  vi.setSystemTime(new Date('2026-03-01'))
  expect(await importText(other, exportNotes(db))).toEqual({ importedCount: 1, skippedCount: 0, replacedCount: 0 })
  expect(listAllNotes(other)).toHaveLength(1)
  expect(getNote(other, id)).toEqual({ ...getNote(db, id), linkedArticleIds: ['law-0001'] })
})

test('after an update of the law a note still reaches the article that it was written on', async () => {
  const rent = '租金应当每月支付。逾期支付的，应当支付违约金。'
  const handover = '出租人应当按照约定交付房屋，并保证房屋符合居住条件。'
  const store = (library: Database, ...texts: string[]) => {
    const law = makeTestLaw('law', '租赁条例', [1, 2, 3].slice(0, texts.length))
    const articles = law.articles.map((article, index) => ({ ...article, text: texts[index] ?? '' }))
    storeTestLaw(library, { ...law, articles })
  }
  const readLinks = (library: Database) => listAllNotes(library).map(({ linkedArticleIds }) => linkedArticleIds)
  store(db, handover, rent)
  createNote(db, { ...note, articleIds: ['law-0002'] })
  const file = exportNotes(db)
  store(db, '为了保护租赁双方，制定本条例。', handover, '租金应当按月支付。逾期的，应当支付违约金。')
  await importText(db, file)
  expect(readLinks(db)).toEqual([['law-0003']])

  // Another computer gets the law later than the note.
  const other = openTestDatabase()
  await importText(other, file)
  expect(readLinks(other)).toEqual([[]])
  store(other, '押金不得超过两个月。', handover, rent)
  expect(readLinks(other)).toEqual([['law-0003']])

  // Deleted for good, the law takes no note along either.
  permanentlyDeleteLaw(other, 'law')
  expect(listAllNotes(other)).toMatchObject([{ archivedLinks: [{ lawTitle: '租赁条例', displayNumber: '第三条' }] }])
  store(other, handover, rent)
  expect(listAllNotes(other)).toMatchObject([{ linkedArticleIds: ['law-0002'], archivedLinks: [] }])
})

test('an import brings a note back from the trash, and the text that it replaces stays there as a copy', async () => {
  const { id } = createNote(db, note)
  createCaseReference(db, { noteId: id, title: '押金返还案', tags: [] })
  const file = exportNotes(db)
  vi.setSystemTime(new Date('2026-06-01'))
  updateNote(db, id, { ...note, content: '半年的笔记' })
  deleteNote(db, id)
  await importText(db, file)
  expect(listAllNotes(db)).toMatchObject([{ id, content: note.content, updatedAt: '2026-01-01T00:00:00.000Z' }])
  expect(listDeletedNotes(db)).toMatchObject([{ content: '半年的笔记', tags: note.tags }])
  expect(db.prepare("SELECT note_id FROM case_references_fts('押金返')").pluck().all()).toEqual([id])
  // It may be new to the other computer though that one wrote later.
  await importText(db, file.replace(note.content, '家里改过的笔记').replaceAll('2026-01-01', '2026-07-01'))
  expect(listDeletedNotes(db).map(({ content }) => content)).toContain(note.content)
})

test('what hangs on a note here outlives an import, whichever was changed last', async () => {
  const { id } = createNote(db, { ...note, tags: ['合同'], articleIds: ['law-0001'] })
  const file = exportNotes(db)
  vi.setSystemTime(new Date('2026-06-01'))
  const own = { ...note, tags: ['已核对'], articleIds: ['law-0002'], isStarred: true }
  updateNote(db, id, own)
  const before = getNote(db, id)
  expect(await importText(db, file)).toMatchObject({ replacedCount: 0 })
  expect(getNote(db, id)).toEqual(before)
  expect(listDeletedNotes(db)).toEqual([])

  const text = { ...before, content: '家里改过的', contentRich: null, tags: ['合同'], linkedArticleIds: ['law-0001'] }
  const newer = { ...text, isStarred: false, updatedAt: '2026-07-01T00:00:00.000Z' }
  expect(await importText(db, JSON.stringify([newer]))).toMatchObject({ replacedCount: 1 })
  const joined = { content: '家里改过的', isStarred: true, linkedArticleIds: ['law-0001', 'law-0002'] }
  expect(getNote(db, id)).toMatchObject({ ...joined, tags: expect.arrayContaining(['合同', '已核对']) })
  const { content, contentRich, tags, linkedArticleIds, isStarred } = before
  const [copy] = listDeletedNotes(db)
  expect(getNote(db, copy?.id ?? '')).toMatchObject({ content, contentRich, tags, linkedArticleIds, isStarred })
})

test('an import that is cut off takes no note, or with the next start all of them', async () => {
  const notes = Array.from({ length: 120 }, (_, number) => ({ ...note, id: `${number}` }))
  const file = JSON.stringify([...notes.slice(1), { ...note, contentRich: DEEP_DOCUMENT }])
  const cutOffAt = async (table: string, count: number) => {
    const other = openTestDatabase()
    other.exec(`CREATE TEMP TRIGGER cut_off BEFORE INSERT ON main.${table}
      WHEN (SELECT count(*) FROM ${table}) = ${count} BEGIN SELECT RAISE(ABORT, 'cut off'); END`)
    await expect(importText(other, file)).rejects.toThrow('cut off')
    other.exec('DROP TRIGGER cut_off')
    migrateDatabase(other)
    const { waiting, found } = other
      .prepare<[], { waiting: number; found: number }>(`
        SELECT (SELECT count(*) FROM notes_to_import) AS waiting, count(*) AS found FROM notes_fts('可以返还')`)
      .get() ?? { waiting: -1, found: -1 }
    return [listAllNotes(other).length, found, waiting]
  }
  expect(await cutOffAt('notes_to_import', 60)).toEqual([0, 0, 0])
  expect(await cutOffAt('notes', 60)).toEqual([120, 120, 0])
})

test('the file of an earlier version is read, and what is no note is counted', async () => {
  const file = JSON.stringify([
    { content: '正文', tags: ['a', 1], articleIds: ['law-0001', 'gone'] },
    { content: ' ' },
    1,
  ])
  expect(await importText(db, file)).toEqual({ importedCount: 1, skippedCount: 2, replacedCount: 0 })
  expect(listAllNotes(db)).toMatchObject([{ content: '正文', tags: ['a'], linkedArticleIds: ['law-0001'] }])
})

test.each([
  { payload: '{"notes":', message: '笔记 JSON 格式无效' },
  { payload: '{"kind":"kestrane-law"}', message: '这是Kestrane的法规文件，请到法律库页导入' },
  { payload: '{}', message: '这不是Kestrane导出的笔记文件' },
])('$payload is refused', async ({ payload, message }) => {
  await expect(importText(db, payload)).rejects.toThrow(message)
})

test('a file that is gone is called that', async () => {
  await expect(importNotes(db, '/gone/notes.json')).rejects.toThrow('这个文件读不出来')
})

test('a note as Markdown names its articles, its passage and its cases', () => {
  const write = (id: string) => getNotesExportData(db, [id]).map(exportNoteMarkdown).join('')
  const bare = createNote(db, { title: '', content: '甲\n\n\n乙', tags: [], articleIds: [] })
  expect(write(bare.id)).toBe('更新时间：2026-01-01T00:00:00.000Z\n\n## 笔记\n\n甲\n\n\n乙\n')
  const full = createNote(db, { ...note, anchorText: '押金' })
  createCaseReference(db, {
    noteId: full.id,
    title: '押金返还案',
    caseNumber: '（2025）演01民终1号',
    court: '某法院',
    quote: '应当返还',
    tags: [],
  })
  expect(write(full.id)).toBe(`# 押金

标签：#合同 #租赁
更新时间：2026-01-01T00:00:00.000Z

## 关联法条
- 第一条 (第一章 总则)
- 第二条 (第一章 总则)

## 针对片段
> 押金

## 笔记

可以**返还**。

## 关联案例

### 押金返还案｜（2025）演01民终1号
某法院
> 应当返还
`)
})

test('notes are saved under a name that says what they are', async () => {
  const save = vi.mocked(dialog.showSaveDialog)
  const file = path.join(folder, 'a.md')
  save.mockResolvedValue({ canceled: false, filePath: file })
  db = useTestDatabase(path.join(folder, 'kestrane.db'))
  const ids = ['押金', ''].map((title) => createNote(db, { ...note, title, articleIds: [] }).id)
  expect(await exportNotesDocument([], 'markdown')).toEqual({ status: 'failed', message: '没有可导出的笔记' })
  for (const chosen of [ids.slice(0, 1), ids.slice(1), ids]) {
    expect(await exportNotesDocument(chosen, 'markdown')).toEqual({ status: 'success', path: file })
  }
  expect(save.mock.calls.map(([options]) => (options as { defaultPath: string }).defaultPath)).toEqual([
    '押金.md',
    '未命名笔记.md',
    'Kestrane笔记-2026-01-01.md',
  ])
  expect(fs.readFileSync(file, 'utf8').split('\n\n---\n\n')).toHaveLength(2)
  await expect(exportNotesDocument(['gone'], 'markdown')).rejects.toThrow('Note not found: gone')
  expect(await exportNotesJsonFile()).toMatchObject({ message: expect.not.stringContaining('不在文件里') })
  const taken = db.prepare(`INSERT INTO note_attachments (id, note_id, mime, width, height, byte_size, data, created_at)
    SELECT 'taken-out', id, 'image/png', 1, 1, 0, '', '' FROM notes LIMIT 1`)
  taken.run()
  expect(await exportNotesJsonFile()).toMatchObject({ message: expect.not.stringContaining('张图片') })
  createCaseReference(db, { noteId: listAllNotes(db)[0]?.id ?? '', title: '押金返还案', tags: [] })
  expect(await exportNotesJsonFile()).toMatchObject({
    path: file,
    message: expect.stringContaining('1 条案例引用不在文件里'),
  })
  expect(JSON.parse(fs.readFileSync(file, 'utf8')).notes).toHaveLength(2)
})

test('documents become drafts, and one that cannot be read holds up no other', async () => {
  const files = ['开庭记录.txt', '空.txt', '照片.png'].map((name) => path.join(folder, name))
  for (const [index, text] of ['质证意见\n>500万元的由中院管辖\n# 1号楼\n', '', 'x'].entries())
    fs.writeFileSync(files[index] ?? '', text)
  const task = { push: vi.fn(), signal: new AbortController().signal } as unknown as Task
  const result = await importNoteDocuments(task, files)
  expect(result).toEqual({
    status: 'ok',
    drafts: [expect.objectContaining({ fileName: '开庭记录.txt', title: '质证意见' })],
    failures: [
      { fileName: '空.txt', message: expect.stringContaining('是空的') },
      { fileName: '照片.png', message: expect.stringContaining('不支持的文件格式') },
    ],
  })
  const [draft] = result.status === 'ok' ? result.drafts : []
  const imported = createNote(db, { title: '', content: '', ...draft, tags: [], articleIds: [] })
  expect(stripMarkdown(imported.content)).toBe('>500万元的由中院管辖\n# 1号楼')

  vi.mocked(dialog.showOpenDialog).mockResolvedValue({ canceled: true, filePaths: [] })
  expect(await importNoteDocuments(task)).toEqual({ status: 'canceled' })
})
