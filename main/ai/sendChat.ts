// Sends one chat to its service. Each request that goes out has its line in the ledger first, and the switch for local
// models is asked once more.

import { TIER_HEADER } from '../../shared/ai/tiers'
import type { MaskCounters } from '../../shared/privacy/egress'
import { aiLocalOnly, aiMaskIdentifiers } from '../base/preferences'
import { recordEgressEntry } from '../privacy/egressLedger'
import { aiStreamsUsage } from './aiSettings'
import type { ChatRequest } from './chatRequest'
import { hostOf, isLoopbackUrl, LOCAL_ONLY_BLOCK_MESSAGE } from './loopback'
import { fetchModel } from './modelFetch'
import { hasImage } from './outgoingText'
import { ChatHttpError, EgressCanceledError } from './transportErrors'

export const DEFAULT_FEATURE = 'AI 请求'
const TASK_HEADER = 'X-Kestrane-Task'
/** In characters. */
const MAX_READ_DETAIL = 4096

type TokenField = 'max_tokens' | 'max_completion_tokens'

/** Services that have asked for the newer name of the field, each with its model. */
const servicesWithCompletionTokens = new Set<string>()

/** Models that are told in their own way not to think. */
const MODELS_WITH_THINKING_SWITCH = ['deepseek-flash', 'deepseek-v4-pro']

/** Answers a reply that is to be read. The messages are already masked; `masked` tells how often. */
export async function sendChat(request: ChatRequest, masked: MaskCounters, isStreamed: boolean): Promise<Response> {
  refuseBadKey(request.apiKey)
  const service = `${request.baseUrl}|${request.model}`
  const field = servicesWithCompletionTokens.has(service) ? 'max_completion_tokens' : 'max_tokens'
  const reply = await post(request, masked, isStreamed, field)
  if (reply.ok) return reply
  const detail = await readDetail(reply)
  const wantsOtherField =
    field === 'max_tokens' && request.maxTokens && wantsCompletionTokensField(reply.status, detail)
  if (!wantsOtherField) throw new ChatHttpError(reply.status, detail)
  servicesWithCompletionTokens.add(service)
  const secondReply = await post(request, masked, isStreamed, 'max_completion_tokens')
  if (secondReply.ok) return secondReply
  throw new ChatHttpError(secondReply.status, await readDetail(secondReply))
}

export function wantsCompletionTokensField(status: number, detail: string): boolean {
  return status === 400 && detail.includes('max_completion_tokens')
}

async function post(
  request: ChatRequest,
  masked: MaskCounters,
  isStreamed: boolean,
  field: TokenField,
): Promise<Response> {
  const { baseUrl, signal } = request
  const isLocal = isLoopbackUrl(baseUrl)
  const body = Buffer.from(JSON.stringify(buildBody(request, isStreamed, field)))
  signal?.throwIfAborted()
  if (!isLocal && aiLocalOnly()) throw new EgressCanceledError(LOCAL_ONLY_BLOCK_MESSAGE)
  recordEgressEntry({
    feature: request.feature ?? DEFAULT_FEATURE,
    host: hostOf(baseUrl),
    model: request.model,
    bytes: body.length,
    masked,
    isPlain: !isLocal && !aiMaskIdentifiers(),
    hasImage: hasImage(request.messages),
    isLocal,
  })
  return fetchModel(`${baseUrl}/chat/completions`, { method: 'POST', headers: buildHeaders(request), body, signal })
}

function buildBody(request: ChatRequest, isStreamed: boolean, field: TokenField): object {
  const { model, messages, maxTokens, temperature, reasoningEffort, jsonMode } = request
  return {
    model,
    messages,
    stream: isStreamed,
    ...(isStreamed && aiStreamsUsage() ? { stream_options: { include_usage: true } } : {}),
    ...(maxTokens ? { [field]: maxTokens } : {}),
    ...(typeof temperature === 'number' ? { temperature } : {}),
    ...(reasoningEffort ? describeEffort(model, reasoningEffort) : {}),
    ...(jsonMode ? { response_format: { type: 'json_object' } } : {}),
  }
}

function describeEffort(model: string, effort: string): object {
  const isSwitchedOff = effort === 'none' && MODELS_WITH_THINKING_SWITCH.includes(model)
  return isSwitchedOff ? { thinking: { type: 'disabled' } } : { reasoning_effort: effort }
}

function buildHeaders({ apiKey, sendFeature, feature, tier }: ChatRequest): Record<string, string> {
  return {
    'Content-Type': 'application/json',
    ...(apiKey ? { Authorization: `Bearer ${apiKey}` } : {}),
    ...(sendFeature && feature ? { [TASK_HEADER]: encodeURIComponent(feature) } : {}),
    ...(sendFeature && tier ? { [TIER_HEADER]: tier } : {}),
  }
}

/** The platform's own error for such a key would hold the key. */
function refuseBadKey(apiKey: string): void {
  if (!/^[\x21-\x7e]*$/.test(apiKey)) throw new ChatHttpError(401, '')
}

/** The beginning of what the service says. An error text may be a web page, or have no end. */
async function readDetail({ body }: Response): Promise<string> {
  const decoder = new TextDecoder()
  let detail = ''
  try {
    for await (const bytes of body ?? []) {
      detail += decoder.decode(bytes, { stream: true })
      if (detail.length >= MAX_READ_DETAIL) break
    }
  } catch {}
  return detail
}
