import { afterEach, expect, test, vi } from 'vitest'
import { createAuditSink } from '../audit/auditTrail'
import { openTestDatabase } from '../database/testDatabase'
import { getAiCacheEntry, putAiCacheEntry } from './aiCache'
import { clearAiRecords, deleteAiRecord, getAiRecord, listAiRecords, saveAiRecord, updateAiRecord } from './records'

afterEach(() => {
  vi.useRealTimers()
})

test('records of one kind are listed the newest first, also within one millisecond', () => {
  const db = openTestDatabase()
  stopClockAt('2026-01-01T00:00:00.000Z')
  const first = saveAiRecord(db, 'digest', '  ', { text: '初稿' })
  const second = saveAiRecord(db, 'digest', '起诉状.docx', { text: '摘要' })
  saveAiRecord(db, 'qa', '问题', {})

  expect(updateAiRecord(db, first.id, { text: '改稿' })).toBe(true)
  expect(updateAiRecord(db, 'deleted', {})).toBe(false)
  expect(getAiRecord(db, first.id)?.payload).toEqual({ text: '改稿' })
  expect(getAiRecord(db, 'deleted')).toBeNull()

  expect(listAiRecords(db, 'digest')).toEqual([second, { ...first, title: '未命名', payload: { text: '改稿' } }])
  expect(listAiRecords(db, 'digest', 1)).toEqual([second])
})

test('deleting records leaves no cached answer of theirs', () => {
  const db = openTestDatabase()
  saveAiRecord(db, 'qa', '问题', {})
  const { id } = saveAiRecord(db, 'qa', '问题', {})
  const clearAll = () => expect(clearAiRecords(db)).toEqual({ recordCount: 1, runCount: 0 })
  for (const clear of [() => deleteAiRecord(db, id), clearAll]) {
    putAiCacheEntry(db, { fingerprint: 'a', model: 'm', feature: 'qa', response: '答' })
    clear()
    expect(getAiCacheEntry(db, 'a')).toBeNull()
  }
})

test('clearing the history leaves no question in the trail, and a run that goes on is not disturbed', () => {
  const db = openTestDatabase()
  const trail = createAuditSink(db)
  const run = { id: 'run', entry: 'assistant', bot: 'assistant', title: '张三的押金要退吗？' } as const
  trail.startRun({ ...run, status: 'running', startedAt: new Date().toISOString() })
  const step = { runId: 'run', kind: 'text', tool: '', argsHash: '', argsSummary: '', approval: '', at: '' } as const
  trail.recordStep({ ...step, seq: 1, resultDigest: '张三欠租' })
  expect(clearAiRecords(db)).toEqual({ recordCount: 0, runCount: 1 })
  trail.recordStep({ ...step, seq: 2, resultDigest: '张三欠租' })
  trail.finishRun('run', 'done', '张三欠租')
  for (const table of ['agent_runs', 'agent_steps']) expect(db.prepare(`SELECT * FROM ${table}`).all()).toEqual([])
})

test('the cache keeps the 500 newest answers and always the one just stored', () => {
  const db = openTestDatabase()
  const put = (fingerprint: number, response = '答') =>
    putAiCacheEntry(db, { fingerprint: String(fingerprint), model: 'm', feature: 'qa', response })
  stopClockAt('2026-01-01T00:00:00.000Z')
  for (let fingerprint = 1; fingerprint <= 500; fingerprint++) put(fingerprint)
  stopClockAt('2026-01-02T00:00:00.000Z')
  put(1, '新答')
  put(501)
  stopClockAt('2025-01-01T00:00:00.000Z')
  put(502)

  const kept = db.prepare<[], string>('SELECT fingerprint FROM ai_cache').pluck().all()
  expect(kept).toHaveLength(500)
  expect([1, 2, 3, 4, 501, 502].filter((fingerprint) => kept.includes(String(fingerprint)))).toEqual([1, 4, 501, 502])
  expect(getAiCacheEntry(db, '1')).toMatchObject({ model: 'm', response: '新答' })
})

function stopClockAt(time: string) {
  vi.useFakeTimers({ now: new Date(time) })
}
