// A lawyer's work through the pages' own object: found, written, filed, and still there after the program was killed.

import fs from 'node:fs'
import path from 'node:path'
import { createCanvas } from '@napi-rs/canvas'
import { expect } from 'vitest'
import type { Bridge } from '../shared/operations'
import { makeTemporaryFolder, startProgram, test } from './program'

declare const kestrane: Bridge

test('the first desk can be searched as a lawyer searches', async ({ program }) => {
  const titles = (query: string) =>
    program.ask(async (text) => (await kestrane.search({ query: text })).map(({ title }) => title), query)
  expect(await titles('住房租赁条例')).toContain('青梧省住房租赁条例（演示文本）')
  expect((await titles('第七条之一'))[0]).toContain('第七条之一')
  expect(await titles('押金')).not.toEqual([])
  expect(await titles('100%')).toEqual([])
  const cases = await program.ask(() => kestrane.listGuidingCases())
  const linked = await program.ask((id) => kestrane.getGuidingCase(id), cases[0]?.id ?? '')
  expect(linked?.links).not.toEqual([])
})

test('notes, pictures, deadlines and the calendar outlive a kill', async () => {
  const userDataDir = makeTemporaryFolder()
  const picture = path.join(userDataDir, '送达回证.jpg')
  fs.writeFileSync(picture, createCanvas(2000, 1000).toBuffer('image/jpeg'))

  const first = startProgram({ userDataDir })
  const written = await first.ask(async (picturePath) => {
    const imported = await kestrane.importNoteImages([picturePath])
    if (imported.status !== 'ok' || !imported.attachments[0]) throw new Error(JSON.stringify(imported))
    const image = imported.attachments[0]
    const content = `送达回证如下。\n![送达回证](kestrane-att://${image.id})`
    const note = await kestrane.createNote({ title: '一审判决送达', content, tags: ['送达'], articleIds: [] })
    const matter = await kestrane.createFolder({ name: '青屿建材诉临川置业' })
    await kestrane.addFolderItem(matter.id, 'note', note.id)
    const events = await kestrane.addFolderAnchor(matter.id, { anchorType: 'judgment_served', date: '2026-12-17' })
    return { image, noteId: note.id, folderId: matter.id, events }
  }, picture)
  expect(written.image).toMatchObject({ width: 1600, height: 800 })
  await first.kill()

  const second = startProgram({ userDataDir })
  const detail = await second.ask((id) => kestrane.getFolderDetail(id), written.folderId)
  expect(detail.notes.map(({ title }) => title)).toEqual(['一审判决送达'])
  expect(detail.events.map(({ date, title }) => `${date} ${title}`)).toEqual([
    '2026-12-17 判决书送达',
    '2027-01-01 民事一审判决上诉期',
  ])
  const shownWidth = await (await second.page()).evaluate(`new Promise((resolve) => {
    const image = new Image()
    image.onload = () => resolve(image.naturalWidth)
    image.onerror = () => resolve(0)
    image.src = 'kestrane-att://${written.image.id}'
  })`)
  expect(shownWidth).toBe(1600)

  const calendar = path.join(userDataDir, '期限.ics')
  second.answerSaveDialog(calendar)
  expect(await second.ask((id) => kestrane.exportFolderIcs(id), written.folderId)).toEqual({
    status: 'success',
    path: calendar,
  })
  expect(fs.readFileSync(calendar, 'utf8')).toContain('DTSTART;VALUE=DATE:20270101')
})
