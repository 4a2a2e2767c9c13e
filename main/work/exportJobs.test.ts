import path from 'node:path'
import BetterSqlite3 from 'better-sqlite3'
import { unzipSync } from 'fflate'
import { expect, test } from 'vitest'
import { runJob } from '../base/runJob'
import { makeTestFolder } from '../base/testFolder'
import { migrateDatabase } from '../database/migrate'
import { exportedFolder, makeNoteItem, png } from '../documents/testExports'

test('documents hold the images that the database has', async () => {
  const databasePath = path.join(makeTestFolder(), 'kestrane.db')
  const db = new BetterSqlite3(databasePath)
  migrateDatabase(db)
  db.prepare(`
    INSERT INTO note_attachments (id, mime, width, height, byte_size, data, created_at)
    VALUES ('a1', 'image/png', 1, 1, 0, ?, '')`).run(png)
  db.close()

  const notes = [makeNoteItem({ content: '![收据](kestrane-att://a1)' })]
  const folder = { ...exportedFolder, notes }
  const files = [
    await runJob('notesToDocx', { data: notes, databasePath }),
    await runJob('folderToDocx', { data: folder, databasePath }),
  ]
  for (const file of files) {
    const [image] = Object.entries(unzipSync(file)).filter(([name]) => name.startsWith('word/media/'))
    expect(image?.[1]).toEqual(new Uint8Array(png))
  }
  const address = `data:image/png;base64,${png.toString('base64')}`
  expect(await runJob('notesToHtml', { data: notes, databasePath })).toContain(address)
  expect(await runJob('folderToHtml', { data: folder, databasePath })).toContain(address)
})
