// Identity numbers with a slip of the pen: their last character tells. A judgment against the wrong number can't be enforced.

import { isValidIdCard, normalizeIdCard } from '../../shared/privacy/identifiers'
import type { ContractClause } from '../../shared/review/contract'
import { withPlainDigits } from './contractText'
import { type ContractRuleResult, excerpt, makeResult } from './ruleResult'

const IDENTITY_NUMBER =
  /身份证(?:件)?(?:号码?|编号)?[^\d，。；\n]{0,6}(\d(?: ?\d){12,18}(?: ?[\dXxＸｘ])?)(?![\wＸｘ*])/g

export function checkIdentityNumbers(clause: ContractClause): ContractRuleResult[] {
  return [...withPlainDigits(clause.text).matchAll(IDENTITY_NUMBER)].flatMap(({ 1: number = '', index, 0: found }) => {
    if (isValidIdCard(normalizeIdCard(number))) return []
    return makeResult(clause, {
      key: 'identity',
      severity: 'medium',
      title: '身份证号有误',
      analysis: `「${number}」不是有效的身份证号：位数、出生日期或者校验码不对。请对照证件更正。`,
      originalText: excerpt(clause.text, index + found.length - number.length, number.length),
    })
  })
}
