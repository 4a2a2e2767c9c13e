// An update may bring the holidays of a year, or a rule that gives less time. The stored deadlines then move, and the lawyer has to
// hear of it: in his head and in his calendar they stand on their old days.

import type { Database } from 'better-sqlite3'
import { refreshDeadlines } from './startedDeadlines'

type OpenDeadline = { id: string; folderName: string; title: string; date: string }

/** A line for each open deadline that is another one now; null when nothing at all has changed. */
export function refreshAndCompare(db: Database): string[] | null {
  const before = listOpenDeadlines(db)
  if (!refreshDeadlines(db)) return null
  const after = listOpenDeadlines(db)
  const name = ({ title, date }: OpenDeadline) => `${title} ${date}`
  const news = [...after.values()].flatMap((deadline) => {
    const old = before.get(deadline.id)
    if (old && name(old) === name(deadline)) return []
    return `${deadline.folderName} · ${name(deadline)}（${old ? `原为${name(old)}` : '新增'}）`
  })
  const gone = [...before.values()].filter(({ id }) => !after.has(id))
  return [...news, ...gone.map((deadline) => `${deadline.folderName} · ${name(deadline)}（不再列出）`)]
}

function listOpenDeadlines(db: Database): ReadonlyMap<string, OpenDeadline> {
  const deadlines = db
    .prepare<[], OpenDeadline>(
      `SELECT folder_events.id, folders.name AS folderName, title, date
      FROM folder_events JOIN folders ON folders.id = folder_id
      WHERE kind = 'deadline' AND status <> 'done' ORDER BY date, folder_events.rowid`,
    )
    .all()
  return new Map(deadlines.map((deadline) => [deadline.id, deadline]))
}
