// Answers that were given before. The same request is answered from the store once in each run of the program; asked
// again, it goes to the service, and the new answer takes the place of the old one.

import { sha256 } from '../base/hash'
import type { AiCacheEntry } from './aiCache'
import type { ChatRequest } from './chatRequest'

export type ChatCacheStore = {
  get(fingerprint: string): AiCacheEntry | null
  put(entry: Omit<AiCacheEntry, 'createdAt'>): void
}

/** What has been replayed in this run. */
export class ReplayLedger {
  readonly #claimed = new Set<string>()

  /** True for the first time only. */
  claim(fingerprint: string): boolean {
    if (this.#claimed.has(fingerprint)) return false
    this.#claimed.add(fingerprint)
    return true
  }

  reset(): void {
    this.#claimed.clear()
  }
}

const replayed = new ReplayLedger()
let store: ChatCacheStore | null = null

/** Without a store nothing is replayed. */
export function setChatCache(newStore: ChatCacheStore | null): void {
  store = newStore
  replayed.reset()
}

/** The request's place in the store; null for one that neither replays nor stores. */
export function openArchive(request: ChatRequest): ArchivedChat | null {
  return store && !request.noCache && !request.signal?.aborted ? new ArchivedChat(store, request) : null
}

class ArchivedChat {
  readonly #store: ChatCacheStore
  readonly #request: ChatRequest
  readonly #fingerprint: string

  constructor(archive: ChatCacheStore, request: ChatRequest) {
    this.#store = archive
    this.#request = request
    this.#fingerprint = chatFingerprint(request)
  }

  /** A store that fails has nothing. */
  replay(): AiCacheEntry | null {
    try {
      const entry = this.#store.get(this.#fingerprint)
      return entry && replayed.claim(this.#fingerprint) ? entry : null
    } catch {
      return null
    }
  }

  /** An answer that can't be kept is asked for again the next time. */
  keep(response: string): void {
    if (!isCacheable(response)) return
    const { model, feature = 'AI 请求' } = this.#request
    try {
      this.#store.put({ fingerprint: this.#fingerprint, model, feature, response })
    } catch {}
  }
}

export function isCacheable(text: string): boolean {
  return text.trim() !== ''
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
