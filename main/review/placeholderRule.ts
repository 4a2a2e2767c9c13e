// What a template left open: ____, XXX, 待定. The lines on which the parties sign are blank until they do.

import type { ContractClause } from '../../shared/review/contract'
import { type ContractRuleResult, excerpt, makeResult } from './ruleResult'

/** 等待定金 and 待定期检修 are words of a filled contract. */
const PLACEHOLDER = /[_＿]{3,}|[Xx×Ｘ]{3,}|(?<!等)待定(?![期金位时点向])|待补充|TBD|另行约定但未约定/g

export function checkPlaceholders(clause: ContractClause, isLast = false): ContractRuleResult[] {
  const found = [...clause.text.matchAll(PLACEHOLDER)].filter(
    ({ index }) => !(isLast && isSignatureLine(lineAround(clause.text, index))),
  )
  const [first] = found
  if (!first) return []
  return [
    makeResult(clause, {
      key: 'placeholder',
      severity: 'medium',
      title: '存在未填写的占位内容',
      analysis: `该条款中仍有 ${found.length} 处占位或待定内容（如「${first[0]}」），签署前必须填写完整，否则该约定可能因内容不确定而难以执行。`,
      originalText: excerpt(clause.text, first.index, first[0].length),
    }),
  ]
}

function lineAround(text: string, index: number): string {
  const end = text.indexOf('\n', index)
  return text.slice(text.lastIndexOf('\n', index) + 1, end < 0 ? undefined : end)
}

const SIGNATURE_WORDS =
  /[一-龥]{1,4}[方人者](?=\s*[（(：:])|[甲乙丙丁戊]方|用人单位|代表|代理人|经办人|签字|盖章|签章|签名|公章|手印|单位|本人|签[订署约]|日期|时间|[年月日或及和]/g

/** Nothing but such words, marks and room to write. */
function isSignatureLine(line: string): boolean {
  return !/[^\s_＿（）()：:、，/／\\.\-—]/.test(line.replace(SIGNATURE_WORDS, ''))
}
