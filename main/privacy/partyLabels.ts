// What the searches for companies and for persons share: the words after which a party's name stands, and what may stand
// between.

import { NAME_LABELS, PERSON_ROLE_WORDS } from './partyWords'

/** Han characters, with the rare ones of names: 李䶮, 陈𬭚. The latter are two code units long. */
export const CJK = '\\u3400-\\u4dbf\\u4e00-\\u9fff\\ud840-\\ud8ff\\udc00-\\udfff'
// The longer word first, so that 被告人 isn't read as 被告. Whoever 被告知 has been told something.
export const PERSON_ROLE = `(?!被告知)(?:${longestFirst(PERSON_ROLE_WORDS).join('|')})`
export const BRACKETED_NOTE = '(?:\\s*[（(][^）)]{0,24}[）)])?'
/** The quotes and bars of JSON and tables count as blanks. */
export const BLANKS = '[\\s"“”|]*'
/** 被告十一：, 第三人2：, 第三人甲：, 被告A李四 */
const ROLE_NUMBER = `(?:(?:[一二三四五六七八九十]{1,3}|\\d{1,2}|[甲乙丙丁])(?=\\s*[:：（(])|[A-Z①-⑳Ⅰ-Ⅻ](?=\\s*[:：（(${CJK}]))?`
/** A role word, or another word that a colon follows; then its number, and a note in brackets. */
export const PARTY_LABEL = `(?<role>${PERSON_ROLE}|(?:${NAME_LABELS.join('|')})(?=\\s*[:：]))${ROLE_NUMBER}${BRACKETED_NOTE}${BLANKS}`

export function longestFirst(words: readonly string[]): string[] {
  return words.toSorted((a, b) => b.length - a.length)
}

/** The second half of an emoji would pass for that of a rare character. */
export function blankEmoji(text: string): string {
  return text.replace(/[\ud800-\ud83f][\udc00-\udfff]/g, '  ')
}
