// The pseudonyms of persons and companies, as judgments write them: 李某甲, 李某乙; 甲公司, 乙公司; 甲机关. Each person has a letter, also who is
// the only 李: so nobody is meant by 李某, be it a shortened 李某乙 or a party of another case that a model cites. None ends in a
// figure, since a sum or a year may stand right behind it, in the text and in every answer.

import { COMPANY_ORDINALS } from './partyWords'

export type PseudonymWish = {
  /** 李某, or 小 for whom only a nickname is known. Empty for a company. */
  stem: string
  /** From 0, for a company. */
  place: number
}

export type Person = { stem: string; name: string }
/** The place of each among all persons of his stem. He has it in every text, and nobody else gets it. */
export type NumberPersons = (persons: readonly Person[]) => number[]

/** For a single text. */
export function createPersonCount(): NumberPersons {
  const namesOf = new Map<string, string[]>()
  return (persons) =>
    persons.map(({ stem, name }) => {
      const names = namesOf.get(stem) ?? []
      namesOf.set(stem, names)
      return names.includes(name) ? names.indexOf(name) : names.push(name) - 1
    })
}

/** `isTaken` tells what is given out and what the text itself holds. */
export function createPseudonyms(
  numberPersons: NumberPersons,
  isTaken: (pseudonym: string) => boolean,
): (name: string, wish: PseudonymWish) => string {
  // What is taken stays so.
  let lowestFree = 0
  const pickCompany = (name: string, place: number): string => {
    const kind = NO_COMPANIES.find(([, pattern]) => pattern.test(name))?.[0] ?? '公司'
    const wished = writePlace('', place) + kind
    if (!isTaken(wished)) return wished
    // A company's letter may be lower than its place on the roster.
    while (isTaken(writePlace('', lowestFree) + kind)) lowestFree++
    return writePlace('', lowestFree) + kind
  }
  const pickPerson = (name: string, stem: string, attempt = 0): string => {
    // Where the text itself has somebody's 李某甲, a person goes by a second letter, which is his alone too.
    const [place = 0] = numberPersons([{ stem, name: attempt === 0 ? name : `${name} ${attempt}` }])
    const pseudonym = writePlace(stem, place)
    return isTaken(pseudonym) ? pickPerson(name, stem, attempt + 1) : pseudonym
  }
  return (name, { stem, place }) => (stem ? pickPerson(name, stem) : pickCompany(name, place))
}

/** No company fines anybody or takes his land, and a model that reads of one would judge the case by the wrong law. */
const NO_COMPANIES: readonly (readonly [kind: string, name: RegExp])[] = [
  ['业委会', /业主委员会$|业委会$/],
  ['村委会', /村民委员会$|村委会$/],
  ['村民小组', /村民小组$|村.{1,3}组$/],
  ['居委会', /居民委员会$|居委会$|社区$/],
  // But neither 海港餐厅 nor 中铁十四局.
  [
    '机关',
    /(?:(?<![书邮程票一二三四五六七八九十])局|(?:省|自治区).{2,14}厅|政府|法院|检察院|海关|派出所|街道(?:办|办事处)|管委会|委员会|(?:社会保险|医疗保障|公积金|不动产登记|公共资源).*中心|建设指挥部|(?:警|执法|消防|稽查|监察|刑侦|治安)[支大]队|警察.*队)$/,
  ],
]

/** 李某甲 to 李某癸, 李某某甲 to 李某某癸, then 李甲某甲, 李甲某乙: a firm has a hundred clients called 李, and nobody counts ten 某. */
function writePlace(stem: string, place: number): string {
  const round = Math.floor(place / LETTERS.length)
  const letter = letterOf(place)
  if (round < 2) return stem + '某'.repeat(round) + letter
  return `${stem.replace(/某$/, '')}${lettersOf(round - 2)}某${letter}`
}

const LETTERS = COMPANY_ORDINALS
const letterOf = (place: number) => LETTERS[place % LETTERS.length] ?? ''

/** 甲 to 癸, 甲甲, 甲乙 */
function lettersOf(round: number): string {
  const before = Math.floor(round / LETTERS.length) - 1
  return (before < 0 ? '' : lettersOf(before)) + letterOf(round)
}
