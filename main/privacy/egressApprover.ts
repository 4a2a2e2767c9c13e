// Decides whether the user sees a request before it leaves the machine, and shows it. What was approved is remembered
// until the program ends; only that the very first request was seen stays in the preferences.

import type { EgressDecision, EgressHold, EgressPreview, HeldPreview } from '../../shared/privacy/egress'
import { pushEvent } from '../base/appWindows'
import {
  aiFirstEgressPreviewed,
  aiHoldOnRisks,
  aiMaskIdentifiers,
  aiPreviewBeforeSend,
  maskForceTerms,
  maskRedactTerms,
  setPreferences,
} from '../base/preferences'
import { askUser, type EndTurn, waitForTurn } from './userQuestions'

/** In UTF-16 code units: more than that nobody reads in a dialog. */
export const PREVIEW_PAYLOAD_LIMIT = 20_000

/** Features that the user has approved while every feature's first request was shown. */
const approvedThisRun = new Set<string>()
/** Sets of suspected names with which the user has sent a request. */
const acknowledgedRisks = new Set<string>()

type ApprovalOptions = {
  /** The last answer for this request was "rework". */
  isReworked: boolean
  /** An abort closes the dialog and answers "cancel". */
  signal?: AbortSignal
}

/** Answers "rework" when the text is to be masked anew and asked about once more, by the rules as they are then. */
export async function approveEgress(
  preview: EgressPreview,
  { isReworked, signal }: ApprovalOptions,
): Promise<EgressDecision> {
  const kept = isReworked ? takeKeptTurn() : null
  // The user has asked to see it again. Only a request that was masked anew unasked may pass without a hold.
  const isShownAgain = isReworked && kept?.isAskedFor !== false
  const maskedBy = describeMaskingChoices()
  if (!isShownAgain && listHolds(preview).length === 0) {
    kept?.end()
    return 'send'
  }
  const endTurn = kept?.end ?? (await waitForTurn(signal))
  if (!endTurn) return 'cancel'
  try {
    if (maskedBy !== describeMaskingChoices()) {
      keepTurn(endTurn, isShownAgain)
      return 'rework'
    }
    const decision = await askAbout(preview, isShownAgain, signal)
    if (decision === 'rework') keepTurn(endTurn, true)
    else endTurn()
    return decision
  } catch (error) {
    endTurn()
    throw error
  }
}

/** Judges anew: the answer to the request before may hold for this one too. */
async function askAbout(preview: EgressPreview, isShownAgain: boolean, signal?: AbortSignal): Promise<EgressDecision> {
  const holds = listHolds(preview)
  if (holds.length === 0 && isShownAgain) holds.push('always')
  const [heldFor] = holds
  if (!heldFor) return 'send'
  const held = {
    ...preview,
    heldFor,
    shownPayload: cutPayload(preview.payload.slice(preview.materialStart)),
    isReworked: isShownAgain,
  }
  const decision = await askUser<EgressDecision>(
    (window, id) => pushEvent(window, 'onEgressPreview', { ...held, id } satisfies HeldPreview),
    'cancel',
    // A copy for others only goes into a file.
    { signal, isPatient: preview.host === '' },
  )
  if (decision === 'send') remember(preview, holds)
  return decision
}

/** The first one is what the user is told. */
function listHolds(preview: EgressPreview): EgressHold[] {
  const { host, risks, hasImage, isWithoutMaterial } = preview
  const holds: EgressHold[] = []
  if (aiHoldOnRisks() && risks.length > 0 && !acknowledgedRisks.has(riskKey(preview))) holds.push('risks')
  if (aiPreviewBeforeSend() && !approvedThisRun.has(featureKey(preview))) holds.push('always')
  // The one look is for the user's own material on its way to a model: a greeting shows nothing of how names are replaced.
  if (host && !hasImage && !isWithoutMaterial && !aiFirstEgressPreviewed()) holds.push('first')
  return holds
}

function remember(preview: EgressPreview, holds: EgressHold[]): void {
  const { risks } = preview
  if (holds.includes('always')) approvedThisRun.add(featureKey(preview))
  if (risks.length > 0) acknowledgedRisks.add(riskKey(preview))
  if (holds.includes('first')) setPreferences({ aiFirstEgressPreviewed: true })
}

/** All steps of a feature count as one: 法库问答·作答 is 法库问答. The assistant goes by that name too, and has its own yes. */
function featureKey({ feature, askedBy }: EgressPreview): string {
  return `${askedBy ?? ''} ${feature.split('·', 1)[0]}`
}

/** What a model may read, a reader of a copy may not, and the other way round. */
function riskKey({ risks, host }: EgressPreview): string {
  const words = risks.map(({ text }) => text).sort()
  return [host ? 'model' : 'copy', ...words].join('|')
}

function cutPayload(payload: string): string {
  const hidden = payload.length - PREVIEW_PAYLOAD_LIMIT
  if (hidden <= 0) return payload
  return `${payload.slice(0, PREVIEW_PAYLOAD_LIMIT)}\n……（后续 ${hidden} 字已省略，发出的是完整内容）`
}

/** What the user can change in the dialog of one request while others, masked before, still wait. */
function describeMaskingChoices(): string {
  return JSON.stringify([aiMaskIdentifiers(), maskForceTerms(), maskRedactTerms()])
}

/** A request that is masked anew is back within this time, or it has ended. */
const REWORK_MS = 3000

type KeptTurn = { end: EndTurn; isAskedFor: boolean; timer: NodeJS.Timeout }

/** Of the request that is being masked anew: the user shall see it next, and no other in between. */
let keptTurn: KeptTurn | null = null

function keepTurn(end: EndTurn, isAskedFor: boolean): void {
  keptTurn = { end, isAskedFor, timer: setTimeout(() => takeKeptTurn()?.end(), REWORK_MS) }
}

function takeKeptTurn(): KeptTurn | null {
  const kept = keptTurn
  keptTurn = null
  clearTimeout(kept?.timer)
  return kept
}
