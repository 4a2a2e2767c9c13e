// Persons, firms, courts and experts that a text names and that no other text does.

import { discoverMaskTerms } from '../privacy/partyDiscovery'
import type { KnownTexts } from './knownTexts'
import { installedHooks } from './transportHooks'

export function findStrangers(text: string, known: readonly KnownTexts[]): string[] {
  return [...findParties(text, known), ...findCourts(text, known), ...findExperts(text, known)]
}

function findParties(text: string, known: readonly KnownTexts[]): string[] {
  const { force = [], isStatuteVocabulary } = installedHooks.readMaskRules?.() ?? {}
  // A pseudonym comes back as the full name.
  const isParty = (name: string) => force.some(({ value }) => value.includes(name))
  const isKnown = (words: string) =>
    isParty(words) || known.some((texts) => (LATIN.test(words) ? texts.quotes(words) : texts.holds(words)))
  return discoverMaskTerms(text, isStatuteVocabulary).flatMap(({ kind, value }) => {
    const parts = kind === 'company' ? listFirmParts(value) : listNameParts(value)
    const isNobody = kind === 'company' ? !FIRM.test(value) : ANYBODY.test(value) || isCounted(text, value)
    return isNobody || parts.some(isKnown) ? [] : value
  })
}

/** 保险公司 is any of them. */
const FIRM = /[^\s]{2}((?:股份)?有限(?:责任)?公司|股份公司|(?:律师|会计师)?事务所|集团|[支分]行)$/
const ANYBODY = /^(?:张三|李四|王五|赵六|.某.?)/
const LATIN = /[A-Za-z]/

/** 两张增项单 names no 张增. */
function isCounted(text: string, name: string): boolean {
  const before = text.split(name).slice(0, -1)
  return name.startsWith('张') && before.every((words) => /[\d一二两三四五六七八九十几每]$/.test(words))
}

/** What stands before a name is easily taken for a part of it, and 重庆磐石律师事务所 may stand as 重庆磐石所. */
function listFirmParts(name: string): string[] {
  const [shortest = name, legalForm = ''] = FIRM.exec(name) ?? []
  const ends = Array.from({ length: Math.max(1, name.length - shortest.length + 1) }, (_, start) => name.slice(start))
  return [...ends, name.slice(0, name.length - legalForm.length)]
}

function listNameParts(name: string): string[] {
  return LATIN.test(name) ? name.split(/\s+/) : [name.slice(0, 2), name.slice(-2)]
}

/** Of a county, district or town, but not of any: 所在地的区人民法院. */
const COURT =
  /([一-龥]{1,4})(?<![的地在该本各级当辖属治])(新?区|[市县旗])(?:人民法院|人民检察院|公安局|(?:劳动人事争议)?仲裁委员会)/g

/** A higher court follows from its place. */
function findCourts(text: string, known: readonly KnownTexts[]): string[] {
  return [...text.matchAll(COURT)].flatMap(([court, place = '', kind = '']) => {
    // 虎丘区, but 泸县
    const names = [...(place.length > 1 ? [place.slice(-2)] : []), place.slice(-1) + kind]
    // Of 苏州市虎丘区 it may have found 州市虎丘区.
    const isKnown = names.some((name) => known.some((texts) => texts.holds(name)))
    return isKnown ? [] : court.replace(/^[一-龥]{0,2}市(?=[一-龥]+[区市县旗])/, '')
  })
}

/** 绍兴市纤维检验所, whose report would prove much. */
const EXPERT = /(?:国家|[省市县区])([一-龥]{2,10}(?:检[验测]|鉴定)(?:中心|所))/g

function findExperts(text: string, known: readonly KnownTexts[]): string[] {
  return [...text.matchAll(EXPERT)].flatMap(([expert, name = '']) =>
    known.some((texts) => texts.holds(name)) ? [] : expert,
  )
}
