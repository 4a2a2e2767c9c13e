// The pages' requests about the assistant. What a page sends is unknown data: it is read here.

import type { agentOperations } from '../../shared/agent/operations'
import {
  type AgentEntry,
  type AgentRunRequest,
  type AgentStart,
  type AgentTurn,
  MAX_MATERIAL_CHARS,
} from '../../shared/agent/runs'
import { asRecord } from '../../shared/base/asRecord'
import { isValidIsoDate, localDateString } from '../../shared/base/dates'
import { gateTier } from '../ai/tierGate'
import { getAgentRun, listAgentRuns } from '../audit/auditTrail'
import { getDatabase } from '../base/database'
import type { HandlersOf, PageTask } from '../base/serve'
import { BOT_PROFILES, isBotId } from './botProfiles'
import { listRoutines, setRoutineEnabled } from './routines'
import { answerAgentApproval, cancelAgentRun, listBotProfiles, setAgentVisibility, startAgentRun } from './runHost'
import type { RunMaterial } from './runPrompt'

const MAX_TURNS = 4

export const agentHandlers = {
  startAgentRun: startRequestedRun,
  approveAgentStep: ({ windowId }, runId, seq, decision) =>
    answerAgentApproval(String(runId ?? ''), Number(seq), decision, windowId),
  cancelAgentRun: ({ windowId }, runId) => cancelAgentRun(String(runId ?? ''), windowId),
  setAgentVisibility: ({ windowId }, isVisible) => setAgentVisibility(windowId, Boolean(isVisible)),
  listAgentBots: () => listBotProfiles(),
  listAgentRuns: (limit) => listAgentRuns(getDatabase(), Number.isInteger(limit) ? limit : undefined),
  getAgentRun: (runId) => getAgentRun(getDatabase(), String(runId ?? '')),
  listRoutines: () => listRoutines(getDatabase()),
  setRoutineEnabled: (routineId, enabled) =>
    setRoutineEnabled(getDatabase(), String(routineId ?? ''), Boolean(enabled)),
} satisfies HandlersOf<typeof agentOperations>

function startRequestedRun(task: PageTask, request: AgentRunRequest): AgentStart {
  const { prompt, day, sourceContext, context, entry, bot = 'assistant', folderId, tier: wanted } = asRecord(request)
  const { tier, refusal } = gateTier(wanted)
  if (refusal !== undefined) return { error: refusal }
  // The general role has all tools: nobody gets it by a wrong name.
  if (!isBotId(bot)) return { error: '没有这个助手，任务没有开始。请重新打开助手再试。' }
  return startAgentRun(task, {
    prompt: String(prompt ?? ''),
    day: isValidIsoDate(day) ? day : localDateString(Date.now()),
    sourceContext: readMaterial(sourceContext),
    context: readTurns(context),
    entry: isEntry(entry) ? entry : 'assistant',
    bot,
    folderId: typeof folderId === 'string' && folderId ? folderId : null,
    tier,
  })
}

function readMaterial(text: unknown): RunMaterial | undefined {
  if (typeof text !== 'string' || text === '') return undefined
  return { text: text.slice(0, MAX_MATERIAL_CHARS), isCut: text.length > MAX_MATERIAL_CHARS }
}

function readTurns(context: unknown): AgentTurn[] {
  if (!Array.isArray(context)) return []
  return context.slice(-MAX_TURNS).flatMap((turn) => {
    const { prompt, answer, day } = asRecord(turn)
    if (typeof prompt !== 'string' || typeof answer !== 'string') return []
    return [{ prompt, answer, day: isValidIsoDate(day) ? day : '' }]
  })
}

function isEntry(value: unknown): value is AgentEntry {
  return Object.values(BOT_PROFILES).some(({ entry }) => entry === value)
}
