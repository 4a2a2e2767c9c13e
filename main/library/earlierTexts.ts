// What a text of another day means by the number of an article. Laws are renumbered: who cited 公司法第二十条 in 2019 meant what
// now stands in 第二十三条.

import type { Database } from 'better-sqlite3'
import { FORMER_VERSION, NEW_VERSION } from '../../shared/library/lawRefSpans'
import { isReworded } from '../../shared/library/successors'
import { prepareOnce } from '../base/sql'
import { agreesInNotes, type LawsByTitle, normalizeLawTitle, preferLaw, readVersion, type TitledLaw } from './lawTitles'

/** `meantDay` is there when another text was in force than the one that the library has: the numbers may be others. With
 *  `isYounger` this one didn't even exist. */
export type Edition = { law: TitledLaw; meantDay?: string; isYounger?: boolean }

/** The text of a law that a citation of that day means. The laws are grouped by `normalizeLawTitle`. An empty day means today,
 *  unless the citation itself names a version: a year, the former text or the new one. */
export function findEdition(laws: LawsByTitle, title: string, citedOn = ''): Edition | undefined {
  const sameTitle = laws.get(normalizeLawTitle(title)) ?? []
  const law = preferLaw(sameTitle, title)
  const version = readVersion(title)
  // Without its last figure the day sorts before itself, and behind those of all earlier texts.
  const formerDay = title.includes(FORMER_VERSION) && law?.inForceSince.slice(0, -1)
  const day = formerDay || (version ? `${version}-12-31` : citedOn)
  // Many laws come into force months after their year, or after people have begun to write of the new text.
  const dateOf = (one: TitledLaw) => (version || title.includes(NEW_VERSION) ? one.promulgationDate : one.inForceSince)
  if (!law || !day || dateOf(law) <= day || (version && readVersion(law.title) === version)) return law && { law }
  const [earlier] = sameTitle
    .filter((one) => dateOf(one) && dateOf(one) <= day && agreesInNotes(one.title, title))
    .sort((one, other) => (dateOf(one) < dateOf(other) ? 1 : -1))
  return earlier ? { law: earlier } : { law, meantDay: day, isYounger: law.promulgationDate > day }
}

export type EarlierArticle = {
  /** Where the words went, or what has taken the number. */
  articleId: string
  /** Empty when no article in force has the words any more. */
  presentNumber: string
  presentText: string
  text: string
  /** The number means today what it meant then. */
  isSame: boolean
  year: string
}

/** What the article with this number said on that day, if the library has held that text. */
export function findEarlierArticle(
  db: Database,
  lawId: string,
  articleNumber: number,
  day: string,
): EarlierArticle | undefined {
  const id = `${lawId}-${String(articleNumber).padStart(4, '0')}`
  // A version keeps the id that its article had, and goes where the words go.
  const row = prepareOnce<[{ id: string; day: string }], EarlierRow>(
    db,
    `SELECT articles.id AS articleId, display_number AS presentNumber, articles.text AS presentText, articles.status,
      article_versions.text,
      articles.id = @id AND articles.text = article_versions.text AS isSame,
      substr(article_versions.id, length(@id) + 2, 4) AS year
    FROM article_versions JOIN articles ON articles.id = article_id
    WHERE article_versions.id > @id || '-' AND article_versions.id <= @id || '-' || @day
      AND length(article_versions.id) = length(@id) + length('-2018-10-26')
    ORDER BY article_versions.id DESC LIMIT 1`,
  ).get({ id, day })
  if (!row) return undefined
  const { status, ...earlier } = row
  const isInForce = status !== 'repealed' && isReworded(row.text, row.presentText)
  return { ...earlier, presentNumber: isInForce ? row.presentNumber : '', isSame: row.isSame === 1 }
}

type EarlierRow = Omit<EarlierArticle, 'isSame'> & { isSame: 0 | 1; status: string }
