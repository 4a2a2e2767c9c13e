// The pseudonyms of persons and companies, as judgments write them: 李某甲, 李某乙; 甲公司, 乙公司. Each person has a letter, also who is
// the only 李: so nobody is meant by 李某, be it a shortened 李某乙 or a party of another case that a model cites. None ends in a
// figure, since a sum or a year may stand right behind it, in the text and in every answer.

import { COMPANY_ORDINALS } from './partyWords'

export type PseudonymWish = {
  /** 李某, or 小 for whom only a nickname is known. Empty for a company. */
  stem: string
  /** From 0. */
  place: number
}

/** The first free one from the wished place on. `isTaken` tells what is given out and what the text itself holds. */
export function pickPseudonym({ stem, place }: PseudonymWish, isTaken: (name: string) => boolean): string {
  const write = stem ? personPseudonym : companyPseudonym
  const wished = write(place, stem)
  if (!isTaken(wished)) return wished
  // A company's letter may be lower than its place on the roster, a person's is nobody else's in any text.
  for (let next = stem ? place + 1 : 0; ; next++) {
    const name = write(next, stem)
    if (!isTaken(name)) return name
  }
}

/** Behind 癸公司 comes 某甲公司. */
function companyPseudonym(place: number): string {
  return `${'某'.repeat(Math.floor(place / LETTERS.length))}${letterOf(place)}公司`
}

/** Behind 李某癸 comes 李某某甲. */
function personPseudonym(place: number, stem: string): string {
  return `${stem}${'某'.repeat(Math.floor(place / LETTERS.length))}${letterOf(place)}`
}

const LETTERS = COMPANY_ORDINALS
const letterOf = (place: number) => LETTERS[place % LETTERS.length] ?? ''
