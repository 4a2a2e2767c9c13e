import { expect, test } from 'vitest'
import { isValidIsoDate } from './dates'

test('only real days pass as dates', () => {
  const values = [
    '2024-02-29',
    '2026-02-29',
    '2026-02-30',
    '2026-13-01',
    '2026-00-10',
    '2026-01-00',
    '2026-2-3',
    ' 2026-02-03',
    20260203,
    null,
  ]
  expect(values.filter(isValidIsoDate)).toEqual(['2024-02-29'])
})
