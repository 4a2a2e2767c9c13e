// Which law people mean by the name that they give it: 破产法, 担保制度解释, 交强险条例, 公司法解释三. A short name takes characters of
// the title in their order and ends with the same kind of text, so it needs no list and works for every law that comes in.

import type { Database } from 'better-sqlite3'
import { holdsInOrder } from '../../shared/library/holdsInOrder'
import { COMMON_LAW_NAMES, readVersionBefore } from '../../shared/library/lawRefSpans'
import { findEdition } from './earlierTexts'
import {
  agreesInNotes,
  normalizeLawTitle,
  readLawsByTitle,
  readVersionNote,
  TITLED_LAW_COLUMNS,
  type TitledLaw,
  withoutMarks,
} from './lawTitles'
import { expandQueryVariants } from './searchQuery'

/** `meantDay`: an earlier text is meant, which is no law of its own on the desk. */
export type NamedLaw = TitledLaw & { meantDay?: string }

/** The likeliest first. A law that is commonly cited by its name alone is that one or none: 合同法 is never 劳动合同法. */
export function findNamedLaws(db: Database, name: string): NamedLaw[] {
  const laws = findLaws(db, name)
  // 老年人权益保障法 is the name of a law, and 老公司法 isn't.
  const [, age = '', called] = /^(新?修[订正改][前后]?的?|现行|[新旧老原])(.+)$/.exec(name) ?? []
  return laws.length === 0 && called ? findLaws(db, called + readVersionBefore(age)) : laws
}

function findLaws(db: Database, name: string): NamedLaw[] {
  const called = name
    .replace(/(?<=法典|法(?!典))[一-龥]{2,6}编$/, '')
    .replace(/(?<=解释|规定|修正案)([一二三四五六七八九十]+)$/, '（$1）')
    .replace(/^((?:19|20)\d\d)年?(?:版|修[订正改])?的?(.+)$/, '$2（$1年）')
  const title = expandQueryVariants(called).at(-1) ?? ''
  const laws = readLawsByTitle(db, normalizeLawTitle)
  const findVersion = (lawTitle: string): NamedLaw[] => {
    const edition = findEdition(laws, lawTitle)
    return edition ? [{ ...edition.law, meantDay: edition.meantDay }] : []
  }
  const exact = findVersion(title)
  if (exact.length > 0 || COMMON_LAW_NAMES.includes(normalizeLawTitle(title))) return exact
  const found = findLawsByShortName(db, called)
  const named = found.length > 0 || title === called ? found : findLawsByShortName(db, title)
  const version = readVersionNote(called)
  return version ? named.flatMap((law) => findVersion(law.title + version)) : named
}

type PlacedLaw = TitledLaw & { region: string }

/** Those whose titles the name takes apart least, the national ones, those that say least beyond the name, those in force, the
 *  latest. */
function findLawsByShortName(db: Database, name: string): PlacedLaw[] {
  const wanted = readName(name)
  if (!wanted) return []
  const laws = db
    .prepare<[], PlacedLaw>(
      `SELECT ${TITLED_LAW_COLUMNS}, region FROM laws
      WHERE is_deleted = 0 ORDER BY status = 'effective' DESC, effective_date DESC`,
    )
    .all()
  const found = laws.flatMap((law) => {
    // Most titles lack one of the characters.
    if (!holdsInOrder(law.title, wanted.subject) || !agreesInNotes(law.title, name)) return []
    const own = readName(law.title)
    const pieces = own && isSameKind(wanted, own) ? countPieces(wanted.subject, own.subject) : Infinity
    const distance = pieces * 10_000 + (law.region ? 1000 : 0) + (own?.subject.length ?? 0)
    return distance < Infinity ? [{ law, distance }] : []
  })
  // 管理办法 is no name.
  if (found.length > MAX_NAMESAKES) return []
  return found.sort((one, other) => one.distance - other.distance).map(({ law }) => law)
}
const MAX_NAMESAKES = 50

type Name = { subject: string; kind: string; isOfCourt: boolean }

/** Null for what ends like no law. */
function readName(title: string): Name | null {
  const plain = withoutMarks(title).replace(/[（(][^）)]*[）)]|[、\s]/g, '')
  const isStatute = /(?:法|典|条例)$/.test(plain)
  const telling = isStatute ? plain : plain.replace(COURT, '').replace(FILLERS, '')
  const [, subject = '', kind = ''] = NAME.exec(telling) ?? []
  // 司法 and 方法 are words.
  return subject.length > 1 ? { subject, kind, isOfCourt: COURT.test(plain) } : null
}

/** 公司法解释 is one of 公司法, and 建工司法解释 none of 建工司法. */
const NAME = /^(.+?)的?(?:(?<!公)司法)?(法典|法|条例|规定|办法|细则|规则|解释|通则|决定|意见|批复|修正案)$/
const COURT = /^(?:最高人民法院|最高人民检察院|最高法|最高检|两高)+/
/** What nearly every title of a court's text says, or lawyers add to it. */
const FILLERS =
  /关于|(?:具体)?[适应]用(?:法律(?=若干|问题|的))?|若干|问题|审理|办理|(?:刑事|民事|行政)?(?:纠纷案件|纠纷|案件)|罪/g

/** What lawyers call 司法解释 or 证据规则 may be titled 规定. */
function isSameKind(wanted: Name, own: Name): boolean {
  return wanted.kind === own.kind || (/解释|规则/.test(wanted.kind) && own.isOfCourt && own.kind === '规定')
}

/** In how few pieces the name lies in the text, in this order. */
function countPieces(name: string, text: string): number {
  /** For the name up to a character: the fewest pieces if this one stands at the text's place. */
  let counts = Array<number>(text.length).fill(Infinity)
  for (const [index, character] of [...name].entries()) {
    let fewestBefore = index === 0 ? 0 : Infinity
    counts = counts.map((_, place) => {
      const last = counts[place - 1] ?? Infinity
      fewestBefore = Math.min(fewestBefore, last)
      return text[place] === character ? Math.min(last, fewestBefore + 1) : Infinity
    })
  }
  return Math.min(Infinity, ...counts)
}
