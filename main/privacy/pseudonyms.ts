// The pseudonyms of persons and companies, as judgments write them: 李某, 李某乙, 李某丙; 甲公司, 乙公司. None ends in a figure,
// since a sum or a year may stand right behind it, in the text and in every answer.

import { COMPANY_ORDINALS } from './partyWords'

/** `place` counts from 0. Behind 癸公司 comes 某甲公司. */
export function companyPseudonym(place: number): string {
  const { length } = COMPANY_ORDINALS
  return `${'某'.repeat(Math.floor(place / length))}${COMPANY_ORDINALS[place % length]}公司`
}

/** The first free one, beginning with `base`. `isTaken` tells what is given out and what the text itself holds. */
export function pickPseudonym(base: string, isTaken: (name: string) => boolean): string {
  if (!isTaken(base)) return base
  const isCompany = base.endsWith('公司')
  for (let place = 0; ; place++) {
    const name = isCompany ? companyPseudonym(place) : personPseudonym(base, place, isTaken)
    if (name && !isTaken(name)) return name
  }
}

/** 李某乙 to 李某癸, then 李某某. Where there is a 乙方 or a 乙公司 too, 李某乙方 could be read in two ways. */
function personPseudonym(base: string, place: number, isTaken: (name: string) => boolean): string | null {
  const { length } = COMPANY_ORDINALS
  const stem = base + '某'.repeat(Math.floor(place / length))
  const letter = COMPANY_ORDINALS[place % length]
  if (place % length === 0) return stem
  return isTaken(`${letter}方`) || isTaken(`${letter}公司`) ? null : stem + letter
}
