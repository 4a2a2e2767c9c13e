// Names that somebody heard wrong, typed wrong or half hid: 庞小满 is 逄小满, 阿衣古丽.买买提 is 阿依古丽·买买提, and a bank prints 冼*坤.

import { pinyin } from 'pinyin-pro'
import type { MaskTerm } from './maskTerms'
import { remember } from './remember'
import { findSeparateWords } from './wordSearch'

/** Each such form with the one whose name it is. */
export function findMisspelt(terms: readonly MaskTerm[], text: string): Map<string, string> {
  const present = terms.filter(({ value }) => [value, ...listOtherDots(value)].some((form) => text.includes(form)))
  const told = present.filter(({ isFound }) => !isFound)
  const owners = new Map<string, string>()
  for (const { value, isFound } of present) {
    const owner = isFound && told.find((other) => isMeant(other.value, value) && !areListed(other.value, value, text))
    if (owner) owners.set(value, owner.value)
  }
  for (const [form, owner] of findHalfHidden(present, text)) owners.set(form, owner)
  return owners
}

/** 冼*坤, 冼**, *坤 and, in judgments, 冼某坤, where only one can be meant. */
function findHalfHidden(terms: readonly MaskTerm[], text: string): [form: string, owner: string][] {
  if (!/[*＊]|某\p{Script=Han}/u.test(text)) return []
  const owners = new Map<string, string | null>()
  for (const name of new Set(terms.map(({ value }) => value))) {
    for (const form of hideHalf(name)) owners.set(form, owners.has(form) ? null : name)
  }
  return findSeparateWords(text.replaceAll('＊', '*'), [...owners.keys()]).flatMap(({ word, start }) => {
    const [owner, end] = [owners.get(word), start + word.length]
    const isWhole = word.includes('某') || !/[*＊\p{Script=Han}]/u.test(text.charAt(end))
    return owner && isWhole && !/[*＊]/.test(text.charAt(start - 1)) ? [[text.slice(start, end), owner]] : []
  })
}

function hideHalf(name: string): string[] {
  const [first = '', second = '', third] = name
  if (!isHan(name) || name.length > 3) return []
  if (!third) return [`*${second}`, `${first}*`]
  return [`${first}*${third}`, `${first}**`, `**${third}`, `*${third}`, `*${second}${third}`, `${first}某${third}`]
}

function isMeant(name: string, written: string): boolean {
  if (name.length > 5 && name.search(DOT) > 0) return countOtherCharacters(name, written) === 1
  return soundsAlike(name, written)
}

/** 张慧敏 is how 仉慧敏 is heard. Of two syllables, 陆平 and 路平 are two as easily. */
export function soundsAlike(name: string, other: string): boolean {
  const isClear = name.length > 2 && name.length === other.length && isHan(name) && isHan(other)
  return isClear && spell(name) === spell(other)
}

/** 郎喜奎、郎喜魁 are brothers. */
function areListed(one: string, other: string, text: string): boolean {
  return ['、', '和', '与', '跟'].some((and) => text.includes(one + and + other) || text.includes(other + and + one))
}

const isHan = (name: string) => /^\p{Script=Han}+$/u.test(name)
const spell = remember((name) => pinyin(name, { toneType: 'none', surname: 'head' }))

const DOTS = '·•.．'
const DOT = new RegExp(`[${DOTS}]`, 'g')

/** Other ways to print the dot within 阿依古丽·买买提, which may be left out too. */
export function listOtherDots(name: string): string[] {
  return name.search(DOT) > 0 ? ['', ' ', ...DOTS].map((dot) => name.replace(DOT, dot)) : []
}

function countOtherCharacters(one: string, other: string): number {
  if (one.length !== other.length) return one.length
  return [...one.replace(DOT, '·')].filter((character, index) => character !== other.replace(DOT, '·')[index]).length
}
