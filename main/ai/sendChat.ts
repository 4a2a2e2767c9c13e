// Sends one chat to its service. Each request that goes out has its line in the ledger first, and the switch for local
// models is asked once more.

import { TIER_HEADER } from '../../shared/ai/tiers'
import type { EgressEntry } from '../../shared/privacy/egress'
import { aiLocalOnly } from '../base/preferences'
import { recordEgressEntry } from '../privacy/egressLedger'
import type { ChatRequest } from './chatRequest'
import { hostOf, isLoopbackUrl, LOCAL_ONLY_BLOCK_MESSAGE } from './loopback'
import { fetchModel } from './modelFetch'
import { hasImage } from './outgoingText'
import { ChatHttpError, EgressCanceledError } from './transportErrors'
import type { ChatBody } from './wishes'

export const DEFAULT_FEATURE = 'AI 请求'
const TASK_HEADER = 'X-Kestrane-Task'
/** In characters. */
const MAX_READ_DETAIL = 4096

/** As the user is told of a request: the assistant asks under the name of another feature. */
export function nameFeature({ feature = DEFAULT_FEATURE, askedBy }: ChatRequest): string {
  return askedBy === 'assistant' ? '办案助手' : feature
}

/** What the ledger tells of the masking, whatever the switch says by the time the request leaves. */
export type MaskRecord = Pick<EgressEntry, 'masked' | 'isPlain'>

/** Answers a reply that is to be read. The messages are already masked; `record` tells how. */
export async function sendChat(request: ChatRequest, body: ChatBody, record: MaskRecord): Promise<Response> {
  const { baseUrl, apiKey, signal } = request
  refuseBadKey(apiKey)
  const isLocal = isLoopbackUrl(baseUrl)
  const bytes = Buffer.from(JSON.stringify(body))
  signal?.throwIfAborted()
  if (!isLocal && aiLocalOnly()) throw new EgressCanceledError(LOCAL_ONLY_BLOCK_MESSAGE)
  recordEgressEntry({
    feature: nameFeature(request),
    host: hostOf(baseUrl),
    model: request.model,
    bytes: bytes.length,
    ...record,
    hasImage: hasImage(request.messages),
    isLocal,
  })
  const headers = buildHeaders(request)
  const reply = await fetchModel(`${baseUrl}/chat/completions`, { method: 'POST', headers, body: bytes, signal })
  if (reply.ok) return reply
  const retryAfterMs = Number(reply.headers.get('retry-after')) * 1000 || undefined
  throw new ChatHttpError(reply.status, await readDetail(reply), retryAfterMs)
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
