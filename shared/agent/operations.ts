// What a page asks of the assistant.

import { request } from '../base/operations'
import type { RoutineRecord } from './routines'
import type { AgentRunDetail, AgentRunSummary } from './runs'

export const agentOperations = {
  listAgentRuns: request<(limit?: number) => AgentRunSummary[]>('agent:runs'),
  getAgentRun: request<(runId: string) => AgentRunDetail | null>('agent:run'),
  listRoutines: request<() => RoutineRecord[]>('agent:routines'),
  setRoutineEnabled: request<(routineId: string, enabled: boolean) => RoutineRecord | null>('agent:setRoutineEnabled'),
}
