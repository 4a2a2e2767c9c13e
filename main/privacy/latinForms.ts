// Chinese names in letters, as mails in English write them: 赵文斌 is Zhao Wenbin, Mr. Zhao and Kevin Zhao there, and
// 宁波凯锐泵业有限公司 is Kairui.

import { pinyin } from 'pinyin-pro'
import { readAddress } from './addresses'
import { brandOf } from './companyForms'
import { isEnglishWord } from './englishWords'
import { surnameOf } from './givenNames'
import { findLatinCompanies, isFirmAbroad, readSeat, withoutWordsAround } from './latinNames'
import { listWriters } from './latinPersons'
import { isPlaceInLetters } from './latinPlaces'
import { compareSounds, findSoundingNames, listSurnameSpellings } from './latinSounds'
import type { MaskTerm } from './maskTerms'
import { isMinorityName } from './minorityNames'
import type { Frame } from './nameForms'
import { findPlaceEnds, isTown } from './places'
import { remember } from './remember'
import { findSpellings } from './spellings'
import { findEach } from './wordSearch'

/** What the text calls each of the names in letters. */
export function findLatinForms(terms: readonly MaskTerm[], text: string): Map<string, string[]> {
  const forms = findListedForms(terms, text)
  const mailNames = Array.from(text.matchAll(MAIL_NAME), ([, first = '', last = '']) => [first, last] as const)
  const letters = new Set([
    ...(text.match(/[A-Z][A-Za-z]+/g) ?? []).map((word) => word.toLowerCase()),
    ...mailNames.flat(),
    // xiang_siyuan_passport.pdf
    ...(text.match(/(?<![A-Za-z])[a-z]{2,}(?=_[a-z])/g) ?? []),
  ])
  // As in shewenbo_0917.
  const joined = new Set(text.match(/(?<![A-Za-z\d_.@-])[a-z]{7,}(?![A-Za-z.@-])/g))
  const small = findSmallWords(text)
  if (letters.size === 0 && joined.size === 0 && small.size === 0) return forms
  // Not in the address of a mail.
  const words = new Set(text.match(/(?=[a-z])(?<=\s)[a-z]{2,}(?=[\s,]|\.(?![a-z]))/g))
  const bearers = new Map<string, Set<string>>()
  /** Of a surname that is no pinyin. */
  const otherBearers = new Map<string, Set<string>>()
  const latin = text.replace(AWAY_FROM_LETTERS, '')
  const anyWords = new Set(latin.toLowerCase().match(/[a-z]+/g))
  /** Nearly no name is written in letters, and each search takes long. Those of three syllables may stand in two words. */
  const mayStand = (syllables: readonly string[]) =>
    syllables.length > 2 || anyWords.has(syllables.join('')) || syllables.every((syllable) => anyWords.has(syllable))
  const find = (name: string, pattern: string, flags = 'gi') => {
    const written = latin.match(new RegExp(`(?<![A-Za-z])${pattern}(?![A-Za-z])`, flags)) ?? []
    // Lu of Chairman Lu
    const found = written.map((form) => (form.includes(' ') && withoutWordsAround(form)) || form)
    if (found.length > 0) forms.set(name, [...new Set([...(forms.get(name) ?? []), ...found])])
  }
  const named = new Set(terms.flatMap(({ value, isFound }) => (isFound ? value : [])))
  for (const { value, kind, address } of terms) {
    // 黎回 of 黎回座位后 is nobody's whole name.
    if (address) continue
    const spellings = kind === 'company' ? listBrandSpellings(value) : [spellPerson(value)]
    const isWritten = ([one = '', ...more]: readonly string[]) => letters.has(one) || letters.has(one + more.join(''))
    const [first = '', ...others] = spellings.find(isWritten) ?? spellings[0] ?? []
    const rest = others.join('[ -]?')
    const whole = first + others.join('')
    const isClear = kind === 'person' || isClearInLetters(value)
    if (isClear && joined.has(whole)) find(value, whole, 'g')
    if (kind === 'company') {
      if (!first || !(letters.has(first) || letters.has(whole)) || !mayStand([first, ...others])) continue
      const [place, brand] = [spellPlace(value), `[ -]?${rest}`]
      if (isClear) find(value, `(?:${place} )?${first}${brand}`)
      else if (place) find(value, `${place} ${first}${brand}`)
      if (isClear || words.has(whole)) continue
      // "Xila can not accept", where the reader sees somebody
      if (named.has(capitalise(whole))) find(value, capitalise(whole), 'g')
      const name = capitalise(first) + brand
      find(value, `${name}(?= (?!County|City|District|Town)[A-Z][a-z])`, 'g')
      // "said Limu" and Limu不认, but not "Line three".
      if (!isTown(shortBrand(value)))
        find(value, `(?:(?<=[a-z,] |\\p{Script=Han} ?)${name}|${name}(?= ?\\p{Script=Han}))`, 'gu')
      if (forms.has(value) && !isTown(shortBrand(value))) find(value, name, 'g')
    } else if (kind === 'person') {
      if (letters.has(first)) bearers.set(first, (bearers.get(first) ?? new Set()).add(value))
      for (const other of first ? listSurnameSpellings(surnameOf(value)) : [])
        if (letters.has(other)) otherBearers.set(other, (otherBearers.get(other) ?? new Set()).add(value))
      const given = others.join('')
      if (given.length > 4 && small.has(given)) find(value, `(?:${first}[ _-]?)?${given}`, 'g')
      else if (whole.length > 5 && small.has(whole)) find(value, whole, 'g')
      // Mei Ling
      const isApart = others.length > 1 && others.every((syllable) => letters.has(syllable) && !words.has(syllable))
      if (isApart && given.length > 4)
        find(value, `${capitalise(others[0] ?? '')}[ -]${capitalise(others[1] ?? '')}(?! [A-Z])`, 'g')
      if (!letters.has(first) && !letters.has(given)) continue
      if (!rest) find(value, first)
      if (rest && mayStand(others)) find(value, `(?:${first}[ ,_/-]+${rest}|${rest}[ .]+${first})`)
      if (!letters.has(given) || words.has(given)) continue
      if (given.length > 4) find(value, rest)
      // "talk to Jia", but no Yi at the beginning of anything.
      else if (given.length > 2) find(value, `(?<=[a-z,] )${capitalise(given)}(?! [A-Z])`, 'g')
    }
  }
  // 虞总 is Mr Yu and Yu Qing, where the text has no whole name.
  for (const { value } of terms) {
    const address = readAddress(value)
    const surname = address?.isSurname && isHan(value) ? spell(address.core).join('') : ''
    if (!letters.has(surname) || bearers.has(surname)) continue
    bearers.set(surname, new Set([value]))
    const [whole, another] = terms.filter((one) => one.value.toLowerCase().startsWith(`${surname} `))
    if (whole && !another) forms.set(value, [whole.value])
  }
  const writers = listWriters(text)
  for (const [surname, [name = '', other]] of bearers) {
    // Where "he" and "long" stand too, they are words.
    if (words.has(surname)) continue
    // In "Between Xiong Dailin and" nobody is called Between.
    const given = [...(bearers.get(surname) ?? [])].flatMap((bearer) => writeGivenName(spellPerson(bearer).slice(1)))
    const behind = given.length > 0 ? `(?![ ,]+(?:${given.join('|')})(?![A-Za-z]))` : ''
    const written = `(?:${capitalise(surname)}|${surname.toUpperCase()})`
    const pattern = `${CALLED}${written}${behind}`
    // Vivian Zhuang writes what Mr. Zhuang thinks, and of two he may be either.
    const isEither = writers.has(surname) || (other !== undefined && surnameOf(other) === surnameOf(name))
    if (isEither) find(`${surnameOf(name)}某`, `${TITLED}${written}(?! [A-Z][a-z])`, 'g')
    const named = isEither ? pattern.replace(`${TITLED}|`, '') : pattern
    if (other) {
      // Cherry Lin may be 林楚珊 or 林炳洲.
      for (const [called, first = ''] of latin.matchAll(new RegExp(`(?<![A-Za-z])${named}(?![A-Za-z])`, 'g'))) {
        find(called, called, 'g')
        if (first) find(called, first, 'g')
      }
      continue
    }
    // Kenny Lang 郎 too
    find(name, `${named}(?: ?${surnameOf(name)}(?![\u4e00-\u9fa5]))?`, 'g')
    find(name, `${written}(?= ?(?:[总哥姐工]|经理|律师|老师|先生|女士|主任|会计))`, 'g')
    // 庄毅 <eric.zhuang@…> is Eric.
    for (const [first, last] of mailNames) {
      const other = { [first]: last, [last]: first }[surname] ?? ''
      if (other.length > 2 && !words.has(other)) find(name, capitalise(other), 'g')
    }
    // Kevin is Kevin Zhao.
    for (const form of forms.get(name) ?? []) {
      const [first = ''] = form.split(/[ .]/)
      if (first.length > 3 && first.toLowerCase() !== surname && !words.has(first.toLowerCase())) find(name, first)
    }
  }
  // Mr. Chan is 陈志明, and Peter Chan anybody.
  for (const [surname, [name = '', other]] of otherBearers) {
    if (!other && !bearers.has(surname)) find(name, `${TITLED}${capitalise(surname)}(?! [A-Z][a-z])`, 'g')
  }
  // Hartwig先生 is Jürgen Hartwig, and Hartwig alone his firm. Of two brothers Mr. Hartwig may be either.
  const lastNames = terms.flatMap(({ value, kind }) => {
    const [, last = ''] = (kind === 'person' && /^\p{Lu}\p{L}\S* (?:.* )?(\p{Lu}[\p{Ll}’'-]+)$/u.exec(value)) || []
    return last ? [{ value, last }] : []
  })
  const called = new Set(lastNames.length > 0 ? (latin.match(CALLED_BY_LAST_NAME) ?? []) : [])
  for (const { value, last } of lastNames) {
    if (!called.has(last) || (bearers.has(last.toLowerCase()) && writers.has(last.toLowerCase()))) continue
    if (lastNames.some((other) => other.last === last && other.value !== value)) continue
    find(value, `(?:${TITLED}${last}|${last} ?(?:先生|女士|小姐))`, 'g')
  }
  // Yee Mei Ling and Kevin
  const persons = terms.flatMap(({ kind, value, address }) =>
    kind === 'person' && !address && !readAddress(value) ? value : [],
  )
  const inLetters = terms.flatMap(({ kind, value, isFound }) =>
    kind === 'person' && isFound && /^[A-Z]/.test(value) ? value : [],
  )
  for (const [form, owner] of findSoundingNames(persons, inLetters)) {
    forms.set(owner, [...new Set([...(forms.get(owner) ?? []), form])])
  }
  // Mr. Qiao is the Qiao of any other sentence.
  const foundNames = new Set(terms.flatMap(({ value, isFound }) => (isFound ? value : [])))
  for (const some of forms.values()) {
    const names = new Set(some.map((form) => form.replace(TITLE, '')))
    some.push(...[...names].filter((name) => foundNames.has(name) && !some.includes(name)))
  }
  const namesOfPersons = new Set(terms.flatMap(({ kind, value }) => (kind === 'person' ? value.split(' ') : [])))
  for (const { value, kind, isFound } of terms) {
    if (kind !== 'company' || isFound) continue
    // Kevin Zhao is no 凯文教育.
    for (const form of findSoundingFirm(value, latin)) if (!namesOfPersons.has(form)) find(value, form, 'g')
  }
  const firms = new Map(terms.flatMap(({ value, kind, isFound }) => (kind === 'company' ? [[value, isFound]] : [])))
  const found = [...firms].flatMap(([value, isFound]) => (isFound ? value : []))
  for (const company of new Set([...findLatinCompanies(text), ...found])) {
    // Lichuan Stone, where the reader has seen Stone behind a known name
    const before = Array.from(findEach(latin, ` ${company}`), (start) => latin.slice(Math.max(0, start - 80), start))
    const isBefore = (form: string) => before.some((words) => words.endsWith(form))
    const owner = [...forms].find(
      ([name, some]) =>
        firms.has(name) &&
        !isFirmAbroad(company, name) &&
        some.some((form) => company.includes(form) || isBefore(form)),
    )
    const whole = owner?.[1].filter(isBefore).map((form) => `${form} ${company}`) ?? []
    owner?.[1].push(company, ...whole)
  }
  return forms
}

/** Kreuzbach Taicang for 克罗茨巴赫传动技术（太仓）有限公司, and then Kreuzbach alone. */
function findSoundingFirm(company: string, latin: string): string[] {
  const brand = shortBrand(company)
  const called = (isHan(brand) ? (latin.match(CAPITALISED) ?? []) : []).find(
    (word) => compareSounds(word, brand) >= SAME_SOUND && !isEnglishWord(word) && !isPlaceInLetters(word),
  )
  if (called) return [called]
  const place = readSeat(company)
  if (!isTown(place) || !/^[\p{Script=Han}（()）]+$/u.test(company)) return []
  const pattern = new RegExp(`(?<![A-Za-z])([A-Z][a-z]{4,}) ${capitalise(spell(place).join(''))}(?![A-Za-z])`, 'g')
  return Array.from(latin.matchAll(pattern)).flatMap(([form, brand = '']) =>
    compareSounds(brand, shortBrand(company)) >= SAME_IN_TOWN && !isEnglishWord(brand) ? [form, brand] : [],
  )
}

/** "Rumba does not accept" tells of 伦巴新能源, and Verida Medical of 成都维锐达医疗器械有限公司. */
const CAPITALISED = /(?<![\p{Script=Latin}\d@._-])\p{Lu}\p{Ll}{4,}(?![\p{Script=Latin}\d@])/gu
/** From here on, all that sounds like a told firm is that firm in the marked papers. */
const SAME_SOUND = 0.85
/** Feldt Taicang hardly has to sound like 费尔特: few are called after a town. */
const SAME_IN_TOWN = 0.5

/** Falcon is FALCON too, and abt 昆山ABT自动化设备有限公司. In an English sentence, though, will is nobody. */
function findListedForms(terms: readonly MaskTerm[], text: string): Map<string, string[]> {
  const names = terms.flatMap(({ value, isFound }) => (!isFound && /[a-z]/i.test(value) ? value.trim() : []))
  const brands = new Map(
    names.flatMap((name) => (/^\p{Script=Latin}{3,}$/u.test(brandOf(name)) ? [[brandOf(name), name] as const] : [])),
  )
  const isName = (form: string) =>
    /[^a-z]/.test(form) || new RegExp(`\\p{Script=Han} ?${form}|${form} ?\\p{Script=Han}`, 'u').test(text)
  const forms = new Map<string, string[]>()
  for (const [name, found] of findSpellings([...names, ...brands.keys()], text)) {
    const owner = brands.get(name) ?? name
    const own = found.filter(isName)
    // kevox公司 and 昆山kevox
    const place = owner.slice(0, owner.indexOf(name))
    const longer = owner === name ? [] : own.flatMap((form) => [place + form, `${form}公司`])
    forms.set(owner, [...(forms.get(owner) ?? []), ...own, ...longer.filter((form) => text.includes(form))])
  }
  // alnoor_damage.zip shows what Al Noor Homeware Trading LLC has sent.
  const joined = new Set(text.match(/(?<![A-Za-z])[A-Za-z]{5,}(?![A-Za-z])/g))
  for (const name of names) {
    const parts = name.toLowerCase().split(' ')
    const begins = new Set(parts.slice(1).map((_, index) => parts.slice(0, index + 2).join('')))
    const own = [...joined].filter((word) => begins.has(word.toLowerCase()))
    if (own.length > 0) forms.set(name, [...(forms.get(name) ?? []), ...own])
  }
  return forms
}

/** Those beside Chinese characters, behind an @ and in the name of a file: xiaolin说钱还了, @panxiaolin, panxiaolin.pdf. */
function findSmallWords(text: string): ReadonlySet<string> {
  return new Set(
    Array.from(text.matchAll(/(?<![A-Za-z\d.])[a-z]{5,}(?![A-Za-z\d@])/g)).flatMap(({ index, 0: word }) => {
      const before = text.slice(Math.max(0, index - 2), index)
      const behind = text.slice(index + word.length, index + word.length + 5)
      const isBeside =
        /\p{Script=Han}[ _-]?$|^[^\w.]?@$/u.test(before) ||
        /^[ _-]?\p{Script=Han}|^\.(?:pdf|docx?|xlsx?|jpe?g|png|zip)/u.test(behind)
      return isBeside ? word : []
    }),
  )
}

/** A name in letters is looked for beside two other characters at most, and in a Chinese text there are few. */
const AWAY_FROM_LETTERS = /(?<=[^A-Za-z ,._-]{2})[^A-Za-z ,._-]+(?=[^A-Za-z ,._-]{2})/g

const TITLE = /^(?:Mr|Ms|Mrs|Miss|Madam|Dr)\.? /i

/** What stays before the pseudonym: Mr. Zhao is 赵文斌, and no woman. */
export const frameTitles = (forms: readonly string[]): [form: string, frame: Frame][] =>
  forms.flatMap((form) => {
    const [before = ''] = TITLE.exec(form) ?? []
    const [after = ''] = /(?<=[A-Za-z]) ?(?:先生|女士|小姐)$/.exec(form) ?? []
    return before || after ? [[form, { before, after }]] : []
  })
const MAIL_NAME = /(?<![a-z\d.])([a-z]+)[._-]([a-z]+)@/g
const TITLED = '(?:M(?:[rs]|rs|iss|adam|[RS]|RS|ISS)|D[rR])\\.? '
const CALLED_BY_LAST_NAME =
  /(?<=(?:Mr|Ms|Mrs|Miss|Madam|Dr)\.? )\p{Lu}[\p{Ll}’'-]+|\p{Lu}[\p{Ll}’'-]+(?= ?(?:先生|女士|小姐))/gu
const CALLED = `(?:${TITLED}|([A-Z][a-z]+) )`

/** The surname, then each character of the given name. 郗医生 has none. */
const spellPerson = remember((name) => {
  if (readAddress(name)) return []
  // 吐尔逊江·买买提 is Tuerxunjiang Maimaiti in his passport.
  if (isMinorityName(name)) return [spell(name).join('')]
  if (DOTTED.test(name)) return name.split(/[·•]/).map((part) => spell(part).join(''))
  const surname = surnameOf(name)
  return isHan(name) && name.length > surname.length
    ? [spell(surname).join(''), ...spell(name).slice(surname.length)]
    : []
})

/** Zhao Wenbin and zhaowenbin_0917, but neither Kevin Zhao nor Wenbin. */
export function isWholeInLetters(form: string, name: string): boolean {
  const letters = form.toLowerCase().replace(/[^a-z]/g, '')
  return spellPerson(name).every((syllable) => letters.includes(syllable))
}

const spellBrand = (company: string) => listBrandSpellings(company)[0] ?? []

/** 乐川 is Lechuan, though whoever has the surname 乐 is Yue. */
const listBrandSpellings = remember((company): string[][] => {
  const brand = shortBrand(company)
  const written = brand.length > 3 ? brand.slice(0, 2) : brand
  return isHan(brand) ? [spell(written), pinyin(written, { toneType: 'none', type: 'array', v: true })] : []
})

/** Short ones are words of some other language, and Muchuan is a county. */
const isClearInLetters = (company: string) => !isTown(shortBrand(company)) && spellBrand(company).join('').length > 4

/** 康麓 of 无锡康麓科技有限公司. */
function shortBrand(company: string): string {
  const whole = brandOf(company)
  const short = whole.slice(findPlaceEnds(whole)[0])
  return short.length > 1 ? short : whole
}

/** Wuxi Kanglu for 无锡康麓, and for 无锡市康麓科技有限公司. */
const spellPlace = remember((name) => {
  const place = name.slice(0, findPlaceEnds(name).at(-2)).replace(/(?<=..)[省市区县]$/, '')
  return isHan(place) ? spell(place).join('') : ''
})

/** Dailin, Dai Lin, Dai-lin and DAILIN */
const writeGivenName = ([first = '', ...others]: readonly string[]) =>
  first
    ? [
        [capitalise(first), ...others.map((one) => `[${one.charAt(0).toUpperCase()}${one.charAt(0)}]${one.slice(1)}`)],
        [first, ...others].map((one) => one.toUpperCase()),
      ].map((syllables) => syllables.join('[ -]?'))
    : []

const capitalise = (word: string) => word.charAt(0).toUpperCase() + word.slice(1)
const DOTTED = /^\p{Script=Han}{2,}[·•]\p{Script=Han}{2,}$/u
const isHan = (text: string) => /^\p{Script=Han}{2,4}$/u.test(text)

function spell(name: string): string[] {
  return pinyin(name, { toneType: 'none', type: 'array', surname: 'head', v: true })
}
