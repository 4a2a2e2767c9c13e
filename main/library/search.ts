// The global search over articles, notes, case references and laws, and the choices of its filter panel.

import type { Database } from 'better-sqlite3'
import { stripMarkdown } from '../../shared/base/markdown'
import { articleStatus } from '../../shared/library/lawStatus'
import type {
  FacetValue,
  LawFilter,
  SearchFacets,
  SearchInput,
  SearchKind,
  SearchResult,
} from '../../shared/library/search'
import { readTypedCitation } from '../../shared/library/typedCitation'
import { buildLawFilter } from './lawFilter'
import { findArticlesLoosely, splitLoosely } from './looseSearch'
import { type ArticleHit, findArticles } from './searchArticles'
import { type CaseReferenceHit, findCaseReferences, findNotes, type NoteHit } from './searchNotes'
import { containsWords, isSearchable, isShortQuery, makeSnippet, splitWords } from './searchQuery'

const RESULT_LIMIT = 60

/** Articles first, then notes, case references and laws, each kind in its own order. Where no article has the query as it
 *  stands, those follow that have its single words. */
export function search(db: Database, input: SearchInput): SearchResult[] {
  // Copied words bring invisible characters along.
  const query = input.query.replace(/\p{Cf}/gu, '').trim()
  if (!isSearchable(query)) return []
  const found = searchKinds(db, input, query, () => findArticles(db, query, input))
  const isFound = found.some(({ type }) => type === 'article' || type === input.type)
  const words = isFound || isShortQuery(query) || readTypedCitation(query) ? [] : splitLoosely(query)
  if (words.length === 0) return found.slice(0, RESULT_LIMIT)
  const looseQuery = words.join(' ')
  const known = new Set(found.map(({ id }) => id))
  const others = searchKinds(db, input, looseQuery, () => findArticlesLoosely(db, words, input))
    .filter(({ id }) => !known.has(id))
    .map((hit) => ({ ...hit, looseQuery }))
  // 工伤条例 means a law, and its title has both words.
  const isLaw = ({ type }: SearchResult) => type === 'law'
  return [...found, ...others.filter(isLaw), ...others.filter((hit) => !isLaw(hit))].slice(0, RESULT_LIMIT)
}

function searchKinds(
  db: Database,
  input: SearchInput,
  query: string,
  listArticles: () => ArticleHit[],
): SearchResult[] {
  const wants = (kind: SearchKind) => !input.type || input.type === 'all' || input.type === kind
  const results: SearchResult[] = []
  if (wants('article')) results.push(...listArticles().map((hit) => articleResult(hit, query)))
  if (wants('note')) results.push(...findNotes(db, query).map((hit) => noteResult(hit, query)))
  if (wants('case')) results.push(...findCaseReferences(db, query).map((hit) => caseResult(hit, query)))
  if (wants('law')) results.push(...findLaws(db, query, input))
  return results
}

/** The statuses and the 20 most frequent issuing authorities of the laws on the desk, the most frequent first. */
export function searchFacets(db: Database): SearchFacets {
  const statuses = `
    SELECT status AS value, COUNT(*) AS count FROM laws WHERE is_deleted = 0
    GROUP BY status ORDER BY count DESC`
  const authorities = `
    SELECT issuing_authority AS value, COUNT(*) AS count FROM laws WHERE is_deleted = 0 AND issuing_authority <> ''
    GROUP BY issuing_authority ORDER BY count DESC LIMIT 20`
  return {
    statuses: db.prepare<[], FacetValue>(statuses).all(),
    authorities: db.prepare<[], FacetValue>(authorities).all(),
  }
}

function findLaws(db: Database, query: string, filter: LawFilter): SearchResult[] {
  const match = containsWords(['title', 'category', 'issuing_authority'], splitWords(query))
  const lawFilter = buildLawFilter(filter, '')
  return db
    .prepare<unknown[], SearchResult>(
      `SELECT id, 'law' AS type, title, category AS subtitle, issuing_authority AS snippet, status
      FROM laws WHERE ${match.sql} AND is_deleted = 0${lawFilter.sql} LIMIT 20`,
    )
    .all(...match.values, ...lawFilter.values)
}

function articleResult(hit: ArticleHit, query: string): SearchResult {
  return {
    id: hit.id,
    type: 'article',
    title: `${hit.lawTitle} ${hit.displayNumber}`,
    subtitle: JSON.parse(hit.pathJson).join(' / '),
    snippet: hit.snippet || makeSnippet(hit.text, query),
    status: articleStatus(hit.status, hit.lawStatus),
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
