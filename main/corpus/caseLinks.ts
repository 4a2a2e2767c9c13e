// Which articles a case cites: stored rows that are replaced whenever the case is written, and all of them when new laws
// have come in. A citation of what the library lacks gives no link.

import type { Database } from 'better-sqlite3'
import { gazetteDay } from '../../shared/corpus/cases'
import {
  ARTICLE_NUMBER,
  extractLawCitations,
  type LawCitation,
  printArticleNumber,
  readArticleNumber,
  resolveCitedLaw,
} from '../../shared/library/lawCitations'
import { parseTextList } from '../base/sql'
import { findEarlierArticle, findEdition } from '../library/earlierTexts'
import { restoreLaw } from '../library/laws'
import { normalizeLawTitle, readLawsByTitle } from '../library/lawTitles'

export type CaseLinksTable = 'guiding_case_article_links' | 'gazette_case_article_links'

/** The function replaces the links of one case. It knows the laws of the moment in which it was made: make one for each
 *  batch. */
export function prepareCaseLinks(
  db: Database,
  table: CaseLinksTable,
): (caseId: string, citations: LawCitation[], citedOn: string) => void {
  const lawsByTitle = readLawsByTitle(db, normalizeLawTitle)
  const removeLinks = db.prepare(`DELETE FROM ${table} WHERE case_id = ?`)
  const addLink = db.prepare(`
    INSERT INTO ${table} (case_id, article_id, law_title, display_number, has_old_number)
    SELECT @caseId, id, @title, display_number, @hasOldNumber FROM articles WHERE law_id = @lawId AND article_number = @number
    ON CONFLICT DO NOTHING`)
  const addEarlierLink = db.prepare(`
    INSERT INTO ${table} (case_id, article_id, law_title, display_number) VALUES (?, ?, ?, ?) ON CONFLICT DO NOTHING`)
  return (caseId, citations, citedOn) => {
    removeLinks.run(caseId)
    for (const { lawTitle, articleNumbers } of citations) {
      const edition = resolveCitedLaw(lawTitle, (title) => findEdition(lawsByTitle, title, citedOn))
      if (!edition) continue
      const { law, meantDay, isYounger = false } = edition
      for (const number of articleNumbers) {
        const earlier = meantDay ? findEarlierArticle(db, law.id, number, meantDay) : undefined
        if (earlier?.presentNumber) addEarlierLink.run(caseId, earlier.articleId, law.title, printArticleNumber(number))
        else {
          const hasOldNumber = Number(isYounger || earlier !== undefined)
          addLink.run({ caseId, title: law.title, lawId: law.id, number, hasOldNumber })
        }
      }
    }
  }
}

/** To be called once new laws are stored. */
export function rebuildCaseArticleLinks(db: Database): void {
  db.transaction(() => {
    const guidingCases = db.prepare<[], { id: string; relatedLawsJson: string; publishedAt: string }>(
      'SELECT id, related_laws_json AS relatedLawsJson, published_at AS publishedAt FROM guiding_cases',
    )
    const gazetteCases = db.prepare<[], { id: string; body: string; issueYear: number }>(
      'SELECT id, body, issue_year AS issueYear FROM gazette_cases',
    )
    db.exec('DELETE FROM guiding_case_article_links; DELETE FROM gazette_case_article_links')
    const linkGuidingCase = prepareCaseLinks(db, 'guiding_case_article_links')
    for (const { id, relatedLawsJson, publishedAt } of guidingCases.all()) {
      linkGuidingCase(id, parseRelatedLaws(parseTextList(relatedLawsJson)), publishedAt)
    }
    const linkGazetteCase = prepareCaseLinks(db, 'gazette_case_article_links')
    for (const { id, body, issueYear } of gazetteCases.all()) {
      linkGazetteCase(id, extractLawCitations(body), gazetteDay(issueYear))
    }
  })()
}

/** Brings a law back from the trash. While it lay there, a rebuild may have left out the cases that cite it. */
export function restoreCitedLaw(db: Database, lawId: string): void {
  db.transaction(() => {
    restoreLaw(db, lawId)
    rebuildCaseArticleLinks(db)
  })()
}

/** Brackets that may hold others, such as a title with a year in it. */
const BRACKETED = /[（(](?:[^（）()]|[（(][^（）()]*[）)])*[）)]/g

/** The lines under a guiding case, each naming a law and its articles. A line without a title is left out. */
export function parseRelatedLaws(lines: string[]): LawCitation[] {
  return lines.map(parseRelatedLawLine).filter((citation) => citation !== null)
}

/** Only the first title counts, and no number in brackets: there stands what an older law said. */
function parseRelatedLawLine(line: string): LawCitation | null {
  const title = /《([^《》]+)》/.exec(line)
  if (!title?.[1]) return null
  const rest = line.slice(title.index + title[0].length).replace(BRACKETED, ' ')
  const numbers = [...rest.matchAll(ARTICLE_NUMBER)].map(readArticleNumber)
  return { lawTitle: title[1].trim(), articleNumbers: [...new Set(numbers)].filter((number) => number !== null) }
}
