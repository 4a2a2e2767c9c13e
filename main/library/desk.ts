// What the library shows as a whole: the laws on the desk and in the trash, the desk's counts, the import ledger and
// the data of the home page.

import type { Database } from 'better-sqlite3'
import type { Dashboard } from '../../shared/app/app'
import { ARCHIVED_LAW_STATUSES } from '../../shared/library/lawStatus'
import type { Article, DeskSummary, Law, LawDataVersion } from '../../shared/library/laws'
import { placeholders } from '../base/sql'
import { queryNotes } from '../notes/noteRows'
import { queryArticles } from './articleRows'
import { queryLaws } from './lawRows'

export function listLaws(db: Database): Law[] {
  return queryLaws(db, 'WHERE is_deleted = 0 ORDER BY title')
}

/** The trash, the law deleted last first. */
export function listDeletedLaws(db: Database): Law[] {
  return queryLaws(db, 'WHERE is_deleted = 1 ORDER BY updated_at DESC')
}

/** The laws on the desk that are no longer in force. */
export function archivedDeskLaws(db: Database): Law[] {
  return queryLaws(db, `WHERE is_deleted = 0 AND ${IS_ARCHIVED} ORDER BY title`, ...ARCHIVED_LAW_STATUSES)
}

export function dashboard(db: Database): Dashboard {
  return {
    laws: listLaws(db),
    recentNotes: queryNotes(db, 'WHERE notes.is_deleted = 0 ORDER BY notes.updated_at DESC LIMIT 6'),
    untouchedNotes: queryNotes(db, 'WHERE notes.is_deleted = 0 ORDER BY notes.updated_at LIMIT 30'),
    favoriteArticles: favoriteArticles(db).slice(0, 8),
    // The unary plus keeps SQLite from walking every article to look for its view.
    recentArticles: queryArticles(
      db,
      `JOIN recent_articles ON +recent_articles.article_id = articles.id
      WHERE laws.is_deleted = 0 ORDER BY recent_articles.viewed_at DESC LIMIT 6`,
    ),
    stats: countRecords(db),
  }
}

export function favoriteArticles(db: Database): Article[] {
  return queryArticles(
    db,
    `JOIN favorites ON favorites.target_type = 'article' AND favorites.target_id = articles.id
    WHERE laws.is_deleted = 0 ORDER BY articles.law_id, articles.sort_order`,
  )
}

export function deskSummary(db: Database): DeskSummary {
  const { lawCount } = db
    .prepare<[], Pick<DeskSummary, 'lawCount'>>('SELECT COUNT(*) AS lawCount FROM laws WHERE is_deleted = 0')
    .get() as Pick<DeskSummary, 'lawCount'>
  const byRegion = db
    .prepare<unknown[], DeskSummary['byRegion'][number]>(
      `SELECT region, COUNT(*) AS count, COUNT(*) FILTER (WHERE NOT ${IS_ARCHIVED}) AS currentCount
      FROM laws WHERE is_deleted = 0 AND region <> ''
      GROUP BY region ORDER BY count DESC, region`,
    )
    .all(...ARCHIVED_LAW_STATUSES)
  return { lawCount, byRegion }
}

/** The import ledger of the laws on the desk, the newest import first. */
export function listLawDataVersions(db: Database): LawDataVersion[] {
  return db
    .prepare<[], LawDataVersion>(
      `SELECT version.id, law_id AS lawId, title AS lawTitle, source_hash AS sourceHash, imported_at AS importedAt,
        version.article_count AS articleCount, version.section_count AS sectionCount,
        added_article_count AS addedArticleCount, updated_article_count AS updatedArticleCount,
        missing_article_count AS missingArticleCount
      FROM law_data_versions version JOIN laws ON laws.id = law_id
      WHERE is_deleted = 0 ORDER BY imported_at DESC, title`,
    )
    .all()
}

const IS_ARCHIVED = `status IN (${placeholders(ARCHIVED_LAW_STATUSES)})`

/** Each law knows how many articles it has. To count them anew is a thousand separate reads, seconds on a hard disk. */
function countRecords(db: Database): Dashboard['stats'] {
  return db
    .prepare<[], Dashboard['stats']>(
      `SELECT COUNT(*) AS lawCount, COALESCE(SUM(article_count), 0) AS articleCount,
        (SELECT COUNT(*) FROM notes WHERE is_deleted = 0) AS noteCount,
        (SELECT COUNT(*) FROM folders) AS folderCount
      FROM laws WHERE is_deleted = 0`,
    )
    .get() as Dashboard['stats']
}
