/*
 * Pins the exact text of drafting requests and draft chats, and the way a chat reply is split.
 * Material and section ids go in as plain values and come out as messages; a reply comes back as
 * prose and proposals. The tests share a nearly empty folder, which they override by spreading,
 * and the built-in complaint template, so a changed label, limit or section title breaks
 * expectations here.
 */
import { expect, test } from 'vitest'
import { DRAFT_TEMPLATES } from './builtinTemplates'
import { buildDraftChatMessages, readDraftReply } from './draftChatPrompts'
import {
  buildSlotDraftMessages,
  buildSlotDraftMessagesFor,
  type DraftMaterials,
  fitMaterials,
  renderMaterials,
} from './draftPrompts'

const none: DraftMaterials = { folderName: '借款案', articles: [], notes: [], cases: [], facts: ' ', demand: '' }
const { complaint } = DRAFT_TEMPLATES

test('a request begins with the material and ends with the sections to write', () => {
  const [system, user] = buildSlotDraftMessages(complaint, { ...none, facts: ' 2024年借款。 ' }, ['evidence', 'claims'])
  const lines = String(user?.content).split('\n')
  expect(lines.slice(0, 6)).toEqual([
    '=== 材料（案件夹《借款案》）===',
    '【补充案情】',
    '2024年借款。',
    '',
    '请依据上述材料起草《民事起诉状》。**只写下列段落**，每段前单独一行写它的标记：',
    '### claims',
  ])
  expect(lines.filter((line) => line.startsWith('### '))).toEqual(['### claims', '### evidence'])
  expect(buildSlotDraftMessagesFor('letter', none)[0]).toEqual(system)
  const all = buildSlotDraftMessages(complaint, none, [])
  // No ids means the template's three sections. The pattern is anchored because the output rules
  // quote the same marker within a line, which must not count.
  expect(String(all[1]?.content).match(/^### /gm)).toHaveLength(3)
})

test("what is too long of the folder goes, never the lawyer's own words, and the model is told", () => {
  // The heading takes 17 characters with its line break, and 17 + 23,983 is exactly 24,000. Each
  // sign is two UTF-16 units, so counting by `length` would cut this text.
  const fitting = { ...none, articles: [{ label: '《民法典》第五百七十七条', text: '𠮷'.repeat(23_983) }] }
  expect([...renderMaterials(fitting)]).toHaveLength(24_000)
  expect(fitMaterials(fitting).leftOut).toEqual([])

  // The lawyer's words take 27 characters plus 2 for the blank line, leaving 23,971 for the
  // folder, so the article that just fitted is now cut.
  const long = { ...fitting, cases: [{ label: '案', gist: '要旨' }], facts: '对方已还三万。', demand: '还款。' }
  const { text, leftOut } = fitMaterials(long)
  expect(leftOut).toEqual(['《民法典》第五百七十七条只读了开头'])
  expect(text).toContain('𠮷…\n\n【案例】案\n要旨\n\n（材料没有给全：《民法典》第五百七十七条只读了开头。')
  expect(text.endsWith('\n\n【补充案情】\n对方已还三万。\n\n【诉求/目的】\n还款。')).toBe(true)
})

test('a text that the lawyer has deleted in a note is no fact', () => {
  const content =
    '约定<c red>50万元</c><c green>5万元</c>，~~已付~~<u>未付</u>。\n![收据](kestrane-att://a1 =300x)\n**利**息另计。'
  expect(renderMaterials({ ...none, notes: [{ title: '谈话', content }] })).toBe(
    '【笔记】谈话\n约定（标为删除：50万元）5万元，未付。\n利息另计。',
  )
})

test('a question about a draft goes with the present draft and the last turns', () => {
  // The last eight of ten turns are 2 to 9, so the long turn 2 lands at index 3, behind the three
  // opening messages.
  const history = Array.from({ length: 10 }, (_, index) => ({
    role: index % 2 ? ('assistant' as const) : ('user' as const),
    content: index === 2 ? '长'.repeat(2500) : String(index),
  }))
  const messages = buildDraftChatMessages({ template: complaint, draftMarkdown: '稿', history, question: '还缺什么？' })
  expect(messages.map(({ role }) => role).join(' ')).toBe(
    'system user assistant user assistant user assistant user assistant user assistant user',
  )
  expect(messages[0]?.content).toContain(
    '本文书可修改的段落标记有：claims（诉讼请求）、facts（事实与理由）、evidence（证据与证据来源）。',
  )
  expect(messages[3]?.content).toBe(`${'长'.repeat(2000)}…（已截断）`)
  expect(messages.at(-1)).toEqual({ role: 'user', content: '还缺什么？' })
})

test('a reply says something, proposes sections, or both', () => {
  const read = (reply: string) => readDraftReply(complaint, reply)
  const claims = { id: 'claims', title: '诉讼请求' }
  expect(read('补上利息。\n### claims\n1. 还款；\n### summary\n其他')).toEqual({
    prose: '补上利息。\n### summary\n其他',
    proposals: [{ ...claims, text: '1. 还款；' }],
  })
  // As the prompt lists it.
  expect(read('补上利息。\n### claims（诉讼请求）\n1. 还款；')).toEqual({
    prose: '补上利息。',
    proposals: [{ ...claims, text: '1. 还款；' }],
  })
  // Under a repeated marker the later text wins, yet both blocks leave the prose.
  expect(read('### claims\n甲\n### claims\n乙')).toEqual({ prose: '', proposals: [{ ...claims, text: '乙' }] })
  // A marker with nothing below it proposes nothing, so its line stays in the prose.
  expect(read('看这里\n### claims\n')).toEqual({ prose: '看这里\n### claims', proposals: [] })
})
