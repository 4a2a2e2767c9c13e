// What a model makes of pseudonyms where it translates a text: 李某甲 is Li Moujia in English, and 甲公司 is Company A or Company Jia.

import { pinyin } from 'pinyin-pro'
import { COMPANY_ORDINALS, words } from './partyWords'
import { remember } from './remember'

/**
 * How English may write each of the pseudonyms. What would stand for two of them is left out, as Li Moujia for 李某甲 and 黎某甲, and so is
 * Company A where the request itself (`isLettered`) has one.
 */
export function listEnglishForms(pseudonyms: readonly string[], isLettered: boolean): Map<string, string> {
  const owners = new Map<string, string>()
  const shared = new Set<string>()
  for (const pseudonym of pseudonyms) {
    const forms = [...writePerson(pseudonym), ...writeFirm(pseudonym)]
    for (const form of new Set([...forms, ...forms.map((written) => written.toUpperCase())])) {
      if (owners.has(form) || (isLettered && findLettered(form).length > 0)) shared.add(form)
      owners.set(form, pseudonym)
    }
  }
  return new Map([...owners].filter(([form]) => !shared.has(form)))
}

/** Company A and Party A Hospital: so an example calls anybody, but nobody Company Jia. */
export const findLettered = (text: string): string[] => text.match(LETTERED) ?? []

/** Whether one of the `forms` stands between the two texts, and means whom it stands for. */
export function isMeant(form: string, before: string, behind: string, forms: ReadonlyMap<string, string>): boolean {
  // Company Agreement has no Company A.
  if (/[A-Za-z]$/.test(before) || /^[A-Za-z]/.test(behind)) return false
  return findLettered(form).length === 0 || !isMadeUp(before, behind, forms)
}

/** The model says so, or tells of a Company C too, whom nobody here is called by. */
function isMadeUp(before: string, behind: string, forms: ReadonlyMap<string, string>): boolean {
  const past = before.split(PARAGRAPH_END).at(-1) ?? ''
  const [rest = ''] = behind.slice(0, ENGLISH_REACH).replace(/\w+$/, '').split(PARAGRAPH_END)
  return EXAMPLE.test(past) || findLettered(`${past} ${rest}`).some((party) => !forms.has(party))
}

/** What is read behind a name in English. */
export const ENGLISH_REACH = 60
const PARAGRAPH_END = /\n\s*\n/
const EXAMPLE = /\b(?:for (?:example|instance)|suppose|assum(?:e|ing)|imagine|example:)|\be\.g\./i

/** 甲 is Jia in English, or A. */
const SOUNDS = words('Jia Yi Bing Ding Wu Ji Geng Xin Ren Gui')
const SIGNS = words('A B C D E F G H I J')

/** 李某甲, but not 李甲某甲. */
const PERSON = new RegExp(`^([^${COMPANY_ORDINALS.join('')}]{1,2})某(.)$`)

function writePerson(pseudonym: string): string[] {
  const [, surname = '', last = ''] = PERSON.exec(pseudonym) ?? []
  const place = COMPANY_ORDINALS.indexOf(last)
  const [sound, sign] = [SOUNDS[place], SIGNS[place]]
  if (!sound) return []
  const small = sound.toLowerCase()
  const given = [`Mou${small}`, `Mou${sound}`, `Mou-${small}`, `Mou ${small}`, `Mou ${sound}`, `Mou ${sign}`]
  // 吕 is Lü, Lyu, Lv or Lu.
  const spelt = spell(surname)
  const names = /v/.test(spelt) ? ['ü', 'yu', 'v', 'u'].map((vowel) => spelt.replace('v', vowel)) : [spelt]
  return names.flatMap((name) => [
    ...given.flatMap((rest) => [`${name} ${rest}`, `${name.toUpperCase()} ${rest}`]),
    `Mou${small} ${name}`,
  ])
}

function writeFirm(pseudonym: string): string[] {
  const place = COMPANY_ORDINALS.indexOf(pseudonym.charAt(0))
  const [sound, sign] = [SOUNDS[place], SIGNS[place]]
  const kinds = (sound && KINDS[pseudonym.slice(1)]) || []
  return kinds.flatMap((kind) => [
    ...[kind, kind.toLowerCase()].flatMap((noun) => [`${noun} ${sign}`, `${noun} ${sound}`]),
    `${sound} ${kind}`,
    `Party ${sign} ${kind}`,
  ])
}

const KINDS: Readonly<Record<string, readonly string[]>> = {
  公司: ['Company', 'Companies', 'Corporation'],
  保险公司: ['Insurance Company', 'Insurer', 'Company'],
  银行: ['Bank'],
  医院: ['Hospital'],
  学校: ['School'],
  小学: ['Primary School', 'School'],
  中学: ['Middle School', 'School'],
  幼儿园: ['Kindergarten'],
  大学: ['University'],
  厂: ['Factory'],
  店: ['Shop', 'Store'],
  酒店: ['Hotel'],
  事务所: ['Law Firm', 'Firm'],
  合作社: ['Cooperative'],
}

const NOUNS = [...new Set(Object.values(KINDS).flat())].join('|')
const LETTERED = new RegExp(`(?<![A-Za-z])(?:(?:${NOUNS}) [A-J]|Party [A-J] (?:${NOUNS}))(?![A-Za-z])`, 'gi')

/** 李 is Li. */
const spell = remember((surname) => {
  const sound = pinyin(surname, { toneType: 'none', type: 'array', surname: 'head', v: true }).join('')
  return sound.charAt(0).toUpperCase() + sound.slice(1)
})
