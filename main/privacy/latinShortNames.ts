// How a text writes names in letters that it has in full elsewhere: Desmond Holloway is Desmond, Rogelio Bautista Manalo MANALO ROGELIO
// in his passport, and Straits Beacon Chartering gets its share as STRAITS BEACON.

import type { SubjectKind } from '../../shared/folders/folders'
import { isOnlyTrade, PARTICLES } from './latinNames'
import { isPlaceInLetters } from './latinPlaces'
import { listSurnames } from './latinSounds'

type Named = { value: string; kind: SubjectKind; isFound?: boolean; forms: string[] }
type Name<Owner> = { owner: Owner; words: readonly string[] }
type Word = { word: string; start: number; end: number }

/** Of two who may be meant it is neither. */
export function addShortNames<Owner extends Named>(owners: readonly Owner[], text: string): Owner[] {
  const names: Name<Owner>[] = []
  const formsOf = new Map<Owner, string[]>()
  const addForm = (owner: Owner, form: string) => formsOf.set(owner, [...(formsOf.get(owner) ?? []), form])
  for (const owner of owners) {
    const words = IN_LETTERS.test(owner.value) ? listWords(owner.value).map(({ word }) => word) : []
    // Nguyễn Thị Thu Hằng is NGUYEN THI THU HANG, who stands before her.
    const same = names.find(
      (name) => name.words.length === words.length && words.every((word) => name.words.includes(word)),
    )
    if (same) addForm(same.owner, owner.value)
    else if (words.length > 1) names.push({ owner, words })
  }
  if (names.length === 0) return [...owners]
  const known = new Set(names.flatMap(({ words }) => words))
  // Mr. Zhuang may be 庄明.
  const surnames = new Set(owners.flatMap(({ kind, value }) => (kind === 'person' ? listSurnames(value) : [])))
  const all = listWords(text)
  const plainWords = new Set(text.match(PLAIN_WORD))
  for (const [index, first] of all.entries()) {
    if (!known.has(first.word) && first.word.length > 1) continue
    const counts = names.map(({ words }) => countWordsOf(words, all, index, text))
    const most = Math.max(...counts)
    if (most === 0) continue
    const meant = names.filter((_, at) => counts[at] === most)
    // Siobhan Doyle may be found beside Siobhan Margaret Doyle, and Hartwig alone is rather the firm of Jürgen Hartwig.
    const whole = meant.filter(({ words }) => !meant.some((other) => isPartOf(words, other.words)))
    const [owner, other] = [isFirm, isTold].reduce(
      prefer,
      whole.map((name) => name.owner),
    )
    const last = all[index + most - 1]
    const isClear = () =>
      most > 1 ||
      !(surnames.has(first.word) || plainWords.has(first.word) || !owner || isInPhrase(all, index, owner, text))
    if (owner && !other && last && isClear()) addForm(owner, text.slice(first.start, last.end))
  }
  return owners.map((owner) => ({ ...owner, forms: [...new Set([...owner.forms, ...(formsOf.get(owner) ?? [])])] }))
}

const isFirm = ({ kind }: Named) => kind === 'company'
const isTold = ({ isFound }: Named) => !isFound
const prefer = <One>(all: One[], isPreferred: (one: One) => boolean) => {
  const some = all.filter(isPreferred)
  return some.length > 0 ? some : all
}

/** [o, doyle] for [oscar, doyle] too. */
const isPartOf = (some: readonly string[], all: readonly string[]) =>
  some.join('').length < all.join('').length && some.every((word) => all.some((one) => one.startsWith(word)))

/** From this word on, in any order. A trade and a town alone are anybody's. */
function countWordsOf(words: readonly string[], all: readonly Word[], start: number, text: string): number {
  const rest = [...words]
  let isOwn = false
  let count = 0
  for (let next = all[start]; next && (count === 0 || isBeside(all, start + count, text)); next = all[start + count]) {
    const { word } = next
    const at = rest.findIndex((one) => one === word || (word.length === 1 && one.startsWith(word)))
    if (at < 0) break
    rest.splice(at, 1)
    isOwn ||= word.length > 2 && !isAnybodys(word)
    count++
  }
  return isOwn ? count : 0
}

/** As in Desmond Murphy. Nor is a firm any word of Senior Relocation Consultant. */
function isInPhrase(all: readonly Word[], index: number, { kind }: Named, text: string): boolean {
  const beside = [isBeside(all, index, text) && all[index - 1], isBeside(all, index + 1, text) && all[index + 1]]
  return beside.some((one) => one && !(kind === 'person' && isAnybodys(one.word)))
}

/** In small letters. */
function isAnybodys(word: string): boolean {
  const capitalised = word.charAt(0).toUpperCase() + word.slice(1)
  return isOnlyTrade(capitalised) || isPlaceInLetters(capitalised)
}

/** S. Doyle, KevinYu and Joost van der Meulen */
function isBeside(all: readonly Word[], index: number, text: string): boolean {
  const [last, next] = [all[index - 1], all[index]]
  const between = last && next ? text.slice(last.end, next.start) : '\n'
  return BESIDE.test(between) || (last?.word.length === 1 && /^\. ?$/.test(between))
}
const BESIDE = new RegExp(`^${PARTICLES}[ _’'-]?$`)

/** In small letters without accents, with their places. */
const listWords = (text: string): Word[] =>
  Array.from(text.matchAll(WORD), ({ index, 0: word }) => ({
    word: word.toLowerCase().normalize('NFD').replace(/\p{M}/gu, ''),
    start: index,
    end: index + word.length,
  }))

const WORD = /(?<![\p{L}\d]@)(?:\p{Lu}\p{Ll}+|\p{Lu}+(?!\p{Ll}))(?![\p{L}\d.]*@)/gu
const PLAIN_WORD = /(?<![\p{L}\d@._-])\p{Ll}+(?![\p{L}\d@._-])/gu
const IN_LETTERS = /^\p{Lu}[\p{Script=Latin}'’&.,/() -]*$/u
