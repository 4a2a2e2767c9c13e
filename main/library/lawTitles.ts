// Which law of the desk a cited title means. Titles are compared without their usual decorations: links need the same
// title (民法典 for 中华人民共和国民法典, never 劳动合同法 for 合同法), checks of what a model wrote take a part of one.

import type { Database } from 'better-sqlite3'
import { FORMER_VERSION, NEW_VERSION } from '../../shared/library/lawRefSpans'
import { isCurrentLawStatus } from '../../shared/library/lawStatus'

export type TitledLaw = {
  id: string
  title: string
  status: string
  promulgationDate: string
  inForceSince: string
}

/** Some laws have the day of their first text and that of their last change. */
export const TITLED_LAW_COLUMNS = `id, title, status, promulgation_date AS promulgationDate,
  MAX(promulgation_date, effective_date) AS inForceSince`

/** The laws on the desk by their shortened title. One whose title shortens to nothing is in no list. */
export type LawsByTitle = Map<string, TitledLaw[]>

export function readLawsByTitle(db: Database, shorten: (title: string) => string): LawsByTitle {
  const laws = db.prepare<[], TitledLaw>(`SELECT ${TITLED_LAW_COLUMNS} FROM laws WHERE is_deleted = 0`).all()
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
 *  then a law in force, then one that comes into force, which is the new one, then one titled as cited. Never one whose
 *  brackets say something else: 解释（一） is not 解释（二）, and 中国（浙江）自由贸易试验区条例 is not that of 上海. */
export function preferLaw<Candidate extends TitledLaw>(laws: Candidate[], citedTitle: string): Candidate | undefined {
  const cited = withoutMarks(citedTitle).trim()
  const citedNotes = readNotes(citedTitle)
  const preference = ({ title, status }: Candidate) => {
    const notes = readNotes(title)
    const isWanted = (status === 'pending') === citedTitle.includes(NEW_VERSION)
    const validity = isCurrentLawStatus(status) ? (isWanted ? 2 : 1) : 0
    // Each counts for more than all behind it.
    return [
      notes.part === citedNotes.part,
      notes.version !== undefined && notes.version === citedNotes.version,
      notes.name !== undefined && notes.name === citedNotes.name,
      validity,
      withoutMarks(title).trim() === cited,
    ].reduce<number>((sum, value) => sum * 3 + Number(value), 0)
  }
  return laws
    .filter(({ title }) => canMean(readNotes(title), citedNotes))
    .sort((one, other) => preference(other) - preference(one))[0]
}

/** Whether the brackets of a citation leave it open that this title is meant. */
export function agreesInNotes(title: string, citedTitle: string): boolean {
  return canMean(readNotes(title), readNotes(citedTitle))
}

/** The year in a title such as 公司法（2018年修正）. */
export function readVersion(title: string): string | undefined {
  return readNotes(title).version
}

/** The version that a title names, as it stands behind one: （2018年）, （旧） or （新）. Empty where it names none. */
export function readVersionNote(title: string): string {
  const year = readVersion(title)
  return year ? `（${year}年）` : ([FORMER_VERSION, NEW_VERSION].find((note) => title.includes(note)) ?? '')
}

/** What a title has in brackets. */
type TitleNotes = {
  /** The number of a text among several. */
  part?: string
  /** The year of a version. */
  version?: string
  /** A region's name, or that the law is on trial. */
  name?: string
}

function readNotes(title: string): TitleNotes {
  const notes: TitleNotes = {}
  for (const [, note = ''] of title.matchAll(/[（(]([^）)]*)[）)]/g)) {
    const year = /\d{4}/.exec(note)?.[0]
    if (/^[一二三四五六七八九十]+$/.test(note)) notes.part = note
    // The number of the issuing document tells nothing that the title doesn't.
    else if (/号$/.test(note) || [FORMER_VERSION, NEW_VERSION].includes(`（${note}）`)) continue
    else if (year) notes.version = year
    else notes.name = note
  }
  return notes
}

function canMean(notes: TitleNotes, cited: TitleNotes): boolean {
  const agree = (one?: string, other?: string) => !one || !other || one === other
  // The first of several texts often has no number, and never one of the later.
  const isSamePart = (notes.part ?? '一') === (cited.part ?? '一')
  return isSamePart && agree(notes.version, cited.version) && agree(notes.name, cited.name)
}

/** The library names its laws without the marks of a citation, with which users paste them and web sites name their files. */
export function cleanLawTitle(title: string): string {
  const name = title.trim()
  return IN_TITLE_MARKS.test(name) ? name.slice(1, -1).trim() : name
}
const IN_TITLE_MARKS = /^《(?:[^《》]|《[^《》]*》)+》$/

/** A title inside another stands in 〈〉 or, in many stored titles, in 《》. */
export function withoutMarks(title: string): string {
  return title.replace(/[《》〈〉]/g, '').replaceAll('中华人民共和国', '')
}
