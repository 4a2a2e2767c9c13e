// What the transport has of the rest of the program. Start-up installs each hook once, and the transport reads it at the
// moment of use. Those of the privacy step have no "off": while one is missing, nothing goes to another machine.

import type { EgressDecision, EgressEntry, EgressPreview, MaskAudit } from '../../shared/privacy/egress'
import type { MaskRules } from '../privacy/maskTerms'
import type { ChatUsage } from './sseReader'
import type { FailureClass } from './transportErrors'

type ApprovalOptions = {
  /** Fires when the request is cancelled: an open preview closes then. */
  signal?: AbortSignal
  /** The user has just answered "rework" to the same request. */
  isReworked: boolean
}
export type EgressApprover = (preview: EgressPreview, options: ApprovalOptions) => Promise<EgressDecision>
export type EgressRecord = Omit<EgressEntry, 'at'>

export type AiTaskRecord = { feature: string; tier?: string } & (
  | { phase: 'start' }
  | { phase: 'done'; durationMs: number }
  | { phase: 'fail'; durationMs: number; reason: FailureClass }
)

export type PrivacyHooks = {
  isMaskingOn: () => boolean
  isLocalOnly: () => boolean
  /** Read anew for each pass, since a preview may have added to them. */
  readMaskRules: () => MaskRules
  approve: EgressApprover
  recordAudit: (audit: MaskAudit) => void
  recordEgress: (record: EgressRecord) => void
}

type OtherHooks = {
  isStreamUsageWanted: () => boolean
  recordUsage: (usage: ChatUsage) => void
  recordTask: (record: AiTaskRecord) => void
}

const hooks: Partial<PrivacyHooks & OtherHooks> = {}

export const installedHooks: Readonly<typeof hooks> = hooks

/** Null while one is missing. */
export function getPrivacyHooks(): PrivacyHooks | null {
  const { isMaskingOn, isLocalOnly, readMaskRules, approve, recordAudit, recordEgress } = hooks
  if (!isMaskingOn || !isLocalOnly || !readMaskRules || !approve || !recordAudit || !recordEgress) return null
  return { isMaskingOn, isLocalOnly, readMaskRules, approve, recordAudit, recordEgress }
}

/** Whether names and identifiers are replaced. */
export function setPayloadMasking(isMaskingOn: () => boolean): void {
  hooks.isMaskingOn = isMaskingOn
}

/** Asked before each request, so that the switch also stops a task that is running. */
export function setLocalOnlyMode(isLocalOnly: () => boolean): void {
  hooks.isLocalOnly = isLocalOnly
}

export function setMaskRules(readMaskRules: () => MaskRules): void {
  hooks.readMaskRules = readMaskRules
}

/** Says of each request to the cloud whether it may go. */
export function setEgressApprover(approve: EgressApprover): void {
  hooks.approve = approve
}

/** Hears what an approved request still contains. */
export function setMaskAuditRecorder(recordAudit: (audit: MaskAudit) => void): void {
  hooks.recordAudit = recordAudit
}

/** Writes the line of the ledger, before each request. */
export function setEgressRecorder(recordEgress: (record: EgressRecord) => void): void {
  hooks.recordEgress = recordEgress
}

/** Whether a service is asked to tell its usage in a stream: not all know the question. */
export function setStreamUsageOptIn(isStreamUsageWanted: () => boolean): void {
  hooks.isStreamUsageWanted = isStreamUsageWanted
}

export function setChatUsageRecorder(recordUsage: (usage: ChatUsage) => void): void {
  hooks.recordUsage = recordUsage
}

/** Hears of the begin and the end of each real call, and nothing of what it says. */
export function setAiTaskRecorder(recordTask: (record: AiTaskRecord) => void): void {
  hooks.recordTask = recordTask
}
