import type { Database } from 'better-sqlite3'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { NoteInput } from '../../shared/notes/notes'
import { openTestDatabase } from '../database/testDatabase'
import { makeTestLaw, storeTestLaw } from '../library/testLaw'
import { createCaseReference } from './caseReferences'
import { getNote } from './noteRows'
import {
  applySyncedNote,
  createNote,
  createNoteOnce,
  deleteNote,
  editNote,
  findNotesWithText,
  listAllNotes,
  listDeletedNotes,
  listNewestNotes,
  listNoteBeginnings,
  notesForArticle,
  permanentlyDeleteNotes,
  restoreNote,
  toggleNoteStar,
  updateNote,
} from './notes'

let db: Database

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2026-01-01T00:00:00.000Z') })
  db = openTestDatabase()
  storeTestLaw(db, makeTestLaw('law', '租赁条例', [1, 2]))
})

afterEach(() => {
  vi.useRealTimers()
})

/** Each note is a second younger than the one before. */
function addNote(input: Partial<NoteInput> = {}): string {
  vi.advanceTimersByTime(1000)
  return createNote(db, { title: '', content: '', tags: [], articleIds: [], ...input }).id
}

/** The ids of the notes and case references that a search for the text finds. */
function find(text: string): unknown[] {
  const search = (table: string) => db.prepare(`SELECT note_id FROM ${table} WHERE ${table} MATCH ?`).pluck().all(text)
  return [...search('notes_fts'), ...search('case_references_fts')]
}

/** All that is stored of the notes, to compare before and after a write that fails. */
function readTables(): unknown[] {
  const tables = [
    'notes',
    'tags',
    'note_tags',
    'note_article_links',
    'notes_fts',
    'case_references_fts',
    'folder_items',
  ]
  return tables.map((table) => db.prepare(`SELECT * FROM ${table}`).all())
}

test('a note is stored clean and comes back whole', () => {
  const note = createNote(db, {
    title: ' 押金 ',
    content: ' **可退** \n',
    contentRich: '{"type":"doc"}',
    anchorText: ' 第一 \n 条 ',
    anchorStartOffset: 3,
    isStarred: true,
    tags: [' 合同 ', '', '合同', '乙'],
    articleIds: ['law-0002', '', 'law-0001', 'law-0002'],
  })
  expect(note).toEqual({
    id: expect.stringMatching(/^[0-9a-f-]{36}$/),
    title: '押金',
    content: '**可退**',
    contentRich: '{"type":"doc"}',
    anchorText: '第一 条',
    anchorStartOffset: 3,
    isStarred: true,
    isDeleted: false,
    tags: ['乙', '合同'],
    linkedArticleIds: ['law-0001', 'law-0002'],
    archivedLinks: [],
    createdAt: '2026-01-01T00:00:00.000Z',
    updatedAt: '2026-01-01T00:00:00.000Z',
  })
})

test('what the program has made becomes one note, until that is thrown away or changed', () => {
  const result = { title: '摘要 ', content: '要点', tags: [], articleIds: [] }
  const note = createNoteOnce(db, result)
  expect(createNoteOnce(db, result)).toBeNull()
  expect(createNoteOnce(db, { ...result, content: '别的要点' })).not.toBeNull()
  deleteNote(db, note?.id ?? '')
  expect(createNoteOnce(db, result)).not.toBeNull()
})

test('an update replaces all that the user edits, and keeps what the note has from elsewhere', () => {
  const id = addNote({
    title: '旧标题',
    content: '旧正文',
    isStarred: true,
    tags: ['旧标签'],
    articleIds: ['law-0001'],
  })
  const archived = [{ lawTitle: '旧法', displayNumber: '第一条' }]
  db.prepare('UPDATE notes SET archived_links_json = ?').run(JSON.stringify([...archived, { lawTitle: '旧法' }, null]))
  vi.advanceTimersByTime(1000)

  const note = updateNote(db, id, { title: '新标题', content: '新正文', tags: ['新标签'], articleIds: ['law-0002'] })

  expect(note).toMatchObject({ title: '新标题', content: '新正文', isStarred: false, archivedLinks: archived })
  expect(note).toMatchObject({ tags: ['新标签'], linkedArticleIds: ['law-0002'] })
  expect(note.updatedAt > note.createdAt).toBe(true)
  expect([find('旧标题'), find('旧正文'), find('旧标签')]).toEqual([[], [], []])
  expect([find('新标题'), find('新正文'), find('新标签')]).toEqual([[id], [id], [id]])
})

test('a write that fails changes nothing', () => {
  const id = addNote({ title: '标题', tags: ['标签'], articleIds: ['law-0001'] })
  const before = readTables()
  const input = { title: '新标题', content: '', tags: ['新'], articleIds: [] }
  const failures = [
    () => createNote(db, { ...input, articleIds: ['law-0001', 'law-0009'] }),
    () => updateNote(db, id, { ...input, articleIds: ['law-0009'] }),
    () => updateNote(db, id, { ...input, tags: undefined as unknown as string[] }),
    () => updateNote(db, 'unknown', { ...input, tags: [] }),
    () => restoreNote(db, 'unknown'),
    () => toggleNoteStar(db, 'unknown'),
  ]
  for (const fail of failures) expect(fail).toThrow()
  expect(() => getNote(db, 'unknown')).toThrow('Note not found: unknown')
  expect(readTables()).toEqual(before)
})

test('search finds the passage and the text of the document, never its markup', () => {
  const document = JSON.stringify({
    type: 'doc',
    content: [
      { type: 'paragraph', content: [{ type: 'text', text: '文档正文' }] },
      { type: 'imageResize', attrs: { src: 'kestrane-att://abcdef', alt: '收据照片' } },
    ],
  })
  const content = '**要点在此**\n![微信截图](kestrane-att://abcdef)'
  const rich = addNote({ anchorText: '违约责任', content, contentRich: document })
  const plain = addNote({ content, contentRich: '{"type":' })
  expect([find('违约责任'), find('文档正文'), find('收据照片')]).toEqual([[rich], [rich], [rich]])
  expect([find('要点在此'), find('微信截图')]).toEqual([[plain], [plain]])
  expect([find('abcdef'), find('"**要点"')]).toEqual([[], []])
})

test('the trash takes a note and its cases out of search and lists, and gives all of it back', () => {
  const id = addNote({ title: '押金纠纷', tags: ['合同'], articleIds: ['law-0001'] })
  createCaseReference(db, { noteId: id, title: '押金返还案', tags: [] })
  const note = getNote(db, id)
  vi.advanceTimersByTime(1000)

  deleteNote(db, id)
  expect([find('押金纠'), find('押金返'), listAllNotes(db), notesForArticle(db, 'law-0001')]).toEqual([[], [], [], []])
  expect(listDeletedNotes(db)).toMatchObject([
    { title: note.title, tags: note.tags, isDeleted: true, updatedAt: '2026-01-01T00:00:02.000Z' },
  ])
  updateNote(db, id, { ...note, title: '押金纠葛', articleIds: note.linkedArticleIds })
  expect(find('押金纠')).toEqual([])

  restoreNote(db, id)
  restoreNote(db, id)
  expect([find('押金纠'), find('押金返')]).toEqual([[id], [id]])
  expect(listAllNotes(db)).toMatchObject([{ title: '押金纠葛', tags: ['合同'], linkedArticleIds: ['law-0001'] }])
  deleteNote(db, 'unknown')
})

test('a failure on the way to the trash or back leaves the note where it was', () => {
  const id = addNote({ title: '押金纠纷' })
  createCaseReference(db, { noteId: id, title: '押金返还案', tags: [] })
  for (const move of [deleteNote, restoreNote]) {
    const before = readTables()
    db.exec('ALTER TABLE case_references_fts RENAME TO hidden_fts')
    expect(() => move(db, id)).toThrow('case_references_fts')
    db.exec('ALTER TABLE hidden_fts RENAME TO case_references_fts')
    expect(readTables()).toEqual(before)
    if (move === deleteNote) deleteNote(db, id)
  }
})

test('a note deleted for good is gone from search, cases and folders', () => {
  const id = addNote({ title: '押金纠纷', tags: ['合同'], articleIds: ['law-0001'] })
  const kept = addNote({ title: '押金纠葛', tags: ['合同'] })
  createCaseReference(db, { noteId: id, title: '押金返还案', tags: [] })
  db.exec(`
    INSERT INTO folders (id, name, created_at, updated_at) VALUES ('folder', '', '', '');
    INSERT INTO folder_items VALUES ('folder', 'note', '${id}', ''), ('folder', 'note', '${kept}', '')`)
  deleteNote(db, id)
  expect(permanentlyDeleteNotes(db, [id, 'unknown', kept])).toBe(1)
  expect([find('押金纠'), find('押金返')]).toEqual([[kept], []])
  expect(db.prepare('SELECT target_id FROM folder_items').pluck().all()).toEqual([kept])
  expect(db.prepare('SELECT COUNT(*) FROM case_references').pluck().get()).toBe(0)
  expect(listAllNotes(db)).toMatchObject([{ id: kept, tags: ['合同'] }])
})

test('images go with their note only when no other note shows them', () => {
  const show = (...images: string[]) => images.map((image) => `![](kestrane-att://${image})`).join('\n')
  const deleted = addNote({ content: show('alone', 'live', 'trashed', 'document') })
  const inDocument = addNote({ contentRich: '{"type":"imageResize","attrs":{"src":"kestrane-att://document"}}' })
  const live = addNote({ content: show('live') })
  const trashed = addNote({ content: show('live', 'trashed') })
  deleteNote(db, trashed)
  const insert = db.prepare("INSERT INTO note_attachments VALUES (?, ?, 'image/png', 1, 1, 0, x'', '')")
  for (const image of ['alone', 'live', 'trashed', 'document']) insert.run(image, deleted)
  insert.run('draft', null)

  deleteNote(db, deleted)
  permanentlyDeleteNotes(db, [deleted])

  const owners = db.prepare('SELECT id, note_id FROM note_attachments').raw().all()
  expect(Object.fromEntries(owners as [string, string][])).toEqual({
    live,
    trashed,
    document: inDocument,
    draft: null,
  })
})

test('starred notes come first, then the ones changed last; a star is a change', () => {
  const [first, second, third] = [addNote(), addNote(), addNote()]
  const ids = () => listAllNotes(db).map((note) => note.id)
  expect(ids()).toEqual([third, second, first])
  vi.advanceTimersByTime(1000)
  expect(toggleNoteStar(db, first)).toBe(true)
  expect(ids()).toEqual([first, third, second])
  vi.advanceTimersByTime(1000)
  expect(toggleNoteStar(db, first)).toBe(false)
  expect(ids()).toEqual([first, third, second])
})

test('the notes of an article follow its text', () => {
  const offsets = [30, 5, null, 5, 2.5, -1]
  const ids = offsets.map((anchorStartOffset) => addNote({ anchorStartOffset, articleIds: ['law-0001'] }))
  addNote({ articleIds: ['law-0002'] })
  const order = notesForArticle(db, 'law-0001').map((note) => ids.indexOf(note.id))
  expect(order).toEqual([1, 3, 0, 2, 4, 5])
})

test('a synced copy changes only the text of a note that is there', () => {
  const id = addNote({
    title: '旧标题',
    contentRich: '{"type":"doc"}',
    anchorText: '违约责任',
    isStarred: true,
    tags: ['合同法'],
    articleIds: ['law-0001'],
  })
  const synced = { id, title: ' 新标题 ', content: ' 新正文\n', updatedAt: '2026-02-02T00:00:00.000Z' }
  const before = getNote(db, id)
  applySyncedNote(db, synced)
  expect(getNote(db, id)).toEqual({ ...before, ...synced, title: '新标题', contentRich: null })
  expect([find('旧标题'), find('新正文'), find('违约责任'), find('合同法')]).toEqual([[], [id], [id], [id]])

  deleteNote(db, id)
  applySyncedNote(db, synced)
  expect([find('新正文'), getNote(db, id).isDeleted]).toEqual([[], true])

  applySyncedNote(db, { ...synced, id: 'new' })
  expect(getNote(db, 'new')).toMatchObject({
    createdAt: synced.updatedAt,
    isStarred: false,
    isDeleted: false,
    tags: [],
  })
})

test('a text that came while the note was being written on becomes a note beside it', () => {
  const id = addNote({ title: '旧', content: '第一页', tags: ['合同'], articleIds: ['law-0001'] })
  const opened = getNote(db, id).updatedAt
  const save = (content: string, basedOn: string) => {
    vi.advanceTimersByTime(1000)
    return editNote(db, id, { title: '旧', content, tags: [], articleIds: [] }, basedOn)
  }
  const others = () => listAllNotes(db).filter((note) => note.id !== id)
  const other = save('第一页\n第二页', opened)
  expect(others()).toEqual([])
  expect(save('第一页！', opened).otherVersion).toBe('旧（另一个版本）')
  expect(others()).toMatchObject([{ title: '旧（另一个版本）', content: '第一页\n第二页' }])
  // What stands whole in the new text needs no note of its own.
  expect(save('第一页！！', other.updatedAt).otherVersion).toBeUndefined()
  // From a computer whose clock is behind.
  const { updatedAt } = getNote(db, id)
  applySyncedNote(db, { id, title: '旧', content: '第三页', updatedAt: '2020-01-01T00:00:00.000Z' })
  save('第一页？', updatedAt)
  expect(others().map(({ content }) => content)).toContain('第三页')
})

test('of two days that were written for one hearing neither is lost, and no third one is made', () => {
  const { id, updatedAt, title, tags, contentRich } = getNote(db, addNote({ title: '3月15日开庭' }))
  const base = { title, tags, contentRich: contentRich ?? '' }
  const rename = (changed: string) => {
    vi.advanceTimersByTime(1000)
    editNote(db, id, { ...base, title: changed, content: '', articleIds: [] }, updatedAt, base)
  }
  rename('4月15日开庭')
  rename('3月18日开庭')
  expect(listAllNotes(db).map((note) => note.title)).toEqual(['4月15日开庭（另一个版本）', '3月18日开庭'])
})

test('the list of all notes holds how they begin, and any word of theirs finds them', async () => {
  const long = addNote({ title: '利息', content: `${'甲'.repeat(500)}按 LPR 加计`, tags: ['借款', '期限'] })
  const other = addNote({ title: 'Ⅲ号案', content: '乙' })
  deleteNote(db, addNote({ content: 'lpr' }))
  expect(
    listNewestNotes(db)
      .map(({ id }) => id)
      .sort(),
  ).toEqual([long, other].sort())
  const texts = (await listNoteBeginnings(db)).map(({ id, content }) => [id, content.length])
  expect(Object.fromEntries(texts)).toEqual({ [long]: 120, [other]: 1 })
  expect([' lpr ', 'ⅲ号', '款 期', '丙'].map((text) => findNotesWithText(db, text))).toEqual([
    [long],
    [other],
    [long],
    [],
  ])
  // As it is read, not as it is stored.
  const bold = addNote({ content: '应当**返还**押金，见（2023）京01民终1号', tags: ['租赁'] })
  for (const text of ['返还押金', '押金 返还', '#租赁', '(2023)京01民终1号'])
    expect(findNotesWithText(db, text)).toEqual([bold])
  expect(findNotesWithText(db, '**')).toEqual([])
})

test('an edit of the text leaves alone what the page may know too late, and brings back a deleted note', () => {
  const anchor = { anchorText: '违约责任', anchorStartOffset: 4 }
  const id = addNote({ content: '过高', ...anchor, articleIds: ['law-0001'] })
  const { updatedAt } = getNote(db, id)
  toggleNoteStar(db, id)
  const text = { title: '违约金', content: '过高的举证', tags: ['合同'], articleIds: ['gone', 'law-0002'] }
  const edited = editNote(db, id, text, updatedAt)
  expect(edited).toMatchObject({ ...anchor, content: '过高的举证', isStarred: true, linkedArticleIds: ['law-0001'] })

  deleteNote(db, id)
  const { updatedAt: restoredAt } = editNote(db, id, { ...text, content: '过高的举证责' }, edited.updatedAt)
  expect(permanentlyDeleteNotes(db, [id])).toBe(0)
  deleteNote(db, id)
  expect(permanentlyDeleteNotes(db, [id])).toBe(1)
  editNote(db, id, { ...text, content: '过高的举证责任' }, restoredAt)
  expect(listAllNotes(db)).toMatchObject([{ id, content: '过高的举证责任', linkedArticleIds: ['law-0002'] }])
  expect(find('举证责任')).toEqual([id])
})
