// A run with a scripted model: what it tells the page and the trail, and how it ends.

import { expect, test, vi } from 'vitest'
import type { AgentEvent, AgentRunRecord, AgentStepRecord } from '../../shared/agent/runs'
import type { AuditSink } from '../audit/auditTrail'
import { runAgent } from './agentLoop'
import { type AgentTool, ToolFault } from './agentTool'
import { ApprovalGate } from './approvalGate'
import { summarizeDigests } from './compaction'
import type { ModelTurn, ModelTurnRequest } from './modelTurn'
import { summarizeArgs } from './toolCall'

const readTool: AgentTool = {
  name: 'law_search',
  risk: 'read',
  description: '',
  schema: {
    type: 'object',
    properties: {
      query: { type: 'string', description: '关键词' },
      limit: { type: 'number', description: '', default: 10 },
    },
    required: ['query'],
  },
  run: async ({ query }) => {
    if (query === '坏') throw new Error('检索坏了')
    return { digest: `找到${query}`, items: [{ id: 1 }] }
  },
}
const writeNote = vi.fn(async () => ({ digest: '已存' }))
const writeTool: AgentTool = {
  ...readTool,
  name: 'note_create',
  risk: 'local_write',
  prepare(args) {
    if (args.query === '洞') throw new ToolFault('内容有洞', '没有写入')
    return { args, caution: '请核对' }
  },
  run: writeNote,
}

const plan: ModelTurn = { kind: 'plan', steps: ['查', '答'] }
const call = (name: string, args: unknown = { query: '押金' }): ModelTurn => ({
  kind: 'tool_calls',
  calls: [{ name, args }],
})
const say = (text: string): ModelTurn => ({ kind: 'text', text })

type Script = (ModelTurn | Error)[]
type Options = {
  decide?: (request: unknown) => Promise<unknown>
  stop?: AbortController
  prompt?: string
  maxSteps?: number
}

async function runScript(script: Script, options: Options = {}) {
  const { decide = async () => 'allow_once', stop = new AbortController(), prompt = '押金怎么退', maxSteps } = options
  const events: AgentEvent[] = []
  const records: AgentStepRecord[] = []
  const asked: ModelTurnRequest[] = []
  let run: AgentRunRecord | undefined
  const finishRun = vi.fn()
  const audit: AuditSink = {
    startRun: (record) => {
      run = record
    },
    recordStep: (record) => void records.push(record),
    finishRun,
  }
  const result = await runAgent({
    runId: 'r',
    entry: 'assistant',
    bot: 'assistant',
    system: 'system',
    prompt,
    tools: [readTool, writeTool, { ...readTool, name: 'ocr_image', risk: 'egress' }],
    model: async (request) => {
      asked.push({ ...request, messages: [...request.messages] })
      const turn = script[asked.length - 1]
      if (!turn || turn instanceof Error) throw turn ?? new Error('The script is at its end')
      return turn
    },
    approvals: new ApprovalGate(decide),
    audit,
    emit: (event) => void events.push(event),
    signal: stop.signal,
    folderId: null,
    maxSteps,
  })
  return { result, events, records, asked, run, end: finishRun.mock.lastCall }
}

const kindsOf = (records: AgentStepRecord[]) => records.map(({ kind, approval }) => `${kind} ${approval}`.trim())

test('each step has one number for the page, and proposal, approval and result apart in the trail', async () => {
  const decide = vi.fn(async (_request: unknown) => 'allow_once')
  const script = [plan, call('law_search'), call('note_create'), say('可以退')]
  const { result, events, records, asked, run, end } = await runScript(script, { decide })
  expect(decide.mock.lastCall).toMatchObject([{ seq: 4, summary: '本次操作', diff: { caution: '请核对' } }])
  expect(result).toEqual({ status: 'done', text: '可以退', steps: 2 })
  expect(events).toEqual([
    { kind: 'plan', steps: ['查', '答'] },
    { kind: 'tool_call', seq: 2, tool: 'law_search', argsSummary: 'query=押金 limit=10' },
    { kind: 'tool_result', seq: 2, digest: '找到押金', outcome: 'success' },
    { kind: 'tool_call', seq: 4, tool: 'note_create', argsSummary: 'query=押金 limit=10' },
    { kind: 'tool_result', seq: 4, digest: '已存', outcome: 'success' },
    { kind: 'text', delta: '可以退' },
    { kind: 'done', changes: '这次办成的：已存' },
  ])
  expect(records.map(({ seq }) => seq)).toEqual([1, 2, 3, 4, 5, 6])
  expect(kindsOf(records)).toEqual([
    'plan',
    'tool_call auto',
    'tool_result auto',
    'tool_call pending',
    'tool_result allow_once',
    'text',
  ])
  expect(records[1]?.argsHash).toMatch(/^[\da-f]{16}$/)
  expect(run).toMatchObject({ title: '押金怎么退', status: 'running' })
  expect(end).toEqual(['r', 'done', '完成'])
  const last = asked.at(-1)
  expect(last?.messages[2]).toEqual({ role: 'assistant', content: '计划：查；答' })
  expect(last?.messages[4]).toEqual({
    role: 'tool',
    content: '{"tool":"law_search","digest":"找到押金","items":[{"id":1}]}',
  })
  expect(asked.map(({ remainingSteps }) => remainingSteps)).toEqual([undefined, 12, 11, 10])
})

const noteCall = (query: string) => ({ name: 'note_create', args: { query } })
const manyNotes: ModelTurn = { kind: 'tool_calls', calls: Array.from({ length: 13 }, (_, id) => noteCall(`${id}`)) }
test.each([
  { why: 'nothing was stored', steps: [], changes: '这次没有存入或改动任何内容。' },
  { why: 'the user refused', steps: [call('note_create')], decision: 'deny', changes: '这次没有存入或改动任何内容。' },
  { why: 'an image was read, no more', steps: [call('ocr_image')], changes: '这次没有存入或改动任何内容。' },
  { why: 'it was stored', steps: [call('note_create')], changes: '这次办成的：已存' },
  {
    why: 'one of two was stored',
    steps: [call('note_create', { query: '洞' }), call('note_create')],
    changes: '这次办成的：已存',
  },
  {
    why: 'it was sent twice and stored once',
    steps: [call('note_create'), call('note_create')],
    changes: '这次办成的：已存',
  },
  {
    why: 'the last one came after the last step',
    steps: [manyNotes],
    changes: `这次办成的：${Array(12).fill('已存').join(' ')}`,
  },
])('whatever the answer claims, the program tells what was done: $why', async ({ steps, decision, changes }) => {
  const decide = async () => decision ?? 'allow_once'
  const { events } = await runScript([plan, ...steps, say('上诉期和笔记都存好了。')], { decide })
  expect(events.at(-1)).toEqual({ kind: 'done', changes })
})

const failures = [
  {
    why: 'an unknown tool',
    turn: call('web_fetch'),
    advice: '没有「web_fetch」这个工具。可用的是',
    told: '助手的这次调用写得不对，没有执行：没有「web_fetch」这个工具。',
    record: 'tool_result',
  },
  {
    why: 'wrong arguments',
    turn: call('law_search', {}),
    advice: '缺少必填参数 query（字符串）',
    told: '助手的这次调用写得不对，没有执行：没有写明「关键词」。',
    record: 'tool_result',
  },
  {
    why: 'a tool that fails',
    turn: call('law_search', { query: '坏' }),
    advice: '检索坏了',
    told: '检索坏了',
    record: 'error auto',
  },
  {
    why: 'what can never work',
    turn: call('note_create', { query: '洞' }),
    advice: '内容有洞',
    told: '没有写入',
    record: 'error',
  },
]
for (const { why, turn, advice, told, record } of failures) {
  test(`the run goes on after ${why}, and nobody is asked`, async () => {
    const decide = vi.fn()
    const { result, events, records, asked } = await runScript([plan, turn, say('查不到')], { decide })
    expect(result).toMatchObject({ status: 'done', steps: 1 })
    const failed = events.find(({ kind }) => kind === 'tool_result')
    expect(failed).toMatchObject({ seq: 2, outcome: 'error', digest: told })
    expect(kindsOf(records).at(-2)).toBe(record)
    expect(asked.at(-1)?.messages.at(-1)?.content).toContain(advice)
    expect(decide).not.toHaveBeenCalled()
  })
}

test('a refusal is told to the model, and the next call still runs', async () => {
  writeNote.mockClear()
  const both: ModelTurn = {
    kind: 'tool_calls',
    calls: ['note_create', 'law_search'].map((name) => ({ name, args: { query: '押金' } })),
  }
  const { events, records, asked } = await runScript([plan, both, say('好')], { decide: async () => 'yes' })
  expect(writeNote).not.toHaveBeenCalled()
  expect(events).toContainEqual({ kind: 'tool_result', seq: 2, digest: '已按你的选择取消这一步', outcome: 'denied' })
  expect(kindsOf(records).slice(1, 4)).toEqual(['tool_call pending', 'approval_request deny', 'tool_call auto'])
  expect(asked.at(-1)?.messages.at(-3)?.content).toContain('用户拒绝了这一步（note_create）')
})

test('a step that a model sends again is taken once', async () => {
  writeNote.mockClear()
  const other = call('note_create', { query: '定金' })
  const script = [plan, call('note_create'), other, call('note_create'), call('law_search'), other, say('好')]
  const { events } = await runScript(script)
  expect(writeNote).toHaveBeenCalledTimes(2)
  expect(events.filter((event) => 'digest' in event && event.digest.includes('没有再办一次'))).toHaveLength(2)
})

test('beyond the budget nothing runs, and the model has to conclude', async () => {
  const many: ModelTurn = { kind: 'tool_calls', calls: Array(5).fill({ name: 'law_search', args: { query: '押金' } }) }
  const concluded = await runScript([plan, many, say('只查到这些')], { maxSteps: 3 })
  expect(concluded.result).toMatchObject({ status: 'done', steps: 3 })
  expect(concluded.asked.at(-1)).toMatchObject({ mustConclude: true, tools: [] })
  const halted = await runScript([plan, many, many], { maxSteps: 3 })
  expect(halted.result.status).toBe('halted')
  expect(halted.events.at(-1)).toMatchObject({ kind: 'error', message: expect.stringContaining('跑了 3 步还没收尾') })
  expect(halted.records.at(-1)).toMatchObject({ kind: 'error', argsSummary: '步数达到上限 3' })
})

test('a stop while the user is asked is no refusal', async () => {
  const stop = new AbortController()
  const decide = async () => {
    stop.abort()
    return 'deny'
  }
  const { result, events, records, end } = await runScript([plan, call('note_create')], { stop, decide })
  expect(result.status).toBe('canceled')
  expect(events.at(-1)).toEqual({ kind: 'canceled', changes: '这次没有存入或改动任何内容。' })
  expect(kindsOf(records)).toEqual(['plan', 'tool_call pending'])
  expect(end).toEqual(['r', 'canceled', '已停止'])
})

test('failures end the run in the user’s words', async () => {
  const lost = await runScript([plan, new Error('连不上模型服务商')])
  expect(lost.events.at(-1)).toMatchObject({
    kind: 'error',
    message: expect.stringMatching(/^这次助手没跑完：连不上模型服务商。/),
  })
  const blank = await runScript([plan, say('  ')])
  expect(blank.events.at(-1)).toMatchObject({ message: expect.stringContaining('助手没有返回结论') })
  const stop = new AbortController()
  stop.abort()
  expect((await runScript([plan], { stop })).end?.[2]).toBe('已停止；已经确认并完成的改动仍保留')
})

test('titles and summaries are cut, and no character is split', async () => {
  const { run } = await runScript([plan, say('好')], { prompt: `${'问'.repeat(59)}𠮷多` })
  expect(run?.title).toBe(`${'问'.repeat(59)}…`)
  expect(summarizeArgs({ text: '长'.repeat(50), list: ['甲', '乙'] })).toBe(`text=${'长'.repeat(40)}… list=甲,乙`)
  expect(summarizeArgs({})).toBe('（无参数）')
})

test('a long talk keeps the task and the last step, and the beginnings of what was found', async () => {
  const asked: ModelTurnRequest[] = []
  const script = [plan, call('law_search', { query: '长'.repeat(500) }), call('law_search'), say('好')]
  await runAgent({
    runId: 'r',
    entry: 'assistant',
    bot: 'assistant',
    system: 'system',
    prompt: '任务',
    tools: [readTool],
    model: async (request) => {
      asked.push({ ...request, messages: [...request.messages] })
      return script[asked.length - 1] as ModelTurn
    },
    approvals: new ApprovalGate(async () => 'deny'),
    audit: { startRun() {}, recordStep() {}, finishRun() {} },
    emit() {},
    signal: new AbortController().signal,
    folderId: null,
    compaction: { maxChars: 1000, summarize: summarizeDigests },
  })
  const messages = asked.at(-1)?.messages ?? []
  expect(messages.map(({ role }) => role)).toEqual(['system', 'user', 'assistant', 'assistant', 'tool'])
  expect(messages[2]?.content).toMatch(/^［前面若干步的摘要］计划：查；答/)
  expect(messages[1]?.content).toBe('任务')
})

test('a summary shows where it has cut an article', () => {
  const content = JSON.stringify({ tool: 'law_get_article', digest: '条'.repeat(300) })
  expect(summarizeDigests([{ role: 'tool', content }])).toBe(`law_get_article：${'条'.repeat(200)}…`)
})

test('what was allowed for the rest of a run holds for its case, and for no date that stands nowhere', async () => {
  const ask = vi.fn(async () => 'allow_always')
  const gate = new ApprovalGate(ask)
  const call = { seq: 1, tool: 'folder_add_event', risk: 'local_write', summary: '', folderId: 'a' } as const
  await gate.decide(call)
  await gate.decide(call)
  expect(ask).toHaveBeenCalledTimes(1)
  await gate.decide({ ...call, isDoubtful: true })
  expect(ask).toHaveBeenCalledTimes(2)
  await gate.decide({ ...call, folderId: 'b' })
  expect(ask).toHaveBeenCalledTimes(3)
})
