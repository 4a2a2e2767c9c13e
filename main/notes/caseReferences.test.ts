import type { Database } from 'better-sqlite3'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { openTestDatabase } from '../database/testDatabase'
import {
  caseReferencesForNote,
  createCaseReference,
  deleteCaseReference,
  getCaseReference,
  updateCaseReference,
} from './caseReferences'
import { createNote, deleteNote, restoreNote } from './notes'

let db: Database
let noteId: string

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2026-01-01T00:00:00.000Z') })
  db = openTestDatabase()
  noteId = addNote()
})

afterEach(() => {
  vi.useRealTimers()
})

function addNote(): string {
  return createNote(db, { title: '', content: '', tags: [], articleIds: [] }).id
}

function readIndex(): unknown[] {
  return db.prepare('SELECT * FROM case_references_fts').raw().all()
}

test('a case is stored clean and indexed with what was written about it', () => {
  const input = {
    noteId,
    title: ' 押金案 ',
    source: ' 公报 ',
    quote: '引文',
    summary: '要旨',
    tags: [' 押金 ', '押金', '租赁'],
  }
  const created = createCaseReference(db, input)
  expect(created).toEqual({
    id: created.id,
    noteId,
    title: '押金案',
    court: '',
    caseNumber: '',
    judgmentDate: '',
    source: '公报',
    url: '',
    summary: '要旨',
    relevance: '',
    quote: '引文',
    tags: ['押金', '租赁'],
    createdAt: '2026-01-01T00:00:00.000Z',
    updatedAt: '2026-01-01T00:00:00.000Z',
  })
  expect(readIndex()).toEqual([[created.id, noteId, '押金案', '', '', '公报\n要旨\n引文', '押金 租赁']])
  db.prepare("UPDATE case_references SET tags_json = '[\"押金'").run()
  expect(getCaseReference(db, created.id).tags).toEqual([])
})

test('a case moves to another note with its full-text row, and loses it in the trash', () => {
  const trashed = addNote()
  deleteNote(db, trashed)
  const { id } = createCaseReference(db, { noteId: trashed, title: '旧名', tags: [] })
  expect(readIndex()).toEqual([])
  updateCaseReference(db, id, { noteId, title: '新名', tags: [] })
  expect(readIndex()).toEqual([[id, noteId, '新名', '', '', '', '']])
  updateCaseReference(db, id, { noteId: trashed, title: '新名', tags: [] })
  expect([readIndex(), caseReferencesForNote(db, noteId)]).toEqual([[], []])
  restoreNote(db, trashed)
  expect(readIndex()).toHaveLength(1)
  deleteCaseReference(db, id)
  expect([readIndex(), caseReferencesForNote(db, trashed)]).toEqual([[], []])
})

test('the case changed last comes first', () => {
  const ids = ['甲', '乙', '丙'].map((title) => {
    vi.advanceTimersByTime(1000)
    return createCaseReference(db, { noteId, title, tags: [] }).id
  })
  updateCaseReference(db, ids[0] ?? '', { noteId, title: '甲', tags: [] })
  expect(caseReferencesForNote(db, noteId).map((caseReference) => caseReference.title)).toEqual(['丙', '甲', '乙'])
})

test('a case without a title, a note or a list of tags is refused and not stored', () => {
  const failures = [
    { input: { noteId, title: ' ', tags: [] }, message: 'Case title is required' },
    { input: { noteId: 'unknown', title: '案', tags: [] }, message: 'FOREIGN KEY' },
    { input: { noteId, title: '案' } as never, message: undefined },
  ]
  for (const { input, message } of failures) expect(() => createCaseReference(db, input)).toThrow(message)
  expect(() => updateCaseReference(db, 'unknown', { noteId, title: '案', tags: [] })).toThrow(
    'Case reference not found: unknown',
  )
  expect([readIndex(), caseReferencesForNote(db, noteId)]).toEqual([[], []])
})
