import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import type { Database } from 'better-sqlite3'
import { Notification } from 'electron'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { addDays } from '../../shared/folders/deadlines'
import { pickUrgent } from '../../shared/folders/dueState'
import { isUsuallyOff } from '../../shared/folders/holidays'
import { pushEventToAll } from '../base/appWindows'
import { getPreferences, setPreferences } from '../base/preferences'
import { useTestDatabase } from '../database/testDatabase'
import { dueReminders, upcomingDeadlines } from './dueDates'
import { addFolderAnchor, updateFolderDeadline } from './events'
import { createFolder } from './folders'
import { mergeSentRecords, planReminders, startDeadlineReminders } from './reminders'

const HOUR_MS = 3_600_000

const shown = vi.hoisted(() => [] as string[])
const clicks = vi.hoisted(() => [] as (() => void)[])
const userData = vi.hoisted(() => ({ path: '' }))

vi.mock('../base/appWindows', () => ({ pushEventToAll: vi.fn() }))
vi.mock('electron', () => ({
  app: { getPath: () => userData.path },
  powerMonitor: { getSystemIdleTime: () => idleSeconds },
  Notification: class {
    static isSupported = vi.fn(() => true)
    constructor(readonly options: { title: string; body: string }) {}
    on(name: string, listener: () => void) {
      if (name === 'click') clicks.push(listener)
    }
    show() {
      shown.push(`${this.options.title} | ${this.options.body}`)
    }
  },
}))

let db: Database
let folderId: string
let isLocked = false
let idleSeconds = 0
const opened: string[] = []
const options = { isLocked: () => isLocked, openPage: (route: string) => void opened.push(route) }

beforeEach(() => {
  userData.path = fs.mkdtempSync(path.join(os.tmpdir(), 'kestrane-'))
  vi.useFakeTimers({ now: new Date(2027, 2, 9, 8) })
  vi.clearAllMocks()
  for (const list of [shown, clicks, opened]) list.length = 0
  idleSeconds = 0
  db = useTestDatabase()
  folderId = createFolder(db, { name: '王某诉鼎川' }).id
})
afterEach(() => {
  vi.useRealTimers()
  fs.rmSync(userData.path, { recursive: true, force: true })
})

test('a deadline is shown once on each of its days, restarts included, and every day once it is overdue', () => {
  const [, deadline] = addFolderAnchor(db, folderId, { anchorType: 'judgment_served', date: '2027-03-01' })
  startDeadlineReminders(options)
  vi.advanceTimersByTime(8000)
  const lawRef = '依据 中华人民共和国民事诉讼法第一百七十一条第1款'
  expect(shown).toEqual([`民事一审判决上诉期·还有 7 天 | 王某诉鼎川 · 2027-03-16 届满 · ${lawRef}`])
  expect(pushEventToAll).toHaveBeenCalledExactlyOnceWith('onDataChanged')

  vi.clearAllTimers()
  startDeadlineReminders(options)
  vi.advanceTimersByTime(9 * 24 * HOUR_MS)
  expect(shown.slice(1).map((text) => text.split(/[·|]/)[1]?.trim())).toEqual([
    '还有 3 天',
    '还有 1 天',
    '今天届满',
    '已过期 1 天',
    '已过期 2 天',
  ])

  updateFolderDeadline(db, folderId, deadline?.id ?? '', { status: 'done' })
  vi.advanceTimersByTime(24 * HOUR_MS)
  expect(shown).toHaveLength(6)
})

test('a sweep that midnight interrupts speaks of the old day, and the next one of the last day', () => {
  vi.setSystemTime(new Date(2027, 2, 15, 23, 59, 50))
  addFolderAnchor(db, folderId, { anchorType: 'judgment_served', date: '2027-03-01' })
  const prepare = db.prepare.bind(db)
  vi.spyOn(db, 'prepare').mockImplementation((sql) => {
    // The look for what is due.
    if (sql.includes('@horizon')) vi.setSystemTime(new Date(2027, 2, 16, 0, 10))
    return prepare(sql) as never
  })
  startDeadlineReminders(options)
  vi.advanceTimersByTime(8000 + HOUR_MS)
  expect(shown.map((text) => text.split(/[·|]/)[1]?.trim())).toEqual(['还有 1 天', '今天届满'])
})

test('up to three deadlines are shown one by one, the most urgent first, and more as one sum', () => {
  for (const date of ['2027-02-25', '2027-02-22', '2027-02-21']) {
    addFolderAnchor(db, folderId, { anchorType: 'judgment_served', date })
  }
  startDeadlineReminders(options)
  vi.advanceTimersByTime(8000)
  expect(shown.map((text) => text.split('·')[1]?.split(' |')[0])).toEqual(['今天届满', '还有 3 天', '已过期 1 天'])

  const other = createFolder(db, { name: '另案' })
  for (const date of ['2027-02-25', '2027-02-23', '2027-02-22', '2027-02-21']) {
    addFolderAnchor(db, other.id, { anchorType: 'judgment_served', date })
  }
  vi.advanceTimersByTime(HOUR_MS)
  expect(shown.slice(3)).toEqual([
    [
      '4 条期限需要处理 | 今天届满：另案 · 民事一审判决上诉期',
      '还有 1 天：另案 · 民事一审判决上诉期',
      '还有 3 天：另案 · 民事一审判决上诉期',
      '另有 1 条，都已过期',
    ].join('\n'),
  ])
  clicks.at(0)?.()
  clicks.at(-1)?.()
  expect(opened).toEqual([`/folder/${folderId}?tab=deadlines`, '/'])
})

test('a locked program tells only how many there are', () => {
  isLocked = true
  addFolderAnchor(db, folderId, { anchorType: 'judgment_served', date: '2027-02-22' })
  startDeadlineReminders(options)
  vi.advanceTimersByTime(8000)
  addFolderAnchor(db, folderId, { anchorType: 'hearing', date: '2027-03-10' })
  vi.advanceTimersByTime(HOUR_MS)
  isLocked = false
  expect(shown).toEqual([
    '1 条期限需要处理 | 1 条今天届满。点开看是哪些案件。',
    '1 场开庭临近 | 1 场即将开庭。点开看是哪些案件。',
  ])
})

test('what nobody could see comes when somebody is there again', () => {
  addFolderAnchor(db, folderId, { anchorType: 'judgment_served', date: '2027-03-01' }) // due on the 16th
  vi.setSystemTime(new Date(2027, 2, 15, 18))
  startDeadlineReminders(options)
  vi.advanceTimersByTime(HOUR_MS)
  expect(shown).toHaveLength(1)
  idleSeconds = 3600
  vi.advanceTimersByTime(14 * HOUR_MS)
  expect(shown).toHaveLength(1)
  idleSeconds = 5
  vi.advanceTimersByTime(60_000)
  expect(shown.map((text) => text.split(/[·|]/)[1]?.trim())).toEqual(['还有 1 天', '今天届满'])
})

test('after days without a start the reminders that were missed come at once', () => {
  addFolderAnchor(db, folderId, { anchorType: 'judgment_served', date: '2027-03-01' }) // due on the 16th
  addFolderAnchor(db, folderId, { anchorType: 'hearing', date: '2027-03-20', basis: '第三法庭' })
  setPreferences({ deadlineRemindersSent: ['@2027-03-12'] })
  vi.setSystemTime(new Date(2027, 2, 14, 9))
  startDeadlineReminders(options)
  vi.advanceTimersByTime(24 * HOUR_MS)
  expect(shown.map((text) => text.replace(/ · 依据.*/, ''))).toEqual([
    '民事一审判决上诉期·还有 2 天 | 王某诉鼎川 · 2027-03-16 届满',
    '开庭·还有 6 天 | 王某诉鼎川 · 2027-03-20 开庭 · 第三法庭',
    '民事一审判决上诉期·还有 1 天 | 王某诉鼎川 · 2027-03-16 届满',
  ])
})

test('over weekends, the end of the year and the Spring Festival no deadline ends unannounced, though nobody ticks any off', () => {
  const ends = Array.from({ length: 12 }, (_, index) => addDays('2026-12-29', index * 5))
  vi.setSystemTime(new Date(2026, 11, 24, 9))
  for (const date of ends) {
    addFolderAnchor(db, folderId, { anchorType: 'own_period', kind: '0-day', date, title: `限期${date}` })
  }
  startDeadlineReminders(options)
  const announced: string[] = []
  const onHomePage: string[] = []
  for (let day = '2026-12-24'; day <= '2027-02-28'; day = addDays(day, 1)) {
    if (!isUsuallyOff(day)) {
      idleSeconds = 0
      vi.advanceTimersByTime(9 * HOUR_MS)
    }
    announced.push(...ends.filter((end) => day <= end && shown.some((text) => text.includes(`限期${end}`))))
    const home = pickUrgent(upcomingDeadlines(db, { today: day, withinDays: 30 }), 5)
    onHomePage.push(...home.filter(({ date }) => date === day).map(({ date }) => date))
    idleSeconds = HOUR_MS
    vi.setSystemTime(new Date(`${addDays(day, 1)}T09:00:00`))
  }
  expect([...new Set(announced)].sort()).toEqual(ends)
  expect(onHomePage).toEqual(ends)
})

test('without notifications the pages still hear of it, once a day', () => {
  vi.mocked(Notification.isSupported).mockReturnValueOnce(false)
  addFolderAnchor(db, folderId, { anchorType: 'judgment_served', date: '2027-02-22' })
  startDeadlineReminders(options)
  vi.advanceTimersByTime(2 * HOUR_MS)
  expect(shown).toEqual([])
  expect(pushEventToAll).toHaveBeenCalledOnce()
  expect(getPreferences().deadlineRemindersSent).toHaveLength(2)
})

test('who updates the program hears which deadlines it now reckons otherwise', () => {
  addFolderAnchor(db, folderId, { anchorType: 'judgment_served', date: '2027-03-08' })
  addFolderAnchor(db, folderId, { anchorType: 'claim_known', date: '2026-01-08' })
  // As an earlier version left it.
  db.exec(`UPDATE folder_events SET date = '2027-03-25', explain_json = '[]' WHERE rule = 'civil-appeal-judgment'`)
  for (let start = 0; start < 2; start++) {
    startDeadlineReminders(options)
    vi.advanceTimersByTime(8000)
  }
  expect(shown).toEqual([
    expect.stringMatching(
      /^程序更新后，1 条期限有变 \| 王某诉鼎川 · 民事一审判决上诉期 2027-03-23（原为民事一审判决上诉期 2027-03-25）\n请核对/,
    ),
  ])
})

test('neither a failed sweep nor a damaged record of what was shown silences the next one', () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  setPreferences({ deadlineRemindersSent: null as unknown as string[] })
  addFolderAnchor(db, folderId, { anchorType: 'judgment_served', date: '2027-02-22' })
  const broken = vi.spyOn(db, 'prepare').mockImplementation(() => {
    throw new Error('disk I/O error')
  })
  startDeadlineReminders(options)
  vi.advanceTimersByTime(8000)
  expect(log).toHaveBeenCalledWith('Deadline reminder sweep failed:', expect.any(Error))

  broken.mockRestore()
  vi.advanceTimersByTime(2 * HOUR_MS)
  expect(shown).toHaveLength(1)
})

test('the most urgent reminder comes first, in whatever order the deadlines are given', () => {
  for (const date of ['2027-02-22', '2027-02-21', '2027-02-25']) {
    addFolderAnchor(db, folderId, { anchorType: 'judgment_served', date })
  }
  const plans = planReminders({ deadlines: dueReminders(db, '2027-03-09').reverse(), sent: [] })
  expect(plans.map(({ deadline }) => deadline.daysLeft)).toEqual([0, 3, -1])
})

test('the record of shown reminders keeps its newest keys', () => {
  const previous = Array.from({ length: 498 }, (_, index) => `old-${index}`)
  const merged = mergeSentRecords(previous, ['a', 'b', 'c', 'd', 'e'])
  expect(merged).toHaveLength(500)
  expect([merged[0], merged.at(-1)]).toEqual(['old-3', 'e'])
})
