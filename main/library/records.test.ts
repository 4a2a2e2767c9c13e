import { afterEach, expect, test, vi } from 'vitest'
import { openTestDatabase } from '../database/testDatabase'
import {
  clearAiRecords,
  createChecklistItem,
  getAiCacheEntry,
  getAiRecord,
  listAiRecords,
  listCustomChecklistItems,
  listDraftTemplates,
  putAiCacheEntry,
  saveAiRecord,
  saveDraftTemplate,
  updateAiRecord,
} from './records'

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

test('clearing the records leaves no cached answer that could be replayed', () => {
  const db = openTestDatabase()
  saveAiRecord(db, 'qa', '问题', {})
  putAiCacheEntry(db, { fingerprint: 'a', model: 'm', feature: 'qa', response: '答' })

  expect(clearAiRecords(db)).toBe(1)
  expect(getAiCacheEntry(db, 'a')).toBeNull()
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

test('a template that cannot be read drops out of the list', () => {
  const db = openTestDatabase()
  const broken = saveDraftTemplate(db, { name: '起诉状', baseType: 'complaint', template: {} })
  const saved = saveDraftTemplate(db, { name: ' ', baseType: 'complaint', template: { sections: ['事实'] } })
  db.prepare("UPDATE draft_templates SET template_json = '{' WHERE id = ?").run(broken.id)

  expect(listDraftTemplates(db)).toEqual([{ ...saved, name: '未命名模板' }])
})

test('checklist items of a contract type come back in the order in which they were added', () => {
  const db = openTestDatabase()
  const deposit = createChecklistItem(db, 'lease', ' 押金 ', ' 退还期限 ')
  const repairs = createChecklistItem(db, 'lease', '维修', '')
  createChecklistItem(db, 'sale', '交付', '')

  expect(deposit).toMatchObject({ id: expect.stringMatching(/^custom-/), title: '押金', description: '退还期限' })
  expect(listCustomChecklistItems(db, 'lease')).toEqual([deposit, repairs])
})

function stopClockAt(time: string) {
  vi.useFakeTimers({ now: new Date(time) })
}
