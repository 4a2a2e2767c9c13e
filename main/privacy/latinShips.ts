// Ships in English papers. Everybody can look up whose M/V "Coral Heron" is.

import { isOnlyTrade } from './latinNames'

/** Their names, with their category: they stand elsewhere without M/V too. */
export const findShips = (text: string): [name: string, tag: string][] =>
  Array.from(text.matchAll(SHIP), ([, quoted, written = '']) => quoted ?? withoutWordsBehind(written)).flatMap(
    (name): [string, string][] => (name.length > 2 ? [[name, '船号']] : []),
  )

/** XIN HAI YUN of XIN HAI YUN V.042W */
function withoutWordsBehind(name: string): string {
  const words = name.split(' ')
  const end = words.findIndex((word) => !/^\d/.test(word) && (word.length === 1 || isOnlyTrade(word)))
  return words.slice(0, end < 0 ? words.length : end).join(' ')
}

const NAME = '\\p{Lu}[\\p{L}-]*(?: (?:\\p{Lu}[\\p{L}-]*|\\d{1,3}(?![\\p{L}\\d])))*'
const SHIP = new RegExp(
  `(?<!\\p{L})(?:M(?:/V|\\.V\\.|V)|m\\.?/?v\\.?|M/T|[Vv]essel(?: ?[Nn]ame)?[:：]?|VESSEL[:：]|船名(?:/?航次)?[:：]) ?(?:["“](\\p{Lu}[^"”\\n]{2,30})["”]|(?<!essel )(${NAME}))`,
  'gu',
)
