// The requests whose handlers do more than call the service: images come in while a note is written, and belong to it
// from its save on.

import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { createCanvas } from '@napi-rs/canvas'
import type { Database } from 'better-sqlite3'
import { dialog } from 'electron'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { NoteAttachment } from '../../shared/notes/notes'
import { measureCpu } from '../base/testCpu'
import { useTestDatabase } from '../database/testDatabase'
import { extractAttachmentIds, readAttachment } from './attachments'
import { noteHandlers } from './handlers'

vi.mock('electron', () => ({ dialog: { showOpenDialog: vi.fn() } }))

let db: Database
let folder: string

beforeEach(() => {
  db = useTestDatabase()
  folder = fs.mkdtempSync(path.join(os.tmpdir(), 'kestrane-images-'))
  for (const name of ['a.png', 'b.png']) fs.writeFileSync(path.join(folder, name), createCanvas(3, 2).encodeSync('png'))
  fs.writeFileSync(path.join(folder, 'damaged.jpg'), 'text')
})

afterEach(() => {
  vi.useRealTimers()
  fs.rmSync(folder, { recursive: true })
})

async function dropImages(...names: string[]): Promise<NoteAttachment[]> {
  const result = await noteHandlers.importNoteImages(names.map((name) => path.join(folder, name)))
  return result.status === 'ok' ? result.attachments : []
}

function readOwners(): Record<string, string | null> {
  const rows = db.prepare<[], [string, string | null]>('SELECT id, note_id FROM note_attachments').raw().all()
  return Object.fromEntries(rows)
}

test('a damaged file among dropped images holds up no other', async () => {
  const files = ['a.png', 'damaged.jpg', 'gone.png', 'b.png'].map((name) => path.join(folder, name))
  const result = await noteHandlers.importNoteImages(['', ...files])
  const image = { id: expect.any(String), mime: 'image/png', width: 3, height: 2, byteSize: expect.any(Number) }
  expect(result).toEqual({
    status: 'ok',
    attachments: [image, image],
    failures: [
      { fileName: 'damaged.jpg', message: '读不出这张图片，其他附件不受影响。换一张 PNG 或 JPG 再试。' },
      { fileName: 'gone.png', message: expect.stringContaining('不在原来的位置') },
    ],
  })
  expect(Object.values(readOwners())).toEqual([null, null])
})

test('without dropped files the user is asked, and may choose none', async () => {
  vi.mocked(dialog.showOpenDialog).mockResolvedValueOnce({ canceled: true, filePaths: [] })
  expect(await noteHandlers.importNoteImages()).toEqual({ status: 'canceled' })
  vi.mocked(dialog.showOpenDialog).mockResolvedValueOnce({ canceled: false, filePaths: [path.join(folder, 'a.png')] })
  expect(await noteHandlers.importNoteImages([''])).toMatchObject({ status: 'ok', attachments: [{ width: 3 }] })
})

test('a saved note claims the images that it shows, once and wherever they stand', async () => {
  const [first, second] = await dropImages('a.png', 'b.png')
  const [a, b] = [first?.id ?? '', second?.id ?? '']
  const input = { title: '', tags: [], articleIds: [] }
  const created = noteHandlers.createNote({
    ...input,
    content: `见![图](kestrane-att://${a})\n![](kestrane-att://${a})`,
  })
  expect(readOwners()).toEqual({ [a]: created.id, [b]: null })
  const other = noteHandlers.createNote({ ...input, content: '' })
  noteHandlers.updateNote(other.id, { ...input, content: `![](kestrane-att://${b} =320x)\n![](kestrane-att://gone)` })
  expect(readOwners()).toEqual({ [a]: created.id, [b]: other.id })

  noteHandlers.deleteNote(created.id)
  noteHandlers.permanentlyDeleteNotes([created.id])
  expect(readAttachment(db, a)).toBeNull()
  expect(readAttachment(db, b)).toMatchObject({ mime: 'image/png', width: 3, height: 2, data: expect.any(Buffer) })
})

test('a long text of images that are never closed is searched at once', () => {
  const text = `${'!['.repeat(100_000)}图](kestrane-att://a)`
  expect(measureCpu(() => expect(extractAttachmentIds(text)).toEqual(['a']))).toBeLessThan(5000)
})
