import { expect, test } from 'vitest'
import { countCurrentLaws, describeShelvedCoverage, splitCurrentByStatus } from './lawStatus'

const laws = [
  { status: 'effective', articleCount: 10 },
  { status: 'pending' },
  { status: '', articleCount: 3 },
  { status: 'amended', articleCount: 100 },
  { status: 'repealed', articleCount: 100 },
]

test('only repealed and amended laws are no longer current', () => {
  expect(countCurrentLaws(laws)).toEqual({ lawCount: 3, articleCount: 13, total: 5, archivedCount: 2 })
  expect(splitCurrentByStatus(laws)).toEqual({ effective: [laws[0]], pending: [laws[1]], other: [laws[2]] })
})

const coverages: [number, number, string, boolean][] = [
  [0, 10, '未上架', false],
  [-1, 10, '未上架', false],
  [0, 0, '未上架', false],
  [5, 10, '已上架 5/10', false],
  [12, 10, '已上架', true],
  [3, 0, '已上架', true],
]

test.each(coverages)('%i of %i laws on the desk reads %s', (shelved, total, text, isComplete) => {
  expect(describeShelvedCoverage(shelved, total)).toEqual({ text, isComplete })
})
