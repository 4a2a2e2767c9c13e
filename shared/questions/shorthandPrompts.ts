// What a model is asked about pasted quick notes, and how its reply is read.

import type { ChatMessage } from '../ai/chat'
import { asRecord } from '../base/asRecord'
import { ANCHOR_LABELS } from '../folders/deadlineTypes'
import { readJsonReply } from './readJsonReply'

type ShorthandTemplate = {
  label: string
  hint: string
  /** What a model may tell in its own words. */
  fields: readonly string[]
}

/** The kinds of notes. */
export const SHORTHAND_TEMPLATES = {
  intake: {
    label: '接待记录',
    hint: '把与当事人的微信记录、会谈笔记整段粘进来即可，不用整理格式。',
    fields: ['当事人角色', '案由', '争议焦点', '诉求', '已有证据', '对方情况'],
  },
  hearing: {
    label: '庭审记录',
    hint: '粘贴庭审笔录或自己的速记。连接模型后会认出举证期限；法院指定的其他期限，请用「加关键日期」记下。',
    fields: ['开庭情况', '争议焦点', '对方抗辩', '法院关注点', '待补充证据', '下一步安排'],
  },
} as const satisfies Record<string, ShorthandTemplate>

export type ShorthandTemplateKey = keyof typeof SHORTHAND_TEMPLATES

/** A model's reply, as it was read and not yet checked. */
export type ShorthandExtraction = {
  narrative: Record<string, string>
  anchors: { type: string; date: string; quote?: string }[]
}

/** The same for every request, so that a service's cache of beginnings can serve it. */
export const SHORTHAND_SYSTEM =
  '你是一名中国执业律师的助理，负责把零散的办案记录整理成结构化信息。你只输出一个 JSON 对象，不输出任何解释、前言或 markdown 代码块标记。你从不计算法律期限，也从不输出材料中没有写明的内容。'

export function buildShorthandMessages(template: ShorthandTemplateKey, text: string): ChatMessage[] {
  const { label, fields } = SHORTHAND_TEMPLATES[template]
  const task = [
    `任务：从律师的${label}里抽取结构化信息，只输出一个 JSON 对象。`,
    '',
    '输出形状：',
    '{"narrative": {"字段名": "值"}, "anchors": [{"type": "锚点类型", "date": "YYYY-MM-DD", "quote": "原文依据"}]}',
    '',
    `narrative 的字段名只能从这些里选（没有对应内容就不要这个键）：${fields.join('、')}。`,
    '',
    'anchors 的 type 只能是下列之一：',
    ...Object.entries(ANCHOR_LABELS).map(([type, name]) => `  - ${type}：${name}`),
    '',
    '硬性要求：',
    '1. 不要输出姓名、证件号、电话、案号、金额、利率：这些由本机规则识别，你给的值会被丢弃。',
    '2. date 必须是材料里**明确写出**的日期，换成 YYYY-MM-DD；材料只说“上周”“前几天”而没有具体日期时，不要推算，也不要给这个锚点。',
    '3. 不要计算任何期限、上诉期或时效，只给事件发生的那一天。',
    '4. quote 必须是材料原文，一字不改，供律师核对。',
    '5. 材料里没有的内容一律不写；宁可少给，不可编造。',
    '',
    '=== 材料 ===',
    text,
  ]
  return [
    { role: 'system', content: SHORTHAND_SYSTEM },
    { role: 'user', content: task.join('\n') },
  ]
}

/** Null for a reply that holds nothing: a model that found nothing says the same as one that failed. */
export function parseShorthandExtraction(raw: string): ShorthandExtraction | null {
  const [, fenced = raw] = /```(?:json)?([\s\S]*?)```/.exec(raw) ?? []
  const reply = readJsonReply(fenced)
  const narrative: ShorthandExtraction['narrative'] = {}
  for (const [field, value] of Object.entries(asRecord(reply?.narrative))) {
    if (typeof value === 'string' && value.trim()) narrative[field.trim()] = value.trim()
  }
  const anchors = (Array.isArray(reply?.anchors) ? reply.anchors : []).flatMap((anchor) => {
    const { type, date, quote } = asRecord(anchor)
    if (typeof type !== 'string' || typeof date !== 'string') return []
    return [{ type: type.trim(), date: date.trim(), ...(typeof quote === 'string' && { quote: quote.trim() }) }]
  })
  return anchors.length > 0 || Object.keys(narrative).length > 0 ? { narrative, anchors } : null
}
