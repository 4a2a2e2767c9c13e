// What the library holds on a few keywords: sources for a law question, and hits for the disputed issues of a case.

import type { Database } from 'better-sqlite3'
import { clipExcerpt, countCharacters } from '../../shared/base/clipText'
import { articleStatus, labelArticle } from '../../shared/library/lawStatus'
import type { CaseFactsHits, LawRef, QaSource } from '../../shared/library/search'
import { type CitedArticle, findAskedArticles } from './citedArticles'
import { type ArticleHit, findKeywordArticles, searchArticles } from './searchArticles'
import { findNotes, searchCaseReferencesLike } from './searchNotes'
import {
  containsAny,
  expandQueryVariants,
  isSearchable,
  isShortQuery,
  listRuns,
  makeFtsQuery,
  readGuidingCaseNumbers,
} from './searchQuery'

const QA_SOURCE_LIMIT = 14
const QA_ARTICLE_LIMIT = 9
const MAX_REFS = 6
const SCORED_KEYWORDS = 6
/** As much as so many keywords. */
const WORDING_WEIGHT = 4

/** `isNamed`: asked for by title and number, not found by its words. */
export type QaMaterial = QaSource & { isNamed?: true }

/** Grounding for a law question: the articles that it or the model named, then what the keywords find among articles,
 *  notes, the case library and the user's case references. `wordings` is what the articles might say: statutes have other words
 *  than lawyers, and 情势变更 stands in none. */
export function retrieveQaSources(
  db: Database,
  keywords: string[],
  refs: LawRef[],
  wordings: string[] = [],
): QaMaterial[] {
  const named = findAskedArticles(db, refs.slice(0, MAX_REFS))
  const sources = named.map((article): QaMaterial => ({ ...articleSource(article), isNamed: true }))
  for (const hit of findBestArticles(db, keywords, 6, wordings)) {
    const source = articleSource({ ...hit, articleId: hit.id })
    if (sources.length >= QA_ARTICLE_LIMIT) break
    if (!hasSource(sources, source)) sources.push(source)
  }
  sources.push(...noteSources(db, keywords), ...caseSources(db, keywords))
  for (const keyword of searchableKeywords(keywords, 3)) {
    if (sources.length >= QA_SOURCE_LIMIT) break
    const source = caseReferenceSource(db, keyword)
    if (source && !hasSource(sources, source)) sources.push(source)
  }
  return sources.slice(0, QA_SOURCE_LIMIT)
}

/** The library's hits for one disputed issue of a case. */
export function searchCaseFactsHits(db: Database, keywords: string[]): CaseFactsHits {
  const articles = findBestArticles(db, keywords, 8).slice(0, 8)
  const cases = rankHits(
    10,
    findEach(keywords, (keyword) => findGuidingCases(db, keyword, 5)),
  ).slice(0, 4)
  return {
    articles: articles.map(({ id, lawTitle, displayNumber, status, lawStatus, snippet, text }) => ({
      articleId: id,
      lawTitle,
      displayNumber,
      status: articleStatus(status, lawStatus),
      snippet: snippet?.trim() || clipExcerpt(text, 120),
    })),
    cases: cases.map(({ id, number, title, gist }) => ({
      caseId: id,
      number,
      title,
      snippet: clipExcerpt(gist, 120),
    })),
  }
}

/** Those that hold the most keywords come first, and those that say what was expected. The article that answers a question is
 *  seldom among the best for one of its words, which thousands may have: so all keywords are searched for together too. */
function findBestArticles(
  db: Database,
  keywords: string[],
  countOfEach: number,
  wordings: string[] = [],
): ArticleHit[] {
  const searched = searchableKeywords(keywords, SCORED_KEYWORDS).map(expandQueryVariants)
  const lists = [
    ...findEach(keywords, (keyword) => findKeywordArticles(db, keyword)),
    ...findTogether(db, searched),
    ...wordings.map((wording) => searchArticles(db, makeFtsQuery(listRuns(wording, 3)), {})),
  ]
  const best = lists.map((list) => list.slice(0, countOfEach))
  const rate = ({ text }: ArticleHit) =>
    searched.reduce((sum, variants) => sum + rateBest(variants, (word) => rateWord(text, word)), 0) +
    WORDING_WEIGHT * rateBest(wordings, (wording) => sharePairs(text, wording))
  return rankHits(100, best)
    .map((hit) => ({ hit, rating: rate(hit) }))
    .sort((one, other) => other.rating - one.rating)
    .map(({ hit }) => hit)
}

function rateBest(texts: string[], rate: (text: string) => number): number {
  return Math.max(0, ...texts.map(rate))
}

/** 1 for a text that holds the word. For 未缴纳社会保险费 a statute says 未依法为劳动者缴纳社会保险费: there the pairs of characters
 *  tell. */
function rateWord(text: string, word: string): number {
  if (text.includes(word)) return 1
  const share = sharePairs(text, word)
  return share >= 0.5 ? 0.7 * share : 0
}

/** How many of the pairs of characters the text has too, from 0 to 1. */
function sharePairs(text: string, words: string): number {
  const pairs = listRuns(words, 2)
  return pairs.filter((pair) => text.includes(pair)).length / pairs.length
}

/** Among all articles, and among those of statutes alone, where pieces of the words count too: many regulations repeat a
 *  statute's words. */
function findTogether(db: Database, searched: string[][]): ArticleHit[][] {
  const words = searched.flat().filter((word) => !isShortQuery(word))
  if (words.length === 0) return []
  const pieces = [...new Set(words.flatMap((word) => listRuns(word, 3)))]
  const isOfStatute = { sql: 'a.law_id IN (SELECT id FROM laws WHERE category = ?)', values: ['法律'] }
  return [
    searchArticles(db, makeFtsQuery(words), {}),
    searchArticles(db, makeFtsQuery(words), {}, isOfStatute),
    searchArticles(db, makeFtsQuery(pieces), {}, isOfStatute),
  ]
}

function articleSource(article: Omit<CitedArticle, 'isUserModified'>): QaSource {
  const { excerpt, mark } = makeExcerpt(article.text, MAX_ARTICLE_CHARS)
  const label = labelArticle({ ...article, status: articleStatus(article.status, article.lawStatus) })
  return { kind: 'article', targetId: article.articleId, label: label + mark, excerpt }
}

/** An empty note among the best three is left out and not replaced. */
function noteSources(db: Database, keywords: string[]): QaSource[] {
  return rankHits(
    100,
    findEach(keywords, (keyword) => findNotes(db, keyword).slice(0, 4)),
  )
    .slice(0, 3)
    .filter((note) => note.content.trim())
    .map((note) => {
      const { excerpt, mark } = makeExcerpt(note.content, MAX_NOTE_CHARS, keywords)
      return { kind: 'note', targetId: note.id, label: `个人笔记《${note.title}》${mark}`, excerpt }
    })
}

/** The longest article of a national law fits. Some local documents have no articles and come as one. */
const MAX_ARTICLE_CHARS = 4000
const MAX_NOTE_CHARS = 800

/** The whole text, or the part of it where the keywords stand. `mark` tells the lawyer and the model that there is more. */
function makeExcerpt(text: string, limit: number, keywords: string[] = []): { excerpt: string; mark: string } {
  const whole = text.trim()
  if (countCharacters(whole) <= limit) return { excerpt: whole, mark: '' }
  const places = keywords.map((keyword) => whole.indexOf(keyword)).filter((place) => place >= 0)
  const windows = places.map((place) => {
    const start = Math.max(0, place - limit / 4)
    return { start, count: places.filter((other) => other >= start && other < start + limit).length }
  })
  const start = windows.sort((one, other) => other.count - one.count)[0]?.start ?? 0
  const excerpt = clipExcerpt(whole.slice(start).replace(HALF_CHARACTER, ''), limit)
  const total = countCharacters(whole).toLocaleString('en-US')
  return { excerpt: start > 0 ? `…${excerpt}` : excerpt, mark: `（节选，全文 ${total} 字）` }
}
const HALF_CHARACTER = /^[\uDC00-\uDFFF]/

/** Guiding cases and those of the gazette. One without a gist among the best two is left out and not replaced. */
function caseSources(db: Database, keywords: string[]): QaSource[] {
  const guiding = findEach(keywords, (keyword) => findGuidingCases(db, keyword, 4))
  const gazette = findEach(keywords, (keyword) => findGazetteCases(db, keyword, 4))
  return rankHits<CaseHit>(10, [...guiding, ...gazette])
    .slice(0, 2)
    .filter(({ gist }) => gist.trim())
    .map(({ id, number, title, gist }) => ({
      kind: number ? 'case' : 'gazetteCase',
      targetId: id,
      label: `${number ? `指导性案例第${number}号` : '公报案例'}：${clipExcerpt(title, 40)}`,
      excerpt: clipExcerpt(gist, 600),
    }))
}

/** The case reference changed last that contains the keyword, as a source that opens its note. */
function caseReferenceSource(db: Database, keyword: string): QaSource | undefined {
  const [reference] = searchCaseReferencesLike(db, [keyword])
  return (
    reference && {
      kind: 'note',
      targetId: reference.noteId,
      label: `你记录的案例《${clipExcerpt(reference.title, 30)}》`,
      excerpt: clipExcerpt([reference.summary, reference.quote].filter(Boolean).join('\n'), 400),
    }
  )
}

function hasSource(sources: QaSource[], { kind, targetId }: QaSource): boolean {
  return sources.some((source) => source.kind === kind && source.targetId === targetId)
}

/** What each of the first keywords finds. */
function findEach<Hit>(keywords: string[], find: (keyword: string) => Hit[]): Hit[][] {
  return searchableKeywords(keywords, SCORED_KEYWORDS).map(find)
}

/** The best first: a hit scores by its place in each list, the first place `topScore`. */
function rankHits<Hit extends { id: string }>(topScore: number, lists: Hit[][]): Hit[] {
  const ranked = new Map<string, { hit: Hit; score: number }>()
  for (const [place, hit] of lists.flatMap((list) => [...list.entries()])) {
    const known = ranked.get(hit.id)
    if (known) known.score += topScore - place
    else ranked.set(hit.id, { hit, score: topScore - place })
  }
  return [...ranked.values()].sort((one, other) => other.score - one.score).map(({ hit }) => hit)
}

function searchableKeywords(keywords: string[], limit: number): string[] {
  return keywords
    .slice(0, limit)
    .map((keyword) => keyword.trim())
    .filter(isSearchable)
}

type CaseHit = { id: string; number?: number; title: string; gist: string }
type GuidingCaseHit = CaseHit & { number: number }

function findGuidingCases(db: Database, keyword: string, limit: number): GuidingCaseHit[] {
  const match = containsAny(['title', 'keywords_json', 'gist'], [keyword])
  return db
    .prepare<unknown[], GuidingCaseHit>(
      `SELECT id, number, title, gist FROM guiding_cases
      WHERE ${match.sql} OR number IN (SELECT value FROM json_each(?)) ORDER BY number DESC LIMIT ?`,
    )
    .all(...match.values, readGuidingCaseNumbers(keyword), limit)
}

function findGazetteCases(db: Database, keyword: string, limit: number): CaseHit[] {
  const match = containsAny(['title', 'summary'], [keyword])
  return db
    .prepare<unknown[], CaseHit>(
      `SELECT id, title, summary AS gist FROM gazette_cases WHERE ${match.sql} AND summary <> ''
      ORDER BY issue_year DESC, issue_no DESC LIMIT ?`,
    )
    .all(...match.values, limit)
}
