// What a page asks of the assistant.

import { pushed, request, task } from '../base/operations'
import type { RoutineRecord } from './routines'
import type { AgentBot, AgentEvent, AgentRunDetail, AgentRunRequest, AgentRunSummary, AgentStart } from './runs'
import type { ApprovalDecision } from './tools'

// Only the window that started a run may answer its questions and stop it. So these are tasks, whose handlers learn who asks.
export const agentOperations = {
  /** Answers at once; the run goes on and is told by `onAgentEvent`. */
  startAgentRun: task<(request: AgentRunRequest) => AgentStart>('agent:start'),
  approveAgentStep: task<(runId: string, seq: number, decision: ApprovalDecision) => void>('agent:approve'),
  /** Without an id, which a page learns only with the first answer, it stops whatever run its window has. */
  cancelAgentRun: task<(runId: string) => void>('agent:cancel'),
  setAgentVisibility: task<(isVisible: boolean) => void>('agent:visibility'),
  listAgentBots: request<() => AgentBot[]>('agent:bots'),
  listAgentRuns: request<(limit?: number) => AgentRunSummary[]>('agent:runs'),
  getAgentRun: request<(runId: string) => AgentRunDetail | null>('agent:run'),
  listRoutines: request<() => RoutineRecord[]>('agent:routines'),
  setRoutineEnabled: request<(routineId: string, enabled: boolean) => RoutineRecord | null>('agent:setRoutineEnabled'),
}

export const agentEvents = {
  /** To the window that started the run. */
  onAgentEvent: pushed<(event: AgentEvent & { runId: string }) => void>('agent:event'),
}
