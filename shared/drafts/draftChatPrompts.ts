// The talk about an open draft. A reply may propose a new text for a section: it writes the section's marker line and the
// whole text below it.

import type { ChatMessage } from '../ai/chat'
import { tellModel } from '../ai/leftOut'
import { clipText, countCharacters } from '../base/clipText'
import { extractDraftSections, readSectionMarker } from './draftSlots'
import { aiSlotsOf, type DraftTemplate } from './draftTemplate'

type Turn = { role: 'user' | 'assistant'; content: string }
type DraftChatInput = { template: DraftTemplate; draftMarkdown: string; history: Turn[]; question: string }

/** Lengths are in Unicode characters. */
const MAX_DRAFT_CHARS = 20_000
const MAX_TURNS = 8
const MAX_TURN_CHARS = 2000

export const DRAFT_CHAT_SUGGESTIONS = [
  '这份文书还缺什么？',
  '诉讼请求写得够具体吗？',
  '帮我把事实部分写得更有力',
  '有哪些对方可能的抗辩？',
]

export function buildSystem(template: DraftTemplate): string {
  const markers = aiSlotsOf(template).map(({ id, title }) => `${id}（${title}）`)
  return [
    `您是一名资深中国执业律师，正在与同事讨论一份《${template.title}》的草稿。请严格遵守：`,
    '1. 只依据草稿和对话中已有的内容回答，绝不编造当事人、日期、金额或案号；草稿中的【待补充：…】是尚未掌握的信息，提醒对方补齐，不要代为填写。',
    '2. 引用法条写法律全名加条号；没有把握就不引用，绝不编造条号。',
    '3. 回答简短直接，先给结论；不要复述草稿原文，对方看得到。',
    '',
    '**当您要修改某一段时**，先用一两句说明改什么、为什么，然后另起一行按下面的格式给出该段的完整新文本：',
    '### 段落标记',
    '（这一段修改后的完整内容）',
    '标记下面的文字会原样进入文书，一直到回答结束：说明、提醒和结束语都写在标记之前，新文本之后不要再写任何话。',
    '',
    `本文书可修改的段落标记有：${markers.join('、')}。`,
    '只在确实要改写某段时才输出标记块；只是回答问题、提醒风险时不要输出，否则会给出一个并不存在的「修改建议」。',
    '一次最多改两段；改多了对方无法逐条核对。',
  ].join('\n')
}

/** The draft goes along as it stands at this question. */
export function buildDraftChatMessages({ template, draftMarkdown, history, question }: DraftChatInput): ChatMessage[] {
  const draft = [clipText(draftMarkdown, MAX_DRAFT_CHARS), tellModel(listUnreadDraft(draftMarkdown))].filter(Boolean)
  return [
    { role: 'system', content: buildSystem(template) },
    { role: 'user', content: `=== 当前草稿《${template.title}》 ===\n${draft.join('\n')}` },
    { role: 'assistant', content: '已读取这份草稿，请说。' },
    ...history.slice(-MAX_TURNS).map(({ role, content }) => ({ role, content: clipText(content, MAX_TURN_CHARS) })),
    { role: 'user', content: question },
  ]
}

/** What of a long draft the talk is not about. */
export function listUnreadDraft(draftMarkdown: string): string[] {
  const isCut = countCharacters(draftMarkdown) > MAX_DRAFT_CHARS
  return isCut ? [`这份草稿只读了前 ${MAX_DRAFT_CHARS.toLocaleString('en-US')} 字`] : []
}

export type SectionProposal = { id: string; title: string; text: string }

/** A finished reply as what it says, and the sections that it would rewrite. */
export function readDraftReply(
  template: DraftTemplate,
  reply: string,
): { prose: string; proposals: SectionProposal[] } {
  const titles = new Map(aiSlotsOf(template).map(({ id, title }) => [id, title]))
  const proposals = Object.entries(extractDraftSections(reply)).flatMap(([id, text]) => {
    const title = titles.get(id)
    return title === undefined ? [] : [{ id, title, text }]
  })
  const ids = proposals.map(({ id }) => id)
  return { prose: stripSectionBlocks(reply, ids), proposals }
}

/** A reply without the blocks under these markers. */
export function stripSectionBlocks(reply: string, ids: readonly string[]): string {
  let isInBlock = false
  const prose = reply.split('\n').filter((line) => {
    const id = readSectionMarker(line)
    if (id) isInBlock = ids.includes(id)
    return !isInBlock
  })
  return prose.join('\n').trim()
}
