// Reads key dates and deadlines as they cross the bridge.

import type { Database } from 'better-sqlite3'
import { daysUntil, findRule, reminderDates } from '../../shared/folders/deadlines'
import type { FolderEvent } from '../../shared/folders/folders'
import { parseTextList } from '../base/sql'
import { articleExists } from '../library/articleRows'

export const EVENT_COLUMNS = `
  folder_events.id, kind, anchor_id AS anchorId, anchor_type AS anchorType, date, title, basis, rule, law_ref AS lawRef,
  law_article_id AS lawArticleId, confidence, explain_json AS explainJson, remind_at_json AS remindAtJson, status,
  is_user_edited AS isUserEdited`

export type EventRow = Omit<FolderEvent, 'lawQuote' | 'explain' | 'remindAt' | 'isUserEdited' | 'daysLeft'> & {
  explainJson: string
  remindAtJson: string
  isUserEdited: 0 | 1
}

/** For the rows of one list: it looks up each article once. */
export function eventReader(db: Database, today: string): (row: EventRow) => FolderEvent {
  const articleIds = new Map<string, string>()
  return (row) => {
    const lawArticleId = articleIds.get(row.lawArticleId) ?? findArticleId(db, row)
    articleIds.set(row.lawArticleId, lawArticleId)
    return {
      id: row.id,
      kind: row.kind === 'anchor' ? 'anchor' : 'deadline',
      anchorId: row.anchorId,
      anchorType: row.anchorType,
      date: row.date,
      title: row.title,
      basis: row.basis,
      rule: row.rule,
      lawRef: row.lawRef,
      lawArticleId,
      lawQuote: (row.kind === 'deadline' && findRule(row.rule)?.lawQuote) || '',
      confidence: row.confidence,
      explain: parseTextList(row.explainJson),
      remindAt: row.anchorType === 'hearing' ? reminderDates(row.date) : parseTextList(row.remindAtJson),
      status: row.status === 'done' ? 'done' : 'open',
      isUserEdited: row.isUserEdited === 1,
      daysLeft: daysUntil(row.date, today),
    }
  }
}

/** A library may hold the law under another id than the rules name, and may get it later than the deadline: the link must
 *  open all the same. Empty while the library lacks it. */
function findArticleId(db: Database, { kind, rule, lawArticleId }: EventRow): string {
  const lawRef = kind === 'deadline' ? findRule(rule)?.lawRef : undefined
  if (!lawRef || articleExists(db, lawArticleId)) return lawArticleId
  const sameArticle = db
    .prepare<[string, string], string>(
      `SELECT articles.id FROM articles JOIN laws ON laws.id = law_id
      WHERE laws.title = ? AND display_number = ? AND is_deleted = 0
      ORDER BY laws.status <> 'effective', articles.status <> 'effective'`,
    )
    .pluck()
  return sameArticle.get(lawRef.lawTitle, lawRef.displayNumber) ?? ''
}
