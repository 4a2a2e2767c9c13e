// What a page asks of the assistant.

import { request } from '../base/operations'
import type { AgentRunDetail, AgentRunSummary } from './runs'

export const agentOperations = {
  listAgentRuns: request<(limit?: number) => AgentRunSummary[]>('agent:runs'),
  getAgentRun: request<(runId: string) => AgentRunDetail | null>('agent:run'),
}
