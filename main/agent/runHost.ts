// Runs of the assistant as the pages know them: each belongs to the window that started it, which alone hears of it, answers its
// questions and stops it. A page that goes takes its run along, and a restore ends all.

import { randomUUID } from 'node:crypto'
import type { AgentBot, AgentBotId, AgentEntry, AgentEvent, AgentStart, AgentTurn } from '../../shared/agent/runs'
import { tellLawyer } from '../../shared/ai/leftOut'
import type { AiTier } from '../../shared/ai/tiers'
import { localDateString } from '../../shared/base/dates'
import { describeChatError } from '../ai/chatErrors'
import type { ChatEndpoint } from '../ai/chatRequest'
import { ensureCloudSendConsent } from '../ai/consent'
import { requireEndpoint } from '../ai/endpoint'
import { completeChat } from '../ai/transport'
import { createAuditSink } from '../audit/auditTrail'
import { getDatabase } from '../base/database'
import type { PageTask } from '../base/serve'
import { goOn } from '../base/tasks'
import { toUserMessage } from '../base/userMessages'
import { queryFolders } from '../folders/folderRows'
import { runAgent } from './agentLoop'
import { ApprovalGate, type ApprovalRequest } from './approvalGate'
import { BOT_PROFILES, systemFor, toolsForBot } from './botProfiles'
import { summarizeDigests } from './compaction'
import { createModelCaller } from './modelCaller'
import { renderToolCatalog } from './modelTurn'
import { buildRunPrompt, fitMaterial, listLeftOut, type RunMaterial, talkLimitFor } from './runPrompt'
import { RunTexts } from './runTexts'
import { buildTools } from './toolCatalogue'
import { createToolPorts, readFolderTexts } from './toolPorts'

/** What a page asked for, as far as it was understood. */
export type AgentRunInput = {
  prompt: string
  day: string
  sourceContext?: RunMaterial
  context: AgentTurn[]
  entry: AgentEntry
  bot: AgentBotId
  folderId: string | null
  tier: AiTier
}

type LiveRun = {
  runId: string
  windowId: number
  stop: AbortController
  emit: (event: AgentEvent) => void
  /** The question that waits for the user. */
  pending?: { seq: number; settle: (decision: unknown) => void }
}

const liveRuns = new Map<string, LiveRun>()
/** By window: what the program has found and computed in the talk that goes on there. The next task may be to note it down. */
const talkResults = new Map<number, string[]>()
/** The windows whose panel is shown, as their pages report it. */
const shownPanels = new Set<number>()

/** Answers at once. Whatever keeps a run from starting is told in a sentence for the user. */
export function startAgentRun(task: PageTask, input: AgentRunInput): AgentStart {
  try {
    const endpoint = requireEndpoint()
    const run = openRun(task)
    void goOn(run.stop, conductRun(run, endpoint, input))
    return { runId: run.runId }
  } catch (error) {
    return { error: toUserMessage(error, '这次没能交给助手：没有开始执行，也没有改动任何数据。请稍后重试。') }
  }
}

/** A late answer to a question that is gone changes nothing. */
export function answerAgentApproval(runId: string, seq: number, decision: unknown, windowId: number): void {
  const run = liveRuns.get(runId)
  if (run?.windowId === windowId && run.pending?.seq === seq) run.pending.settle(decision)
}

/** With an empty id every run of the window: its page hasn't learned the id yet. */
export function cancelAgentRun(runId: string, windowId: number): void {
  for (const run of liveRuns.values()) {
    if (run.windowId === windowId && (runId === '' || runId === run.runId)) run.stop.abort()
  }
}

/** A run goes on behind a closed panel. */
export function setAgentVisibility(windowId: number, isVisible: boolean): void {
  if (isVisible) shownPanels.add(windowId)
  else shownPanels.delete(windowId)
}

export function listBotProfiles(): AgentBot[] {
  return Object.values(BOT_PROFILES).map(({ id, label, entry, examples }) => ({ id, label, entry, examples }))
}

function openRun({ windowId, signal, push }: PageTask): LiveRun {
  const runId = randomUUID()
  const stop = new AbortController()
  const run: LiveRun = { runId, windowId, stop, emit: (event) => push('onAgentEvent', { ...event, runId }) }
  signal.addEventListener('abort', () => stop.abort(), { signal: stop.signal })
  signal.addEventListener('abort', () => talkResults.delete(windowId))
  // The loop looks at the signal first, so this is no refusal.
  stop.signal.addEventListener('abort', () => run.pending?.settle('deny'))
  liveRuns.set(runId, run)
  return run
}

/** Never fails, and always tells the page how it ended. */
async function conductRun(run: LiveRun, endpoint: ChatEndpoint, input: AgentRunInput): Promise<void> {
  const { runId, stop, emit } = run
  let hasAnswered = false
  try {
    const refusal = await ensureCloudSendConsent(endpoint.provider, endpoint.baseUrl)
    // The question may have stood for minutes.
    if (stop.signal.aborted) emit({ kind: 'canceled' })
    else if (refusal !== null) emit({ kind: 'error', message: refusal })
    else {
      await runAgent({
        ...prepareRun(run, endpoint, input),
        emit(event) {
          if (event.kind === 'text') hasAnswered = true
          emit(event)
        },
      })
    }
  } catch (error) {
    // The loop tells every end but this: the trail couldn't take the run's beginning or its end.
    console.error('An assistant run failed outside its loop:', error)
    if (stop.signal.aborted) emit({ kind: 'canceled' })
    else if (hasAnswered) emit({ kind: 'done' })
    else {
      const reason = toUserMessage(error, '运行记录写不进本机数据库')
      emit({ kind: 'error', message: `这次助手没跑完：${reason}。请检查磁盘空间后重试。` })
    }
  }
  liveRuns.delete(runId)
  // Its page lives on, and would hold all that the run has read.
  stop.abort()
}

function prepareRun(run: LiveRun, endpoint: ChatEndpoint, input: AgentRunInput) {
  const { runId, stop } = run
  const { prompt: task, day, context, entry, bot, folderId, tier, sourceContext } = input
  const { signal } = stop
  const [folder] = queryFolders(getDatabase(), 'WHERE id = ?', folderId)
  const today = localDateString(Date.now())
  const results = (context.length > 0 && talkResults.get(run.windowId)) || []
  talkResults.set(run.windowId, results)
  const texts = new RunTexts({
    words: [{ text: task, day }, ...context.map(({ prompt, day }) => ({ text: prompt, day }))],
    // Read once: what the model stores on its way proves nothing.
    material: [sourceContext?.text ?? '', ...(folder ? readFolderTexts(folder.id) : [])],
    results,
  })
  const tools = toolsForBot(bot, buildTools(createToolPorts({ signal, texts })))
  const system = systemFor(bot)
  const talkLimit = talkLimitFor(endpoint.model, system + renderToolCatalog(tools))
  const material = sourceContext && fitMaterial(sourceContext, talkLimit)
  return {
    runId,
    entry,
    bot,
    folderId,
    system,
    title: task,
    prompt: buildRunPrompt({ task, day, today, folderName: folder?.name, context, material }),
    tools,
    signal,
    model: createModelCaller({ endpoint, tier, signal, complete: completeFor(endpoint) }),
    noticeFor: (answer: string) => tellLawyer(listLeftOut(material)) + (texts.doubtAnswer(answer) ?? ''),
    approvals: new ApprovalGate((request) => askUser(run, request)),
    audit: createAuditSink(getDatabase()),
    ...(talkLimit !== null && { compaction: { maxChars: talkLimit, summarize: summarizeDigests } }),
  }
}

/** The run ends with the failure's own words, so they must be the user's. */
function completeFor({ provider }: ChatEndpoint): typeof completeChat {
  return async (request) => {
    try {
      return await completeChat(request)
    } catch (error) {
      throw new Error(describeChatError(error, provider), { cause: error })
    }
  }
}

async function askUser(run: LiveRun, request: ApprovalRequest): Promise<unknown> {
  const decision = await new Promise<unknown>((settle) => {
    run.pending = { seq: request.seq, settle }
    run.emit({ kind: 'approval_request', ...request })
  })
  run.pending = undefined
  return decision
}
