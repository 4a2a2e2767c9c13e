// What a model is told in each turn, and how its replies are read, whatever it wraps around them.

import { expect, test } from 'vitest'
import type { ChatRequest } from '../ai/chatRequest'
import { createModelCaller } from './modelCaller'
import { buildTurnMessages, type ModelTurnRequest, parseModelTurn, renderToolCatalog } from './modelTurn'

const replies = [
  { why: 'a fence', reply: '```json\n{"text":"好"}\n```', turn: { kind: 'text', text: '好' } },
  { why: 'words around it', reply: '好的：{"text":"好"} 完毕', turn: { kind: 'text', text: '好' } },
  { why: 'a fence named otherwise', reply: '```JSON\n{"text":"好"}\n```', turn: { kind: 'text', text: '好' } },
  { why: 'a blank step', reply: '{"plan":["查",""],"text":"好"}', turn: { kind: 'text', text: '好' } },
  {
    why: 'a tool with blanks',
    reply: '{"tool":" law_search "}',
    turn: { kind: 'tool_calls', calls: [{ name: 'law_search', args: {} }] },
  },
  {
    why: 'several calls, one without a name',
    reply: '{"tools":[{"args":{}},{"tool":"a","args":{"b":1}},7]}',
    turn: { kind: 'tool_calls', calls: [{ name: 'a', args: { b: 1 } }] },
  },
  {
    why: 'calls as models are trained to write them',
    reply:
      '<tool_call>{"name":"search","arguments":"{\\"query\\":\\"押金\\"}"}</tool_call>\n<tool_call>{"name":"read"}</tool_call>',
    turn: {
      kind: 'tool_calls',
      calls: [
        { name: 'search', args: { query: '押金' } },
        { name: 'read', args: {} },
      ],
    },
  },
  {
    why: 'a list of calls in their other form, and a raw line break',
    reply: '{"tool_calls":[{"type":"function","function":{"name":"note","arguments":"{\\"content\\":\\"一\n二\\"}"}}]}',
    turn: { kind: 'tool_calls', calls: [{ name: 'note', args: { content: '一\n二' } }] },
  },
  {
    why: 'quotation marks and a backslash within a text',
    reply: '{"tool":"note","args":{"title":"5\\%，"逾期"","content":"写明"付款"、"交货"两项，没写"发货"。"}}',
    turn: {
      kind: 'tool_calls',
      calls: [{ name: 'note', args: { title: '5\\%，"逾期"', content: '写明"付款"、"交货"两项，没写"发货"。' } }],
    },
  },
  {
    why: 'one object after the other, and braces in a text',
    reply: '先查{法条}：\n{"tool":"a","args":{"q":"}{\\""}}\n{"tool":"b"}\n{"text":"查到了"}',
    turn: {
      kind: 'tool_calls',
      calls: [
        { name: 'a', args: { q: '}{"' } },
        { name: 'b', args: {} },
      ],
    },
  },
  {
    why: 'a word before its call',
    reply: '{"text":"好的，我先把上诉期记入案件。"}\n{"tool":"a"}',
    turn: { kind: 'tool_calls', calls: [{ name: 'a', args: {} }] },
  },
  {
    why: 'a word after the last call',
    reply: '{"tool":"a"}\n{"text":"只查到这些"}',
    asked: { phase: 'act', mustConclude: true } as const,
    turn: { kind: 'text', text: '只查到这些' },
  },
  {
    why: 'a call before its plan',
    reply: '{"tool":"a"}\n{"plan":["查"]}',
    asked: { phase: 'plan', mustConclude: false } as const,
    turn: { kind: 'plan', steps: ['查'] },
  },
  { why: 'a list', reply: '["text"]', turn: { kind: 'error' } },
  { why: 'nothing that fits', reply: '{"text":" "}', turn: { kind: 'error' } },
]
for (const { why, reply, turn, asked = { phase: 'act', mustConclude: false } as const } of replies) {
  test(`a reply with ${why} is read`, () => expect(parseModelTurn(reply, asked)).toMatchObject(turn))
}

const request: ModelTurnRequest = {
  phase: 'act',
  messages: [
    { role: 'system', content: 'system' },
    { role: 'user', content: '任务' },
    { role: 'tool', content: '结果' },
  ],
  tools: [
    {
      name: 'folder_read',
      risk: 'read',
      description: '读',
      schema: { type: 'object', properties: {}, required: [] },
      run: async () => ({ digest: '' }),
    },
    {
      name: 'ocr_image',
      risk: 'egress',
      description: '认',
      schema: {
        type: 'object',
        properties: { engine: { type: 'string', description: '引擎', enum: ['local', 'cloud'] } },
        required: ['engine'],
      },
      run: async () => ({ digest: '' }),
    },
  ],
  mustConclude: false,
  remainingSteps: 3,
}

test('the beginning is the same in every turn, and only the last message differs', () => {
  expect(renderToolCatalog(request.tools)).toBe(
    '- folder_read\n  读\n\n- ocr_image\n  认\n    - engine（string，必填，可选值 local/cloud）：引擎',
  )
  const [planned, acted] = [buildTurnMessages({ ...request, phase: 'plan' }), buildTurnMessages(request)]
  expect(planned.slice(0, -1)).toEqual(acted.slice(0, -1))
  expect(planned.at(-1)?.content).toContain('拆成 1–5 个步骤')
  expect(acted.at(-1)?.content).toContain('本轮还可调用 3 次工具')
  const concluded = buildTurnMessages({ ...request, tools: [], mustConclude: true, remainingSteps: 0 })
  expect(concluded[0]?.content).toContain('现在没有可用的工具')
  expect(concluded.at(-1)?.content).not.toContain('本轮还可')
})

async function askWith(answers: string[], turn: Partial<ModelTurnRequest> = {}, finishReason = 'stop') {
  const asked: ChatRequest[] = []
  const ask = createModelCaller({
    endpoint: { baseUrl: 'http://127.0.0.1/v1', apiKey: 'k', model: 'm', sendFeature: true },
    tier: 'fast',
    signal: new AbortController().signal,
    complete: async (chat) => {
      asked.push(chat)
      chat.onCompletion?.({ model: 'm', finishReason })
      return answers[asked.length - 1] ?? ''
    },
  })
  const result = await ask({ ...request, ...turn }).catch((error) => error.message)
  return { result, asked }
}

test('a bad reply is asked for once more, with what was wrong', async () => {
  const { result, asked } = await askWith(['坏'.repeat(1000), '{"text":"好"}'])
  expect(result).toEqual({ kind: 'text', text: '好' })
  expect(asked[1]?.messages.slice(-2)).toEqual([
    { role: 'assistant', content: '坏'.repeat(400) },
    { role: 'user', content: expect.stringContaining('不是约定的 JSON') },
  ])
  expect(asked[0]?.messages.map(({ role }) => role)).toEqual(['system', 'user', 'user', 'user'])
  expect(asked[0]).toMatchObject({ jsonMode: true, noCache: true, feature: '法库问答', askedBy: 'assistant' })
})

const ends = [
  {
    why: 'prose answers an act turn',
    answers: ['{', '答'.repeat(40)],
    result: { kind: 'text', text: '答'.repeat(40) },
  },
  { why: 'a short text is no answer', answers: ['{', '答'.repeat(39)], result: /格式都无法读取/ },
  { why: 'prose is no plan', answers: ['{', '答'.repeat(40)], turn: { phase: 'plan' as const }, result: /无法读取/ },
  {
    why: 'a model that still wants a tool at the end says so',
    answers: ['{"tool":"a"}', '{"tool":"a"}'],
    turn: { mustConclude: true },
    result: { kind: 'tool_calls', calls: [{ name: 'a', args: {} }] },
  },
  { why: 'a reply that was cut off says so', answers: ['{', '{'], finishReason: 'length', result: /被截断/ },
]
for (const { why, answers, turn, finishReason, result } of ends) {
  test(`after two bad replies: ${why}`, async () => {
    const answered = await askWith(answers, turn, finishReason)
    if (result instanceof RegExp) expect(answered.result).toMatch(result)
    else expect(answered.result).toEqual(result)
    expect(answered.asked).toHaveLength(2)
  })
}
