// What a template left open: ____, XXX, 【】, 待定. The lines on which the parties sign are blank until they do.

import type { ContractClause } from '../../shared/review/contract'
import { type ContractRuleResult, excerpt, makeResult } from './ruleResult'

const PLACEHOLDER = new RegExp(
  [
    '[_＿]{3,}',
    // Not within a number, a name or a size: 3103 xxxx 0021, XXXL.
    '(?<![\\w×Ｘ]|\\d[ -])[Xx×Ｘ]{3,}(?![\\w×Ｘ])',
    '【[\\s●○•*]*】',
    // Words of a filled contract go on: 待定作方确认, 等待定金.
    '(?<!等)待(?:定|补充)(?=[\\s，。；：、）)」》”"】\\]的]|$)',
    'TBD',
    '另行约定但未约定',
  ].join('|'),
  'g',
)

export function checkPlaceholders(clause: ContractClause, isLast = false): ContractRuleResult[] {
  const lines = clause.text.split('\n')
  const lastSentence = isLast ? lines.findLastIndex((line) => SENTENCE.test(line)) : lines.length
  let start = 0
  const found = lines.flatMap((line, index) => {
    const lineStart = start
    start += line.length + 1
    const places = [...line.matchAll(PLACEHOLDER)]
    if (!places.length || isToSign(lines, index, index > lastSentence ? SIGNING_AT_END : SIGNING)) return []
    return places.map((match) => ({ text: match[0], index: lineStart + match.index }))
  })
  const [first] = found
  if (!first) return []
  return [
    makeResult(clause, {
      key: 'placeholder',
      severity: 'medium',
      title: '存在未填写的占位内容',
      analysis: `该条款中仍有 ${found.length} 处占位或待定内容（如「${first.text}」），签署前必须填写完整，否则该约定可能因内容不确定而难以执行。`,
      originalText: excerpt(clause.text, first.index, first.text.length),
    }),
  ]
}

const SENTENCE = /[。；]/
/** 甲方（盖章）： and 代表签字：____, but not 双方签字后. */
const SIGNING = /(?:签[字名]|签署人|[签盖公]章|[手捺]印|[（(]章)[）)]?(?=[\s：:_＿]|$)/
/** Below the last sentence a party signs without such a word: 甲方：____. */
const SIGNING_AT_END = new RegExp(`${SIGNING.source}|[方人][A-Za-z ]{0,20}[：:]? ?[_＿]{2}`)

const BLANK_DATE = /年[_＿ ]*月[_＿ ]*日/g
const BLANK = /([^\sA-Za-z：:_＿]{0,12})[A-Za-z ]{0,20}[：:]? ?[_＿]{2,}/g
const DATE_LABEL = /^(?:签.{0,2}(?:日期|时间)|日期)?$/

/** Whoever signs fills in the date, and what else is blank beside the place for his name: 身份证号：____. */
function isToSign(lines: string[], index: number, signing: RegExp): boolean {
  const line = lines[index] ?? ''
  if (SENTENCE.test(line)) return false
  const blanks = [...line.replace(BLANK_DATE, '____').matchAll(BLANK)]
  if (signing.test(line) || (/日/.test(line) && blanks.every(([, label = '']) => DATE_LABEL.test(label)))) return true
  if (!isBlankForm(line)) return false
  const above = lines.slice(Math.max(0, index - MAX_FORM_LINES), index).reverse()
  const below = lines.slice(index + 1, index + 1 + MAX_FORM_LINES)
  return [above, below].some((others) => {
    const next = others.find((other) => signing.test(other) || !(isBlankForm(other) || FILLED_IN.test(other))) ?? ''
    return signing.test(next) && !SENTENCE.test(next)
  })
}

const MAX_FORM_LINES = 10
/** A company's name and the day stand among the blanks for those who sign. */
const FILLED_IN = /^(?:[^，。；：]{4,}(?:公司|企业|中心|[）)])|[\d〇一二三四五六七八九十]+年[^，。；]{2,8}日)$/

/** Labels with nothing behind them. */
function isBlankForm(line: string): boolean {
  const labels = dropBlanks(line).split(/[：:]/)
  const last = labels.pop() ?? ''
  return !last.trim() && labels.every((label) => !label.trim().includes(' '))
}

/** A blank ends its label like a colon: 授权代表____. */
function dropBlanks(line: string): string {
  return line
    .replace(/[（(][^（）()]*[）)]/g, '')
    .replace(/[_＿—]+/g, '：')
    .replace(/[ ：]*年[ ：]*月[ ：]*日/g, '：')
}
