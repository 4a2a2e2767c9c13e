/*
 * Fixes the wording and the selection of dated events for given days. Where days off matter,
 * daysLeft is computed from two written-out dates; where only order or counts matter, it is given
 * directly with a date that has no day off near. Texts are compared in full, so a changed label
 * fails here too.
 */
import { expect, test } from 'vitest'
import { daysUntil } from './deadlines'
import { describeRest, dueLabel, pickUrgent, restDayNote, warnOfOverdue } from './dueState'
import type { FolderEvent } from './folders'

const deadline = (date: string, today: string) =>
  ({ kind: 'deadline', date, daysLeft: daysUntil(date, today) }) as const

test.each([
  { today: '2026-12-25', says: '还有 1 天', why: 'the eve' },
  { today: '2026-12-26', says: '今天届满', why: 'a Saturday' },
  { today: '2026-12-27', says: '可能顺延至 2026-12-28', why: 'the Sunday after it' },
  { today: '2026-12-28', says: '可能顺延至今天', why: 'the true last day' },
  { today: '2026-12-29', says: '已过期 1 天', why: 'now it is over' },
])('a deadline of Saturday says $says on $today: $why', ({ today, says }) => {
  expect(dueLabel(deadline('2026-12-26', today))).toBe(says)
})

test('a deadline in a long holiday runs until after it, on a day that only the notice of the year tells', () => {
  // The deadline 2027-02-05 runs on to a usual last day of 2027-02-15. On 2027-02-16 daysLeft is
  // -11, of which 10 are days of the holiday, so it is overdue by 1 day and not by 11.
  const labels = ['2027-02-08', '2027-02-09', '2027-02-15', '2027-02-16'].map((today) =>
    dueLabel(deadline('2027-02-05', today)),
  )
  expect(labels).toEqual(['可能顺延至 2027-02-09', '可能顺延至今天', '可能还在顺延', '已过期 1 天'])
  const notes = ['2027-02-05', '2027-05-04', '2027-05-06'].map((date) => restDayNote({ kind: 'deadline', date }))
  expect(notes).toEqual([expect.stringContaining('最早 2027-02-09'), expect.stringContaining('往年放假'), ''])
})

test('a day that the parties have named is over when it is over', () => {
  const offer = { ...deadline('2026-12-26', '2026-12-27'), isNamedDay: true }
  expect([dueLabel(offer), restDayNote(offer)]).toEqual(['已过期 1 天', ''])
})

test('a hearing is held, never overdue', () => {
  const hearing = (daysLeft: number) => dueLabel({ kind: 'anchor', date: '2026-12-24', daysLeft })
  expect([hearing(2), hearing(0), hearing(-1)]).toEqual(['还有 2 天', '今天开庭', '已开庭'])
})

// With five places and one event today, four are left. Two are kept for the overdue and two go to
// 3 and 8, so 9 drops out. Where only one event is ahead, the overdue fill the places it leaves,
// the latest first.
test.each([
  {
    daysLeft: [-90, -60, -30, -9, 0, 3, 8, 9],
    shown: [0, 3, 8, -9, -30],
    why: 'today first, and forgotten ones have two places',
  },
  { daysLeft: [-90, 0, 0, 0, 0, 0, 0, 1], shown: [0, 0, 0, 0, 0, 0], why: 'none of today is left out' },
  { daysLeft: [-90, -60, -30, -9, 1], shown: [1, -9, -30, -60, -90], why: 'little waits' },
  { daysLeft: [1, 2, 3, 4, 5, 6], shown: [1, 2, 3, 4, 5], why: 'none is overdue' },
])('$why', ({ daysLeft, shown }) => {
  // No rest day is near: 2027-03-17 is a Wednesday.
  const events = daysLeft.map((days) => ({ kind: 'deadline' as const, date: '2027-03-17', daysLeft: days }))
  expect(pickUrgent(events, 5).map((event) => event.daysLeft)).toEqual(shown)
})

test('of deadlines just computed those that are over are told, unless they are done', () => {
  // The cast stands in for a whole event: only kind, date, daysLeft and status are set, which is
  // enough for the warning to be worked out.
  const computed = (date: string, status = 'open') => ({ ...deadline(date, '2026-12-24'), status }) as FolderEvent
  const [over, ahead] = [computed('2026-11-30'), computed('2027-04-01')]
  expect(warnOfOverdue([over, ahead])).toBe('算出的 2 条期限里有 1 条已经过去，请核对日期')
  expect(warnOfOverdue([over])).toBe('算出的期限已经过去，请核对日期')
  expect(warnOfOverdue([computed('2026-11-30', 'done'), ahead])).toBe('')
})

test('what is left out is counted, the overdue by themselves', () => {
  const events = [-9, -8, 1, 2].map((days) => ({ kind: 'deadline' as const, date: '2027-03-17', daysLeft: days }))
  // Shown are -8 and 1, so -9 and 2 remain, and one of these two is overdue.
  expect(describeRest(events, events.slice(1, 3))).toBe('另有 2 条，其中 1 条已过期')
  expect(describeRest(events, events.slice(2))).toBe('另有 2 条，都已过期')
  expect(describeRest(events, events)).toBe('')
})
