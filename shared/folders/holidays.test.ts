import { expect, test, vi } from 'vitest'
import { hasVerifiedCalendar, isRestDay, isSurelyOff, solarHolidayLabel, verifiedYears } from './holidays'

vi.mock('./holidayArrangements', () => ({
  HOLIDAY_ARRANGEMENTS: [
    { year: 2028, verified: true, holidays: [], workdays: [] },
    { year: 2026, verified: true, holidays: ['2026-02-17', '2026-02-14'], workdays: ['2026-02-28', '2026-02-14'] },
    { year: 2027, verified: false, holidays: ['2027-02-08'], workdays: ['2027-02-20'] },
  ],
}))

const days = [
  { date: '2026-02-17', isRest: true, why: 'a Tuesday that the notice gives off' },
  { date: '2026-02-28', isRest: false, why: 'a Saturday on which the notice orders work' },
  { date: '2026-02-14', isRest: true, why: 'a day off wins over an order to work' },
  { date: '2027-02-08', isRest: false, why: 'a notice that nobody has compared counts for nothing' },
  { date: '2027-02-20', isRest: true, why: 'nor do its working days' },
  { date: '2025-10-01', isRest: true, why: 'a fixed holiday, in any year' },
  { date: '2025-11-23', isRest: true, why: 'a Sunday' },
  { date: '2025-11-24', isRest: false, why: 'a Monday' },
]

for (const { date, isRest, why } of days) {
  test(`${date} is a ${isRest ? 'rest' : 'working'} day: ${why}`, () => {
    expect(isRestDay(date)).toBe(isRest)
  })
}

test('only compared years are verified', () => {
  expect(verifiedYears()).toEqual([2026, 2028])
  expect([2026, 2027].map(hasVerifiedCalendar)).toEqual([true, false])
})

test('only the fixed holidays have a name', () => {
  expect(['2026-05-02', '2026-10-04', '2026-02-17'].map(solarHolidayLabel)).toEqual(['劳动节', undefined, undefined])
})

test.each([
  { date: '2026-02-28', isOff: false, why: 'a Saturday on which the notice orders work' },
  {
    date: '2027-02-13',
    isOff: false,
    why: 'a Saturday a week after the Spring Festival, in a year without a notice',
  },
  { date: '2027-02-06', isOff: true, why: 'the Spring Festival itself, though a Saturday' },
  { date: '2027-06-12', isOff: false, why: 'a Saturday beside a short holiday' },
  { date: '2027-07-17', isOff: true, why: 'a Saturday far from any holiday' },
  { date: '2027-10-05', isOff: false, why: 'a Tuesday that only the notice gives off' },
])('whether $date is off for sure: $why', ({ date, isOff }) => {
  expect(isSurelyOff(date)).toBe(isOff)
})
