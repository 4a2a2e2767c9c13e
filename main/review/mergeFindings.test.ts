import { expect, test } from 'vitest'
import type { ReviewSeverity } from '../../shared/review/report'
import { mergeFindings } from './mergeFindings'

type Row = [clauseIndex: number | null, severity: ReviewSeverity, title: string]

const cases: [why: string, found: Row[], left: Row[]][] = [
  [
    'the graver of two stays',
    [
      [3, 'medium', '价款支付约定不明'],
      [3, 'high', '价款支付约定不明确'],
    ],
    [[3, 'high', '价款支付约定不明确']],
  ],
  [
    'of two alike the longer stays, whatever marks and particles they have',
    [
      [3, 'medium', '价款、支付约定不明。'],
      [3, 'medium', '价款支付约定不明确'],
      [3, 'medium', '价款的支付约定不明'],
    ],
    [[3, 'medium', '价款支付约定不明确']],
  ],
  [
    'short titles and other clauses are other matters',
    [
      [2, 'low', '违约金'],
      [2, 'low', '违约金'],
      [2, 'low', '违约金过高'],
      [4, 'low', '违约金过高'],
    ],
    [
      [2, 'low', '违约金'],
      [2, 'low', '违约金'],
      [2, 'low', '违约金过高'],
      [4, 'low', '违约金过高'],
    ],
  ],
  [
    'the gravest come first, and what is missing before the clauses',
    [
      [1, 'low', '表述不清晰'],
      [5, 'high', '责任不对等'],
      [null, 'high', '缺少争议解决条款'],
      [null, 'high', '缺少争议解决条款的约定'],
    ],
    [
      [null, 'high', '缺少争议解决条款的约定'],
      [5, 'high', '责任不对等'],
      [1, 'low', '表述不清晰'],
    ],
  ],
]

test.each(cases)('%s', (_why, found, left) => {
  const findings = found.map(([clauseIndex, severity, title]) => ({ clauseIndex, severity, title }))
  const merged = mergeFindings(findings).map(({ clauseIndex, severity, title }): Row => [clauseIndex, severity, title])
  expect(merged).toEqual(left)
})
