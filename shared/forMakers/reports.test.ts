// The figures that people outside the program decide by.

import { expect, test } from 'vitest'
import { chiSquareUpperTail, normalQuantile, planEvidence, sampleSizePerArm, srmCheck } from './evidence'
import { type CollectedEvent, retentionReport } from './retentionReport'

// Pins the numbers of the statistics and of the retention report to known results, from sample
// sizes and distributions to the alarm on uneven variants and the count of returning users. Each
// test calls the functions with small fixed input, so a changed figure means that a formula or a
// rule of counting has changed.
test('an experiment is planned by the users whom it needs', () => {
  expect([sampleSizePerArm(0.2, 0.05), sampleSizePerArm(0.3, 0.05), sampleSizePerArm(0.3, 0.15)]).toEqual([
    1094, 1377, 163,
  ])
  expect(planEvidence({ baseline: 0.2, mde: 0.05, weeklyExposure: 120 })).toMatchObject({
    method: 'funnel_interview',
    total: 2188,
    weeks: 19,
  })
  // Twice 163 users are 326, which at 120 a week take 2.7 weeks, rounded up to 3.
  expect(planEvidence({ baseline: 0.3, mde: 0.15, weeklyExposure: 120 })).toMatchObject({ method: 'ab', weeks: 3 })
  // 0.9 and 0.1 add up to 1, which is already out of range.
  expect(() => planEvidence({ baseline: 0.9, mde: 0.1, weeklyExposure: 120 })).toThrow('样本量算不了')
})

test('the distributions agree with the printed tables', () => {
  // 0.975 and 0.8 are reckoned by the centre's formula, 0.001 by the tail's.
  expect(normalQuantile(0.975)).toBeCloseTo(1.959964, 6)
  expect(normalQuantile(0.8)).toBeCloseTo(0.841621, 6)
  expect(normalQuantile(0.001)).toBeCloseTo(-3.090232, 6)
  expect(chiSquareUpperTail(3.841459, 1)).toBeCloseTo(0.05, 6)
  expect(chiSquareUpperTail(5.991465, 2)).toBeCloseTo(0.05, 6)
  expect(chiSquareUpperTail(7.814728, 3)).toBeCloseTo(0.05, 6)
})

test('users who spread unevenly over the variants raise the alarm, a few of them do not', () => {
  expect(srmCheck([500, 500])).toMatchObject({ chiSquare: 0, pValue: 1, isMismatch: false })
  expect(srmCheck([600, 400])).toMatchObject({ chiSquare: 40, isMismatch: true })
  // Ninety users are below the minimum of 100. The p-value, about 0.0016, wouldn't reach the alarm
  // either.
  expect(srmCheck([60, 30])).toMatchObject({ chiSquare: 10, isMismatch: false })
})

test('only real work on complete days counts as a return', () => {
  // Takes the time to the minute and adds seconds and the offset +08:00; `more` comes last and may
  // override.
  const row = (anon_id: string, event: string, at: string, more = {}): CollectedEvent => {
    return { anon_id, event, at: `${at}:00+08:00`, ...more }
  }
  const rows = [
    row('faithful', 'app_launch', '2026-11-01T10:00'),
    row('faithful', 'note_create', '2026-11-02T09:00'),
    row('faithful', 'law_read', '2026-11-09T23:59'),
    row('idle', 'app_launch', '2026-11-01T10:00'),
    row('idle', 'app_launch', '2026-11-02T10:00'),
    row('late', 'app_launch', '2026-11-01T10:00'),
    row('late', 'law_read', '2026-11-03T10:00'),
    row('new', 'app_launch', '2026-11-10T00:30'),
    row('orphan', 'law_read', '2026-11-09T10:00'),
    row('maker', 'app_launch', '2026-11-01T10:00', { environment: 'internal' }),
    row('tester', 'app_launch', '2026-11-01T10:00'),
  ]
  // At 01:00 on the 10th the 9th is the last complete day by +08:00, though in UTC it is still the
  // 9th. So `new` isn't an installation yet, while `maker` and `tester` are left out. `orphan` has
  // work but no launch. `faithful` alone returns on day 1: `idle` only launches, and `late` works
  // on day 2. Day 30 hasn't come for anyone, so its rate is null, not 0.
  expect(retentionReport(rows, '2026-11-10T01:00:00+08:00', new Set(['tester']))).toEqual({
    lastCompleteDate: '2026-11-09',
    installations: 3,
    active1: 2,
    active7: 3,
    active30: 3,
    activation: { eligible: 3, activated: 2, rate: 2 / 3 },
    orphanIds: 1,
    retention: [
      { day: 1, eligible: 3, returned: 1, rate: 1 / 3 },
      { day: 7, eligible: 3, returned: 0, rate: 0 },
      { day: 30, eligible: 0, returned: 0, rate: null },
    ],
  })
  // JavaScript reads a time without an offset as local, so the day would depend on the machine;
  // the report must refuse it and name it.
  expect(() =>
    retentionReport([{ ...row('a', 'law_read', ''), at: '2026-11-09T10:00:00' }], '2026-11-10T00:00Z'),
  ).toThrow('无效统计时间：2026-11-09T10:00:00')
})
