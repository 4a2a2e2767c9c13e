// What a request passes before it leaves for another machine: names and identifiers are replaced, the rest is looked
// through, and the user may have to agree. A pass begins anew when the user has changed the rules in the preview.

import type { ChatMessage } from '../../shared/ai/chat'
import type { EgressDecision, MaskAudit } from '../../shared/privacy/egress'
import { aiLocalOnly, aiMaskIdentifiers } from '../base/preferences'
import { beginPass, joinNames, joinNeverSent } from '../privacy/beginPass'
import { approveEgress } from '../privacy/egressApprover'
import { keepIdentifiers, keepNames, listKnownIdentifiers } from '../privacy/knownIdentifiers'
import { findSensitiveCategories, listRisks } from '../privacy/maskAudit'
import {
  createMaskState,
  hasReplacements,
  hideNeverSent,
  type MaskState,
  mapText,
  maskMessages,
  withoutPseudonyms,
} from '../privacy/masking'
import type { MaskRules } from '../privacy/maskTerms'
import { createStreamRestorer, restoreText, type StreamRestorer } from '../privacy/restoring'
import type { ChatRequest } from './chatRequest'
import { hostOf, isLoopbackUrl, LOCAL_ONLY_BLOCK_MESSAGE } from './loopback'
import { hasImage, outgoingText } from './outgoingText'
import { type MaskRecord, nameFeature } from './sendChat'
import { EgressCanceledError } from './transportErrors'
import { installedHooks } from './transportHooks'

/** A request as it goes out, and how its answer gets its names back. */
export type OutgoingChat = {
  request: ChatRequest
  record: MaskRecord
  restore: (text: string) => string
  createRestorer: (emit: (text: string) => void) => StreamRestorer
}

/** How often one request is shown before it is given up. */
const MAX_REWORK_ROUNDS = 5

/** Fails when the user refuses, or when the text may not leave at all. */
export async function passPrivacyStep(request: ChatRequest): Promise<OutgoingChat> {
  if (isLoopbackUrl(request.baseUrl)) {
    const { messages } = request
    const state = createMaskState()
    // Nothing is missed where nothing is to be replaced.
    const audit = auditMessages(request, { messages, state, isPlain: true })
    installedHooks.recordAudit?.({ ...audit, risks: [], isLocal: true })
    return describeOutgoing(request, { messages, state })
  }
  const { readMaskRules, recordAudit } = installedHooks
  if (!readMaskRules) throw new EgressCanceledError('隐私保护还没有就绪，本次材料未发送。请重新启动程序后再试')
  for (let round = 1; round <= MAX_REWORK_ROUNDS; round++) {
    if (aiLocalOnly()) throw new EgressCanceledError(LOCAL_ONLY_BLOCK_MESSAGE)
    const masked = maskRequest(request, readMaskRules)
    const audit = auditMessages(request, masked)
    const decision = await askApproval(request, audit, round > 1)
    if (decision === 'cancel') throw new EgressCanceledError()
    if (decision === 'send') {
      recordAudit?.(audit)
      return describeOutgoing(request, masked)
    }
  }
  throw new EgressCanceledError('复核次数已达上限，这一步的材料没有发送。请在隐私设置中补全规则后重新发起。')
}

async function askApproval(
  { baseUrl, signal, onApproval, askedBy, isWithoutMaterial }: ChatRequest,
  audit: MaskAudit,
  isReworked: boolean,
): Promise<EgressDecision> {
  onApproval?.(true)
  const decision = await approveEgress(
    { ...audit, host: hostOf(baseUrl), askedBy, isWithoutMaterial },
    { signal, isReworked },
  )
  onApproval?.(false)
  signal?.throwIfAborted()
  return decision
}

type Masked = { messages: ChatMessage[]; state: MaskState; isPlain?: boolean } & Partial<
  Pick<MaskRules, 'isStatuteVocabulary'>
>

function maskRequest(request: ChatRequest, readMaskRules: () => MaskRules): Masked {
  const rules = readMaskRules()
  if (!aiMaskIdentifiers()) return hideWords(request, rules)
  const whole = request.messages.map((message) => ({
    ...message,
    content: mapText(message.content, (part) => joinNames(part, rules, request.maskTerms)),
  }))
  const material = outgoingText(whole.slice(countInstructions(whole)))
  const state = beginPass(outgoingText(whole), rules, request.maskTerms, listKnownIdentifiers(), material)
  const messages = maskMessages(whole, state)
  keepIdentifiers(state.identifiers)
  keepNames(state.byToken.values())
  request.onMaskStats?.({ ...state.counters })
  const { isStatuteVocabulary } = rules
  return {
    messages: hasReplacements(state) ? withNamingRule(messages, state) : request.messages,
    state,
    isStatuteVocabulary,
  }
}

/**
 * Models call anybody 甲公司 when they cite a case or give an example, and nobody could tell for sure which of them gets the client's name
 * in the answer. And where a nickname has left as somebody else, or 老房 as 房某甲, a model that knows of it reads on and understands: of
 * 105 questions about such places it answered 8 wrongly, and 17 without the second half. Where nothing had been mistaken, it answered
 * as before.
 */
const NAMING_RULE =
  '材料中的当事人已换成代称，称呼他们时请照用。引用其他案例或者举例时，请称“原告”“被告”或“某公司”，不要用这些代称。' +
  '代称偶有误换：同一个人、同一家单位可能有两个代称，普通词语也可能被当成人名或公司名。请从上下文判断实际所指，直接照此回答；拿不准的，只说“请核对原文”，不提代称。'

/** Behind our own instructions. */
function withNamingRule(messages: ChatMessage[], { byToken }: MaskState): ChatMessage[] {
  const [first, ...others] = messages
  // 【手机号1】 is nobody's name.
  const hasNames = [...byToken.keys()].some((token) => !token.startsWith('【'))
  return hasNames && first?.role === 'system' && typeof first.content === 'string'
    ? [{ ...first, content: `${first.content}\n\n${NAMING_RULE}` }, ...others]
    : messages
}

/** What the program itself tells the model stands in front. */
function countInstructions(messages: readonly ChatMessage[]): number {
  return Math.max(
    0,
    messages.findIndex(({ role }) => role !== 'system'),
  )
}

function hideWords(request: ChatRequest, rules: MaskRules): Masked {
  const { messages } = request
  const whole = messages.map((message) => ({
    ...message,
    content: mapText(message.content, (part) => joinNeverSent(part, rules)),
  }))
  // Who is hidden goes by no short name either, and of those the whole pass knows.
  const state =
    rules.redact.length > 0
      ? withoutPseudonyms(beginPass(outgoingText(whole), { ...rules, numberPersons: undefined }, request.maskTerms))
      : createMaskState()
  const hidden = whole.map((message) => ({
    ...message,
    content: mapText(message.content, (part) => hideNeverSent(part, state)),
  }))
  return { messages: state.redactions > 0 ? hidden : messages, state, isPlain: true }
}

function auditMessages(request: ChatRequest, { messages, state, isPlain, isStatuteVocabulary }: Masked): MaskAudit {
  const payload = outgoingText(messages)
  const instructions = messages.slice(0, countInstructions(messages))
  const materialStart = instructions.length > 0 ? outgoingText(instructions).length + 1 : 0
  const risks = listRisks(state, payload, isStatuteVocabulary)
  return {
    at: new Date().toISOString(),
    feature: nameFeature(request),
    counters: { ...state.counters },
    // Pseudonyms rest while masking is off; words that are never sent don't.
    risks: isPlain ? risks.map((risk) => ({ ...risk, canAddTerm: false })) : risks,
    categories: findSensitiveCategories(payload.slice(materialStart)),
    payload,
    materialStart,
    hasImage: hasImage(messages),
    isPlain,
  }
}

/** Without a replacement the answer comes back as it is. */
function describeOutgoing(request: ChatRequest, { messages, state, isPlain = false }: Masked): OutgoingChat {
  const isMasked = hasReplacements(state)
  return {
    request: { ...request, messages },
    record: { masked: state.counters, isPlain },
    restore: (text) => (isMasked ? restoreText(text, state) : text),
    createRestorer: (emit) => (isMasked ? createStreamRestorer(state, emit) : { push: emit, flush: () => {} }),
  }
}
