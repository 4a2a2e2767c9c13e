// Whose names in letters belong to one person: Matthias Brandl signs as M. Brandl, Vivian is Vivian 贺, and Leo (陆一帆) has two names.

import type { SubjectKind } from '../../shared/folders/folders'
import { isTitle, readAddress } from './addresses'
import { surnameOf } from './givenNames'
import { isPlaceInLetters } from './latinPlaces'
import { readPersonName } from './personShape'
import { rememberTexts } from './remember'
import { findSeparateWords } from './wordSearch'

/** The words of the names of all who write a mail: From: Vivian Zhuang. Whom they call 庄总 or Mr. Zhuang is another. */
export const listWriters = rememberTexts(
  (text): ReadonlySet<string> =>
    new Set(
      Array.from(text.matchAll(WRITER), ([, first = '', last = '']) => [first, last])
        .flat()
        .map((word) => word.toLowerCase()),
    ),
)
const WRITER = /^[> \t]*(?:From|发件人) ?[:：] *(\p{Lu}\p{Ll}+) (\p{Lu}\p{Ll}+)/gmu

type Named = { value: string; kind: SubjectKind; isFound?: boolean; forms: readonly string[] }

/** Each that the text alone has named, with whoever else he is. Nobody in the result owns another. */
export function findLatinOwners<Name extends Named>(names: readonly Name[], text: string): Map<Name, Name> {
  const persons = names.filter(({ kind }) => kind === 'person')
  const inLetters = persons.filter(({ isFound, value }) => isFound && readWords(value).length > 0)
  const ownerOf = new Map<Name, Name>()
  if (inLetters.length === 0) return ownerOf
  // Of a long file's names few have letters.
  const lettered = persons.filter(({ forms }) => forms.some((form) => /\p{Script=Latin}/u.test(form)))
  const words = new Map(lettered.map((person) => [person, person.forms.map(listWords)]))
  const isOwnedBy = (one: Name, other: Name) =>
    one !== other && words.get(other)?.some((whole) => isShortFor(readWords(one.value), whole))
  const findLast = (name: Name): Name => {
    const owner = ownerOf.get(name)
    return owner ? findLast(owner) : name
  }
  const told = findTold(inLetters, persons, text)
  for (const one of inLetters) {
    const owners = lettered.filter((other) => isOwnedBy(one, other))
    // Kenji of Kenji Morita and K. Morita is both.
    const whole = owners.filter((owner) => !owners.some((other) => isOwnedBy(owner, other)))
    const [owner, another] = whole.length > 0 ? whole : [...(told.get(one) ?? [])]
    // Ken仔 and 阿Ken are short for each other, and one of them stays.
    if (owner && !another && findLast(owner) !== one) ownerOf.set(one, owner)
  }
  return new Map([...ownerOf.keys()].map((name) => [name, findLast(name)]))
}

/** The words of a name in letters, with a Chinese surname that goes along: Leo, 姜. None for another. */
function readWords(form: string): string[] {
  const name = form.replace(AROUND_NAME, '')
  return WRITTEN_NAME.test(name) ? listWords(name) : []
}

/** 港仔Jacky is Jacky too. */
const listWords = (form: string): string[] => form.match(/\p{Script=Latin}[\p{Script=Latin}'’]*|\p{Script=Han}/gu) ?? []

const AROUND_NAME = /^(?:(?:Mr|Ms|Mrs|Miss|Dr|Prof)\.? ?|阿)(?=\p{Lu})|(?:-(?:san|sama)|[仔姐哥总生])$/gu
const WRITTEN_NAME = /^\p{Lu}[\p{Script=Latin}'’.,_ -]*\p{Script=Han}?$/u

/** M. Brandl, Brandl, Matt and Matthias for Matthias Brandl. Who is saved as Chinedu Lagos lives in Lagos. */
function isShortFor(written: readonly string[], whole: readonly string[]): boolean {
  const short = written.length > 1 && isPlaceInLetters(written.at(-1) ?? '') ? written.slice(0, -1) : written
  const rest = whole.map((word) => word.toLowerCase())
  const isPart = short.every((one) => {
    const word = one.toLowerCase()
    const at = rest.findIndex(
      (other) =>
        other === word ||
        (other.startsWith(word) && (word.length === 1 || (word.length > 2 && other.length > word.length + 2))),
    )
    if (at >= 0) rest.splice(at, 1)
    return at >= 0
  })
  return isPart && short.some((word) => word.length > 2) && (rest.length > 0 || short.join() !== whole.join())
}

/** Jerry（财务的安杰）, Coco，真名好像邬佳, and 钱蓓蕾 Becky below a letter: the text tells who he is. */
function findTold<Name extends Named>(inLetters: readonly Name[], persons: readonly Name[], text: string) {
  const latin = new Map(inLetters.flatMap((name) => name.forms.map((form) => [form, name] as const)))
  const whole = new Map(
    persons.flatMap((name) => name.forms.flatMap((form) => (isWholeName(form) ? [[form, name] as const] : []))),
  )
  const owners = new Map<Name, Set<Name>>()
  const places = whole.size > 0 ? findSeparateWords(text, [...latin.keys(), ...whole.keys()]) : []
  for (const [index, { word, start }] of places.entries()) {
    const next = places[index + 1]
    if (!next || latin.has(word) === latin.has(next.word)) continue
    const [one, other] = latin.has(word) ? [word, next.word] : [next.word, word]
    const [alias, owner] = [latin.get(one), whole.get(other)]
    const end = next.start + next.word.length
    const isTold = tellsWhoHeIs(
      text.charAt(start - 1),
      text.slice(start + word.length, next.start),
      text.slice(end, end + 2),
    )
    if (alias && owner && isTold) owners.set(alias, (owners.get(alias) ?? new Set()).add(owner))
  }
  return owners
}

const isWholeName = (form: string) =>
  (/^\p{Script=Han}{3}$/u.test(form) && !readAddress(form)) ||
  (/^\p{Script=Han}{2,4}$/u.test(form) && readPersonName(form) === form && form.length > surnameOf(form).length)

/** What stands before, between and behind the two names. */
function tellsWhoHeIs(before: string, between: string, behind: string): boolean {
  // Kevin（周凯文的弟弟） is another, and so is she in Kevin说她真名叫周凯文.
  if (behind.startsWith('的') || /[他她]|[（(][找问跟和与给欠]/.test(between)) return false
  if (between === ' ') return /^\n?$/.test(before) && /^(?:$|\n| {2})/.test(behind)
  if (REAL_NAME.test(between)) return true
  const [, bracket = '', role = ''] = SAME.exec(between) ?? []
  const isNamed = !role || BEFORE_NAME.test(role) || [2, 3].some((length) => isTitle(role.slice(-length)))
  return bracket !== '' && isNamed && (!/[（(]/.test(bracket) || /^[”"]?[）),，]/.test(behind))
}

const REAL_NAME = /^[^。\n]{0,12}(?:真名|本名|中文名)(?:好像|应该|可能|其实)?[叫是为]? ?[“"]?$/
const SAME = /^[”"]? ?([（(]|也?就是|即)([^（()）。\n]{0,12}?)[“"]?$/
/** 祥麟跟单，, 财务的, 就是我们业务 and 您信中所称 */
const BEFORE_NAME = /[，,的称叫是即名]$|^(?:也?就是|即)/
