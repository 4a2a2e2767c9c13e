// Which law of the desk a text is an edition of.

import type { Database } from 'better-sqlite3'
import type { StoredEdition } from '../../shared/corpus/lawEdition'
import { splitVersion } from '../../shared/corpus/lawPreamble'

export type StoredLaw = StoredEdition & { id: string; title: string; category: string; status: string; region: string }

/** By its whole title, else by the title without its version and without 中华人民共和国. Of several the one in force. */
export function findStoredLaw(db: Database, title: string): StoredLaw | undefined {
  const wanted = writePlainTitle(title)
  const laws = db
    .prepare<[], StoredLaw>(
      `${SELECT_LAW} WHERE is_deleted = 0 ORDER BY status = 'effective' DESC, status = 'pending' DESC, effective_date DESC`,
    )
    .all()
  const isOtherEdition = (law: StoredLaw) => splitVersion(law.title).version !== ''
  return (
    laws.find((law) => law.title === title) ??
    laws.find((law) => writePlainTitle(law.title) === wanted && !isOtherEdition(law))
  )
}

export function getStoredLaw(db: Database, lawId: string): StoredLaw | undefined {
  return db.prepare<[string], StoredLaw>(`${SELECT_LAW} WHERE id = ?`).get(lawId)
}

const SELECT_LAW = `
  SELECT id, title, category, status, promulgation_date AS promulgationDate, effective_date AS effectiveDate,
    article_count AS articleCount, region
  FROM laws`

function writePlainTitle(title: string): string {
  return splitVersion(title).title.replace('中华人民共和国', '').replace(/\s/g, '')
}
