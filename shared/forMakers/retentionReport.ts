// The makers' figures of return and activity, from the usage events that were sent. Days are calendar days of the users,
// and only complete ones count. No part of the program asks for it.

import { DAILY_RETENTION_DAYS, isCoreAction, RETENTION_COHORT } from '../statistics/metrics'

const HOUR_MS = 3_600_000
const DAY_MS = 24 * HOUR_MS
const ACTIVATION_MS = 7 * DAY_MS

export type CollectedEvent = {
  anon_id: string
  /** Absent means "production", which alone counts. */
  environment?: string
  /** With a time zone. */
  at: string
  event: string
}

export type RetentionReport = {
  lastCompleteDate: string
  installations: number
  /** Installations with a core action in the last 1, 7 and 30 complete days. */
  active1: number
  active7: number
  active30: number
  activation: { eligible: number; activated: number; rate: number | null }
  /** Identifiers whose first start was never seen. */
  orphanIds: number
  retention: { day: number; eligible: number; returned: number; rate: number | null }[]
}

/** Days since 1970 by the users' calendar. Throws for a time without a zone. */
export function calendarDay(iso: string): number {
  const time = /(?:Z|[+-]\d{2}:\d{2})$/.test(iso) ? Date.parse(iso) : Number.NaN
  if (!Number.isFinite(time)) throw new Error(`无效统计时间：${iso}`)
  return Math.floor((time + RETENTION_COHORT.utcOffsetHours * HOUR_MS) / DAY_MS)
}

export function retentionReport(
  rows: readonly CollectedEvent[],
  cutoff: string,
  excluded: ReadonlySet<string> = new Set(),
): RetentionReport {
  const lastDay = calendarDay(cutoff) - 1
  const cutoffTime = Date.parse(cutoff)
  const kept = rows.filter(({ anon_id, environment = 'production', at }) => {
    return !excluded.has(anon_id) && environment === 'production' && Date.parse(at) <= cutoffTime
  })
  const installations = [...collectInstallations(kept).values()]
  const cohort = installations.flatMap(({ launch, ...core }) => {
    return launch && launch.day <= lastDay ? { ...core, launch } : []
  })
  const countActive = (days: number) => {
    const isRecent = (day: number) => day > lastDay - days && day <= lastDay
    return installations.filter(({ coreDays }) => [...coreDays].some(isRecent)).length
  }
  const eligible = cohort.filter(({ launch }) => launch.time + ACTIVATION_MS <= cutoffTime)
  const activated = eligible.filter(({ launch, coreTimes }) => {
    return coreTimes.some((time) => time >= launch.time && time <= launch.time + ACTIVATION_MS)
  })
  return {
    lastCompleteDate: new Date(lastDay * DAY_MS).toISOString().slice(0, 10),
    installations: cohort.length,
    active1: countActive(1),
    active7: countActive(7),
    active30: countActive(30),
    activation: {
      eligible: eligible.length,
      activated: activated.length,
      rate: rate(activated.length, eligible.length),
    },
    orphanIds: installations.filter(({ launch }) => !launch).length,
    retention: DAILY_RETENTION_DAYS.map((day) => {
      const old = cohort.filter(({ launch }) => launch.day + day <= lastDay)
      const returned = old.filter(({ launch, coreDays }) => coreDays.has(launch.day + day))
      return { day, eligible: old.length, returned: returned.length, rate: rate(returned.length, old.length) }
    }),
  }
}

type Moment = { time: number; day: number }
type Installation = { launch?: Moment; coreDays: Set<number>; coreTimes: number[] }

function collectInstallations(rows: readonly CollectedEvent[]): Map<string, Installation> {
  const installations = new Map<string, Installation>()
  for (const { anon_id, at, event } of rows) {
    const moment = { time: Date.parse(at), day: calendarDay(at) }
    const installation = installations.get(anon_id) ?? { coreDays: new Set(), coreTimes: [] }
    installations.set(anon_id, installation)
    if (event === 'app_launch' && !(installation.launch && installation.launch.time <= moment.time)) {
      installation.launch = moment
    }
    if (isCoreAction(event)) {
      installation.coreDays.add(moment.day)
      installation.coreTimes.push(moment.time)
    }
  }
  return installations
}

function rate(part: number, whole: number): number | null {
  return whole === 0 ? null : part / whole
}
