// The request that rewrites a selected passage of a draft, and the reply without what models put around it.

import type { ChatMessage } from '../ai/chat'
import { clipText, countCharacters } from '../base/clipText'

export const REWRITE_ACTIONS = [
  { id: 'concise', label: '更简洁', brief: '在不丢失任何事实、主张与法律依据的前提下压缩表述，删去冗词与重复。' },
  { id: 'formal', label: '更正式', brief: '改为规范法律书面语，避免口语与网络用语，保持冷静克制的文书语气。' },
  {
    id: 'law',
    label: '补法律依据',
    brief:
      '为已有论断补上法律依据，写全法名加条号。**只补你有把握的条文**；没有把握就不补，宁可保持原样，绝不编造法名或条号。',
  },
  { id: 'expand', label: '展开论证', brief: '保持结论不变，把论证链条补完整：构成要件逐项对应到事实。' },
  { id: 'custom', label: '按我的要求改', brief: '' },
] as const
export type RewriteAction = (typeof REWRITE_ACTIONS)[number]['id']

export type RewriteRequest = {
  docTitle: string
  sectionTitle: string
  sectionText: string
  /** As the lawyer sees it, without marks. */
  selection: string
  action: RewriteAction
  /** The lawyer's own, for `custom`. */
  instruction?: string
}

/** Lengths are in Unicode characters. */
const MAX_CONTEXT_CHARS = 1200
const MAX_SELECTION_CHARS = 2000
const MIN_SELECTION_CHARS = 4

const REWRITE_SYSTEM = [
  '您是一名资深中国执业律师，正在修改法律文书中的一段文字。请严格遵守：',
  '1. 只改表述，不改事实：不得增加原文没有的当事人、日期、金额、案号、地址或其他事实；原文没有写的，就当不存在。',
  '2. 原文中的【待补充：…】占位一律原样保留，不要填写，也不要删除。',
  '3. 原文已有的法律名称与条号保持不变；认为引用有误的也不要改动，另起最后一行以「// 提示：」开头说明疑问。',
  '4. 保持原文的立场与结论：您是在润色律师的论证，不是重新裁判案件。',
  '5. 只输出修改后的文字：不要解释、不要开场白，不要用引号或代码块包裹。',
].join('\n')

/** Shorter passages aren't worth it; a longer one is a section to write anew. */
export function isRewritableSelection(selection: string): boolean {
  const count = countCharacters(selection.trim())
  return count >= MIN_SELECTION_CHARS && count <= MAX_SELECTION_CHARS
}

export function rewriteActionBrief({ action, instruction = '' }: RewriteRequest): string {
  if (action === 'custom') return instruction.trim() || '按下述要求修改。'
  return REWRITE_ACTIONS.find(({ id }) => id === action)?.brief ?? ''
}

export function buildRewriteMessages(request: RewriteRequest): ChatMessage[] {
  const order = [
    `=== 所在段落（《${request.docTitle}》·${request.sectionTitle}，仅供理解上下文）===`,
    clipText(request.sectionText, MAX_CONTEXT_CHARS, '…'),
    '',
    '=== 需要修改的部分（只改这一段，不要输出上下文）===',
    clipText(request.selection, MAX_SELECTION_CHARS, '…'),
    '',
    `修改要求：${rewriteActionBrief(request)}`,
    '只输出修改后的这一段文字。',
  ]
  return [
    { role: 'system', content: REWRITE_SYSTEM },
    { role: 'user', content: order.join('\n') },
  ]
}

const LEAD_IN_LINES = ['修改如下：', '修改后：', '修改后如下：', '改写如下：', '改写后：', '以下是修改后的内容：']
const MAX_LEAD_IN_CHARS = 20

/** A first line is only removed when it is a known one: it may be the most important sentence. */
export function cleanRewriteOutput(raw: string): string {
  const bare = raw
    .trim()
    .replace(/^```[a-z]*\n?/i, '')
    .replace(/```$/, '')
  const [first = '', ...others] = bare.split('\n')
  const rest = others.join('\n').trim()
  return unquote((rest && isLeadIn(first.trim()) ? rest : bare).trim())
}

function isLeadIn(line: string): boolean {
  return (
    LEAD_IN_LINES.includes(line.replace(/[:：]\s*$/, '：')) ||
    (line.startsWith('好的，') && countCharacters(line) <= MAX_LEAD_IN_CHARS)
  )
}

/** Without the one pair of quotation marks that stands around the whole: “甲”致“乙” has none. */
function unquote(text: string): string {
  for (const [open, close] of ['""', '“”', '「」']) {
    const inner = text.slice(1, -1)
    const isWrapped = text.length > 1 && text[0] === open && text.at(-1) === close
    if (isWrapped && closesNowhere(inner, open, close)) return inner.trim()
  }
  return text
}

/** Whether the mark before `inner` is still open behind it. */
function closesNowhere(inner: string, open: string | undefined, close: string | undefined): boolean {
  let depth = 0
  for (const character of inner) {
    if (character === close) depth -= 1
    else if (character === open) depth += 1
    if (depth < 0) return false
  }
  return true
}

/** What the model tells the lawyer in a line of its own isn't part of the document. */
export function splitRewriteHints(cleaned: string): { text: string; hints: string[] } {
  const lines = cleaned.split('\n')
  const isHint = (line: string) => /^\s*\/\/\s*提示[:：]/.test(line)
  return {
    text: lines
      .filter((line) => !isHint(line))
      .join('\n')
      .trim(),
    hints: lines.filter(isHint).map((line) => line.replace(/^\s*\/\/\s*/, '')),
  }
}
