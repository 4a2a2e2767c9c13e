// Runs as windows know them: whose they are, and that each ends with a word to its page, whatever fails.

import { dialog } from 'electron'
import { beforeEach, expect, test, vi } from 'vitest'
import type { AgentEvent, AgentRunRequest, ApprovalRequestEvent } from '../../shared/agent/runs'
import { setAiSettings } from '../ai/aiSettings'
import { getPrivacyStatus } from '../ai/privacyStatus'
import { allowCloud } from '../ai/testPrivacy'
import { say, startModelService } from '../ai/testService'
import { getAgentRun, listAgentRuns } from '../audit/auditTrail'
import { setPreferences } from '../base/preferences'
import type { PageTask } from '../base/serve'
import { stopAllTasks } from '../base/tasks'
import { useTestDatabase } from '../database/testDatabase'
import { listAllNotes } from '../notes/notes'
import { agentHandlers } from './handlers'

let db: ReturnType<typeof useTestDatabase>

beforeEach(() => {
  db = useTestDatabase()
  allowCloud()
})

const reply = (turn: object) => say(JSON.stringify(turn))
const plan = reply({ plan: ['记'] })
const note = reply({ tool: 'note_create', args: { title: '要点', content: '正文' } })

async function connect(replies: Parameters<typeof startModelService>[0], host?: string) {
  const service = await startModelService(replies, host)
  setAiSettings({ provider: 'custom', customBaseUrl: service.baseUrl, apiKey: 'k', model: 'm' })
  return service
}

function openPage(windowId = 1) {
  const events: AgentEvent[] = []
  const gone = new AbortController()
  const task: PageTask = {
    windowId,
    signal: gone.signal,
    push: (_event, ...payload) => void events.push(payload[0] as AgentEvent),
  }
  const start = (request: Partial<AgentRunRequest> = {}) =>
    agentHandlers.startAgentRun(task, { prompt: '记一条', ...request })
  const heard = (kind: AgentEvent['kind']) =>
    vi.waitFor(() => {
      const event = events.find((told) => told.kind === kind)
      if (!event) throw new Error(`Not told: ${kind}`)
      return event as AgentEvent & { seq: number }
    }, 10_000)
  return { task, gone, events, start, heard }
}

test('only the window that started a run answers its question, and only the one that is asked', async () => {
  await connect([plan, note, reply({ text: '已记下' })])
  const page = openPage()
  const { runId = '' } = page.start()
  const { seq } = await page.heard('approval_request')
  const other = openPage(2).task
  agentHandlers.approveAgentStep(other, runId, seq, 'allow_once')
  agentHandlers.cancelAgentRun(other, runId)
  agentHandlers.approveAgentStep(page.task, runId, seq + 1, 'allow_once')
  await new Promise((resolve) => setTimeout(resolve, 20))
  expect(listAllNotes(db)).toEqual([])
  agentHandlers.approveAgentStep(page.task, runId, seq, 'allow_once')
  await page.heard('done')
  expect(listAllNotes(db)).toMatchObject([{ title: '要点' }])
  expect(getPrivacyStatus().recent[0]?.feature).toBe('办案助手')
})

test('what was computed for one task may be noted down by the next of the same talk, and by no other', async () => {
  const fee = reply({ tool: 'calc_run', args: { skillId: 'calc-court-fee', argsJson: { amount: 800000 } } })
  const keep = reply({ tool: 'note_create', args: { title: '诉讼费', content: '受理费 11,800 元' } })
  const page = openPage()
  const cautionFor = async (request: Partial<AgentRunRequest>) => {
    await connect([plan, keep, reply({ text: '好' })])
    page.events.length = 0
    const { runId = '' } = page.start({ prompt: '存成笔记', ...request })
    const { seq, diff } = (await page.heard('approval_request')) as ApprovalRequestEvent
    agentHandlers.approveAgentStep(page.task, runId, seq, 'deny')
    await page.heard('done')
    return diff?.caution
  }
  await connect([plan, fee, reply({ text: '11,800 元' })])
  page.start({ prompt: '标的80万的诉讼费' })
  await page.heard('done')
  const turn = { prompt: '标的80万的诉讼费', answer: '11,800 元', day: '2026-12-23' }
  expect(await cautionFor({ context: [turn] })).toBeUndefined()
  expect(await cautionFor({ context: [] })).toContain('没有：11,800 元')
})

const ends: { why: string; end: (page: ReturnType<typeof openPage>, runId: string) => unknown }[] = [
  { why: 'the user stops it', end: ({ task }, runId) => agentHandlers.cancelAgentRun(task, runId) },
  { why: 'its page goes', end: ({ gone }) => gone.abort() },
  { why: 'a backup is restored', end: () => stopAllTasks() },
]
for (const { why, end } of ends) {
  test(`a run whose card is open ends without a refusal when ${why}`, async () => {
    await connect([plan, note])
    const page = openPage()
    const { runId = '' } = page.start()
    await page.heard('approval_request')
    end(page, runId)
    await page.heard('canceled')
    const steps = getAgentRun(db, runId)?.steps.map(({ approval }) => approval)
    expect(steps).toEqual(['', 'pending'])
  })
}

test('a stop while the user is still asked for consent sends nothing', async () => {
  const { asked } = await connect([plan], '127.0.0.2')
  let consent = (_answer: { response: number; checkboxChecked: boolean }) => {}
  vi.spyOn(dialog, 'showMessageBox').mockImplementation(() => new Promise((resolve) => (consent = resolve)))
  const page = openPage()
  page.start()
  agentHandlers.cancelAgentRun(page.task, '')
  consent({ response: 0, checkboxChecked: false })
  await page.heard('canceled')
  expect(asked).toEqual([])
})

test('what keeps a run from starting is said, and leaves no trail', async () => {
  const page = openPage()
  expect(page.start().error).toContain('请先在设置的')
  await connect([plan])
  setPreferences({ aiLocalOnly: true })
  expect(page.start({ tier: 'deep' }).error).toContain('仅本地模型')
  expect(page.start({ bot: 'constructor' as 'assistant' }).error).toContain('没有这个助手')
  expect(page.events).toEqual([])
  expect(listAgentRuns(db)).toEqual([])
})

test('a trail that cannot be written ends the run with a word, and takes no answer away', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  await connect([plan, reply({ text: '答案' })])
  db.exec(`CREATE TRIGGER full_disk BEFORE UPDATE ON agent_runs BEGIN SELECT RAISE(ABORT, 'disk full'); END`)
  const answered = openPage()
  answered.start()
  await answered.heard('done')
  db.exec('DROP TABLE agent_steps; DROP TABLE agent_runs')
  const lost = openPage()
  lost.start()
  expect(await lost.heard('error')).toMatchObject({ message: expect.stringContaining('运行记录写不进本机数据库') })
})

test('the service’s failures are told in the user’s words, and long material arrives marked as cut', async () => {
  const { asked } = await connect([(response) => response.writeHead(401).end()])
  const page = openPage()
  page.start({ sourceContext: '甲'.repeat(70_000), context: Array(6).fill({ prompt: '前', answer: '答' }) })
  expect(await page.heard('error')).toMatchObject({ message: expect.stringContaining('服务商拒绝了这把密钥') })
  const prompt = JSON.stringify(asked[0]?.body)
  expect(prompt).toContain('材料没有给全：页面上的材料只读了前一部分')
  expect(prompt.match(/甲/g)).toHaveLength(60_000)
  expect(prompt.match(/用户：前/g)).toHaveLength(4)
})
