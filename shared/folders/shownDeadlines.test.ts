/*
 * Checks how five places are shared between overdue and waiting deadlines, with only `daysLeft`
 * filled in.
 */
import { expect, test } from 'vitest'
import { pickShownDeadlines } from './shownDeadlines'

// The overdue get the larger of two and the places that the waiting leave. With three waiting that
// is 2, so -9 and -2 stay; with one waiting it is 4, so only -90 drops out. The latest overdue
// ones are kept, and the order by date remains.
test.each([
  { why: 'forgotten ones leave room for today', daysLeft: [-90, -60, -30, -9, -2, 0, 3, 8], shown: [-9, -2, 0, 3, 8] },
  { why: 'nothing else waits', daysLeft: [-90, -60, -30, -9, -2, -1], shown: [-60, -30, -9, -2, -1] },
  { why: 'little else waits', daysLeft: [-90, -60, -30, -9, -2, 1], shown: [-60, -30, -9, -2, 1] },
  { why: 'none is overdue', daysLeft: [0, 1, 2, 3, 4, 5], shown: [0, 1, 2, 3, 4] },
])('$why', ({ daysLeft, shown }) => {
  const deadlines = daysLeft.map((days) => ({ daysLeft: days }))
  expect(pickShownDeadlines(deadlines, 5).map((deadline) => deadline.daysLeft)).toEqual(shown)
})
