// The pages' requests about the assistant.

import type { agentOperations } from '../../shared/agent/operations'
import { getAgentRun, listAgentRuns } from '../audit/auditTrail'
import { getDatabase } from '../base/database'
import type { HandlersOf } from '../base/serve'
import { listRoutines, setRoutineEnabled } from './routines'

export const agentHandlers = {
  listAgentRuns: (limit) => listAgentRuns(getDatabase(), Number.isInteger(limit) ? limit : undefined),
  getAgentRun: (runId) => getAgentRun(getDatabase(), String(runId ?? '')),
  listRoutines: () => listRoutines(getDatabase()),
  setRoutineEnabled: (routineId, enabled) =>
    setRoutineEnabled(getDatabase(), String(routineId ?? ''), Boolean(enabled)),
} satisfies HandlersOf<typeof agentOperations>
