// How else a text writes the words that the user has listed: PROJECT BLUE, Ｐｒｏｊｅｃｔ　Ｂｌｕｅ and project blue are Project Blue,
// 蓝鲸Ⅱ期 is 蓝鲸II期, “蓝鲸”项目 is 蓝鲸项目, and 1,280万元 is 1280万元.

import { UNSEEN_MARKUP } from '../../shared/privacy/unseenMarkup'
import { ANY_MARK, withoutMarks } from './markedNames'
import { rememberTexts } from './remember'

const DASHES = '-‐‑‒–—−－'
/** Between the thousands of a sum. */
const COMMA = '(?<=\\d),(?=\\d{3}(?!\\d))'

/** Of each word that the text may hold: all ways in which it is written there. */
export function findSpellings(
  words: readonly string[],
  text: string,
  listPatterns = (word: string) => [patternOf(word)],
): Map<string, string[]> {
  if (words.length === 0) return new Map()
  const letters = readLetters(text)
  const present = words.filter((word) => letters.includes(lettersOf(word)))
  if (present.length === 0) return new Map()
  const { plain, longer } = readPlain(text)
  const readWritten = ({ index, 0: match }: RegExpExecArray) => {
    const end = index + match.length
    const before = longer.filter((one) => one.end <= index)
    const within = longer.filter((one) => one.start < end && one.end > index)
    const start = Math.min(index, ...within.map((one) => one.start)) - addUpMore(before)
    return text.slice(start, Math.max(end, ...within.map((one) => one.end)) - addUpMore([...before, ...within]))
  }
  const find = (word: string) => listPatterns(word).flatMap((pattern) => [...plain.matchAll(pattern)].map(readWritten))
  return new Map(present.map((word) => [word, [...new Set(find(word))]]))
}

/** For words that must not leave: 蓝鲸计划 is also in 蓝鲸（计划）, `蓝鲸`计划 and 蓝鲸<br>计划, and ABC-123 in abc123. */
export function findHiddenSpellings(words: readonly string[], text: string): Map<string, string[]> {
  return findSpellings(words, text, (word) => [patternOf(word), loosePatternOf(word)])
}

function lettersOf(text: string): string {
  const plain = text.normalize('NFKD').toLowerCase()
  // A word of signs alone has no others.
  return plain.replace(/[^\p{L}\p{N}]/gu, '') || plain
}

const readLetters = rememberTexts((text) => `${lettersOf(text)}\n${lettersOf(text.replace(MARKUP, ''))}`)

/** What stands there for one character that has become longer: m2 for ㎡. */
type Longer = { start: number; end: number; more: number }
const addUpMore = (some: readonly Longer[]) => some.reduce((sum, { more }) => sum + more, 0)

const readPlain = rememberTexts((text) => {
  const longer: Longer[] = []
  let more = 0
  const plain = text.replace(NOT_PLAIN, (character, at: number) => {
    const read = character.normalize('NFKD')
    if (read.length !== character.length) {
      const start = at + more
      longer.push({ start, end: start + read.length, more: read.length - character.length })
      more += read.length - character.length
    }
    return read
  })
  return { plain, longer }
})

/** Nearly all characters are what they are. */
const NOT_PLAIN = /[^\u4e00-\u9fff\n -~]/gu

const MARKUP = new RegExp(UNSEEN_MARKUP, 'gi')
const MARKS = `${UNSEEN_MARKUP}|==|~~|\\*\\*|\``
/** Within a word in Latin letters, which a line's end may part. */
const LATIN_GAP = `(?:${MARKS}|-\\s*\\n\\s*)*`
/** Within a short word stand blanks, quotation marks and Markdown alone: 天-衡 may be two words. */
const SHORT_GAP = `(?:${MARKS}|\\s|${ANY_MARK}|>(?<=\\n *>))*`
/** Ends a clause, or begins an item of a list or a cell: 看见蓝鲸，计划明天 has no 蓝鲸计划. */
const BREAK =
  '[,;!?。、]|:(?!\\s*\\d)|\\.(?=[\\s.])|\\p{Pd}(?=\\p{Pd})|\\|(?=\\s)|(?<=\\s)\\||[-*+•·–—#](?<=\\n *.)[-*+•·–—#]*(?= )'
const LONG_GAP = `(?:${UNSEEN_MARKUP}|(?!${BREAK})[^\\p{L}\\p{N}])*`
/** In letters and figures. Chinese characters tell more, and count half as much again. */
const LONG_WORD = 6

/** In a long word any signs may stand, and its own be missing, but for those between figures and at its ends. */
function loosePatternOf(listed: string): RegExp {
  const word = (withoutMarks(listed) || listed).normalize('NFKD').replace(new RegExp(COMMA, 'g'), '')
  const size = (word.match(/[\p{L}\p{N}]/gu)?.length ?? 0) + (word.match(/\p{Script=Han}/gu)?.length ?? 0) / 2
  const [gap, mayMiss] =
    size < LONG_WORD ? [SHORT_GAP, /\s/g] : [LONG_GAP, /[\s\p{Pd}\p{Ps}\p{Pe}\p{Pi}\p{Pf}_·•./|]/gu]
  const pieces = [...word.matchAll(/([^\p{L}\p{N}]*)([\p{L}\p{N}]|$)/gu)].map(
    ([, signs = '', letter = ''], index, all) => {
      const around = (all[index - 1]?.[2] ?? '') + letter
      if (/^\d\d$/.test(around)) return (signs ? [...signs].map(anyDash).join('') : figureGap(word)) + letter
      if (index === 0 || !letter) return [...signs].map(anyDash).join('') + letter
      if (!signs && /^[a-z]{2}$/i.test(around)) return LATIN_GAP + letter
      return [...signs.replace(mayMiss, '')].map((sign) => gap + anyDash(sign)).join('') + gap + letter
    },
  )
  // 123 isn't in 1234.
  return new RegExp(`(?<!\\d(?=\\d))${pieces.join('')}(?!(?<=\\d)\\d)`, 'giu')
}

/** For a plain text. */
function patternOf(listed: string): RegExp {
  const word = (withoutMarks(listed) || listed).normalize('NFKD').replace(new RegExp(COMMA, 'g'), '')
  const inWord = figureGap(word)
  const pieces = [...word.matchAll(/(\s*)(\S)/gu)].map(([, blanks, character = ''], index, all) => {
    const isInWord = !blanks && /[a-z\d]/i.test(character) && /[a-z\d]/i.test(all[index - 1]?.[2] ?? '')
    return (index === 0 ? '' : isInWord ? inWord : `(?:\\s|${ANY_MARK})*`) + anyDash(character)
  })
  return new RegExp(pieces.join(''), 'giu')
}

/** What may stand between two figures of the word. */
function figureGap(word: string): string {
  // A long number is written in groups.
  if (/^\d{7,}X?$/i.test(word)) return `(?:[ ${DASHES.replace('-', '\\-')}]|${COMMA})?`
  return /\d{4}/.test(word) ? `(?:${COMMA})?` : ''
}

function anyDash(character: string): string {
  if (DASHES.includes(character)) return `[${DASHES.replace('-', '\\-')}]`
  return character.replace(/[.*+?^${}()|[\]\\/]/g, '\\$&')
}
