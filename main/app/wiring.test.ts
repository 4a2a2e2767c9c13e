// What a restored library needs before the user sees it, with all areas connected as at a start.

import path from 'node:path'
import { app } from 'electron'
import { expect, test, vi } from 'vitest'
import { restoreFrom } from '../backup/restoreDatabase'
import { copyLibrary } from '../backup/snapshots'
import { closeDatabase, getDatabase } from '../base/database'
import { makeTestFolder } from '../base/testFolder'
import { upcomingDeadlines } from '../folders/dueDates'
import { addFolderAnchor } from '../folders/events'
import { createFolder } from '../folders/folders'
import { prepareAreas } from './wiring'

test('the deadlines of a backup that an earlier version has made end on the days that are right now', async () => {
  const folder = makeTestFolder()
  app.setPath('userData', folder)
  vi.stubEnv('KESTRANE_DB_PATH', path.join(folder, 'kestrane.db'))
  prepareAreas()
  const { id } = createFolder(getDatabase(), { name: '青屿建材诉临川置业' })
  addFolderAnchor(getDatabase(), id, { anchorType: 'judgment_served', date: '2025-03-03' })
  const dates = () => upcomingDeadlines(getDatabase()).map(({ date }) => date)
  const right = dates()
  getDatabase().exec("UPDATE folder_events SET date = '2025-03-20' WHERE kind = 'deadline'")
  const backup = path.join(folder, 'backup.db')
  await copyLibrary(backup)
  expect(await restoreFrom(backup)).toMatchObject({ status: 'success' })
  expect(dates()).toEqual(right)
  closeDatabase()
})
