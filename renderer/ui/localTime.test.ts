import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { formatLocalDate, formatLocalTime } from './localTime'

beforeAll(() => vi.stubEnv('TZ', 'Asia/Shanghai'))
afterAll(() => vi.unstubAllEnvs())

test('a time early in the morning belongs to the day on the wall calendar, not to that of UTC', () => {
  expect(formatLocalTime('2026-03-04T23:05:00.000Z')).toBe('2026-03-05 07:05')
  expect(formatLocalDate('2026-03-04T23:05:00.000Z')).toBe('2026-03-05')
  expect(formatLocalTime('')).toBe('')
})
