import { expect, test } from 'vitest'
import { initialNudgeState, parseNudgeState, recordNudgeUse, shouldShowNudge, snoozeNudge } from './feedbackNudge'

const at = (date: string, time = '12:00') => Date.parse(`${date}T${time}:00`)

test('the row shows after four days of use, not before a week has passed', () => {
  let state = initialNudgeState(at('2026-11-02'))
  for (const date of ['2026-11-02', '2026-11-03', '2026-11-04', '2026-11-05']) state = recordNudgeUse(state, at(date))
  expect(state.useDayCount).toBe(4)
  expect(shouldShowNudge(state, at('2026-11-08', '23:59'))).toBe(false)
  expect(shouldShowNudge(state, at('2026-11-09', '00:00'))).toBe(true)
})

test('two days of use lie on the two sides of local midnight', () => {
  const evening = initialNudgeState(at('2026-11-02', '23:30'))
  expect(recordNudgeUse(evening, at('2026-11-03', '00:30')).useDayCount).toBe(2)
})

test('an answer silences the row for so many days', () => {
  const ripe = { firstUseDate: '2026-10-01', useDayCount: 9, lastUseDate: '2026-11-10', snoozeUntilMs: null }
  const snoozed = snoozeNudge(ripe, at('2026-11-10'), 21)
  expect(shouldShowNudge(snoozed, at('2026-12-01', '11:59'))).toBe(false)
  expect(shouldShowNudge(snoozed, at('2026-12-01', '12:00'))).toBe(true)
})

test('a stored text that cannot be read starts anew, and a damaged snooze silences nothing', () => {
  const now = at('2026-11-10')
  for (const raw of [null, '', 'no json', 'null', '{"firstUseDate":"2026-01-01","useDayCount":"5"}']) {
    expect(parseNudgeState(raw, now)).toEqual(initialNudgeState(now))
  }
  const stored = { firstUseDate: '2026-01-01', useDayCount: 5, lastUseDate: '2026-11-01', snoozeUntilMs: 'soon' }
  expect(parseNudgeState(JSON.stringify(stored), now)).toEqual({ ...stored, snoozeUntilMs: null })
})
