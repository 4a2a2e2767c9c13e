// Names that somebody heard wrong, typed wrong or half hid: 庞小满 is 逄小满, 阿衣古丽.买买提 is 阿依古丽·买买提, and a bank prints 冼*坤.

import { pinyin } from 'pinyin-pro'
import { countWordsWith } from './everydayWords'
import type { MaskTerm } from './maskTerms'
import { hasFathersName } from './minorityNames'
import { isGivenCharacter } from './nameCharacters'
import { COMPOUND_SURNAMES, SURNAMES } from './partyWords'
import { hasClearEdges, isOrdinaryWord, readPersonName, startsWord } from './personShape'
import { remember, rememberTexts } from './remember'
import { findEach, findFirst, findSeparateWords, findWords } from './wordSearch'

/** Each such form with the one whose name it is. */
export function findMisspelt(terms: readonly MaskTerm[], text: string): Map<string, string> {
  const present = terms.filter(({ value }) =>
    [value, ...listOtherPrints(value)].some((form) => findFirst(text, form) >= 0),
  )
  const told = terms.flatMap(({ value, isFound }) => (isFound ? [] : value))
  const owners = new Map<string, string>()
  const others = present.flatMap(({ value, isFound }) => (isFound && !told.includes(value) ? value : []))
  // Who is written so again and again is somebody else than his namesake.
  const counts = new Map(others.map((value) => [value, [...findEach(text, value)].length]))
  const countOf = (name: string) => counts.get(name) ?? 0
  // 采萍 is 时彩屏 rather than the other way round.
  const isGiven = (name: string) => (name.length < 3 ? 1 : 0)
  const clear = [...counts.keys()].toSorted(
    (one, other) => isGiven(one) - isGiven(other) || countOf(other) - countOf(one),
  )
  // 吾买尔江 is 吾买尔江·艾山, and 赛力克 rather 赛力克·哈布力 than his son 叶尔兰·赛力克.
  const named = [...clear, ...told].map((name) => ({ name, parts: partsOf(name) }))
  // 依不拉音 on a receipt is 依布拉音·卡德尔, if nobody else is called so.
  const soundsOfFirst = new Map<string, string | undefined>()
  for (const { name, parts } of named) {
    const sound = (parts[0]?.length ?? 0) > 3 ? spell(parts[0] ?? '') : ''
    const other = soundsOfFirst.get(sound)
    if (sound) soundsOfFirst.set(sound, soundsOfFirst.has(sound) && other !== name ? undefined : name)
  }
  const parts = new Map([
    ...named.flatMap(({ name, parts: [, ...others] }) => others.map((part) => [part, name] as const)),
    ...named.flatMap(({ name, parts: [first] }) => (first ? [[first, name] as const] : [])),
  ])
  const bySound = new Map<string, string[]>()
  const addName = (name: string) => {
    for (const sound of listSounds(name)) bySound.set(sound, [...(bySound.get(sound) ?? []), name])
  }
  told.forEach(addName)
  const owned = listOwnedGivenNames(terms)
  for (const value of clear) {
    const before = [...(bySound.get(spell(value)) ?? []), ...(bySound.get(ANY_SOUND) ?? [])]
    const owner =
      parts.get(value) ??
      (value.length > 3 && !isDotted(value) ? soundsOfFirst.get(spell(value)) : undefined) ??
      before.find(
        (other) =>
          !owned.has(value) &&
          (countOf(value) < 3 || told.includes(other)) &&
          isMeant(other, value) &&
          !areListed(other, value, text),
      )
    if (owner) owners.set(value, owners.get(owner) ?? owner)
    addName(value)
  }
  // Who was told of may be hidden wherever the text has him: 收款方：潘*琳.
  const known = terms.filter(({ value, isFound }) => !isFound || clear.includes(value))
  for (const [form, owner] of findHalfHidden(known, text)) owners.set(form, owner)
  for (const [form, owner] of findHalfRemembered([...clear, ...told], text))
    if (!owners.has(owner) && !told.includes(form)) owners.set(form, owner)
  return owners
}

/** 雷三美 for 雷三妹, though nothing else in the text tells that it is a name: one character is another. */
export function findHeard(terms: readonly MaskTerm[], text: string): [form: string, owner: string][] {
  const names = terms.flatMap(({ kind, value, isFound }) =>
    kind === 'person' && !isFound && value.length === 3 && isHan(value) ? value : [],
  )
  const byPart = new Map(names.flatMap((name) => [[name.slice(0, 2), name] as const, [name.slice(1), name] as const]))
  const heard = new Map<string, string>()
  for (const { word, start } of findWords(text, [...byPart.keys()])) {
    const name = byPart.get(word) ?? ''
    const begin = name.startsWith(word) ? start : start - 1
    const written = text.slice(begin, begin + 3)
    const isOther = written !== name && !heard.has(written) && soundsAlike(name, written)
    if (isOther && hasClearEdges(text, begin, begin + 3)) heard.set(written, name)
  }
  // 冯贵英 for 冯桂英
  const byEnds = new Map(names.map((name) => [name.charAt(0) + name.charAt(2), name] as const))
  const begins = new Uint8Array(0x10000)
  for (const name of names) begins[name.charCodeAt(0)] = 1
  for (let start = 0; names.length > 0 && start < text.length - 2; start++) {
    if (!begins[text.charCodeAt(start)]) continue
    const name = byEnds.get(text.charAt(start) + text.charAt(start + 2))
    const written = text.slice(start, start + 3)
    if (name && name !== written && soundsAlike(name, written)) heard.set(written, name)
  }
  for (const [written, name] of findHeardAlone(terms, text)) heard.set(written, name)
  return [...heard].filter(([written, name]) => !areListed(name, written, text))
}

/** 建均 for 黄建军, whom the text names, too: two characters of names that are no word and sound like his. */
function findHeardAlone(terms: readonly MaskTerm[], text: string): [form: string, owner: string][] {
  const owners = new Map(
    terms.flatMap(({ kind, value, isFound }) => {
      const given = givenNameOf(value)
      return kind === 'person' && !isFound && given && findFirst(text, given) >= 0
        ? [[spell(given), value] as const]
        : []
    }),
  )
  if (owners.size === 0) return []
  const heard = new Map<string, string>()
  const others = new Set<string>()
  for (const { written, start, sound } of findSounds([...owners.keys()], text)) {
    const owner = owners.get(sound)
    if (!owner || owner.endsWith(written) || ![...written].every(isGivenCharacter) || isOrdinaryWord(written)) continue
    // 陈致远 is no 李志远, nor is whom the text calls 致远.
    const before = text.charAt(start - 1)
    const isOther = SURNAMES.has(before) && !owner.startsWith(before) && startsWord(text, start - 1)
    if (isOther || FIRM_BEHIND.test(text.slice(start + 2, start + 5))) others.add(written)
    else if (hasClearEdges(text, start, start + 2)) heard.set(written, owner)
  }
  const owned = listOwnedGivenNames(terms)
  return [...heard].filter(([written]) => !others.has(written) && !owned.has(written))
}

/** 昌旺合作社 is nobody's given name. */
const FIRM_BEHIND = /^(?:公司|集团|合作社|[厂店社行馆])/

/** 宏伟 is 刘宏伟 where the text names him, and no 詹红卫. */
const listOwnedGivenNames = (terms: readonly MaskTerm[]): ReadonlySet<string> =>
  new Set(terms.flatMap(({ kind, value }) => (kind === 'person' ? givenNameOf(value) : [])))

/** 军 of 司马军 is none here: alone it may be any word. */
const givenNameOf = (name: string) => {
  const given = name.slice(COMPOUND_SURNAMES.has(name.slice(0, 2)) ? 2 : 1)
  return isHan(name) && given.length === 2 ? given : ''
}

/** 建钧 for 郝建军, whom the text doesn't name otherwise, if he is the only client who is called like that. */
export function findHeardGivenNames(terms: readonly MaskTerm[]): string[] {
  const owned = listOwnedGivenNames(terms)
  const found = terms.flatMap(({ kind, value, isFound }) =>
    kind === 'person' && isFound && value.length === 2 && !owned.has(value) ? value : [],
  )
  if (found.length === 0) return []
  const clients = new Set(
    terms.flatMap(({ kind, value, isFound, isLikely }) =>
      kind === 'person' && !isFound && !isLikely && value.length === 3 ? value : [],
    ),
  )
  return found.flatMap((given) => {
    const [owner, other] = [...clients].filter((name) => soundsLikeGivenName(name, given))
    return owner && !other ? owner : []
  })
}

/** 兰庭 where the text has 澜庭 too: whatever sounds like one of these brands, be it a name or none. */
export function findHeardBrands(brands: readonly string[], text: string): string[] {
  const present = brands.filter((brand) => brand.length === 2 && isHan(brand) && text.includes(brand))
  const heard = new Set<string>()
  for (const { written, start } of findSounds(present.map(spellEach), text)) {
    if (!present.includes(written) && startsWord(text, start)) heard.add(written)
  }
  return [...heard]
}

/** 盛合源 for 盛和源商贸: of three characters that sound alike hardly two firms are made, unlike 宏泰 and 泓泰. Each form with its owner, if
 *  there is only one, and neither the user nor the text has a firm that is called so. */
export function findHeardFirms(
  companies: readonly { name: string; brand: string }[],
  text: string,
): Map<string, string> {
  const heard = findMisread(companies, text)
  for (const { name, brand } of companies) {
    const isShared = companies.some((other) => other.name !== name && other.brand === brand)
    if (brand.length < 3 || !isHan(brand) || isShared) continue
    const [place = '', rest = ''] = name.split(brand)
    const sound = spellEach(brand)
    for (const { start } of findSounds([spellEach(brand.slice(0, 2))], text)) {
      const written = text.slice(start, start + brand.length)
      if (written === brand || !isHan(written) || spellEach(written) !== sound) continue
      const end = start + brand.length
      // Who copies 佳乐宝 writes “佳乐保” on it.
      const isQuoted = /[“"'「『]/.test(text.charAt(start - 1)) && /[”"'」』]/.test(text.charAt(end))
      const isOthers = () =>
        companies.some((other) => other.name.includes(written)) ||
        Array.from(findEach(text, written)).some((at) => {
          const behind = text.slice(at + brand.length, at + brand.length + 24)
          return LEGAL_FORM_BEHIND.test(behind) && !behind.startsWith(rest)
        })
      if (isQuoted || isOthers()) continue
      // 盛合源商贸 and 盛合源公司 too
      const behind = [rest, rest.slice(0, 4), rest.slice(0, 2), '公司'].find((more) => text.startsWith(more, end)) ?? ''
      heard.set((text.endsWith(place, start) ? place : '') + written + behind, name)
    }
  }
  return heard
}

/** 泓泰建材有眼公司, as a scanner reads it: one character of the legal form is another, and makes no word. */
function findMisread(companies: readonly { name: string }[], text: string): Map<string, string> {
  const stems = new Map(
    companies.flatMap(({ name }) => (name.endsWith(LEGAL_FORM) ? [[name.slice(0, -LEGAL_FORM.length), name]] : [])),
  )
  const misread = new Map<string, string>()
  for (const { word, start } of findWords(text, [...stems.keys()])) {
    const end = start + word.length
    const written = text.slice(end, end + LEGAL_FORM.length)
    const [place = -1, ...others] = Array.from(LEGAL_FORM, (_, index) => index).filter(
      (index) => LEGAL_FORM[index] !== written[index],
    )
    const isOne = place >= 0 && others.length === 0 && isHan(written.charAt(place))
    // 有限公 above 合同 has lost a character.
    if (isOne && standsAlone(text.slice(end, end + LEGAL_FORM.length + 2), place))
      misread.set(word + written, stems.get(word) ?? '')
  }
  return misread
}

const LEGAL_FORM = '有限公司'

/** 眼 in 有眼公司 belongs to no word. */
const standsAlone = (text: string, place: number) => hasClearEdges(text, place, place + 1)

const LEGAL_FORM_BEHIND = /^[\p{Script=Han}（()）]{0,20}?有限(?:责任)?公司/u

const spellEach = (word: string) => Array.from(word, spell).join(' ')

/** All pairs of characters that sound like one of `wanted`. */
function* findSounds(wanted: readonly string[], text: string) {
  if (wanted.length === 0) return
  const { numbers, sounds } = readSounds(text)
  const pairs = new Map<number, string>()
  const begins = new Uint8Array(0x10000)
  for (const sound of wanted) {
    const [first = 0, second = 0] = sound.split(' ').map((syllable) => numbers.get(syllable))
    if (first && second) pairs.set(first * 0x10000 + second, sound)
    if (first && second) begins[first] = 1
  }
  for (let start = 0; start < text.length - 1; start++) {
    const first = sounds[start] ?? 0
    const sound = begins[first] ? pairs.get(first * 0x10000 + (sounds[start + 1] ?? 0)) : undefined
    if (sound) yield { written: text.slice(start, start + 2), start, sound }
  }
}

/** The sound of each character, by its number. */
const readSounds = rememberTexts((text) => {
  const numbers = new Map<string, number>()
  const ofCharacter = new Uint16Array(0x10000)
  for (const character of new Set(text)) {
    const sound = spell(character)
    const number = numbers.get(sound) ?? numbers.size + 1
    numbers.set(sound, number)
    ofCharacter[character.charCodeAt(0)] = number
  }
  const sounds = new Uint16Array(text.length)
  for (let start = 0; start < text.length; start++) sounds[start] = ofCharacter[text.charCodeAt(start)] ?? 0
  return { numbers, sounds }
})

/** 芮雪还是芮雪莲 is one, and so are 罗什么兴 and 罗永兴. */
function findHalfRemembered(names: readonly string[], text: string): [form: string, owner: string][] {
  const asked = Array.from(text.matchAll(/[?？]?还是叫?/g)).flatMap(({ index, 0: between }): [string, string][] => {
    const [one = ''] = names.filter((name) => text.slice(Math.max(0, index - name.length), index) === name)
    const [other] = names
      .filter((name) => text.startsWith(name, index + between.length))
      .toSorted((first, second) => second.length - first.length)
    return other && other !== one && one.length > 1 && other.startsWith(one.slice(0, 2)) ? [[other, one]] : []
  })
  const forgotten = names.flatMap((name): [string, string][] => {
    const [, first = '', last = ''] = /^(.)(?:什么|啥)(.)$/.exec(name) ?? []
    const [owner, another] = first
      ? names.filter((other) => other.length < 4 && other.startsWith(first) && other.endsWith(last))
      : []
    return owner && !another ? [[name, owner]] : []
  })
  return [...asked, ...forgotten]
}

/** 冼*坤, 冼**, *坤 and, in judgments, 冼某坤, where only one can be meant. */
export function findHalfHidden(terms: readonly MaskTerm[], text: string): [form: string, owner: string][] {
  if (!/[*＊]|某\p{Script=Han}/u.test(text)) return []
  const owners = new Map<string, string | null>()
  for (const name of new Set(terms.map(({ value }) => value))) {
    for (const form of hideHalf(name)) owners.set(form, owners.has(form) ? null : name)
  }
  return findSeparateWords(text.replaceAll('＊', '*'), [...owners.keys()]).flatMap(({ word, start }) => {
    const [owner, end] = [owners.get(word), start + word.length]
    // 潘*琳转账
    const mayEnd = /^\p{Script=Han}\*\p{Script=Han}$/u.test(word) && startsWord(text, end)
    const isWhole = word.includes('某') || mayEnd || !/[*＊\p{Script=Han}]/u.test(text.charAt(end))
    // 王*琳 holds no *琳.
    const before = text.charAt(start - 1)
    const isBegun = /[*＊]/.test(before) || (word.startsWith('*') && SURNAMES.has(before))
    return owner && isWhole && !isBegun ? [[text.slice(start, end), owner]] : []
  })
}

function hideHalf(name: string): string[] {
  const [first = '', second = '', third] = name
  if (!isHan(name) || name.length > 3) return []
  if (!third) return [`*${second}`, `${first}*`]
  return [`${first}*${third}`, `${first}**`, `**${third}`, `*${third}`, `*${second}${third}`, `${first}某${third}`]
}

/** By these `isMeant` finds a name without a look at all others. */
function listSounds(name: string): string[] {
  if (isDotted(name)) return [ANY_SOUND]
  const given = givenNameOf(name)
  return [...(name.length > 2 ? [spell(name)] : []), ...(given ? [spell(given)] : [])]
}

/** Of 麦麦提江·卡地尔 one syllable may be another. */
const ANY_SOUND = ''
const isDotted = (name: string) => name.length > 5 && name.search(DOT) > 0

function isMeant(name: string, written: string): boolean {
  if (isDotted(name)) return countOtherSyllables(name, written) < 2
  return soundsAlike(name, written) || soundsLikeGivenName(name, written)
}

/** 惠 stands in names and in words, and 姚 is hardly more than a surname. */
const isGivenOrWord = (character: string) => isGivenCharacter(character) && countWordsWith(character) > 1

/** 健平 is 何建平. */
export function soundsLikeGivenName(name: string, other: string): boolean {
  const given = givenNameOf(name)
  // 惠敏 is 黄慧敏, though 惠 is a surname too.
  const isClear = isHan(other) && given !== other && (readPersonName(other) !== other || isGivenOrWord(other.charAt(0)))
  return given !== '' && isClear && spell(given) === spell(other)
}

/** 张慧敏 is how 仉慧敏 is heard. Of two syllables, 陆平 and 路平 are two as easily. And 因为建军 tells of no 韦建军: whoever hears
 *  a surname writes one. Nor does 秀云和俊杰 tell of 何俊杰 by all of his name. */
export function soundsAlike(name: string, other: string): boolean {
  const [first, otherFirst] = [name.charAt(0), other.charAt(0)]
  const hasSurname = name.length > 3 || first === otherFirst || (SURNAMES.has(otherFirst) && otherFirst !== '和')
  const isClear = name.length > 2 && name.length === other.length && isHan(name + other) && hasSurname
  return isClear && spell(name) === spell(other)
}

/** 郎喜奎、郎喜魁 are brothers, and so are 喜奎和喜魁. */
function areListed(one: string, other: string, text: string): boolean {
  const forms = other.length === 2 ? [one, givenNameOf(one)] : [one]
  return ['、', '和', '与', '跟'].some((and) =>
    forms.some((form) => form && [form + and + other, other + and + form].some((list) => findFirst(text, list) >= 0)),
  )
}

/** 户口本上是柯善友，身份证上是柯善有: in one sentence nobody writes a name in two ways unless he means the difference, nor does he quote
 *  how it is written otherwise, as in 写成“沙雪文”了. */
export function tellsApart(name: string, written: string, text: string): boolean {
  return Array.from(findEach(text, written)).some((start) => {
    const end = start + written.length
    const isQuoted = /[“"'「『]/.test(text.charAt(start - 1)) && /[”"'」』]/.test(text.charAt(end))
    const [before = ''] = SENTENCE_BEFORE.exec(text.slice(Math.max(0, start - NEAR), start)) ?? []
    const [behind = ''] = SENTENCE_BEHIND.exec(text.slice(end, end + NEAR)) ?? []
    return isQuoted || AS_WRITTEN.test(before) || before.includes(name) || behind.includes(name)
  })
}

/** Who speaks into his phone makes no full stops. */
const NEAR = 40
const SENTENCE_BEFORE = /(?:[^。！!？?\n]|[？?](?=还是))*$/
const SENTENCE_BEHIND = /^(?:[^。！!？?\n]|[？?](?=还是))*/
const AS_WRITTEN = /[写打印录签][成错]了?$/

const isHan = (name: string) => /^\p{Script=Han}+$/u.test(name)
const spell = remember((name) => pinyin(name, { toneType: 'none', surname: 'head' }))

const DOTS = '·•.．'
const DOT = new RegExp(`[${DOTS}]`, 'g')

const partsOf = (name: string) =>
  name.search(DOT) > 0 ? name.split(DOT).slice(0, hasFathersName(name) ? 1 : undefined) : []

/** 阿依古丽·买买提 with another dot or none, and Tobias Reinhardt as Reinhardt, Tobias. */
export function listOtherPrints(name: string): string[] {
  if (/^\p{Lu}\p{L}+ \p{Lu}\p{L}+$/u.test(name)) return [name.split(' ').reverse().join(', ')]
  return name.search(DOT) > 0 ? ['', ' ', ...DOTS].map((dot) => name.replace(DOT, dot)) : []
}

/** 麦麦提江·卡地尔 sounds like 买买提江·卡德尔 but for one. 努尔兰·哈力木 and 叶尔兰·哈力木 are brothers. */
function countOtherSyllables(one: string, other: string): number {
  // 吐逊江 is 吐尔逊江.
  const isShort = one.length !== other.length
  const [first = [], second = []] = [one, other].map((name) =>
    spell(name.replace(DOT, '').replace(isShort ? /尔/g : '', '')).split(' '),
  )
  return first.length === second.length && first[0] === second[0]
    ? first.filter((syllable, index) => syllable !== second[index]).length
    : first.length
}
