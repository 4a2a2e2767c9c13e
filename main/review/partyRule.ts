// A party that the contract names in two ways: 博瑞自动化 at its head, 博锐自动化 where it signs.

import type { ContractClause } from '../../shared/review/contract'
import { findPartyMentions, isPerson, looksLikeName, nameParties, PARTY_ROLE } from './contractParties'
import { type ContractRuleResult, makeResult } from './ruleResult'

/** Contracts know more parties than any list: 托运方, 许可方, 存货人. */
const ANY_ROLE = `${PARTY_ROLE}|(?<![一-龥])[一-龥]{1,5}[方人]`
/** 甲方（联系人）：… and 法定代表人：… name somebody who acts for a party. */
const OTHER_PERSON = /代表|代理|联[系络]|负责|经办|[收提发]货|收件|[收付]款|开[户票]|见证|^[双各对一三]方$/

export function checkParties(clauses: ContractClause[]): ContractRuleResult[] {
  const text = clauses.map((clause) => clause.text).join('\n')
  const mentions = findPartyMentions(text, ANY_ROLE).filter(
    ({ roles: [role = ''], note = '' }) => !OTHER_PERSON.test(role) && !OTHER_PERSON.test(note),
  )
  const parties = new Map<string, { names: string[]; others: string[] }>()
  let last = ''
  for (const { party, names } of nameParties(mentions)) {
    const known = parties.get(party) ?? { names: [], others: [] }
    parties.set(party, known)
    // 保证人：甲 with 保证人：乙 right below it are two.
    const isOwn = !known.names.length || last === party
    for (const name of names.filter(looksLikeName)) {
      if (isOwn) known.names.push(name)
      else if (!known.names.includes(name) && known.names.some((first) => isSameKind(first, name))) {
        known.others.push(name)
      }
    }
    last = party
  }
  return [...parties].flatMap(([role, { names, others }]) => {
    if (!others.length) return []
    const written = [...new Set([...names, ...others])]
    return makeResult('整体/主体', {
      key: 'party',
      severity: 'medium',
      title: `${role}名称前后不一致`,
      analysis: `合同中 ${role} 出现了 ${written.length} 种写法：${written.map((name) => `「${name}」`).join('、')}。请统一为营业执照或身份证件上的准确全称。`,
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
