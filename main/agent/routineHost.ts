// Runs the background routines: at start, every quarter of an hour, and when a watched directory has gained files. All that
// they do is show a notification. Each pass asks for the database anew, so a restored one is followed too.

import type { Database } from 'better-sqlite3'
import { agentWeekRange } from '../../shared/agent/week'
import { showNotification } from '../base/notify'
import { countNewFiles, newFilesKey } from '../folders/directories'
import { upcomingDeadlines } from '../folders/events'
import { type RoutineHandlers, type RoutineOutcome, seedRoutines, tickRoutines } from './routines'

const TICK_INTERVAL_MS = 15 * 60 * 1000
const MAX_DOCKET_LINES = 5

const NOTHING_TO_SAY: RoutineOutcome = { notification: '', handBack: false }

type RoutineHostOptions = {
  database(): Database
  /** While the program is locked, a notification names neither case nor client. */
  isLocked(): boolean
}

let timer: NodeJS.Timeout | undefined
let wake: (() => void) | undefined

export function startRoutineHost(options: RoutineHostOptions): void {
  stopRoutineHost()
  wake = () => runPass(options)
  timer = setInterval(wake, TICK_INTERVAL_MS).unref()
  wake()
}

export function stopRoutineHost(): void {
  clearInterval(timer)
  wake = undefined
}

/** Runs a pass now, unless the host is stopped. */
export function wakeRoutineHost(): void {
  wake?.()
}

/** It waits for nothing, so that no two passes overlap. */
function runPass({ database, isLocked }: RoutineHostOptions): void {
  try {
    const db = database()
    // A restored older backup may have none.
    seedRoutines(db)
    tickRoutines({
      database: db,
      handlers: buildWeeklyHandlers(db, isLocked()),
      notify: (title, body) => showNotification({ title, body }),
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
  const entries = upcomingDeadlines(db, { today, withinDays: 7, limit: 10_000, includeHearings: true }).filter(
    // Nobody closes a hearing: those held would bury what is to come.
    ({ date, kind }) => date <= end && (kind === 'deadline' || date >= start),
  )
  if (entries.length === 0) return NOTHING_TO_SAY
  const thisWeek = entries.filter(({ date }) => date >= start).length
  const earlier = entries.length - thisWeek
  const counts = `本周开庭与期限共 ${thisWeek} 项${earlier > 0 ? `，另有此前未完成事项 ${earlier} 项` : ''}`
  if (isLocked) return { notification: `${counts}。`, handBack: false }
  const lines = entries
    .slice(0, MAX_DOCKET_LINES)
    .map(({ date, folderName, title }) => `${date} ${folderName}·${title}`)
  const more = entries.length - lines.length
  if (more > 0) lines.push(`另有 ${more} 条`)
  return { notification: `${counts}：\n${lines.join('\n')}`, handBack: false }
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
