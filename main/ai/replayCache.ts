// Answers that were given before. The same request is answered from the store once in each run of the program; asked
// again, it goes to the service, and the new answer takes the place of the old one.

import { getDatabase } from '../base/database'
import { sha256 } from '../base/hash'
import { type AiCacheEntry, getAiCacheEntry, putAiCacheEntry } from './aiCache'
import type { ChatRequest } from './chatRequest'

/** What has been replayed in this run. */
const replayed = new Set<string>()

export type ArchivedChat = {
  /** Null when there is no answer, and the second time. */
  replay(): AiCacheEntry | null
  keep(response: string): void
}

/** The request's place in the store; null for one that neither replays nor stores. A store that fails has nothing, and an
 *  answer that can't be kept is asked for again the next time. */
export function openArchive(request: ChatRequest): ArchivedChat | null {
  if (request.noCache || request.signal?.aborted) return null
  const fingerprint = chatFingerprint(request)
  const { model, feature = 'AI 请求' } = request
  return {
    replay() {
      try {
        const isWanted = !request.isFresh && !replayed.has(fingerprint)
        const entry = isWanted ? getAiCacheEntry(getDatabase(), fingerprint) : null
        if (entry) replayed.add(fingerprint)
        return entry
      } catch {
        return null
      }
    },
    keep(response) {
      if (response.trim() === '') return
      try {
        putAiCacheEntry(getDatabase(), { fingerprint, model, feature, response })
      } catch {}
    },
  }
}

/** The same for requests that a model would answer alike. Stored rows depend on every byte that is hashed here. */
export function chatFingerprint({
  baseUrl,
  jsonMode,
  maxTokens,
  messages,
  model,
  reasoningEffort,
  temperature,
}: ChatRequest): string {
  const asked = {
    baseUrl: baseUrl.trim().replace(/\/+$/, ''),
    jsonMode,
    maxTokens,
    messages,
    model: model.trim(),
    reasoningEffort,
    temperature,
  }
  return sha256(JSON.stringify(sortMembers(asked)))
}

function sortMembers(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(sortMembers)
  if (typeof value !== 'object' || value === null) return value
  const members = Object.entries(value).toSorted(([a], [b]) => (a < b ? -1 : 1))
  return Object.fromEntries(members.map(([name, member]) => [name, sortMembers(member)]))
}
