// A party that the contract names in two ways: 博瑞自动化 at its head, 博锐自动化 where it signs.

import type { ContractClause } from '../../shared/review/contract'
import { escapeForPattern } from '../privacy/anyWord'
import { findLabelledNames } from '../privacy/labelledNames'
import {
  ANY_ROLE,
  findPartyMentions,
  isPerson,
  joinCells,
  looksLikeName,
  nameParties,
  OTHER_PERSON,
  PARTY_ROLE,
} from './contractParties'
import { type ContractRuleResult, excerpt, makeResult } from './ruleResult'

const BOTH = /^[双各对一三]方$/
/** 联系人：甲方：王强，乙方：刘芳. */
const OTHERS_LISTED = new RegExp(
  `^[^：:，。；\\n]{0,8}(?:${OTHER_PERSON.source})[^：:，。；\\n]{0,4}[：:] ?(?:${PARTY_ROLE}) ?[：:].*`,
  'gm',
)

export function checkParties(clauses: ContractClause[]): ContractRuleResult[] {
  const text = clauses.map((clause) => clause.text).join('\n')
  const parties = gatherNames(clauses)
  const allNames = new Set([...parties.values()].flatMap(({ names }) => [...names]))
  const results = [...parties].flatMap(([role, { names, others }]) => {
    const misspelt = [...names].flatMap((name) => findMisspellings(text, name)).filter((name) => !allNames.has(name))
    const differing = [...others, ...misspelt]
    return differing.length ? reportNames(role, [...names], differing) : []
  })
  const signers = findMisspeltSigners(text).filter(
    ([, signer]) => !results.some(({ analysis }) => analysis.includes(signer)),
  )
  return [
    ...results,
    ...signers.map(([name, signer]) => reportNames('签字人', [name], [signer])),
    ...checkUnknownRoles(clauses, text),
  ]
}

function reportNames(role: string, names: string[], differing: string[]): ContractRuleResult {
  const written = [...new Set([...names, ...differing])]
  return makeResult('整体/主体', {
    key: 'party',
    severity: 'medium',
    title: `${role}名称前后不一致`,
    analysis: `合同中 ${role} 出现了 ${written.length} 种写法：${written.map((name) => `「${name}」`).join('、')}。请统一为营业执照或身份证件上的准确全称。`,
    originalText: differing[0],
  })
}

/** `names` stand at the head, and `others` in their place later. */
type PartyNames = { names: Set<string>; others: Set<string> }

function gatherNames(clauses: ContractClause[]): Map<string, PartyNames> {
  const mentions = clauses
    .flatMap(({ index, text }) =>
      findPartyMentions(joinCells(text.replace(OTHERS_LISTED, '').split('\n')).join('\n'), ANY_ROLE).map((mention) => ({
        ...mention,
        clause: index,
      })),
    )
    .filter(({ roles: [role = ''], note = '' }) => !OTHER_PERSON.test(role + note) && !BOTH.test(role))
  const parties = new Map<string, PartyNames>()
  let last = { party: '', clause: -1 }
  for (const { party, names: found, clause } of nameParties(mentions)) {
    const { names, others } = parties.get(party) ?? { names: new Set(), others: new Set() }
    parties.set(party, { names, others })
    // 保证人：甲 with 保证人：乙 right below it are two.
    const isHead = !names.size || (last.party === party && last.clause === clause)
    for (const name of found.filter(looksLikeName)) {
      if (isHead) names.add(name)
      else if (!names.has(name) && [...names].some((first) => isSameKind(first, name))) others.add(name)
    }
    last = { party, clause }
  }
  return parties
}

/** With fewer characters one may make another name. */
const MIN_COMPANY_LENGTH = 8
/** 第一分公司 and 第二分公司 are two, and where a line ended within the name, it is the same. */
const TELLS_APART = /[\w\s一二三四五六七八九十东南西北中上下]/

/** The name with another character in one place, such as that of an account's holder. */
function findMisspellings(text: string, name: string): string[] {
  if (name.length < MIN_COMPANY_LENGTH || !looksLikeName(name)) return []
  const ending = name.slice(-4)
  return [...text.matchAll(new RegExp(escapeForPattern(ending), 'g'))].flatMap(({ index }) => {
    const end = index + ending.length
    const found = text.slice(Math.max(0, end - name.length), end)
    const changed = [...found].filter((char, at) => char !== name.charAt(at))
    return found.length === name.length && changed.length === 1 && !TELLS_APART.test(changed[0] ?? '') ? found : []
  })
}

/** Who signs as 马思远 where 马思源 is named and doesn't sign. Whoever signs for him has a label of his own. */
function findMisspeltSigners(text: string): [name: string, signer: string][] {
  const end = Math.max(text.lastIndexOf('。'), text.lastIndexOf('；')) + 1
  const signatures = text.slice(end)
  const lines = signatures.split('\n').filter((line) => !/代理|见证|经办/.test(line))
  const signers = lines.flatMap((line) => line.match(/[一-龥]+/g) ?? [])
  const named = findLabelledNames(text.slice(0, end)).filter((name) => isPerson(name) && name.length > 2)
  return named.flatMap((name) => {
    const isMisspelt = (signer: string) =>
      signer.length === name.length && [...signer].filter((char, at) => char !== name.charAt(at)).length === 1
    const signer = signers.find((one) => isMisspelt(one) && !named.includes(one))
    return signer && !signatures.includes(name) ? [[name, signer]] : []
  })
}

/** Somebody is bound whom the contract doesn't name: 丁方 among three parties. */
function checkUnknownRoles(clauses: ContractClause[], text: string): ContractRuleResult[] {
  const isNamed = (role: string) =>
    new RegExp(`[（(“"「][^（）()\\n]{0,12}${role}|称为?${role}|${role} ?(?:[（(][^）)]*[）)])? ?[：:]`).test(text)
  if (!isNamed('甲方') || !isNamed('乙方')) return []
  return ['丙方', '丁方', '戊方'].flatMap((role) => {
    const clause = clauses.find((one) => one.text.includes(role))
    if (!clause || isNamed(role)) return []
    const analysis = `合同写到「${role}」，却没有说明${role}是谁。请核对是否写错，或者补上这一方。`
    const originalText = excerpt(clause.text, clause.text.indexOf(role), role.length)
    return makeResult(clause, {
      key: 'party',
      severity: 'medium',
      title: `没有写明${role}是谁`,
      analysis,
      originalText,
    })
  })
}

/** A company's label may also stand before its clerk, its department or its address: only another company, or nearly the
 *  same words, are its name written differently. */
function isSameKind(first: string, name: string): boolean {
  if (isPerson(first) || isPerson(name)) return isPerson(first) && isPerson(name)
  const areCompanies = [first, name].every((one) => one.includes('公司'))
  return areCompanies || first.slice(-2) === name.slice(-2) || shareMostCharacters(first, name)
}

function shareMostCharacters(first: string, name: string): boolean {
  const shared = [...name].filter((char) => first.includes(char)).length
  return shared / Math.max(first.length, name.length) > 0.6
}
