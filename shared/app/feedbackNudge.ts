// When the sidebar invites the user to send feedback: never a newcomer, and not again for weeks after an answer.

import { asRecord } from '../base/asRecord'
import { localDateString } from '../base/dates'
import { parseJson } from '../base/parseJson'

export type NudgeState = {
  firstUseDate: string
  /** Distinct local days on which the program was used. */
  useDayCount: number
  lastUseDate: string
  /** The row stays hidden until then; null when nothing silences it. */
  snoozeUntilMs: number | null
}

export const NUDGE_DISMISS_SNOOZE_DAYS = 21
export const NUDGE_OPENED_SNOOZE_DAYS = 90

const NUDGE_MIN_USE_DAYS = 4
const NUDGE_MIN_AGE_DAYS = 7
const DAY_MS = 86_400_000

/** A text that can't be read starts the count anew. */
export function parseNudgeState(raw: string | null, nowMs: number): NudgeState {
  const { firstUseDate, useDayCount, lastUseDate, snoozeUntilMs } = asRecord(parseJson(raw ?? ''))
  if (typeof firstUseDate !== 'string' || typeof useDayCount !== 'number' || typeof lastUseDate !== 'string') {
    return initialNudgeState(nowMs)
  }
  const snooze = typeof snoozeUntilMs === 'number' ? snoozeUntilMs : null
  return { firstUseDate, useDayCount, lastUseDate, snoozeUntilMs: snooze }
}

export function initialNudgeState(nowMs: number): NudgeState {
  const today = localDateString(nowMs)
  return { firstUseDate: today, useDayCount: 1, lastUseDate: today, snoozeUntilMs: null }
}

export function recordNudgeUse(state: NudgeState, nowMs: number): NudgeState {
  const today = localDateString(nowMs)
  if (state.lastUseDate === today) return state
  return { ...state, useDayCount: state.useDayCount + 1, lastUseDate: today }
}

export function shouldShowNudge(state: NudgeState, nowMs: number): boolean {
  if (state.snoozeUntilMs !== null && nowMs < state.snoozeUntilMs) return false
  if (state.useDayCount < NUDGE_MIN_USE_DAYS) return false
  // Without a time zone a date and time is read as local time, a date alone as UTC.
  const firstMidnight = Date.parse(`${state.firstUseDate}T00:00:00`)
  return nowMs - firstMidnight >= NUDGE_MIN_AGE_DAYS * DAY_MS
}

export function snoozeNudge(state: NudgeState, nowMs: number, days: number): NudgeState {
  return { ...state, snoozeUntilMs: nowMs + days * DAY_MS }
}
