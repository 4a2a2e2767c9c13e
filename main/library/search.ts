// The global search over articles, notes, case references and laws, and the choices of its filter panel.

import type { Database } from 'better-sqlite3'
import { stripMarkdown } from '../../shared/base/markdown'
import { articleStatus } from '../../shared/library/lawStatus'
import {
  type FacetValue,
  KIND_LIMITS,
  type LawFilter,
  MAX_AUTHORITIES,
  SEARCH_KINDS,
  SEARCH_LIMIT,
  type SearchFacets,
  type SearchInput,
  type SearchKind,
  type SearchResult,
} from '../../shared/library/search'
import { isLawName, readTypedCitation } from '../../shared/library/typedCitation'
import { buildLawFilter } from './lawFilter'
import { findArticlesLoosely, splitLoosely } from './looseSearch'
import { type ArticleHit, findArticles } from './searchArticles'
import { type CaseReferenceHit, findCaseReferences, findNotes, type NoteHit } from './searchNotes'
import {
  cleanQuery,
  containsWords,
  isSearchable,
  isShortQuery,
  makeSnippet,
  shortenCompany,
  splitWords,
} from './searchQuery'
import { findNamedLaws } from './shortNames'

/** What the query names, then articles, notes, case references and laws, each kind in its own order. Where few articles have the query as it
 *  stands, or none of a statute, those follow that have much of it. */
export function search(db: Database, input: SearchInput): SearchResult[] {
  const query = cleanQuery(input.query)
  if (!isSearchable(query)) return []
  const articles = wants(input, 'article') ? findArticles(db, query, input) : []
  const namedLaw = isLawName(query) ? findNamedLaws(db, query)[0]?.id : undefined
  const hits = [...articles.map((hit) => articleResult(hit, query)), ...searchOtherKinds(db, input, query, namedLaw)]
  const found = [...hits.filter(({ isNamed }) => isNamed), ...hits.filter(({ isNamed }) => !isNamed)]
  const isCitation = namedLaw !== undefined || readTypedCitation(query) !== null
  const isAnswered = wants(input, 'article') ? isEnough(articles) : found.length > 0
  const words = isCitation || isAnswered || isShortQuery(query) ? [] : splitLoosely(query)
  if (words.length === 0) return shareHits(found)
  const looseQuery = words.join(' ')
  const looseArticles = wants(input, 'article') ? findArticlesLoosely(db, query, input, articles) : []
  const known = new Set(found.map(({ id }) => id))
  const otherWords = shortenCompany(query) || looseQuery
  const others = [
    ...looseArticles.map((hit) => ({ ...articleResult(hit, looseQuery), looseQuery })),
    ...searchOtherKinds(db, input, otherWords)
      .filter(({ type }) => !isFull(found, type))
      .map((hit) => ({ ...hit, looseQuery: otherWords })),
  ].filter(({ id }) => !known.has(id))
  // 工伤条例 means a law, and its title has both words.
  const isLaw = ({ type }: SearchResult) => type === 'law'
  return shareHits([...found, ...others.filter(isLaw), ...others.filter((hit) => !isLaw(hit))])
}

function wants({ type }: SearchInput, kind: SearchKind): boolean {
  return !type || type === 'all' || type === kind
}

/** Many regulations and interpretations say 高空抛物, and the article of the code doesn't. */
function isEnough(articles: ArticleHit[]): boolean {
  return articles.length >= 10 && articles.some(({ lawCategory }) => lawCategory === '法律')
}

/** More may have the query as it stands than are listed: what else is found of this kind isn't known to lack it. */
function isFull(found: SearchResult[], kind: SearchKind): boolean {
  return found.filter(({ type }) => type === kind).length >= KIND_LIMITS[kind]
}

/** No kind takes all places: else the law that a query names would stand behind sixty others that mention it. */
function shareHits(hits: SearchResult[]): SearchResult[] {
  if (hits.length <= SEARCH_LIMIT) return hits
  const first = SEARCH_KINDS.flatMap((kind) =>
    hits.filter(({ type }) => type === kind).slice(0, SEARCH_LIMIT / SEARCH_KINDS.length),
  )
  const isFirst = new Set(first)
  const others = hits.filter((hit) => !isFirst.has(hit)).slice(0, SEARCH_LIMIT - first.length)
  const kept = new Set([...first, ...others])
  return hits.filter((hit) => kept.has(hit))
}

function searchOtherKinds(db: Database, input: SearchInput, query: string, namedLaw?: string): SearchResult[] {
  return [
    ...(wants(input, 'note') ? findNotes(db, query).map((hit) => noteResult(hit, query)) : []),
    ...(wants(input, 'case') ? findCaseReferences(db, query).map((hit) => caseResult(hit, query)) : []),
    ...(wants(input, 'law') ? findLaws(db, query, input, namedLaw) : []),
  ]
}

/** The statuses and the most frequent issuing authorities of the laws on the desk, the most frequent first. */
export function searchFacets(db: Database): SearchFacets {
  const statuses = `
    SELECT status AS value, COUNT(*) AS count FROM laws WHERE is_deleted = 0
    GROUP BY status ORDER BY count DESC`
  const authorities = `
    SELECT issuing_authority AS value, COUNT(*) AS count FROM laws WHERE is_deleted = 0 AND issuing_authority <> ''
    GROUP BY issuing_authority ORDER BY count DESC LIMIT ${MAX_AUTHORITIES}`
  return {
    statuses: db.prepare<[], FacetValue>(statuses).all(),
    authorities: db.prepare<[], FacetValue>(authorities).all(),
  }
}

/** The law that the query names is among them, also when its title says it otherwise. */
function findLaws(db: Database, query: string, filter: LawFilter, named = ''): SearchResult[] {
  const match = containsWords(['title', 'category', 'issuing_authority'], splitWords(query))
  const lawFilter = buildLawFilter(filter, '')
  return db
    .prepare<unknown[], SearchResult>(
      `SELECT id, 'law' AS type, title, category AS subtitle, issuing_authority AS snippet, status
      FROM laws WHERE (id = ? OR ${match.sql}) AND is_deleted = 0${lawFilter.sql}
      ORDER BY id = ? DESC LIMIT ${KIND_LIMITS.law}`,
    )
    .all(named, ...match.values, ...lawFilter.values, named)
    .map((law) => (law.id === named ? { ...law, isNamed: true } : law))
}

function articleResult(hit: ArticleHit, query: string): SearchResult {
  return {
    id: hit.id,
    type: 'article',
    title: `${hit.lawTitle} ${hit.displayNumber}`,
    subtitle: JSON.parse(hit.pathJson).join(' / '),
    snippet: hit.snippet || makeSnippet(hit.text, query),
    status: articleStatus(hit.status, hit.lawStatus),
    ...(hit.isNamed && { isNamed: true }),
  }
}

function noteResult(hit: NoteHit, query: string): SearchResult {
  const texts = [hit.anchorText, stripMarkdown(hit.content)].filter(Boolean)
  return {
    id: hit.id,
    type: 'note',
    title: hit.title,
    subtitle: hit.anchorText ? '个人笔记 · 片段标记' : '个人笔记',
    snippet: makeSnippet(texts.join('\n'), query),
    targetArticleId: hit.targetArticleId,
  }
}

function caseResult(hit: CaseReferenceHit, query: string): SearchResult {
  const details = [hit.caseNumber, hit.court, hit.judgmentDate].filter(Boolean)
  const texts = [hit.relevance, hit.summary, hit.quote].filter(Boolean)
  return {
    id: hit.id,
    type: 'case',
    title: hit.title,
    subtitle: details.join(' · ') || '关联案例',
    snippet: hit.snippet || makeSnippet(texts.join('\n'), query),
    targetArticleId: hit.targetArticleId,
    targetNoteId: hit.noteId,
  }
}
