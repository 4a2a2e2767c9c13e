// Which model service the user has chosen, and one key for each. They are read anew at each use, so that a change holds
// from the next request on, in every window.

import { aiOperations } from '../../shared/ai/operations'
import { AI_PROVIDERS, type AiProvider, isAiProvider } from '../../shared/ai/providers'
import { isOtherService, isUnencrypted } from '../../shared/ai/serviceAddress'
import type { AiSettingsInput, AiSettingsView, KeyStorage } from '../../shared/ai/settings'
import { withdrawAiCloudConsent } from '../base/preferences'
import { lockSecret, unlockSecret } from '../base/secrets'
import { settingsFile } from '../base/settingsFile'
import { stopTask } from '../base/tasks'
import { isGatewayAvailable } from './gateway'
import { jsonMember, jsonText } from './jsonMember'

export type AiSettings = {
  provider: AiProvider
  model: string
  /** What each service had when it was last in use. One without a list of its own gets it back. */
  models: Record<string, string>
  customBaseUrl: string
  /** "enc:" and what the system's secret store made of the key. Older files also hold "plain:". */
  keys: Record<string, string>
}

/** Names that the services have given up, with what took their place. */
const LEGACY_MODEL_ALIASES: Partial<Record<AiProvider, Record<string, string>>> = {
  deepseek: { 'deepseek-chat': 'deepseek-flash', 'deepseek-reasoner': 'deepseek-flash' },
  openrouter: { 'deepseek/deepseek-r1': 'deepseek/deepseek-v4.1-flash' },
}

const file = settingsFile('ai-settings.json', withDefaults, { indent: 2 })

/** Keys that can't be encrypted here. They are gone with the program. */
const sessionKeys = new Map<AiProvider, string>()

/** With a `provider` as they would be if it were chosen. */
export function readAiSettings(provider?: AiProvider): AiSettings {
  try {
    return applyInput(file.read(), { provider })
  } catch {
    return applyInput(withDefaults(undefined), { provider })
  }
}

export function getAiSettings(): AiSettingsView {
  const { keys, models, ...settings } = readAiSettings()
  const keyStorage = keyStorageOf(settings.provider)
  return { ...settings, hasApiKey: keyStorage !== 'none', keyStorage, gatewayAvailable: isGatewayAvailable() }
}

/** How the service's key is kept. */
export function keyStorageOf(provider: AiProvider): KeyStorage {
  if (sessionKeys.has(provider)) return 'session'
  const stored = readAiSettings().keys[provider]
  if (!stored) return 'none'
  return stored.startsWith('plain:') ? 'plain' : 'encrypted'
}

/** Throws when the file can't be read or written: all keys would be lost otherwise. */
export function setAiSettings(input: AiSettingsInput): AiSettingsView {
  const old = file.read()
  // First of all, so that at no moment the new service has them.
  if (isOtherService(old.customBaseUrl, applyInput(old, input).customBaseUrl)) {
    replaceKey('custom', '')
    withdrawAiCloudConsent('custom')
  }
  const { provider, customBaseUrl } = file.change((settings) => applyInput(settings, input))
  // The same service, but now everybody on the way can read along: the user has not agreed to that.
  if (isUnencrypted(customBaseUrl) && !isUnencrypted(old.customBaseUrl)) withdrawAiCloudConsent('custom')
  const apiKey = jsonMember(input, 'apiKey')
  if (typeof apiKey === 'string') replaceKey(provider, apiKey)
  return getAiSettings()
}

/** Whatever is still being tried comes too late. */
function replaceKey(provider: AiProvider, key: string): void {
  stopTask(aiOperations.checkAiKey, provider)
  storeKey(provider, key)
}

/** Takes the place of the service's old key; a blank one deletes it. */
export function storeKey(provider: AiProvider, text: string): void {
  const key = cleanKey(text)
  const storedKey = lockSecret(key)
  file.change((settings) => {
    const { [provider]: _old, ...otherKeys } = settings.keys
    return { ...settings, keys: storedKey ? { ...otherKeys, [provider]: storedKey } : otherKeys }
  })
  // The one in memory would win over a newer one on the disk.
  sessionKeys.delete(provider)
  if (key && !storedKey) sessionKeys.set(provider, key)
}

/** Empty when there is none or it can't be read, after the system's secret store was reset for example. */
export function readKey({ provider, keys }: AiSettings): string {
  return sessionKeys.get(provider) ?? cleanKey(unlockSecret(keys[provider] ?? ''))
}

/** What users paste: often the whole address of the request. */
export function normalizeBaseUrl(text: string): string {
  const withoutSlash = text.trim().replace(/\/+$/, '')
  return withoutSlash.replace(/\/chat\/completions$/i, '').replace(/\/+$/, '')
}

function applyInput(settings: AiSettings, input: AiSettingsInput): AiSettings {
  const provider = isAiProvider(jsonMember(input, 'provider'))
    ? (input.provider ?? settings.provider)
    : settings.provider
  const customBaseUrl = jsonMember(input, 'customBaseUrl')
  const models = { ...settings.models, [settings.provider]: settings.model }
  const first = AI_PROVIDERS[provider].models[0] ?? models[provider]
  const suggested = provider === settings.provider ? settings.model : (first ?? '')
  return {
    ...settings,
    provider,
    model: jsonText(input, 'model').trim() || suggested,
    models,
    customBaseUrl: typeof customBaseUrl === 'string' ? normalizeBaseUrl(customBaseUrl) : settings.customBaseUrl,
  }
}

function withDefaults(stored: unknown): AiSettings {
  const defaults = isGatewayAvailable()
    ? { provider: 'kestrane' as const, model: '' }
    : { provider: 'qwen' as const, model: 'qwen-plus' }
  const storedProvider = jsonMember(stored, 'provider')
  const provider = isAiProvider(storedProvider) ? storedProvider : defaults.provider
  const model = jsonText(stored, 'model') || (provider === defaults.provider ? defaults.model : '')
  return {
    provider,
    model: LEGACY_MODEL_ALIASES[provider]?.[model] ?? model,
    customBaseUrl: jsonText(stored, 'customBaseUrl'),
    models: textsOf(stored, 'models'),
    keys: textsOf(stored, 'keys'),
  }
}

function textsOf(stored: unknown, name: string): Record<string, string> {
  const texts = Object.entries(jsonMember(stored, name) ?? {}).filter(([, text]) => typeof text === 'string')
  return Object.fromEntries(texts)
}

/** Keys copied from a chat or a web page come with blanks and characters that nobody sees. */
export function cleanKey(key: string): string {
  return key.replace(/[\s\p{C}]/gu, '')
}
