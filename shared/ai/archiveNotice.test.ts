import { expect, test } from 'vitest'
import { formatArchiveMoment } from './archiveNotice'

test('the moment is told by the local clock, and a damaged one is not guessed', () => {
  expect(formatArchiveMoment(new Date(2026, 2, 7, 14, 5).toISOString())).toBe('3 月 7 日 14:05')
  expect(formatArchiveMoment('')).toBe('此前')
})
