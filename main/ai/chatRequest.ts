// One model call as its caller describes it. The transport adds the privacy step, the ledger and the replay.

import type { ChatMessage } from '../../shared/ai/chat'
import type { AiProvider } from '../../shared/ai/providers'
import type { AiTier } from '../../shared/ai/tiers'
import type { MaskCounters } from '../../shared/privacy/egress'
import type { MaskTerm } from '../privacy/maskTerms'

export type ChatRequest = {
  baseUrl: string
  /** May be empty. It enters no record. */
  apiKey: string
  model: string
  /** As the caller built them, unmasked. */
  messages: ChatMessage[]
  /** The task in the user's words, such as 合同审查. */
  feature?: string
  /** Who asks under a feature's name that isn't its own. The user's yes to one of the two says nothing of the other. */
  askedBy?: 'assistant'
  /** The program's own words, with nothing of the user's in them. */
  isWithoutMaterial?: boolean
  tier?: AiTier
  /** Tells the maker's gateway, and no other service, the task and the tier. */
  sendFeature?: boolean
  temperature?: number
  maxTokens?: number
  /** A small model that repeats itself would never end: an answer longer than this is left there. */
  maxChars?: number
  reasoningEffort?: string
  /** Asks for a reply that is one JSON object. */
  jsonMode?: boolean
  /** Neither replays a stored answer nor stores this one. */
  noCache?: boolean
  /** The user has seen the stored answer and wants another, which takes its place. */
  isFresh?: boolean
  /** Whether the caller can use an answer. One that it can't isn't stored: at the next try the model shall answer anew. */
  isUsable?: (answer: string) => boolean
  signal?: AbortSignal
  /** The parties that the caller knows. */
  maskTerms?: MaskTerm[]
  /** After each masking: how often something was replaced. */
  onMaskStats?: (counters: MaskCounters) => void
  /** A stored answer is replayed; `storedAt` is when it was given. */
  onCacheHit?: (storedAt: string) => void
  /** After a real answer, whole or streamed. */
  onCompletion?: (completion: ChatCompletion) => void
  /** The service is busy, and is asked again in a while. Without it the window in front tells the user. */
  onWait?: () => void
  /** While it is true the user may be reading a preview: no time-out may run meanwhile. */
  onApproval?: (isWaiting: boolean) => void
}

export type ChatCompletion = {
  /** The model that the service names, else the request's. */
  model: string
  /** Why the answer ended, in the service's words; `isWholeAnswer` reads them. */
  finishReason: string
  maxTokens?: number
  completionTokens?: number
  /** What the model has read, as far as the service tells. */
  promptTokens?: number
}

/** A service as the settings name it, ready for a request. */
export type ChatEndpoint = {
  baseUrl: string
  apiKey: string
  model: string
  provider: AiProvider
  sendFeature: boolean
}
