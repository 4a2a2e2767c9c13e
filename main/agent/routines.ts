// The store of the background routines, and one pass over them. Each moment of a run has a column of its own.

import type { Database } from 'better-sqlite3'
import type { RoutineRecord, RoutineSchedule } from '../../shared/agent/routines'

const BUILTIN_ROUTINES: { id: string; name: string; schedule: RoutineSchedule }[] = [
  {
    id: 'weekly-docket',
    name: '每周一汇总本周开庭与期限',
    schedule: { kind: 'weekly', weekday: 1, hour: 9, minute: 0 },
  },
  { id: 'watch-new-files', name: '绑定文件夹出现新文件时提示归档', schedule: { kind: 'watch', path: '' } },
]

export type RoutineOutcome = {
  /** Empty when there is nothing to say. */
  notification: string
  /** The user is asked to decide something. */
  handBack: boolean
  /** Names what the notice is about, when its text doesn't. */
  notificationKey?: string
}

export type RoutineHandlers = {
  weeklyDocket(): RoutineOutcome
  watchNewFiles(): RoutineOutcome
}

type TickOptions = {
  database: Database
  handlers: RoutineHandlers
  /** False when the system shows none. */
  notify(title: string, body: string): boolean
  now?: () => Date
}

export function ensureRoutineTables(db: Database): void {
  db.exec(`CREATE TABLE IF NOT EXISTS routines (
    id TEXT PRIMARY KEY,
    name TEXT NOT NULL,
    schedule_json TEXT NOT NULL,
    enabled INTEGER NOT NULL DEFAULT 1,
    last_triggered_at TEXT,
    last_started_at TEXT,
    last_handed_back_at TEXT,
    last_notified_at TEXT,
    last_status TEXT NOT NULL DEFAULT 'idle',
    last_message TEXT NOT NULL DEFAULT '',
    last_notification_key TEXT NOT NULL DEFAULT ''
  )`)
  const hasKey = db.prepare(`SELECT 1 FROM pragma_table_info('routines') WHERE name = 'last_notification_key'`).get()
  if (!hasKey) db.exec(`ALTER TABLE routines ADD COLUMN last_notification_key TEXT NOT NULL DEFAULT ''`)
}

/** A routine that is there already stays as it is, switched off too. */
export function seedRoutines(db: Database): void {
  ensureRoutineTables(db)
  const insert = db.prepare('INSERT OR IGNORE INTO routines (id, name, schedule_json) VALUES (?, ?, ?)')
  for (const { id, name, schedule } of BUILTIN_ROUTINES) insert.run(id, name, JSON.stringify(schedule))
}

export function listRoutines(db: Database): RoutineRecord[] {
  ensureRoutineTables(db)
  return db
    .prepare<[], RoutineRow>(
      `SELECT id, name, schedule_json AS scheduleJson, enabled, last_triggered_at AS lastTriggeredAt,
        last_status AS lastStatus, last_message AS lastMessage
      FROM routines ORDER BY id`,
    )
    .all()
    .map(({ scheduleJson, ...row }) => ({ ...row, schedule: JSON.parse(scheduleJson), enabled: row.enabled === 1 }))
}

type RoutineRow = Omit<RoutineRecord, 'schedule' | 'enabled'> & { scheduleJson: string; enabled: 0 | 1 }

/** From the next pass on. Null for an unknown id. */
export function setRoutineEnabled(db: Database, id: string, enabled: boolean): RoutineRecord | null {
  ensureRoutineTables(db)
  db.prepare('UPDATE routines SET enabled = ? WHERE id = ?').run(Number(enabled), id)
  return listRoutines(db).find((routine) => routine.id === id) ?? null
}

export function recordRoutineTriggered(db: Database, id: string, at: string): void {
  db.prepare(`UPDATE routines SET last_triggered_at = ?, last_status = 'running', last_message = '' WHERE id = ?`).run(
    at,
    id,
  )
}

export function recordRoutineStarted(db: Database, id: string, at: string): void {
  db.prepare('UPDATE routines SET last_started_at = ? WHERE id = ?').run(at, id)
}

export function recordRoutineHandedBack(db: Database, id: string, at: string, message: string): void {
  db.prepare(
    `UPDATE routines SET last_handed_back_at = ?, last_status = 'handed_back', last_message = ? WHERE id = ?`,
  ).run(at, message, id)
}

export function recordRoutineNotified(db: Database, id: string, at: string): void {
  db.prepare('UPDATE routines SET last_notified_at = ? WHERE id = ?').run(at, id)
}

export function recordRoutineDone(db: Database, id: string, status: 'done' | 'error', message: string): void {
  db.prepare('UPDATE routines SET last_status = ?, last_message = ? WHERE id = ?').run(status, message, id)
}

/** The moment of the schedule in the present week, counted from Sunday, or in the week before while this week's day is
 *  still to come. On the day itself it may lie ahead. */
export function startOfWeeklySlot(schedule: WeeklySchedule, now: Date): Date {
  const daysAfter = now.getDay() - schedule.weekday
  const slotAt = (days: number) =>
    new Date(now.getFullYear(), now.getMonth(), now.getDate() - days, schedule.hour, schedule.minute)
  return daysAfter < 0 ? slotAt(daysAfter + 7) : slotAt(daysAfter)
}

type WeeklySchedule = Extract<RoutineSchedule, { kind: 'weekly' }>

/** Once for each slot, at the first pass after its moment. */
export function isWeeklyDue(schedule: WeeklySchedule, now: Date, lastTriggeredAt: string | null): boolean {
  const slot = startOfWeeklySlot(schedule, now)
  if (now < slot) return false
  const last = Date.parse(lastTriggeredAt ?? '')
  // One in the future was stored while the clock was wrong, and would silence the routine until then.
  return Number.isNaN(last) || last > now.getTime() || last < slot.getTime()
}

/** Answers the ids of the routines that ran. One that fails doesn't keep the next from running. */
export function tickRoutines({ database: db, handlers, notify, now = () => new Date() }: TickOptions): string[] {
  const ran: string[] = []
  for (const { id, name, schedule, enabled, lastTriggeredAt } of listRoutines(db)) {
    const at = now()
    if (!enabled || (schedule.kind === 'weekly' && !isWeeklyDue(schedule, at, lastTriggeredAt))) continue
    recordRoutineTriggered(db, id, at.toISOString())
    recordRoutineStarted(db, id, now().toISOString())
    ran.push(id)
    try {
      const outcome = schedule.kind === 'weekly' ? handlers.weeklyDocket() : handlers.watchNewFiles()
      const { notification, handBack } = outcome
      if (handBack) recordRoutineHandedBack(db, id, now().toISOString(), notification)
      else recordRoutineDone(db, id, 'done', notification)
      const key = notification && (outcome.notificationKey ?? notification)
      if (notification) {
        const isNews = schedule.kind !== 'watch' || key !== readNotificationKey(db, id)
        if (!isNews || !notify(name, notification)) continue
        recordRoutineNotified(db, id, now().toISOString())
      }
      db.prepare('UPDATE routines SET last_notification_key = ? WHERE id = ?').run(key, id)
    } catch (error) {
      recordRoutineDone(db, id, 'error', (error instanceof Error && error.message) || '未知错误')
    }
  }
  return ran
}

function readNotificationKey(db: Database, id: string): string | undefined {
  return db.prepare<[string], string>('SELECT last_notification_key FROM routines WHERE id = ?').pluck().get(id)
}
