// All rules know simplified characters alone, so they search the text in these: what they find stands at the same place as written.

import CHARACTERS from 'opencc-js/dict/TSCharacters'
import { createSimplifier } from '../../shared/base/simplified'
import { findFirst } from './wordSearch'

const simplify = createSimplifier(CHARACTERS)

/** PDFs copy many a character as another one that looks the same: ⽅ for 方, ⻢ for 马. Of these Unicode knows the usual ones, */
const LOOK_ALIKES = [
  { first: 0x2f00, last: 0x2fd5 },
  { first: 0xf900, last: 0xfaff },
].flatMap(({ first, last }) =>
  Array.from({ length: last - first + 1 }, (_, index) => {
    const character = String.fromCharCode(first + index)
    return `${character} ${simplify(character.normalize('NFKC'))}`
  }),
)
/** and of these it doesn't. */
const RADICALS =
  '⺟ 母|⺠ 民|⺫ 目|⺮ 竹|⺸ 羊|⺼ 月|⻁ 虎|⻄ 西|⻅ 见|⻆ 角|⻉ 贝|⻋ 车|⻑ 长|⻓ 长|⻔ 门|⻘ 青|⻙ 韦|⻚ 页|⻛ 风|⻜ 飞|⻝ 食|⻢ 马|⻣ 骨|⻤ 鬼|⻥ 鱼|⻦ 鸟|⻧ 卤|⻨ 麦|⻩ 黄|⻬ 齐|⻮ 齿|⻰ 龙|⻳ 龟'

/** As long as the text. */
export const toSimplified = createSimplifier([CHARACTERS, ...LOOK_ALIKES, RADICALS].join('|'))

/** How `text` writes the word that was found in `simplified`, the same text. */
export function asWritten(word: string, simplified: string, text: string): string {
  const start = simplified === text ? -1 : findFirst(simplified, word)
  return start < 0 ? word : text.slice(start, start + word.length)
}
