// Clients in Hong Kong and Taiwan write 劉國華 for 刘国华. All rules know simplified characters alone, so they search the text in these,
// character by character: what they find stands at the same place as written.

import CHARACTERS from 'opencc-js/dict/TSCharacters'

/** As long as the text. */
export function toSimplified(text: string): string {
  // Nearly every text is in these already, and a long one is asked for several times.
  for (let index = 0; index < text.length; index++) {
    if (IS_TRADITIONAL[text.charCodeAt(index)]) {
      return text.replace(TRADITIONAL, (character) => SIMPLIFIED.get(character) ?? character)
    }
  }
  return text
}

/** How `text` writes the word that was found in `simplified`, the same text. */
export function asWritten(word: string, simplified: string, text: string): string {
  const start = simplified === text ? -1 : simplified.indexOf(word)
  return start < 0 ? word : text.slice(start, start + word.length)
}

/** 乾坤, 二噁英, the surname 麴 and 大孃 are written so in both. */
const IN_BOTH = '乾麴薹孃噁'
const SIMPLIFIED = new Map(
  CHARACTERS.split('|').flatMap((pair): [string, string][] => {
    const [traditional = '', simplified = ''] = pair.split(' ')
    return traditional.length === 1 && simplified.length === 1 && !IN_BOTH.includes(traditional)
      ? [[traditional, simplified]]
      : []
  }),
)
// Many a 账号 is written 帐号 still.
for (const other of '帐帳') SIMPLIFIED.set(other, '账')
const IS_TRADITIONAL = new Uint8Array(0x10000)
for (const character of SIMPLIFIED.keys()) IS_TRADITIONAL[character.charCodeAt(0)] = 1
const TRADITIONAL = new RegExp(`[${[...SIMPLIFIED.keys()].join('')}]`, 'g')
