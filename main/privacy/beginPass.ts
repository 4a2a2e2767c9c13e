// One pass over all texts of a request, or of a copy for others: what is never sent is hidden, and every party gets its
// pseudonym, whoever told of it.

import { findAddresses } from './addresses'
import { joinBrokenNames } from './brokenNames'
import { withoutInvisible } from './cleanName'
import { findDoubtfulNames, findSharedAddresses } from './doubtfulNames'
import { listKnownIdentifiers, listKnownNames } from './knownIdentifiers'
import { createMaskState, type MaskState, seedMaskTerms, seedRedactions } from './masking'
import type { MaskRules, MaskTerm } from './maskTerms'
import { findNames } from './nameForms'
import { discoverNames, hideNames } from './partyDiscovery'
import { readHeadedCells } from './tables'
import { replaceWords } from './wordSearch'

/** Each text of the pass comes through here first: a line end within a name would hide it, also within a short one. */
export function joinNames(
  written: string,
  { force, redact, isStatuteVocabulary }: MaskRules,
  callersTerms: MaskTerm[] = [],
): string {
  const text = withoutInvisible(written)
  if (!text.includes('\n')) return text
  const told = [...callersTerms, ...force]
  const oneLine = text.replace(/(?<=[A-Za-z])\r?\n(?=[A-Za-z])/g, ' ').replace(/\r?\n/g, '')
  const names = findNames(told, oneLine, new Map(), isStatuteVocabulary)
  return joinBrokenNames(text, [...redact, ...names.flatMap(({ forms }) => forms)], isStatuteVocabulary)
}

/**
 * `corpus` is all text of the pass. The first pseudonyms go to the caller's parties, then to those that the user has listed.
 * Others are looked for in `material`: our own instructions name nobody.
 */
export function beginPass(
  corpus: string,
  { force, redact, isStatuteVocabulary }: MaskRules,
  callersTerms: MaskTerm[] = [],
  identifiers: ReadonlyMap<string, string> = listKnownIdentifiers(),
  material = corpus,
): MaskState {
  const state = createMaskState(new Map([...identifiers, ...findHeadedNumbers(corpus)]))
  // First, so that a word on both lists is hidden.
  seedRedactions(state, redact, corpus)
  const told = [...callersTerms, ...force]
  const before = listKnownNames(corpus)
  const found = discoverNames(material, isStatuteVocabulary, [...told, ...before])
  for (const [value, tag] of found.identifiers) if (!state.identifiers.has(value)) state.identifiers.set(value, tag)
  const others = [...found.terms, ...found.called].map((term) => ({ ...term, isFound: true }))
  const names = [...told, ...before, ...others]
  const called = findCalledPersons(corpus, names, isStatuteVocabulary)
  seedMaskTerms(state, [...names, ...called], corpus, isStatuteVocabulary)
  const plain = [
    ...findDoubtfulNames(names, corpus, isStatuteVocabulary),
    ...found.unsure.map((text) => ({ text, reason: UNSURE_NAME, canAddTerm: true })),
    ...found.surnames.map((text) => ({ text, reason: LONE_SURNAME, canAddTerm: false })),
  ]
  // 红叶 stands in 杭州红叶设计有限公司 alone.
  const rest = replaceWords(corpus, [...state.terms.keys()], () => ' ')
  const shared = findSharedAddresses([...found.called, ...called], told, corpus)
  state.doubts = [...plain.filter(({ text }) => rest.includes(text)), ...shared]
  return state
}

const UNSURE_NAME = '这里像是姓名或名称，也可能只是常用词，自动识别不敢认'
const LONE_SURNAME = '这里像是只写了姓，没有替换'

/** 刘总 and 琳姐, whoever they are. */
function findCalledPersons(
  corpus: string,
  names: MaskTerm[],
  isStatuteVocabulary: MaskRules['isStatuteVocabulary'],
): MaskTerm[] {
  const persons = names.flatMap(({ kind, value }) => (kind === 'person' ? value.trim() : []))
  const called = findAddresses(hideNames(corpus, names), persons, isStatuteVocabulary)
  return [...new Set(called)].map((value) => ({ value, kind: 'person', isFound: true }))
}

/** In a table only the heading tells what a number is. */
function findHeadedNumbers(text: string): [value: string, tag: string][] {
  const isHeading = (cell: string) => NUMBER_COLUMNS.some(({ heading }) => heading.test(cell))
  return readHeadedCells(text, isHeading, (cell, title) => {
    const tag = NUMBER_COLUMNS.find(({ heading }) => heading.test(title))?.tag ?? ''
    // Some banks print 6217****8820.
    const isNumber =
      /^[A-Za-z]{0,4}[\d -]{3,30}[\d *-]{3,30}[\dXx]$/.test(cell) ||
      (tag === '账号' && /^\d{4}$/.test(cell)) ||
      (tag === '编号' && /^[A-Z]{1,4}\d{3,8}$/.test(cell))
    return isNumber ? [[cell, tag]] : []
  })
}

const NUMBER_COLUMNS = [
  { heading: /(?:账号|帐号|卡号|账户)$/, tag: '账号' },
  { heading: /尾号$/, tag: '账号' },
  { heading: /(?:工|学|单|订单|保单|合同)号$/, tag: '编号' },
  { heading: /发票号码?$|发票代码$/, tag: '发票号' },
  { heading: /(?:证件?|身份证)(?:号码?|编号)$/, tag: '证件号' },
]
