// Tells what of a text has arrived, and where which pseudonym took the place of a name.

import { COMPANY_ORDINALS, COMPOUND_SURNAMES } from '../main/privacy/partyWords'

const LETTERS = `[${COMPANY_ORDINALS.join('')}]`
/** As the program writes them: 李某甲, 李某, 小丁, 乙公司, 乙医院, 【手机号1】. */
const PSEUDONYM = new RegExp(
  `【\\p{Script=Han}+\\d+】|(?:${[...COMPOUND_SURNAMES].join('|')}|\\p{Script=Han})某{1,2}${LETTERS}?|小${LETTERS}(?!某)|${LETTERS}+(?:保险)?(?:公司|医院|银行|学校|[中小]学|幼儿园|合作社|事务所|小区|[店厂所村站])`,
  'gu',
)

export type Alignment = {
  /** For each character that was written. */
  isKept: boolean[]
  replaced: { at: number; pseudonym: string }[]
}

/** By the longest run of characters, in their order, that both texts have. Where a character may have stayed in a name or beside it,
 *  it is beside it. */
export function alignTexts(written: string, sent: string, isName: readonly boolean[]): Alignment {
  const pseudonyms: string[] = []
  const text = sent.replace(PSEUDONYM, (found) => {
    if (written.includes(found)) return found
    pseudonyms.push(found)
    return STAND_IN
  })
  const width = text.length + 1
  const lengths = new Uint32Array((written.length + 1) * width)
  for (let row = written.length - 1; row >= 0; row--) {
    const length = isName[row] ? 999 : 1000
    for (let column = text.length - 1; column >= 0; column--) {
      const place = row * width + column
      const apart = Math.max(lengths[place + width] ?? 0, lengths[place + 1] ?? 0)
      const together = written[row] === text[column] ? (lengths[place + width + 1] ?? 0) + length : 0
      lengths[place] = Math.max(apart, together)
    }
  }
  const isKept = Array.from(written, () => false)
  const replaced: Alignment['replaced'] = []
  let [row, column] = [0, 0]
  while (column < text.length) {
    const place = row * width + column
    if (text[column] === STAND_IN) {
      replaced.push({ at: row, pseudonym: pseudonyms.shift() ?? '' })
      column++
    } else if (row < written.length && lengths[place] === lengths[place + width]) row++
    else if (row < written.length && written[row] === text[column]) {
      isKept[row++] = true
      column++
    } else column++
  }
  return { isKept, replaced }
}

const STAND_IN = '\0'
