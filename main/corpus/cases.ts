// Reads of the two case collections: guiding cases, known by their number, and gazette cases, known by their issue.

import type { Database } from 'better-sqlite3'
import type {
  CaseArticleLink,
  GazetteCase,
  GazetteCaseLink,
  GazetteCaseSummary,
  GuidingCase,
  GuidingCaseLink,
  GuidingCaseSummary,
} from '../../shared/corpus/cases'
import { parseTextList } from '../base/sql'
import { containsWords, splitWords } from '../library/searchQuery'

/** All of them for a blank keyword, newest first. */
export function listGuidingCases(db: Database, keyword = ''): GuidingCaseSummary[] {
  // The first entry is an SQL expression and not a column, so a case can also be found by what
  // people call it. The constant stands further down, which works because it is read only when the
  // function is called.
  const match = containsWords([GUIDING_CASE_NAMES, 'title', 'keywords_json', 'gist'], splitWords(keyword.trim()))
  const rows = db.prepare<unknown[], GuidingSummaryRow>(`
    SELECT id, number, title, keywords_json AS keywordsJson, published_at AS publishedAt FROM guiding_cases
    WHERE ${match.sql}
    ORDER BY number DESC`)
  // The values must be bound in the order in which containsWords returns them, since its SQL takes
  // them by position.
  return rows.all(...match.values).map(({ keywordsJson, ...summary }) => ({
    ...summary,
    keywords: parseTextList(keywordsJson),
  }))
}

/**
 * SQLite puts the case's number in place of each #. For number 7 the third name becomes
 * 指导案例第7号指导案例, which contains both 指导案例第7号 and 第7号指导案例.
 */
const GUIDING_CASE_NAMES = `
  replace('指导案例#号 指导性案例#号 指导案例第#号指导案例 指导性案例第#号指导性案例', '#', number)`

/**
 * Gives null for an unknown id, before any links are read.
 */
export function getGuidingCase(db: Database, caseId: string): GuidingCase | null {
  const find = db.prepare<[string], GuidingRow>(`
    SELECT id, number, title, keywords_json AS keywordsJson, published_at AS publishedAt, issued_line AS issuedLine,
      gist, facts, result, reasoning, related_laws_json AS relatedLawsJson, source_url AS sourceUrl
    FROM guiding_cases WHERE id = ?`)
  const row = find.get(caseId)
  if (!row) return null
  // Sorts by the text of the number, not its value: 第五百七十七条 comes before 第十条. Title and number
  // were stored with the link, so the laws needn't be joined.
  const links = db.prepare<[string], CaseArticleLink>(`
    SELECT article_id AS articleId, law_title AS lawTitle, display_number AS displayNumber
    FROM guiding_case_article_links WHERE case_id = ? ORDER BY law_title, display_number`)
  const { keywordsJson, relatedLawsJson, ...guidingCase } = row
  return {
    ...guidingCase,
    keywords: parseTextList(keywordsJson),
    relatedLaws: parseTextList(relatedLawsJson),
    links: links.all(caseId),
  }
}

/**
 * Gives one entry for each link, so a case that cites two articles of the law comes twice. Links
 * marked as having an old number come last. Column names without a table must stay unique among
 * the joined tables, or SQLite refuses the query.
 */
export function guidingCaseLinksForLaw(db: Database, lawId: string): GuidingCaseLink[] {
  const links = db.prepare<[string], StoredLink<GuidingCaseLink>>(`
    SELECT article_id AS articleId, case_id AS caseId, number, title, has_old_number AS hasOldNumber
    FROM articles JOIN guiding_case_article_links ON article_id = articles.id
      JOIN guiding_cases ON guiding_cases.id = case_id
    WHERE law_id = ? ORDER BY has_old_number, number, sort_order`)
  return links.all(lawId).map(toLink)
}

/** All of them for a blank keyword, newest issue first. */
export function listGazetteCases(db: Database, keyword = ''): GazetteCaseSummary[] {
  // Joins the issue into one text to search in: year 2024 and number 3 give 2024年第3期.
  const issue = "issue_year || '年第' || issue_no || '期'"
  const match = containsWords([issue, 'title', 'case_number', 'court', 'summary'], splitWords(keyword.trim()))
  const summaries = db.prepare<unknown[], GazetteCaseSummary>(`
    SELECT ${GAZETTE_SUMMARY} FROM gazette_cases
    WHERE ${match.sql}
    ORDER BY issue_year DESC, issue_no DESC, title`)
  return summaries.all(...match.values)
}

/**
 * Summary and body are stored as one text each, with a line break between paragraphs, and become
 * lists here. An unknown id gives null.
 */
export function getGazetteCase(db: Database, caseId: string): GazetteCase | null {
  const find = db.prepare<[string], GazetteCaseSummary & { summary: string; body: string; sourceUrl: string }>(
    `SELECT ${GAZETTE_SUMMARY}, summary, body, source_url AS sourceUrl FROM gazette_cases WHERE id = ?`,
  )
  const row = find.get(caseId)
  return row ? { ...row, summary: splitParagraphs(row.summary), body: splitParagraphs(row.body) } : null
}

export function gazetteCaseLinksForLaw(db: Database, lawId: string): GazetteCaseLink[] {
  const links = db.prepare<[string], StoredLink<GazetteCaseLink>>(`
    SELECT article_id AS articleId, case_id AS caseId, title, has_old_number AS hasOldNumber
    FROM articles JOIN gazette_case_article_links ON article_id = articles.id
      JOIN gazette_cases ON gazette_cases.id = case_id
    WHERE law_id = ? ORDER BY has_old_number, issue_year DESC, issue_no DESC, sort_order`)
  return links.all(lawId).map(toLink)
}

/**
 * A link as SQLite returns it, which has no booleans: the mark is 0 or 1.
 */
type StoredLink<Link> = Omit<Link, 'hasOldNumber'> & { hasOldNumber: 0 | 1 }

/**
 * For 0 the member is left out altogether, since spreading false adds nothing; for 1 it is true.
 */
function toLink<Link>({ hasOldNumber, ...link }: StoredLink<Link>) {
  return { ...link, ...(hasOldNumber === 1 && { hasOldNumber: true as const }) }
}

type GuidingSummaryRow = Omit<GuidingCaseSummary, 'keywords'> & { keywordsJson: string }
type GuidingRow = Omit<GuidingCase, 'keywords' | 'relatedLaws' | 'links'> & {
  keywordsJson: string
  relatedLawsJson: string
}

/**
 * Shared by the list and the single case, so both give the same members. The aliases must match
 * the names in GazetteCaseSummary, because the type given to prepare isn't checked against the
 * SQL.
 */
const GAZETTE_SUMMARY = `id, title, category, issue_year AS issueYear, issue_no AS issueNo, case_number AS caseNumber,
  court, doc_type AS docType`

/**
 * An empty text has no paragraphs, whereas splitting it would give a list with one empty string.
 */
function splitParagraphs(text: string): string[] {
  return text ? text.split('\n') : []
}
