// Runs the background routines: at start, every quarter of an hour, and when a watched directory has gained files. All that
// they do is show a notification. Each pass asks for the database anew, so a restored one is followed too.

import type { Database } from 'better-sqlite3'
import { agentWeekRange } from '../../shared/agent/week'
import { describeRest, dueLabel, pickUrgent } from '../../shared/folders/dueState'
import type { UpcomingEvent } from '../../shared/folders/folders'
import { showNotification } from '../base/notify'
import { whenSomebodyIsThere } from '../base/presence'
import { countNewFiles, newFilesKey } from '../folders/directories'
import { upcomingDeadlines } from '../folders/dueDates'
import { type RoutineHandlers, type RoutineOutcome, seedRoutines, tickRoutines } from './routines'

const TICK_INTERVAL_MS = 15 * 60 * 1000
const MAX_DOCKET_LINES = 5

const NOTHING_TO_SAY: RoutineOutcome = { notification: '', handBack: false }

type RoutineHostOptions = {
  database(): Database
  /** While the program is locked, a notification names neither case nor client. */
  isLocked(): boolean
  /** Shows a page when the user clicks on a notification. */
  openPage(route: string): void
}

let timer: NodeJS.Timeout | undefined
let wake: (() => void) | undefined

export function startRoutineHost(options: RoutineHostOptions): void {
  stopRoutineHost()
  wake = () => runPass(options)
  timer = setInterval(wakeRoutineHost, TICK_INTERVAL_MS).unref()
  wakeRoutineHost()
}

export function stopRoutineHost(): void {
  clearInterval(timer)
  wake = undefined
}

/** Runs a pass as soon as somebody can see what it says, unless the host is stopped. */
export function wakeRoutineHost(): void {
  whenSomebodyIsThere(runWake)
}

function runWake(): void {
  wake?.()
}

/** It waits for nothing, so that no two passes overlap. */
function runPass({ database, isLocked, openPage }: RoutineHostOptions): void {
  try {
    const db = database()
    // A restored older backup may have none.
    seedRoutines(db)
    tickRoutines({
      database: db,
      handlers: buildWeeklyHandlers(db, isLocked()),
      notify: (title, body) => showNotification({ title, body }, () => openPage('/')),
    })
  } catch (error) {
    console.error('routine tick failed:', error)
  }
}

export function buildWeeklyHandlers(db: Database, isLocked = false, now = new Date()): RoutineHandlers {
  return {
    weeklyDocket: () => describeWeek(db, isLocked, now),
    watchNewFiles: () => describeNewFiles(db, isLocked),
  }
}

function describeWeek(db: Database, isLocked: boolean, now: Date): RoutineOutcome {
  const { today, start, end } = agentWeekRange(now)
  const entries = upcomingDeadlines(db, { today, withinDays: 7, hearingsSince: start }).filter(
    ({ date }) => date <= end,
  )
  if (entries.length === 0) return NOTHING_TO_SAY
  const thisWeek = entries.filter(({ date }) => date >= start).length
  const earlier = entries.length - thisWeek
  const counts = `本周开庭与期限共 ${thisWeek} 项${earlier > 0 ? `，另有此前未完成事项 ${earlier} 项` : ''}`
  if (isLocked) return { notification: `${counts}。`, handBack: false }
  const named = pickUrgent(entries, MAX_DOCKET_LINES)
  const lines = [...named.map(nameEntry), describeRest(entries, named)].filter(Boolean)
  return { notification: `${counts}：\n${lines.join('\n')}`, handBack: false }
}

/** The day alone tells how a later one stands. */
function nameEntry(event: UpcomingEvent): string {
  const { date, folderName, title, daysLeft } = event
  return `${date} ${folderName}·${title}${daysLeft > 0 ? '' : `（${dueLabel(event)}）`}`
}

function describeNewFiles(db: Database, isLocked: boolean): RoutineOutcome {
  const folders = countNewFiles(db)
  if (folders.length === 0) return NOTHING_TO_SAY
  const summary = isLocked
    ? `${folders.reduce((sum, { count }) => sum + count, 0)} 个`
    : folders.map(({ folderName, count }) => `${folderName} ${count} 个`).join('、')
  return {
    notification: `卷宗文件夹里有新文件：${summary}。打开案件夹看看要不要归档。`,
    handBack: true,
    notificationKey: newFilesKey(db),
  }
}
