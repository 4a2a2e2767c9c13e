// Reads key dates and deadlines as they cross the bridge.

import type { Database } from 'better-sqlite3'
import { daysUntil, findRule, reminderDates } from '../../shared/folders/deadlines'
import { OWN_PERIOD } from '../../shared/folders/deadlineTypes'
import type { FolderEvent } from '../../shared/folders/folders'
import { describeOvertaking, listActs } from '../../shared/folders/overtaken'
import { readPeriod } from '../../shared/folders/ownPeriods'
import { parseTextList } from '../base/sql'
import { articleExists } from '../library/articleRows'
import { type KeyDateRow, readKeyDates } from './startedDeadlines'

export const EVENT_COLUMNS = `
  folder_events.id, folder_id AS folderId, kind, anchor_id AS anchorId, anchor_type AS anchorType, date, title, basis,
  rule, law_ref AS lawRef, law_article_id AS lawArticleId, confidence, explain_json AS explainJson,
  remind_at_json AS remindAtJson, interruptions, status, is_user_edited AS isUserEdited`

type Computed =
  'lawQuote' | 'explain' | 'remindAt' | 'isUserEdited' | 'startDate' | 'isNamedDay' | 'overtaken' | 'daysLeft'
export type EventRow = Omit<FolderEvent, Computed> & {
  folderId: string
  explainJson: string
  remindAtJson: string
  isUserEdited: 0 | 1
}

/** For the rows of one list: it looks up each article and the key dates of each case once. */
export function eventReader(db: Database, today: string): (row: EventRow) => FolderEvent {
  const articleIds = new Map<string, string>()
  const cases = new Map<string, Case>()
  return (row) => {
    const { keyDates, acts } = cases.get(row.folderId) ?? readCase(db, row.folderId)
    cases.set(row.folderId, { keyDates, acts })
    const start = keyDates.find(({ id }) => id === row.anchorId)
    const isOpen = row.kind === 'deadline' && row.status !== 'done'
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
      interruptions: row.interruptions,
      explain: parseTextList(row.explainJson),
      remindAt: row.anchorType === 'hearing' ? reminderDates(row.date) : parseTextList(row.remindAtJson),
      status: row.status === 'done' ? 'done' : 'open',
      isUserEdited: row.isUserEdited === 1,
      startDate: start?.date ?? '',
      isNamedDay: start?.type === OWN_PERIOD && readPeriod(start.kind)?.amount === 0,
      overtaken: isOpen && start ? describeOvertaking(row.rule, start.date, acts, today) : '',
      daysLeft: daysUntil(row.date, today),
    }
  }
}

type Case = { keyDates: KeyDateRow[]; acts: ReturnType<typeof listActs> }

function readCase(db: Database, folderId: string): Case {
  const keyDates = readKeyDates(db, 'anchors.folder_id = ?', folderId)
  return { keyDates, acts: listActs(keyDates) }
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
