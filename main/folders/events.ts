// A case's key dates and the deadlines computed from them. Deadlines are stored, since the lawyer may move one (the court
// set another day) and since reminders are found without opening a folder. Their dates come from the engine alone.

import { randomUUID } from 'node:crypto'
import type { Database } from 'better-sqlite3'
import { isValidIsoDate, localDateString } from '../../shared/base/dates'
import {
  addDays,
  computeDeadlines,
  daysUntil,
  endsWithinCalendar,
  explanationLines,
  lawReferenceText,
  RECOMPUTED,
  reminderDates,
} from '../../shared/folders/deadlines'
import type { AnchorType, ComputedDeadline } from '../../shared/folders/deadlineTypes'
import { ANCHOR_LABELS, DEADLINE_REMINDER_DAYS } from '../../shared/folders/deadlineTypes'
import type {
  AnchorInput,
  AnchorUpdate,
  DeadlineUpdate,
  FolderEvent,
  UpcomingEvent,
} from '../../shared/folders/folders'
import { pickShownDeadlines } from '../../shared/folders/shownDeadlines'
import { parseTextList } from '../base/sql'
import { EVENT_COLUMNS, type EventRow, eventReader } from './eventRows'
import { changeFolder, getFolder } from './folderRows'

const MAX_REMINDERS = 500

/** Dates are local calendar dates; `today` is the present day unless given. */
export type UpcomingDeadlineQuery = {
  today?: string
  withinDays?: number
  limit?: number
  includeHearings?: boolean
}

/** By date; on one day deadlines come before key dates. */
export function listFolderEvents(db: Database, folderId: string, today = currentDate()): FolderEvent[] {
  return db
    .prepare<[string], EventRow>(
      `SELECT ${EVENT_COLUMNS} FROM folder_events WHERE folder_id = ? ORDER BY date, kind DESC, rowid`,
    )
    .all(folderId)
    .map(eventReader(db, today))
}

/** Stores a key date with the deadlines that it starts. Answers all events of the folder, as the other changes do. */
export function addFolderAnchor(db: Database, folderId: string, input: AnchorInput): FolderEvent[] {
  getFolder(db, folderId)
  const { anchorType, date, basis = '' } = input
  if (!isAnchorType(anchorType)) {
    throw new Error(`认不出这个锚点类型：${anchorType}。可选值：${Object.keys(ANCHOR_LABELS).join('、')}`)
  }
  checkDate(date)
  const anchorId = randomUUID()
  const title = input.title?.trim() || ANCHOR_LABELS[anchorType]
  changeFolder(db, folderId, () => {
    const now = new Date().toISOString()
    db.prepare(
      `INSERT INTO folder_events (id, folder_id, kind, anchor_type, date, title, basis, created_at, updated_at)
      VALUES (?, ?, 'anchor', ?, ?, ?, ?, ?, ?)`,
    ).run(anchorId, folderId, anchorType, date, title, basis, now, now)
    recomputeAnchorDeadlines(db, folderId, anchorId)
  })
  return listFolderEvents(db, folderId)
}

/** All or none. The same event on the same day is the same key date: it isn't added again, and neither are its deadlines, but
 *  what its basis says besides goes to the one that is there. */
export function addMissingAnchors(db: Database, folderId: string, inputs: AnchorInput[]): void {
  const find = db.prepare<[string, string, string], { id: string; basis: string }>(
    `SELECT id, basis FROM folder_events WHERE folder_id = ? AND kind = 'anchor' AND anchor_type = ? AND date = ?`,
  )
  const addBasis = db.prepare('UPDATE folder_events SET basis = ?, updated_at = ? WHERE id = ?')
  changeFolder(db, folderId, () => {
    for (const input of inputs) {
      const stored = find.get(folderId, input.anchorType, input.date)
      if (!stored) addFolderAnchor(db, folderId, input)
      else if (saysMore(stored, input)) {
        addBasis.run([stored.basis, input.basis].filter(Boolean).join('；'), new Date().toISOString(), stored.id)
      }
    }
  })
}

/** Whether the basis tells anything that the stored key date lacks. */
export function saysMore(stored: Pick<FolderEvent, 'basis'>, { basis = '' }: Pick<AnchorInput, 'basis'>): boolean {
  return !stored.basis.includes(basis.trim())
}

/** The deadlines that a key date has started, as they stand now: the lawyer may have moved or deleted one. */
export function listStartedDeadlines(
  db: Database,
  folderId: string,
  { anchorType, date }: AnchorInput,
): Pick<FolderEvent, 'rule' | 'date'>[] {
  return db
    .prepare<[string, string, string], Pick<FolderEvent, 'rule' | 'date'>>(
      `SELECT deadlines.rule, deadlines.date
      FROM folder_events AS anchors JOIN folder_events AS deadlines ON deadlines.anchor_id = anchors.id
      WHERE anchors.folder_id = ? AND anchors.anchor_type = ? AND anchors.date = ? ORDER BY deadlines.date`,
    )
    .all(folderId, anchorType, date)
}

/** Deadlines that the lawyer moved stay where they are, and say what the new date would give. */
export function updateFolderAnchor(
  db: Database,
  folderId: string,
  anchorId: string,
  input: AnchorUpdate,
): FolderEvent[] {
  const { date, basis = '' } = input
  checkDate(date)
  changeFolder(db, folderId, () => {
    db.prepare(
      `UPDATE folder_events SET date = ?, basis = ?, updated_at = ? WHERE id = ? AND folder_id = ? AND kind = 'anchor'`,
    ).run(date, basis, new Date().toISOString(), anchorId, folderId)
    recomputeAnchorDeadlines(db, folderId, anchorId)
  })
  return listFolderEvents(db, folderId)
}

/** Moves a deadline or marks it done. A moved one is never recomputed again. */
export function updateFolderDeadline(
  db: Database,
  folderId: string,
  eventId: string,
  { date, status }: DeadlineUpdate,
): FolderEvent[] {
  const deadline = db
    .prepare<[string, string], Pick<EventRow, 'date' | 'explainJson'>>(
      `SELECT date, explain_json AS explainJson FROM folder_events WHERE id = ? AND folder_id = ? AND kind = 'deadline'`,
    )
    .get(eventId, folderId)
  if (!deadline) throw new Error('这条期限不存在或已被删除，请刷新页面再试。')
  if (date !== undefined) checkDate(date)
  changeFolder(db, folderId, () => {
    const now = new Date().toISOString()
    if (date !== undefined) {
      const change = `${MOVED_BY_LAWYER}${deadline.date} → ${date}（${currentDate()}）`
      // What was said of the date before no longer holds.
      const steps = parseTextList(deadline.explainJson).filter((line) => !line.startsWith(RECOMPUTED))
      const explanation = [...steps, change]
      db.prepare(
        `UPDATE folder_events SET date = ?, is_user_edited = 1, explain_json = ?, remind_at_json = ?, updated_at = ?
        WHERE id = ?`,
      ).run(date, JSON.stringify(explanation), JSON.stringify(reminderDates(date)), now, eventId)
    }
    if (status !== undefined) {
      db.prepare('UPDATE folder_events SET status = ?, updated_at = ? WHERE id = ?').run(status, now, eventId)
    }
  })
  return listFolderEvents(db, folderId)
}

/** A key date takes all its deadlines along, moved ones too. */
export function deleteFolderEvent(db: Database, folderId: string, eventId: string): FolderEvent[] {
  changeFolder(db, folderId, () => {
    // Key dates themselves have an empty anchor id: an empty event id must not match them all.
    db.prepare(
      `DELETE FROM folder_events WHERE folder_id = @folderId AND @eventId <> '' AND @eventId IN (id, anchor_id)`,
    ).run({ folderId, eventId })
  })
  return listFolderEvents(db, folderId)
}

/** The open deadlines of all folders up to the horizon, by date. Overdue ones are among them, however old, but where they
 *  are many they leave room for the others. */
export function upcomingDeadlines(db: Database, query: UpcomingDeadlineQuery = {}): UpcomingEvent[] {
  const { today = currentDate(), withinDays = 30, limit = 20, includeHearings = false } = query
  const rows = db
    .prepare<[string, number], EventRow & { folderId: string; folderName: string }>(
      `SELECT ${EVENT_COLUMNS}, folder_id AS folderId, folders.name AS folderName
      FROM folder_events JOIN folders ON folders.id = folder_id
      WHERE status <> 'done' AND date <= ? AND (kind = 'deadline' OR (? AND anchor_type = 'hearing'))
      ORDER BY date, folders.name, folder_events.rowid`,
    )
    .all(addDays(today, withinDays), Number(includeHearings))
    .map((row) => ({ ...row, daysLeft: daysUntil(row.date, today) }))
  const toEvent = eventReader(db, today)
  return pickShownDeadlines(rows, limit).map((row) => ({
    ...toEvent(row),
    folderId: row.folderId,
    folderName: row.folderName,
  }))
}

type OpenDatesQuery = {
  /** Of all folders when null. */
  folderId: string | null
  /** The Monday of this week. Nobody closes a hearing, so those held before it are left out. */
  monday: string
  limit: number
}

/** Open deadlines and hearings, however far ahead, by date; `total` counts all. Where they don't fit, what is to come goes
 *  before what is overdue. */
export function listOpenDates(
  db: Database,
  { folderId, monday, limit }: OpenDatesQuery,
): { items: UpcomingEvent[]; total: number } {
  const rows = db
    .prepare<[object], EventRow & { folderId: string; folderName: string }>(
      `SELECT ${EVENT_COLUMNS}, folder_id AS folderId, folders.name AS folderName
      FROM folder_events JOIN folders ON folders.id = folder_id
      WHERE status <> 'done' AND (@folderId IS NULL OR folder_id = @folderId)
        AND (kind = 'deadline' OR (anchor_type = 'hearing' AND date >= @monday))
      ORDER BY date, folders.name, folder_events.rowid`,
    )
    .all({ folderId, monday })
  const next = rows.filter(({ date }) => date >= monday).slice(0, limit)
  const overdue = rows.filter(({ date }) => date < monday)
  const room = limit - next.length
  const toEvent = eventReader(db, currentDate())
  const items = [...(room > 0 ? overdue.slice(-room) : []), ...next].map((row) => ({
    ...toEvent(row),
    folderId: row.folderId,
    folderName: row.folderName,
  }))
  return { items, total: rows.length }
}

/** The open deadlines to remind of today: those with a reminder on this day, and all that are overdue. */
export function dueReminders(db: Database, today = currentDate()): UpcomingEvent[] {
  return upcomingDeadlines(db, {
    today,
    withinDays: Math.max(...DEADLINE_REMINDER_DAYS),
    limit: Number.POSITIVE_INFINITY,
  })
    .filter(({ remindAt, daysLeft }) => daysLeft < 0 || remindAt.includes(today))
    .slice(-MAX_REMINDERS) // The longest forgotten make room, never the one due today.
}

/** A rule's deadline keeps its id, by which calendars know it, and stays done as long as its day is the same. One that
 *  the lawyer deleted comes back. */
function recomputeAnchorDeadlines(db: Database, folderId: string, anchorId: string): void {
  const anchor = db
    .prepare<[string, string], { type: string; date: string; basis: string }>(
      `SELECT anchor_type AS type, date, basis FROM folder_events WHERE id = ? AND folder_id = ? AND kind = 'anchor'`,
    )
    .get(anchorId, folderId)
  if (!anchor) return
  if (!endsWithinCalendar(anchor)) {
    throw new Error(`日期不对头：${anchor.date}。从这一天起算的期限超出了日历，请核对年份。`)
  }
  const storedDeadlines = db
    .prepare<[string, string], StoredDeadline>(
      `SELECT id, rule, date, explain_json AS explainJson, is_user_edited AS isUserEdited
      FROM folder_events WHERE folder_id = ? AND anchor_id = ?`,
    )
    .all(folderId, anchorId)
  const deadlines = computeDeadlines([anchor])
  for (const deadline of deadlines) {
    const stored = storedDeadlines.find(({ rule }) => rule === deadline.rule)
    if (stored?.isUserEdited) explainMovedDeadline(db, stored, deadline)
    else saveDeadline(db, stored?.id ?? randomUUID(), folderId, anchorId, deadline)
  }
  for (const { id, rule, isUserEdited } of storedDeadlines) {
    const isComputed = deadlines.some((deadline) => deadline.rule === rule)
    if (!isComputed && !isUserEdited) db.prepare('DELETE FROM folder_events WHERE id = ?').run(id)
  }
}

type StoredDeadline = { id: string; rule: string; date: string; explainJson: string; isUserEdited: 0 | 1 }

const MOVED_BY_LAWYER = '律师手改：'

/** The computation as it is now, what the lawyer did, and where the two differ. */
function explainMovedDeadline(
  db: Database,
  { id, date, explainJson }: StoredDeadline,
  deadline: ComputedDeadline,
): void {
  const changes = parseTextList(explainJson).filter((line) => line.startsWith(MOVED_BY_LAWYER))
  const explanation = [...explanationLines(deadline), ...changes]
  if (deadline.due !== date) {
    const order = deadline.due < date ? '早' : '晚'
    explanation.push(`${RECOMPUTED}期限届满日是 ${deadline.due}，比手改的 ${date} ${order}，请核对。`)
  }
  db.prepare('UPDATE folder_events SET basis = ?, explain_json = ? WHERE id = ?').run(
    deadline.basis,
    JSON.stringify(explanation),
    id,
  )
}

function saveDeadline(db: Database, id: string, folderId: string, anchorId: string, deadline: ComputedDeadline): void {
  db.prepare(
    `INSERT INTO folder_events (
      id, folder_id, kind, anchor_id, date, title, basis, rule, law_ref, law_article_id, confidence, explain_json,
      remind_at_json, created_at, updated_at
    ) VALUES (
      @id, @folderId, 'deadline', @anchorId, @due, @ruleLabel, @basis, @rule, @lawRef, @articleId, @confidence,
      @explanation, @reminders, @now, @now
    ) ON CONFLICT (id) DO UPDATE SET
      status = iif(date = excluded.date, status, 'open'), date = excluded.date, title = excluded.title,
      basis = excluded.basis, law_ref = excluded.law_ref, law_article_id = excluded.law_article_id,
      confidence = excluded.confidence, explain_json = excluded.explain_json, remind_at_json = excluded.remind_at_json,
      updated_at = excluded.updated_at`,
  ).run({
    id,
    folderId,
    anchorId,
    due: deadline.due,
    ruleLabel: deadline.ruleLabel,
    basis: deadline.basis,
    rule: deadline.rule,
    lawRef: lawReferenceText(deadline.lawRef),
    articleId: deadline.lawRef.articleId,
    confidence: deadline.confidence,
    explanation: JSON.stringify(explanationLines(deadline)),
    reminders: JSON.stringify(reminderDates(deadline.due)),
    now: new Date().toISOString(),
  })
}

function isAnchorType(type: string): type is AnchorType {
  return Object.hasOwn(ANCHOR_LABELS, type)
}

function checkDate(date: string): void {
  if (!isValidIsoDate(date)) throw new Error(`日期不对头：${date}。请用 YYYY-MM-DD，并确认这一天真的存在。`)
}

function currentDate(): string {
  return localDateString(Date.now())
}
