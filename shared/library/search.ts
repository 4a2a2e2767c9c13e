// What the global search, citation checks and retrieval take and answer.

export type LawFilter = { status?: string; authority?: string; effectiveFrom?: string; effectiveTo?: string }

export const SEARCH_KINDS = ['article', 'note', 'case', 'law'] as const
export type SearchKind = (typeof SEARCH_KINDS)[number]

/** The most hits that one search answers, and the most of each kind. There may be more. */
export const SEARCH_LIMIT = 60
export const KIND_LIMITS: Record<SearchKind, number> = { article: 30, note: 30, case: 30, law: 20 }

export type SearchInput = LawFilter & { query: string; type?: SearchKind | 'all' | '' }

export type SearchResult = {
  id: string
  type: SearchKind
  title: string
  subtitle: string
  snippet: string
  /** Of the article or law: a hit in repealed law says so. */
  status?: string
  /** An article or law that the query names. */
  isNamed?: true
  /** Note and case hits: an article that the note links, or null. */
  targetArticleId?: string | null
  /** Case hits: the note that holds the case reference. */
  targetNoteId?: string
  /** Of a hit that lacks the query as it stands: its words that were looked for one by one, parted by blanks. */
  looseQuery?: string
}

/** The filter panel offers no more issuing authorities. */
export const MAX_AUTHORITIES = 20
export type FacetValue = { value: string; count: number }
export type SearchFacets = { statuses: FacetValue[]; authorities: FacetValue[] }

/** `resolveLawRefs` answers no more at once. */
export const MAX_LAW_REFS_PER_REQUEST = 80

/** `citedOn` is the day of the text that cites, where it has one: 2019-06-30. */
export type LawRef = { lawTitle: string; articleNumber?: number; citedOn?: string }

/** The article's fields are there only when the reference names an article that the law has. */
export type ResolvedLawRef = {
  lawTitle: string
  lawId: string
  resolvedLawTitle: string
  /** Of the article, else of the law: a link to repealed law says so. */
  status: string
  articleNumber?: number
  articleId?: string
  displayNumber?: string
  text?: string
  /** The text can't vouch for the official wording then. */
  isUserModified?: boolean
  citedOn?: string
  /** The law was renewed after the citation, and only the new text is here: the number may have meant another article. */
  isYounger?: true
  /** `text` is what the article said when it was cited, and this is the number under which it stands now: empty when it was
   *  dropped since. */
  presentNumber?: string
}

export type ArticleReference = {
  articleId: string
  lawTitle: string
  displayNumber: string
  isUserModified: boolean
}

/** One grounding material of a law question. A `case` is a guiding case, a `gazetteCase` one of the gazette. */
export type QaSource = {
  kind: 'article' | 'note' | 'case' | 'gazetteCase'
  targetId: string
  label: string
  excerpt: string
}

export type CaseFactsHits = {
  articles: { articleId: string; lawTitle: string; displayNumber: string; status: string; snippet: string }[]
  cases: { caseId: string; number: number; title: string; snippet: string }[]
}
