import { beforeEach, expect, test, vi } from 'vitest'
import { openTestDatabase } from '../database/testDatabase'
import { createAuditSink, getAgentRun, listAgentRuns } from './auditTrail'
import { attachWorkflowAudit, setWorkflowAuditSink, startWorkflowRun } from './workflowRuns'

const review = { entry: 'review', bot: 'review-bot', title: '买卖合同.docx' } as const

let db = openTestDatabase()
beforeEach(() => {
  db = openTestDatabase()
  attachWorkflowAudit(db)
})

test('a run leaves its title, its steps in order and its end', () => {
  const run = startWorkflowRun({ ...review, title: '𠮷'.repeat(61) })
  expect(listAgentRuns(db)).toMatchObject([{ id: run.runId, status: 'running', title: '𠮷'.repeat(60) }])
  run.step({ kind: 'text', summary: '正在解析条款' })
  run.step({ kind: 'tool_result', summary: '款'.repeat(300) })
  run.finish('done', '2 条意见')
  run.step({ kind: 'text', summary: 'too late' })
  run.finish('error', 'too late')
  const detail = getAgentRun(db, run.runId)
  expect(detail).toMatchObject({ status: 'done', entry: 'review', bot: 'review-bot' })
  expect(detail?.steps.map(({ seq, resultDigest }) => [seq, resultDigest])).toEqual([
    [1, '正在解析条款'],
    [2, '款'.repeat(200)],
  ])
  expect(getAgentRun(db, 'unknown')).toBeNull()
})

test('the newest runs come first, whoever made them', () => {
  const sink = createAuditSink(db)
  for (const [id, startedAt] of [
    ['old', '2026-01-01T00:00:00.000Z'],
    ['new', '2026-03-01T00:00:00.000Z'],
    ['middle', '2026-02-01T00:00:00.000Z'],
  ] as const) {
    sink.startRun({ id, entry: 'assistant', bot: 'assistant', title: id, status: 'running', startedAt })
  }
  expect(listAgentRuns(db, 2).map(({ id }) => id)).toEqual(['new', 'middle'])
})

test('a trail that cannot be written stops no review', () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  db.close()
  const run = startWorkflowRun(review)
  run.step({ kind: 'text', summary: '正在解析条款' })
  run.finish('done')
  expect(log.mock.calls.map(([text]) => text)).toEqual([
    'Workflow audit startRun failed:',
    'Workflow audit recordStep failed:',
    'Workflow audit finishRun failed:',
  ])
  attachWorkflowAudit(db)
  expect(log).toHaveBeenLastCalledWith('Workflow audit unavailable:', expect.anything())
  setWorkflowAuditSink(null)
  log.mockRestore()
  expect(startWorkflowRun(review).runId).toMatch(/^[\da-f-]{36}$/)
})
