// Decides whether a step of the assistant may run: reading passes, everything else is the user's word. One gate serves one
// run, and what the user allowed for the rest of it is forgotten with it.

import type { AgentStepRecord, ApprovalRequestEvent } from '../../shared/agent/runs'
import { needsApproval } from '../../shared/agent/tools'
import type { PreparedCall } from './agentTool'

export type ApprovalRequest = Omit<ApprovalRequestEvent, 'kind'>

export type ApprovalOutcome = { record: AgentStepRecord['approval'] } & (
  | { allowed: true; refusal?: undefined }
  /** For the model. */
  | { allowed: false; refusal: string }
)

type Decision = ApprovalRequest & Pick<PreparedCall, 'isDoubtful'> & { folderId: string | null }

/** What a page answers may be anything. */
type AskUser = (request: ApprovalRequest) => Promise<unknown>

export class ApprovalGate {
  readonly ask: AskUser
  /** For tools that write on this machine, each with its case folder. */
  readonly always = new Set<string>()

  constructor(ask: AskUser) {
    this.ask = ask
  }

  key(tool: string, folderId: string | null): string {
    return `${tool}@${folderId ?? '__global__'}`
  }

  grantedKeys(): string[] {
    return [...this.always].sort()
  }

  async decide({ folderId, isDoubtful, ...request }: Decision): Promise<ApprovalOutcome> {
    const { tool, risk } = request
    if (!needsApproval(risk)) return { allowed: true, record: 'auto' }
    const key = this.key(tool, folderId)
    const canBeGranted = risk === 'local_write'
    if (canBeGranted && !isDoubtful && this.always.has(key)) return { allowed: true, record: 'allow_always' }
    const decision = await this.ask(request)
    if (decision === 'allow_once') return { allowed: true, record: decision }
    if (decision === 'allow_always') {
      if (canBeGranted) this.always.add(key)
      return { allowed: true, record: decision }
    }
    const refusal = `用户拒绝了这一步（${tool}）。不要重复申请同一个动作，改用别的办法或把情况交还给用户。`
    return { allowed: false, record: 'deny', refusal }
  }
}
