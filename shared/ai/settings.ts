// What the pages see of the chosen model service, and what they may change. A key never comes back to a page.

import type { AiProvider } from './providers'
import { isOwnService } from './serviceAddress'

export type AiSettingsView = {
  provider: AiProvider
  /** May be empty. */
  model: string
  customBaseUrl: string
  hasApiKey: boolean
  keyStorage: KeyStorage
  /** The maker's gateway is offered. */
  gatewayAvailable: boolean
}

/** "session" for a key that is in memory only, "plain" for one of an early version that isn't encrypted on the disk. */
export type KeyStorage = 'none' | 'session' | 'plain' | 'encrypted'

export type AiSettingsInput = {
  provider?: AiProvider
  model?: string
  customBaseUrl?: string
  /** Blank to delete the key. */
  apiKey?: string
}

/** The tokens of all answers since `since`. The totals stay on the machine. */
export type AiUsage = {
  /** Whose tokens the service has told. */
  requests: number
  /** Whose tokens nobody has told, such as a stopped answer's. */
  uncountedRequests: number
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
  /** Until the answer, without the time in which the user read the preview. */
  latencyMs?: number
  /** Which model really answered. */
  model?: string
  /** Of a failure: the service has not refused the key, so the key may be good. */
  isKeyUnjudged?: boolean
}

/** A new key, with the service that it is for and the model that shall answer it. */
export type KeyInput = { provider: AiProvider; model: string; apiKey: string }

export type KeyCheckResult = ConnectionTestResult & {
  /** The new key has been stored. */
  isStored: boolean
  /** Of the key that the service has now, the new one or the old. */
  keyStorage: KeyStorage
}

/** The models that are installed on this machine. */
export type OllamaStatus = { isRunning: boolean; models: string[] }
/** `percent` is null while the service tells no sizes. */
export type OllamaPullProgress = { model: string; status: string; percent: number | null }
export type OllamaPullResult = { ok: boolean; message: string }

/** Whether AI features can be offered. */
export function isModelConnected({ provider, customBaseUrl, hasApiKey }: AiSettingsView): boolean {
  return hasApiKey || !needsKey(provider, customBaseUrl)
}

/**
 * Where a service stands: in the country, abroad, or unknown. Behind an address of the user's own may be anybody.
 * `baseUrl` counts for such a service.
 */
export function placeOfService(provider: AiProvider, baseUrl: string): 'home' | 'abroad' | 'unknown' {
  if (provider === 'custom') return isOwnService(baseUrl) ? 'home' : 'unknown'
  return provider === 'openrouter' ? 'abroad' : 'home'
}

/** `baseUrl` counts for a service of the user's own. */
export function needsKey(provider: AiProvider, baseUrl: string): boolean {
  return provider === 'custom' ? !isOwnService(baseUrl) : provider !== 'ollama'
}
