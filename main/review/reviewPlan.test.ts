import { expect, test } from 'vitest'
import type { ContractClause } from '../../shared/review/contract'
import { getChecklist, getPlaybookLabel } from './checklists'
import { batchClauses, bucketChecklist, planReviewSections, runWithConcurrency, sectionNarration } from './reviewPlan'

const makeClauses = (...lengths: number[]): ContractClause[] =>
  lengths.map((length, index) => ({ index, heading: '', text: '字'.repeat(length) }))

test('clauses go together as long as they fit, and a long one goes alone', () => {
  const sizes = batchClauses(makeClauses(5000, 5000, 5000, 20_000, 1), 12_000).map((batch) => batch.length)
  expect(sizes).toEqual([2, 1, 1, 1])
  expect(batchClauses([], 12_000)).toEqual([])
})

const plans: [type: string, batches: number, buckets: number, sections: number][] = [
  ['generic', 1, 3, 3],
  ['generic', 2, 2, 4],
  ['generic', 3, 2, 6],
  ['generic', 5, 1, 5],
  ['sales', 1, 4, 4],
  ['lease', 2, 2, 4],
  ['labor', 1, 4, 4],
  ['labor', 3, 2, 6],
]

test.each(plans)('%s in %i batches: %i buckets, %i sections', (type, batchCount, buckets, count) => {
  const checklist = getChecklist(type)
  const batches = Array.from({ length: batchCount }, () => makeClauses(1))
  const sections = planReviewSections({ batches, checklist })
  expect([sections[0]?.bucketCount, sections.length]).toEqual([buckets, count])
  const asked = sections.filter(({ batchIndex }) => batchIndex === 0).flatMap((section) => section.checklist)
  expect(asked).toHaveLength(checklist.length)
  expect(new Set(asked)).toEqual(new Set(checklist))
  expect(sections.map(({ bucketIndex, batchIndex }) => bucketIndex * batchCount + batchIndex)).toEqual([
    ...sections.keys(),
  ])
})

test('few points make one section, which is named by its first', () => {
  const checklist = getChecklist('generic').slice(2, 5)
  const [section, ...others] = planReviewSections({ batches: [makeClauses(1)], checklist })
  expect([section && sectionNarration(section), others]).toEqual(['正在核对价款与支付等 3 项…', []])
  const [first] = planReviewSections({ batches: [[], []], checklist: checklist.slice(0, 1) })
  expect(first && sectionNarration(first)).toBe('正在核对价款与支付（第 1/2 段条款）…')
  expect(planReviewSections({ batches: [makeClauses(1)], checklist: [] })).toEqual([])
})

test("the user's own points and the clauses missed most stand where the model may tell that they are missing", () => {
  const own = { id: 'custom-1', title: '结算账期', description: '', isCustom: true }
  const first = (type: string) => bucketChecklist([...getChecklist(type), own], 4)[0]?.map(({ title }) => title)
  expect(first('sales')).toEqual(['交付与风险转移', '检验与异议期', '质量保证与售后', '解除与终止', '结算账期'])
  expect(first('generic')).toEqual(['解除与终止', '通知与送达', '结算账期'])
})

test('an unknown type of contract is reviewed like any contract', () => {
  expect([getPlaybookLabel('loan'), getChecklist('loan').length]).toEqual(['通用合同', 10])
})

test('tasks run in their order, so many at a time, and a failure stops no other', async () => {
  let running = 0
  let most = 0
  const results = await runWithConcurrency([30, 1, 1, 20, 1, 1], 4, async (delayMs, index) => {
    running += 1
    most = Math.max(most, running)
    await new Promise((resolve) => setTimeout(resolve, delayMs))
    running -= 1
    if (index === 1) throw new Error('offline')
    return index
  })
  expect(most).toBe(4)
  expect(results.map((result) => (result.status === 'ok' ? result.value : result.status))).toEqual([
    0,
    'failed',
    2,
    3,
    4,
    5,
  ])
  expect(await runWithConcurrency([], 4, async () => 1)).toEqual([])
})
