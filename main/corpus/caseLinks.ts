// Which articles a case cites: stored rows that are replaced whenever the case is written, and all of them when new laws
// have come in. A citation of what the library lacks gives no link.

import type { Database } from 'better-sqlite3'
import {
  ARTICLE_NUMBER,
  extractLawCitations,
  type LawCitation,
  readArticleNumber,
  resolveCitedLaw,
} from '../../shared/library/lawCitations'
import { parseTextList } from '../base/sql'
import { preferLaw, readLawsByTitle } from '../library/lawTitles'

export type CaseLinksTable = 'guiding_case_article_links' | 'gazette_case_article_links'

/** The function replaces the links of one case. It knows the laws of the moment in which it was made: make one for each
 *  batch. */
export function prepareCaseLinks(
  db: Database,
  table: CaseLinksTable,
): (caseId: string, citations: LawCitation[]) => void {
  const lawsByTitle = readLawsByTitle(db, (title) => title)
  const removeLinks = db.prepare(`DELETE FROM ${table} WHERE case_id = ?`)
  const addLink = db.prepare(`
    INSERT INTO ${table} (case_id, article_id, law_title, display_number)
    SELECT ?, id, ?, display_number FROM articles WHERE law_id = ? AND article_number = ?
    ON CONFLICT DO NOTHING`)
  return (caseId, citations) => {
    removeLinks.run(caseId)
    for (const { lawTitle, articleNumbers } of citations) {
      const law = resolveCitedLaw(lawTitle, (title) => preferLaw(lawsByTitle.get(title) ?? [], title))
      if (law) for (const number of articleNumbers) addLink.run(caseId, law.title, law.id, number)
    }
  }
}

/** To be called once new laws are stored. */
export function rebuildCaseArticleLinks(db: Database): void {
  db.transaction(() => {
    const guidingCases = db.prepare<[], { id: string; relatedLawsJson: string }>(
      'SELECT id, related_laws_json AS relatedLawsJson FROM guiding_cases',
    )
    const gazetteCases = db.prepare<[], { id: string; body: string }>('SELECT id, body FROM gazette_cases')
    db.exec('DELETE FROM guiding_case_article_links; DELETE FROM gazette_case_article_links')
    const linkGuidingCase = prepareCaseLinks(db, 'guiding_case_article_links')
    for (const { id, relatedLawsJson } of guidingCases.all()) {
      linkGuidingCase(id, parseRelatedLaws(parseTextList(relatedLawsJson)))
    }
    const linkGazetteCase = prepareCaseLinks(db, 'gazette_case_article_links')
    for (const { id, body } of gazetteCases.all()) linkGazetteCase(id, extractLawCitations(body))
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
