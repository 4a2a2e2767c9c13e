// How else a text writes the words that the user has listed: PROJECT BLUE, Ｐｒｏｊｅｃｔ　Ｂｌｕｅ and project blue are Project Blue,
// 蓝鲸Ⅱ期 is 蓝鲸II期, “蓝鲸”项目 is 蓝鲸项目, and 1,280万元 is 1280万元.

import { ANY_MARK, withoutMarks } from './markedNames'

const DASHES = '-‐‑‒–—−－'
/** Between the thousands of a sum. */
const COMMA = '(?<=\\d),(?=\\d{3}(?!\\d))'

/** All ways in which the text writes each word. */
export function findSpellings(words: readonly string[], text: string): Map<string, string[]> {
  if (words.length === 0) return new Map()
  const letters = lettersOf(text)
  const present = words.filter((word) => letters.includes(lettersOf(word)))
  if (present.length === 0) return new Map()
  const { characters, plain, owners } = readPlain(text)
  const readWritten = ({ index, 0: match }: RegExpExecArray) =>
    characters.slice(owners[index], (owners[index + match.length - 1] ?? 0) + 1).join('')
  return new Map(present.map((word) => [word, [...new Set([...plain.matchAll(patternOf(word))].map(readWritten))]]))
}

function lettersOf(text: string): string {
  return text
    .normalize('NFKD')
    .toLowerCase()
    .replace(new RegExp(`[\\s${DASHES}]|${ANY_MARK}|${COMMA}`, 'g'), '')
}

/** `owners` tells of each character of the plain text which one of the written text it belongs to: ㎡ is m2. */
function readPlain(text: string) {
  const characters = [...text]
  const owners: number[] = []
  let plain = ''
  for (const [owner, character] of characters.entries()) {
    const read = character.normalize('NFKD')
    plain += read
    for (let count = 0; count < read.length; count++) owners.push(owner)
  }
  return { characters, plain, owners }
}

/** For a plain text. */
function patternOf(listed: string): RegExp {
  const word = (withoutMarks(listed) || listed).normalize('NFKD').replace(new RegExp(COMMA, 'g'), '')
  const comma = /\d{4}/.test(word) ? `(?:${COMMA})?` : ''
  // A long number is written in groups.
  const inWord = /^\d{7,}X?$/i.test(word) ? `(?:[ ${DASHES.replace('-', '\\-')}]|${COMMA})?` : comma
  const pieces = [...word.matchAll(/(\s*)(\S)/gu)].map(([, blanks, character = ''], index, all) => {
    const isInWord = !blanks && /[a-z\d]/i.test(character) && /[a-z\d]/i.test(all[index - 1]?.[2] ?? '')
    return (index === 0 ? '' : isInWord ? inWord : `(?:\\s|${ANY_MARK})*`) + anyDash(character)
  })
  return new RegExp(pieces.join(''), 'giu')
}

function anyDash(character: string): string {
  if (DASHES.includes(character)) return `[${DASHES.replace('-', '\\-')}]`
  return character.replace(/[.*+?^${}()|[\]\\/]/g, '\\$&')
}
