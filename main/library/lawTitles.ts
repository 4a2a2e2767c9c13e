// Which law of the desk a cited title means. Titles are compared without their usual decorations: links need the same
// title (民法典 for 中华人民共和国民法典, never 劳动合同法 for 合同法), checks of what a model wrote take a part of one.

import type { Database } from 'better-sqlite3'
import { isCurrentLawStatus } from '../../shared/library/lawStatus'

export type TitledLaw = { id: string; title: string; status: string }

/** The laws on the desk by their shortened title. One whose title shortens to nothing is in no list. */
export type LawsByTitle = Map<string, TitledLaw[]>

export function readLawsByTitle(db: Database, shorten: (title: string) => string): LawsByTitle {
  const laws = db.prepare<[], TitledLaw>('SELECT id, title, status FROM laws WHERE is_deleted = 0').all()
  const byTitle: LawsByTitle = new Map()
  for (const law of laws) {
    const title = shorten(law.title)
    const sameTitle = byTitle.get(title)
    if (sameTitle) sameTitle.push(law)
    else if (title) byTitle.set(title, [law])
  }
  return byTitle
}

/** The form in which a link's title must be the law's. */
export function normalizeLawTitle(title: string): string {
  return shortenCitedTitle(title)
    .replace(/\([^)]*\)/g, '')
    .trim()
}

/** The form in which a title that a model wrote may be a part of the law's, or the other way round. */
export function shortenCitedTitle(title: string): string {
  return withoutMarks(title)
    .replace(/（[^）]*）/g, '')
    .trim()
}

/** Of laws whose shortened titles are the same, the one that is meant: the one with the brackets that the citation has,
 *  then a law in force, then one titled as cited. Never one with other brackets: 解释（一） is not 解释（二）, and
 *  中国（浙江）自由贸易试验区条例 is not that of 上海. */
export function preferLaw<Candidate extends TitledLaw>(laws: Candidate[], citedTitle: string): Candidate | undefined {
  const cited = withoutMarks(citedTitle).trim()
  const citedNote = readNote(citedTitle)
  const preference = ({ title, status }: Candidate) => {
    const isNamed = citedNote !== '' && readNote(title) === citedNote
    const isAsCited = withoutMarks(title).trim() === cited
    return (isNamed ? 4 : 0) + (isCurrentLawStatus(status) ? 2 : 0) + (isAsCited ? 1 : 0)
  }
  const possible = laws.filter(({ title }) => citedNote === '' || ['', citedNote].includes(readNote(title)))
  return possible.sort((one, other) => preference(other) - preference(one))[0]
}

/** What a title has in brackets. Of a version only the year, since its wording varies: 2018年修正, 2018修正. */
function readNote(title: string): string {
  const notes = [...title.matchAll(/[（(]([^）)]*)[）)]/g)].map(([, note = '']) => /\d+/.exec(note)?.[0] ?? note)
  return notes.join('、')
}

/** A title inside another stands in 〈〉 or, in many stored titles, in 《》. */
function withoutMarks(title: string): string {
  return title.replace(/[《》〈〉]/g, '').replaceAll('中华人民共和国', '')
}
