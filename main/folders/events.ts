// A case's key dates and the deadlines computed from them, as the lawyer enters, corrects and closes them.

import { randomUUID } from 'node:crypto'
import type { Database } from 'better-sqlite3'
import { isValidIsoDate, localDateString } from '../../shared/base/dates'
import { isExceptional, isOtherEvent } from '../../shared/folders/deadlineExceptions'
import { RECOMPUTED, reminderDates } from '../../shared/folders/deadlines'
import { ANCHOR_LABELS, type AnchorType, OWN_PERIOD } from '../../shared/folders/deadlineTypes'
import type { AnchorInput, AnchorUpdate, DeadlineUpdate, FolderEvent } from '../../shared/folders/folders'
import { addInterruptions, doubtInterruptions } from '../../shared/folders/interruptions'
import { doubtKeyDate } from '../../shared/folders/keyDates'
import { readPeriod } from '../../shared/folders/ownPeriods'
import { parseTextList } from '../base/sql'
import { EVENT_COLUMNS, type EventRow, eventReader } from './eventRows'
import { changeFolder, getFolder } from './folderRows'
import { MOVED_BY_LAWYER, readMatter, recomputeDeadlines } from './startedDeadlines'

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
  const { anchorType, date, basis = '', kind = '', interruptions = '' } = input
  const title = input.title?.trim() || (isAnchorType(anchorType) ? ANCHOR_LABELS[anchorType] : '')
  if (anchorType === OWN_PERIOD) checkOwnPeriod(title, kind)
  else if (!isAnchorType(anchorType)) {
    throw new Error(`认不出这个锚点类型：${anchorType}。可选值：${Object.keys(ANCHOR_LABELS).join('、')}`)
  }
  checkDate(date)
  checkKeyDate(anchorType, date, interruptions)
  const anchorId = randomUUID()
  changeFolder(db, folderId, () => {
    const now = new Date().toISOString()
    db.prepare(
      `INSERT INTO folder_events (
        id, folder_id, kind, anchor_type, date, title, basis, rule, interruptions, created_at, updated_at
      ) VALUES (?, ?, 'anchor', ?, ?, ?, ?, ?, ?, ?, ?)`,
    ).run(anchorId, folderId, anchorType, date, title, basis, kind, interruptions, now, now)
    recomputeDeadlines(db, anchorId, { isCorrected: true })
  })
  return listFolderEvents(db, folderId)
}

/** All or none. The same event on the same day is the same key date: it isn't added again, and neither are its deadlines, but
 *  what its basis says besides goes to the one that is there, and may tell another period. So does what interrupted it. */
export function addMissingAnchors(db: Database, folderId: string, inputs: AnchorInput[]): void {
  const find = db.prepare<[string, string, string], { id: string; basis: string; kind: string; interruptions: string }>(
    `SELECT id, basis, rule AS kind, interruptions FROM folder_events WHERE folder_id = ? AND kind = 'anchor' AND anchor_type = ? AND date = ?`,
  )
  const complete = db.prepare('UPDATE folder_events SET basis = ?, interruptions = ?, updated_at = ? WHERE id = ?')
  const matter = readMatter(db, folderId)
  changeFolder(db, folderId, () => {
    for (const input of inputs) {
      const { anchorType, date, basis = '' } = input
      const stored = find
        .all(folderId, anchorType, date)
        .find((event) => !isOtherEvent({ ...event, matter }, anchorType, basis))
      if (!stored) addFolderAnchor(db, folderId, input)
      else if (saysMore(stored, input)) {
        checkKeyDate(anchorType, date, input.interruptions)
        const bases = stored.basis.includes(basis.trim()) ? [stored.basis] : [stored.basis, basis]
        const interruptions = addInterruptions(stored.interruptions, input.interruptions)
        complete.run(bases.filter(Boolean).join('；'), interruptions, new Date().toISOString(), stored.id)
        recomputeDeadlines(db, stored.id)
      }
    }
  })
}

/** Whether basis or interruptions tell anything that the stored key date lacks. */
export function saysMore(
  stored: Pick<FolderEvent, 'basis' | 'interruptions'>,
  { basis = '', interruptions }: Pick<AnchorInput, 'basis' | 'interruptions'>,
): boolean {
  return (
    !stored.basis.includes(basis.trim()) ||
    addInterruptions(stored.interruptions, interruptions) !== stored.interruptions
  )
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
  const { date, basis = '', kind, interruptions } = input
  checkDate(date)
  const anchorType = db
    .prepare<[string, string], string>(
      `SELECT anchor_type FROM folder_events WHERE id = ? AND folder_id = ? AND kind = 'anchor'`,
    )
    .pluck()
    .get(anchorId, folderId)
  if (!anchorType) return listFolderEvents(db, folderId)
  checkKeyDate(anchorType, date, interruptions)
  changeFolder(db, folderId, () => {
    db.prepare(
      `UPDATE folder_events SET date = ?, basis = ?, rule = ifnull(?, rule), interruptions = ifnull(?, interruptions),
        updated_at = ? WHERE id = ?`,
    ).run(date, basis, kind, interruptions, new Date().toISOString(), anchorId)
    recomputeDeadlines(db, anchorId, { isCorrected: true })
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
    rememberDeleted(db, eventId)
    // Key dates themselves have an empty anchor id: an empty event id must not match them all.
    db.prepare(
      `DELETE FROM folder_events WHERE folder_id = @folderId AND @eventId <> '' AND @eventId IN (id, anchor_id)`,
    ).run({ folderId, eventId })
  })
  return listFolderEvents(db, folderId)
}

/** The deadline of an exception would come back with the next start, as one that the program has only now learned. The key date
 *  keeps its kind: of a criminal case the appeal stays when the request beside it is deleted. */
function rememberDeleted(db: Database, eventId: string): void {
  const deadline = db
    .prepare<[string], { anchorId: string; rule: string }>(
      `SELECT anchor_id AS anchorId, rule FROM folder_events WHERE id = ? AND kind = 'deadline'`,
    )
    .get(eventId)
  if (!deadline || !isExceptional(deadline.rule)) return
  const remember = db.prepare(`UPDATE folder_events SET deleted_rules = deleted_rules || ' ' || ? WHERE id = ?`)
  remember.run(deadline.rule, deadline.anchorId)
}

function isAnchorType(type: string): type is AnchorType {
  return Object.hasOwn(ANCHOR_LABELS, type)
}

function checkOwnPeriod(title: string, kind: string): void {
  if (!title || !readPeriod(kind)) throw new Error('这条期限没有记下：请写明是什么期限、有多长。')
}

function checkKeyDate(anchorType: string, date: string, interruptions = ''): void {
  const today = currentDate()
  const doubt = doubtKeyDate(anchorType, date, today) ?? doubtInterruptions(interruptions, today)
  if (doubt) throw new Error(`日期不对头：${doubt}`)
}

function checkDate(date: string): void {
  if (!isValidIsoDate(date)) throw new Error(`日期不对头：${date}。请用 YYYY-MM-DD，并确认这一天真的存在。`)
}

function currentDate(): string {
  return localDateString(Date.now())
}
