// What the pages see of the chosen model service, and what they may change. A key never comes back to a page.

import type { AiProvider } from './providers'

export type AiSettingsView = {
  provider: AiProvider
  /** May be empty. */
  model: string
  customBaseUrl: string
  hasApiKey: boolean
  /** "plain" for a key that isn't encrypted on the disk, or is in memory only. */
  keyStorage: 'none' | 'plain' | 'encrypted'
  /** The maker's gateway is offered. */
  gatewayAvailable: boolean
}

export type AiSettingsInput = {
  provider?: AiProvider
  model?: string
  customBaseUrl?: string
  /** Blank to delete the key. */
  apiKey?: string
}

/** The tokens of all answers since `since`. The totals stay on the machine. */
export type AiUsage = {
  requests: number
  promptTokens: number
  completionTokens: number
  totalTokens: number
  cacheHitTokens: number
  cacheMissTokens: number
  lastModel: string
  lastAt: string
  lastTotalTokens: number
  since: string
}

export type ConnectionTestResult = {
  ok: boolean
  message: string
  /** Until the answer. */
  latencyMs?: number
  /** Which model really answered. */
  model?: string
  /** Of a failure: the service has not refused the key, so the key may be good. */
  isKeyUnjudged?: boolean
}

/** The models that are installed on this machine. */
export type OllamaStatus = { isRunning: boolean; models: string[] }
/** `percent` is null while the service tells no sizes. */
export type OllamaPullProgress = { model: string; status: string; percent: number | null }
export type OllamaPullResult = { ok: boolean; message: string }

/** Whether AI features can be offered. A local service needs no key. */
export function isModelConnected({ provider, hasApiKey }: Pick<AiSettingsView, 'provider' | 'hasApiKey'>): boolean {
  return provider === 'ollama' || hasApiKey
}
