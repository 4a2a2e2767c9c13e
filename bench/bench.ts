// Fills a fresh library from a folder of law files and compares what the program does with the bare work of SQLite.

import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import BetterSqlite3, { type Database, type Options } from 'better-sqlite3'
import { importProcessedLaws } from '../main/corpus/seedLaws'
import { upsertLaw } from '../main/corpus/writeLaw'
import { migrateDatabase } from '../main/database/migrate'
import { getArticle, listArticles } from '../main/library/articles'
import { resolveLawRefs } from '../main/library/citedArticles'
import { dashboard } from '../main/library/desk'
import { toggleArticleFavorite } from '../main/library/favorites'
import { permanentlyDeleteLaw } from '../main/library/laws'
import { retrieveQaSources } from '../main/library/retrieval'
import { search } from '../main/library/search'
import { createNote } from '../main/notes/notes'
import type { ProcessedLaw } from '../shared/library/laws'
import { findBareHits, findPlainArticleHits, insertCorpusRows, readArticles, readCorpusRows } from './bareWork'
import { atMost, type Comparison, compare, printTable } from './measure'

/**
 * Both ways of searching are covered: 合同 is too short for the index and is scanned for, while the
 * others, with four characters, go through it.
 */
const QUERIES = {
  'a common word': '人民政府',
  'a rare one': '高空抛物',
  'two characters': '合同',
  'no match': '子虚乌有',
}
const KEYWORDS = ['违约责任', '解除合同', '押金']

/** A listing that asks for each of its rows needs hundreds. */
const MAX_STATEMENTS = 30

const [folder] = process.argv.slice(2)
if (!folder) throw new Error('Usage: npm run bench -- FOLDER, a folder of law files')
/**
 * Set before runBenchmark is called, since the library and the seeded copies are both made in this
 * folder.
 */
const workFolder = fs.mkdtempSync(path.join(os.tmpdir(), 'kestrane-bench-'))
try {
  console.info = () => {} // The import reports its progress at every run.
  runBenchmark(folder)
} finally {
  fs.rmSync(workFolder, { recursive: true })
}

/**
 * The order counts. The corpus must be in before notes can be linked to its articles, and the
 * deletion comes last because it takes the largest law from the library that the other comparisons
 * read. The table is printed when all of them have run, so an error in one leaves no table.
 */
function runBenchmark(folder: string): void {
  const file = path.join(workFolder, 'library.db')
  const db = openLibrary(file)
  importProcessedLaws(db, folder, { skipUnchanged: true })
  addUserData(db)
  const code = readLargestLaw(folder)
  printTable([
    compare(seeding(db, folder)),
    compare(unchangedStart(file, folder)),
    ...searches(db).map(compare),
    compare(articleList(db, code)),
    ...listings(db, file).map(compare),
    compare(deletion(db, code)),
  ])
  db.close()
}

/**
 * The foreign key setting belongs to a connection and not to the file, so it has to be made at
 * each opening. Callers close what they get.
 */
function openLibrary(file: string, options?: Options): Database {
  const db = new BetterSqlite3(file, options)
  db.pragma('journal_mode = WAL')
  db.pragma('foreign_keys = ON')
  migrateDatabase(db)
  return db
}

function readLargestLaw(folder: string): ProcessedLaw {
  const files = fs.readdirSync(folder).map((name) => path.join(folder, name))
  // Largest by the size of the file, not by the number of articles. An empty folder leaves no
  // path, and the reading below throws.
  const [largest = ''] = files.sort((one, other) => fs.statSync(other).size - fs.statSync(one).size)
  return JSON.parse(fs.readFileSync(largest, 'utf8'))
}

/** Notes, favourites and views all over the library, as listings and searches meet them. */
function addUserData(db: Database): void {
  // One rowid in 500, spread over the whole table: rowids up to 20,000 give at most 40 articles.
  const articleIds = db.prepare<[], string>('SELECT id FROM articles WHERE rowid % 500 = 0').pluck().all()
  for (const articleId of articleIds) {
    createNote(db, { title: '阅读笔记', content: '关于违约责任的要点', tags: ['要点'], articleIds: [articleId] })
    toggleArticleFavorite(db, articleId)
    getArticle(db, articleId)
  }
}

function seeding(db: Database, folder: string): Comparison {
  // Read once and before any timing, so the bare half writes rows that are already in memory,
  // while the import also has to read the files.
  const rows = readCorpusRows(db)
  const file = path.join(workFolder, 'seeded.db')
  const startAnew = () => {
    // The write-ahead log goes too, since SQLite could take one that was left behind for part of
    // the new file. Both halves use the same path by turns, which works because each closes its
    // library at the end of its run.
    for (const suffix of ['', '-wal', '-shm']) fs.rmSync(file + suffix, { force: true })
    return openLibrary(file)
  }
  return {
    operation: `seeding ${fs.readdirSync(folder).length} laws`,
    runs: 3,
    aim: atMost(1.5),
    ours: () => {
      const fresh = startAnew()
      // The empty library was opened before the clock starts. Closing it is timed, because the
      // last connection to close moves the write-ahead log into the database file.
      return () => {
        importProcessedLaws(fresh, folder, { skipUnchanged: true })
        fresh.close()
      }
    },
    bare: () => {
      const fresh = startAnew()
      return () => {
        insertCorpusRows(fresh, rows)
        fresh.close()
      }
    },
  }
}

function unchangedStart(file: string, folder: string): Comparison {
  return {
    operation: 'a start with the same laws',
    runs: 9,
    aim: { text: 'under 500 ms, nothing written', isMet: (ms) => ms < 500 },
    // Nothing is prepared here: opening the library is part of a start and is timed in both
    // halves.
    ours: () => () => {
      const db = openLibrary(file)
      // total_changes() counts the rows that this connection has changed since it was opened. What
      // the migration wrote is already in `before`, so a difference comes from the import alone.
      const countChanges = db.prepare<[], number>('SELECT total_changes()').pluck()
      const before = countChanges.get()
      importProcessedLaws(db, folder, { skipUnchanged: true })
      if (countChanges.get() !== before) throw new Error('A start with an unchanged corpus wrote to the library')
      db.close()
    },
    bare: () => () => {
      const db = openLibrary(file)
      db.prepare('SELECT law_id, source_hash FROM law_data_versions').all()
      db.close()
    },
  }
}

function searches(db: Database): Comparison[] {
  return Object.entries(QUERIES).map(([kind, query]) => {
    const hits = search(db, { query, type: 'article' }).map((hit) => hit.id)
    // Compares the ids and their order, before any run is timed. A search that is quick because it
    // finds less, or ranks otherwise, stops the benchmark here.
    const isSame = hits.join() === findPlainArticleHits(db, query).join()
    if (!isSame) throw new Error(`The search for ${query} finds other articles than the plain query`)
    return {
      operation: `search: ${kind}, ${query}`,
      runs: 15,
      aim: atMost(1.5),
      // Without the type, unlike the check above, because the bare half also looks through notes,
      // case references and laws.
      ours: () => () => search(db, { query }),
      bare: () => () => findBareHits(db, query),
    }
  })
}

function articleList(db: Database, code: ProcessedLaw): Comparison {
  return {
    operation: `listArticles: ${code.articles.length} articles`,
    runs: 25,
    aim: atMost(3),
    ours: () => () => listArticles(db, code.id),
    bare: () => () => readArticles(db, code.id),
  }
}

function listings(db: Database, file: string): Comparison[] {
  const refs = db.prepare<[], { lawTitle: string; articleNumber: number }>(`
    SELECT title AS lawTitle, article_number AS articleNumber FROM articles JOIN laws ON laws.id = law_id
    WHERE articles.rowid % 1000 = 0 LIMIT 80`)
  const cited = refs.all()
  const readTitles = () => db.prepare('SELECT id, title, status FROM laws WHERE is_deleted = 0').all()
  const listing = (operation: string, ask: (db: Database) => void, bare: () => void): Comparison => {
    // Counted once, on a connection of its own, so that the callback for each statement doesn't
    // slow the timed runs. The aim looks at this count and not at the times: 30 statements meet
    // it, 31 don't.
    const count = countStatements(file, ask)
    const aim = { text: `no query per row: ${count} in all`, isMet: () => count <= MAX_STATEMENTS }
    return { operation, runs: 15, aim, ours: () => () => ask(db), bare: () => bare }
  }
  return [
    listing('dashboard', dashboard, () => db.prepare('SELECT * FROM laws WHERE is_deleted = 0 ORDER BY title').all()),
    listing(`resolveLawRefs: ${cited.length} references`, (asked) => resolveLawRefs(asked, cited), readTitles),
    listing(
      `retrieveQaSources: ${KEYWORDS.length} keywords`,
      (asked) => retrieveQaSources(asked, KEYWORDS, cited.slice(0, 4)),
      () => {
        // Eleven statements in all: one for the titles, four for each of the two keywords that use
        // the indexes, and two for 押金, which is scanned for.
        readTitles()
        for (const keyword of KEYWORDS) findBareHits(db, keyword)
      },
    ),
  ]
}

function countStatements(file: string, ask: (db: Database) => void): number {
  let count = 0
  const db = openLibrary(file, { verbose: () => (count += 1) })
  count = 0
  ask(db)
  db.close()
  return count
}

/** Its bare work is writing the same law, which must take longer. */
function deletion(db: Database, code: ProcessedLaw): Comparison {
  return {
    operation: `deleting ${code.articles.length} articles for good`,
    runs: 5,
    aim: { text: 'less than writing them', isMet: (_, ratio) => ratio < 1 },
    ours: () => () => permanentlyDeleteLaw(db, code.id),
    // compare() calls the bare half first in each round. It removes the law untimed and then times
    // writing it, so the law is there again when the other half deletes it.
    bare: () => {
      permanentlyDeleteLaw(db, code.id)
      return () => db.transaction(() => upsertLaw(db, code, 'seed'))()
    },
  }
}
