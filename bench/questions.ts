// How often the article that answers a law question stands among the materials of its first search, and what loses the rest.

import BetterSqlite3, { type Database } from 'better-sqlite3'
import { findCitedArticles } from '../main/library/citedArticles'
import { retrieveQaSources } from '../main/library/retrieval'
import { findArticles } from '../main/library/searchArticles'
import { fallbackKeywords } from '../main/questions/searchWords'
import { LAW_QUESTIONS, type LawQuestion } from './lawQuestions'

/** Of a keyword's hits the first six count. */
const SCORED_HITS = 6

measureLawQuestions(process.argv[2] ?? '')

function measureLawQuestions(file: string): void {
  const db = new BetterSqlite3(file, { readonly: true })
  const counts: Record<string, number> = {}
  let totalMs = 0
  let slowestMs = 0
  for (const one of LAW_QUESTIONS) {
    const [wanted] = findCitedArticles(db, [{ lawTitle: one.law, articleNumber: one.article }])
    if (!wanted) throw new Error(`The library lacks ${one.law} ${one.article}`)
    const startedAt = performance.now()
    const isFound = holds(retrieveQaSources(db, one.keywords, []), wanted.articleId)
    const tookMs = performance.now() - startedAt
    totalMs += tookMs
    slowestMs = Math.max(slowestMs, tookMs)
    const outcome = isFound ? 'found by the keywords of a model' : explainLoss(db, one, wanted.articleId)
    counts[outcome] = (counts[outcome] ?? 0) + 1
    if (!isFound) console.log(`${outcome}: ${one.question} ${wanted.lawTitle}${wanted.displayNumber}`)
    const others = {
      'found by the words of the question': retrieveQaSources(db, fallbackKeywords(one.question), []),
      'found by law and number': retrieveQaSources(db, [], [{ lawTitle: one.law, articleNumber: one.article }]),
    }
    for (const [way, sources] of Object.entries(others)) {
      counts[way] = (counts[way] ?? 0) + Number(holds(sources, wanted.articleId))
    }
  }
  console.table(counts)
  console.log(
    `A search takes ${Math.round(totalMs / LAW_QUESTIONS.length)} ms, the slowest ${Math.round(slowestMs)} ms`,
  )
  db.close()
}

function holds(sources: { targetId: string }[], articleId: string): boolean {
  return sources.some(({ targetId }) => targetId === articleId)
}

function explainLoss(db: Database, { keywords }: LawQuestion, articleId: string): string {
  const places = keywords.map((keyword) => findArticles(db, keyword).findIndex(({ id }) => id === articleId))
  if (places.some((place) => place >= 0 && place < SCORED_HITS)) return 'lost to the limit of nine articles'
  if (places.some((place) => place >= 0)) return 'lost, for only six hits of a keyword count'
  const read = db.prepare<[string], { text: string }>('SELECT text FROM articles WHERE id = ?').get(articleId)
  const isThere = keywords.some((keyword) => read?.text.includes(keyword))
  return isThere ? 'lost, for only thirty hits of a keyword are read' : 'lost, for it has none of the keywords'
}
