import { expect, test, vi } from 'vitest'
import { saveEarlierResults } from './earlierResults'
import { moveEarlierTexts } from './earlierTexts'
import { stubBridge } from './testBridge'

test('what an earlier version finished behind the lock gets its record once', async () => {
  const saveAiRecord = vi.fn().mockResolvedValue({})
  const updateAiRecord = vi.fn().mockResolvedValue(true)
  stubBridge({ saveAiRecord, updateAiRecord })
  const answer = { question: '押金要退吗？', answer: '要。' }
  const report = { fileName: '租赁合同.docx', findings: [] }
  const kept = {
    'law-answer-1': answer,
    'review-1': { report, key: '1' },
    'review-2': { report, key: '2', recordId: 'r' },
  }
  for (const [key, value] of Object.entries(kept)) {
    localStorage.setItem(`kestrane-unsaved-${key}`, JSON.stringify(value))
  }
  moveEarlierTexts()
  saveEarlierResults()
  await vi.waitFor(async () => expect(await kestrane.listTypedPlaces('')).toEqual([]))
  saveEarlierResults()
  expect(saveAiRecord.mock.calls).toEqual([
    ['qa', '押金要退吗？', answer],
    ['review', '租赁合同.docx', report],
  ])
  expect(updateAiRecord.mock.calls).toEqual([['r', report]])
})
