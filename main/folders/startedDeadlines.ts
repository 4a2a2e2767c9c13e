// The deadlines that a key date starts. They are stored, since the lawyer may move one (the court set another day) and since
// reminders are found without opening a folder. Their dates come from the engine alone.

import { randomUUID } from 'node:crypto'
import type { Database } from 'better-sqlite3'
import { findFacts } from '../../shared/documents/facts'
import { findException, isExceptional } from '../../shared/folders/deadlineExceptions'
import {
  computeDeadlines,
  dueStep,
  endsWithinCalendar,
  explanationLines,
  lawReferenceText,
  RECOMPUTED,
  reminderDates,
  rulesForAnchor,
} from '../../shared/folders/deadlines'
import type { ComputedDeadline, DeadlineAnchor } from '../../shared/folders/deadlineTypes'
import { readInterruptions } from '../../shared/folders/interruptions'
import { parseTextList } from '../base/sql'

type Occasion = {
  /** The lawyer has entered or corrected the key date: a deadline that he deleted comes back, and what was done is open again
   *  where its last day has changed. */
  isCorrected?: boolean
}

/** A rule's deadline keeps its id, by which calendars know it; where another rule takes its place, that one gets it. */
export function recomputeDeadlines(db: Database, anchorId: string, { isCorrected }: Occasion = {}): void {
  const anchor = readKeyDates(db, 'anchors.id = ?', anchorId)[0]
  if (!anchor) return
  if (!endsWithinCalendar(anchor)) {
    if (!isCorrected) return
    throw new Error(`日期不对头：${anchor.date}。从这一天起算的期限超出了日历，请核对年份。`)
  }
  const stored = db
    .prepare<[string, string], StoredDeadline>(
      // By its folder, for which there is an index.
      `SELECT id, rule, date, basis, explain_json AS explainJson, is_user_edited AS isUserEdited
      FROM folder_events WHERE folder_id = ? AND anchor_id = ?`,
    )
    .all(anchor.folderId, anchorId)
  const deadlines = computeDeadlines([anchor])
  const outdated = stored.filter(
    ({ rule, isUserEdited }) => !isUserEdited && !deadlines.some((deadline) => deadline.rule === rule),
  )
  const deletedRules = anchor.deletedRules.split(' ')
  // An exception that only the case's name suggests was refused for good.
  const mayReturn = isCorrected && findException(anchor).isSure
  for (const deadline of deadlines) {
    const known = stored.find(({ rule }) => rule === deadline.rule)
    if (known?.isUserEdited || (!known && deletedRules.includes(deadline.rule) && !mayReturn)) continue
    // A general rule's deadline that isn't there was deleted.
    if (known || isCorrected || outdated.length > 0 || isExceptional(deadline.rule)) {
      saveDeadline(db, (known ?? outdated.shift())?.id ?? randomUUID(), anchor, deadline, isCorrected)
    }
  }
  for (const { id } of outdated) db.prepare('DELETE FROM folder_events WHERE id = ?').run(id)
  for (const moved of stored.filter(({ isUserEdited }) => isUserEdited)) explainMovedDeadline(db, moved, deadlines)
}

/** Brings all open and done deadlines up to what the program knows now: a new version may bring the holidays of a year or
 *  another rule. What is done stays done, and what was deleted stays away. Answers whether anything has changed. */
export function refreshDeadlines(db: Database): boolean {
  const before = db.prepare('SELECT total_changes()').pluck()
  const changes = before.get()
  db.transaction(() => {
    for (const { id } of readKeyDates(db, 'TRUE')) recomputeDeadlines(db, id)
  })()
  return before.get() !== changes
}

/** Runs a change of what the case says about itself. Where another rule holds now, its deadlines are computed anew. */
export function changeMatter(db: Database, folderId: string, write: () => void): void {
  const listRules = () =>
    new Map(
      readKeyDates(db, 'anchors.folder_id = ?', folderId).map((anchor) => [
        anchor.id,
        rulesForAnchor(anchor)
          .map(({ id }) => id)
          .join(),
      ]),
    )
  const before = listRules()
  write()
  for (const [anchorId, rules] of listRules()) {
    if (rules !== before.get(anchorId)) recomputeDeadlines(db, anchorId, { isCorrected: true })
  }
}

export function readMatter(db: Database, folderId: string): string {
  const row = db.prepare<[string], MatterRow>(`SELECT ${MATTER} FROM folders WHERE id = ?`).get(folderId)
  return row ? describeMatter(row) : ''
}

type MatterRow = { matter: string; description: string }

const MATTER = `folders.description, folders.name || ifnull((
  SELECT group_concat('；' || value, '') FROM folder_facts
  WHERE folder_id = folders.id AND (field LIKE '%案号%' OR field LIKE '%案由%')
), '') AS matter`

/** The name of a case, its numbers and its cause: these tell which kind of case it is. Its description may hold a number too. */
function describeMatter({ matter, description }: MatterRow): string {
  return [matter, ...findFacts(description, ['caseNumber']).map(({ value }) => value)].join('；')
}

export type KeyDateRow = Required<DeadlineAnchor> & {
  id: string
  folderId: string
  deletedRules: string
}

export function readKeyDates(db: Database, condition: string, ...values: string[]): KeyDateRow[] {
  return db
    .prepare<string[], Omit<KeyDateRow, 'interruptions'> & MatterRow & { interruptions: string }>(
      `SELECT anchors.id, anchors.folder_id AS folderId, anchor_type AS type, date, title, basis,
        rule AS kind, interruptions, deleted_rules AS deletedRules, ${MATTER}
      FROM folder_events AS anchors JOIN folders ON folders.id = anchors.folder_id
      WHERE anchors.kind = 'anchor' AND ${condition} ORDER BY date`,
    )
    .all(...values)
    .map(({ description, ...keyDate }) => ({
      ...keyDate,
      matter: describeMatter({ ...keyDate, description }),
      interruptions: readInterruptions(keyDate.interruptions),
    }))
}

type StoredDeadline = {
  id: string
  rule: string
  date: string
  basis: string
  explainJson: string
  isUserEdited: 0 | 1
}

export const MOVED_BY_LAWYER = '律师手改：'

/** The computation as it is now, what the lawyer did, and where the law gives another day than it did then. Where its rule no
 *  longer holds, the computation stays as it was. */
function explainMovedDeadline(db: Database, stored: StoredDeadline, deadlines: ComputedDeadline[]): void {
  const { id, date } = stored
  const deadline = deadlines.find(({ rule }) => rule === stored.rule)
  const steps = parseTextList(stored.explainJson)
  const known = steps.filter((line) => !line.startsWith(RECOMPUTED))
  const changes = known.filter((line) => line.startsWith(MOVED_BY_LAWYER))
  const explanation = deadline ? [...explanationLines(deadline), ...changes] : known
  if (!deadline) explanation.push(`${RECOMPUTED}情形，没有这条期限。你手改过它，所以没有删，请核对。`)
  else if (deadline.due !== date && (known.length < steps.length || !known.includes(dueStep(deadline.due)))) {
    const order = deadline.due < date ? '早' : '晚'
    explanation.push(`${RECOMPUTED}起算日推算，期限届满日是 ${deadline.due}，比手改的 ${date} ${order}，请核对。`)
  }
  const news = { id, basis: deadline?.basis ?? stored.basis, explanation: JSON.stringify(explanation) }
  db.prepare(
    `UPDATE folder_events SET basis = @basis, explain_json = @explanation
    WHERE id = @id AND (basis, explain_json) <> (@basis, @explanation)`,
  ).run(news)
}

function saveDeadline(
  db: Database,
  id: string,
  { id: anchorId, folderId }: KeyDateRow,
  deadline: ComputedDeadline,
  reopens = false,
): void {
  db.prepare(
    `INSERT INTO folder_events (
      id, folder_id, kind, anchor_id, date, title, basis, rule, law_ref, law_article_id, confidence, explain_json,
      remind_at_json, created_at, updated_at
    ) VALUES (
      @id, @folderId, 'deadline', @anchorId, @due, @ruleLabel, @basis, @rule, @lawRef, @articleId, @confidence,
      @explanation, @reminders, @now, @now
    ) ON CONFLICT (id) DO UPDATE SET
      status = iif(@reopens AND date <> excluded.date, 'open', status), date = excluded.date, title = excluded.title,
      basis = excluded.basis, rule = excluded.rule, law_ref = excluded.law_ref, law_article_id = excluded.law_article_id,
      confidence = excluded.confidence, explain_json = excluded.explain_json, remind_at_json = excluded.remind_at_json,
      updated_at = excluded.updated_at
    WHERE (rule, date, title, basis, explain_json) <> (
      excluded.rule, excluded.date, excluded.title, excluded.basis, excluded.explain_json
    )`,
  ).run({
    id,
    folderId,
    anchorId,
    reopens: Number(reopens),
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
