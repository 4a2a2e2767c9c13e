// Background jobs that run without the user asking.

export type RoutineSchedule =
  /** Local time; Sunday is 0. A missed moment is caught up. */
  | { kind: 'weekly'; weekday: number; hour: number; minute: number }
  /** At every pass. The path is stored and not read: empty means all bound directories. */
  | { kind: 'watch'; path: string }

export type RoutineStatus = 'idle' | 'running' | 'handed_back' | 'done' | 'error'

export type RoutineRecord = {
  id: string
  name: string
  schedule: RoutineSchedule
  enabled: boolean
  lastTriggeredAt: string | null
  lastStatus: RoutineStatus
  lastMessage: string
}
