// How many tokens the answers have cost. The totals stay on the machine.

import type { AiUsage } from '../../shared/ai/settings'
import { settingsFile } from '../base/settingsFile'
import { jsonMember } from './jsonMember'
import type { ChatUsage } from './sseReader'

const EMPTY_USAGE: AiUsage = {
  requests: 0,
  uncountedRequests: 0,
  promptTokens: 0,
  completionTokens: 0,
  totalTokens: 0,
  cacheHitTokens: 0,
  cacheMissTokens: 0,
  lastModel: '',
  lastAt: '',
  lastTotalTokens: 0,
  since: '',
}

const file = settingsFile('ai-usage.json', withDefaults, { indent: 2 })

export function getAiUsage(): AiUsage {
  try {
    return file.read()
  } catch {
    return EMPTY_USAGE
  }
}

/** The next answer begins a new count. */
export function resetAiUsage(): AiUsage {
  file.remove()
  return EMPTY_USAGE
}

/** For each request that a service has taken up. A count that can't be written stops no chat. */
export function recordAiUsage(usage: ChatUsage | null): void {
  const now = new Date().toISOString()
  try {
    file.change((stored) => {
      const totals = { ...stored, since: stored.since || now }
      return usage ? addUsage(totals, usage, now) : { ...totals, uncountedRequests: totals.uncountedRequests + 1 }
    })
  } catch {}
}

function addUsage(totals: AiUsage, usage: ChatUsage, now: string): AiUsage {
  return {
    ...totals,
    requests: totals.requests + 1,
    promptTokens: totals.promptTokens + usage.promptTokens,
    completionTokens: totals.completionTokens + usage.completionTokens,
    totalTokens: totals.totalTokens + usage.totalTokens,
    cacheHitTokens: totals.cacheHitTokens + usage.cacheHitTokens,
    cacheMissTokens: totals.cacheMissTokens + usage.cacheMissTokens,
    lastModel: usage.model,
    lastAt: now,
    lastTotalTokens: usage.totalTokens,
  }
}

/** What the file holds of the right kind, over the empty totals. */
function withDefaults(stored: unknown): AiUsage {
  const fields = Object.entries(EMPTY_USAGE).map(([name, empty]) => {
    const value = jsonMember(stored, name)
    return [name, typeof value === typeof empty ? value : empty]
  })
  // Each field has the type that it has in the empty totals.
  return Object.fromEntries(fields) as AiUsage
}
