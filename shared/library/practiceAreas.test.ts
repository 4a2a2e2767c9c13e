import { expect, test } from 'vitest'
import { PRACTICE_AREAS, recommendCurrentForArea, recommendForArea } from './practiceAreas'

const catalog = [
  { lawId: 'old', title: '中华人民共和国劳动法', status: 'repealed' },
  { lawId: 'wages', title: '工资支付暂行规定', status: 'effective' },
  { lawId: 'injury', title: '工伤保险条例（2003）', status: 'amended' },
  { lawId: 'labor', title: '中华人民共和国劳动法', status: 'effective' },
  { lawId: 'patent', title: '中华人民共和国专利法', status: 'effective' },
]

test('an area names its core laws first, each once, in the text that is in force', () => {
  const labor = PRACTICE_AREAS.find(({ id }) => id === 'labor')
  if (!labor) throw new Error('The area is missing')
  expect(recommendForArea(labor, catalog).map(({ lawId }) => lawId)).toEqual(['labor', 'old', 'wages', 'injury'])
  expect(recommendCurrentForArea(labor, catalog).map(({ lawId }) => lawId)).toEqual(['labor', 'wages'])
  expect(recommendForArea(labor, [])).toEqual([])
})
