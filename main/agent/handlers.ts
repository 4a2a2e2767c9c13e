// The pages' requests about the assistant.

import type { agentOperations } from '../../shared/agent/operations'
import { getAgentRun, listAgentRuns } from '../audit/auditTrail'
import { getDatabase } from '../base/database'
import type { HandlersOf } from '../base/serve'

export const agentHandlers = {
  listAgentRuns: (limit) => listAgentRuns(getDatabase(), Number.isInteger(limit) ? limit : undefined),
  getAgentRun: (runId) => getAgentRun(getDatabase(), String(runId ?? '')),
} satisfies HandlersOf<typeof agentOperations>
