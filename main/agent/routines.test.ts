// The weekly notice and the notice of new files: when they come, and what they say.

import type { Database } from 'better-sqlite3'
import { beforeEach, expect, test, vi } from 'vitest'
import { openTestDatabase } from '../database/testDatabase'
import { addFolderAnchor } from '../folders/events'
import { createFolder } from '../folders/folders'
import { buildWeeklyHandlers } from './routineHost'
import {
  isWeeklyDue,
  listRoutines,
  type RoutineHandlers,
  recordRoutineTriggered,
  seedRoutines,
  setRoutineEnabled,
  tickRoutines,
} from './routines'

let db: Database
beforeEach(() => {
  db = openTestDatabase()
  seedRoutines(db)
})

const monday = { kind: 'weekly', weekday: 1, hour: 9, minute: 0 } as const
const lastWeek = new Date('2026-11-02T09:00').toISOString()
const dueCases = [
  { why: 'before nine on Monday', now: '2026-11-09T08:59', last: lastWeek, due: false },
  { why: 'at nine', now: '2026-11-09T09:00', last: lastWeek, due: true },
  { why: 'once a week', now: '2026-11-09T09:15', last: new Date('2026-11-09T09:00').toISOString(), due: false },
  { why: 'caught up on Thursday', now: '2026-11-12T10:00', last: lastWeek, due: true },
  { why: 'caught up on Sunday', now: '2026-11-15T23:00', last: lastWeek, due: true },
  { why: 'never run before', now: '2026-11-10T10:00', last: null, due: true },
  { why: 'no readable moment', now: '2026-11-10T10:00', last: 'gestern', due: true },
  { why: 'the clock was wrong', now: '2026-11-10T10:00', last: '2031-01-01T00:00:00.000Z', due: true },
]
for (const { why, now, last, due } of dueCases) {
  test(`the weekly notice is ${due ? '' : 'not '}due: ${why}`, () => {
    expect(isWeeklyDue(monday, new Date(now), last)).toBe(due)
  })
}

test('a routine switched off stays off, and an older table gets what it lacks', () => {
  expect(setRoutineEnabled(db, 'weekly-docket', false)).toMatchObject({ enabled: false })
  expect(setRoutineEnabled(db, 'unknown', false)).toBeNull()
  db.exec('ALTER TABLE routines DROP COLUMN last_notification_key')
  seedRoutines(db)
  expect(listRoutines(db)).toMatchObject([
    { id: 'watch-new-files', enabled: true, lastStatus: 'idle' },
    { id: 'weekly-docket', enabled: false },
  ])
})

test('new files are told once, until nothing was new in between', () => {
  let files = 'a'
  const notify = vi.fn(() => true)
  const handlers: RoutineHandlers = {
    weeklyDocket: () => ({ notification: '', handBack: false }),
    watchNewFiles: () => ({ notification: files && '有新文件', handBack: files !== '', notificationKey: files }),
  }
  const tick = (next: string) => {
    files = next
    tickRoutines({ database: db, handlers, notify })
    return notify.mock.calls.length
  }
  expect([tick('a'), tick('a'), tick('ab'), tick(''), tick('ab')]).toEqual([1, 1, 2, 2, 3])
  notify.mockReturnValue(false)
  // What the system didn't show is offered again.
  expect([tick('abc'), tick('abc')]).toEqual([4, 5])
  expect(listRoutines(db)[0]).toMatchObject({ lastStatus: 'handed_back', lastMessage: '有新文件' })
})

test('a routine that fails says why, and the next one still runs', () => {
  const handlers: RoutineHandlers = {
    weeklyDocket: () => ({ notification: '', handBack: false }),
    watchNewFiles: () => {
      throw new Error('没读到')
    },
  }
  expect(tickRoutines({ database: db, handlers, notify: () => true })).toEqual(['watch-new-files', 'weekly-docket'])
  expect(listRoutines(db)).toMatchObject([
    { lastStatus: 'error', lastMessage: '没读到' },
    { lastStatus: 'done', lastMessage: '' },
  ])
  recordRoutineTriggered(db, 'weekly-docket', new Date().toISOString())
  expect(tickRoutines({ database: db, handlers, notify: () => true })).toEqual(['watch-new-files'])
})

test('the weekly notice names this week, not the hearings that were held', () => {
  const now = new Date('2026-11-11T10:00')
  const folder = createFolder(db, { name: '张三诉李四' })
  const week = (isLocked = false) => buildWeeklyHandlers(db, isLocked, now).weeklyDocket().notification
  for (let day = 1; day <= 6; day++) {
    addFolderAnchor(db, folder.id, { anchorType: 'hearing', date: `2026-10-0${day}` })
  }
  expect(week()).toBe('')
  addFolderAnchor(db, folder.id, { anchorType: 'hearing', date: '2026-11-13' })
  // Its appeal ended two weeks ago.
  addFolderAnchor(db, folder.id, { anchorType: 'judgment_served', date: '2026-10-12' })
  expect(week()).toBe(
    '本周开庭与期限共 1 项，另有此前未完成事项 1 项：\n2026-11-13 张三诉李四·开庭\n2026-10-27 张三诉李四·民事一审判决上诉期（已过期 15 天）',
  )
  expect(week(true)).toBe('本周开庭与期限共 1 项，另有此前未完成事项 1 项。')
})

test('new files are counted by folder, the newest first, and quickly', () => {
  const insert = db.prepare(
    `INSERT INTO folder_files (id, folder_id, path, name, ext, byte_size, modified_at, is_new, indexed_at)
    VALUES (?, ?, ?, ?, 'pdf', 1, ?, 1, '')`,
  )
  const [first, second] = ['张三诉李四', '王五案'].map((name) => createFolder(db, { name }).id)
  insert.run('b', first, '/a/b.pdf', 'b.pdf', '2026-11-01')
  insert.run('a', first, '/a/a.pdf', 'a.pdf', '2026-11-09')
  insert.run('c', second, '/c/c.pdf', 'c.pdf', '2026-11-05')
  const look = (isLocked = false) => buildWeeklyHandlers(db, isLocked).watchNewFiles()
  expect(look()).toEqual({
    notification: '卷宗文件夹里有新文件：张三诉李四 2 个、王五案 1 个。打开案件夹看看要不要归档。',
    handBack: true,
    notificationKey: 'a|b|c',
  })
  expect(look(true).notification).toBe('卷宗文件夹里有新文件：3 个。打开案件夹看看要不要归档。')
  db.prepare('UPDATE folder_files SET is_new = 0').run()
  expect(look()).toEqual({ notification: '', handBack: false })
})
