// The service that the settings name, ready for a request.

import { AI_PROVIDERS, type AiProvider } from '../../shared/ai/providers'
import { describeBadAddress, serviceHostOf } from '../../shared/ai/serviceAddress'
import { needsKey } from '../../shared/ai/settings'
import { aiLocalOnly } from '../base/preferences'
import { normalizeBaseUrl, readAiSettings, readKey } from './aiSettings'
import type { ChatEndpoint } from './chatRequest'
import { gatewayBaseUrl } from './gateway'
import { isLoopbackUrl, isPassedOn, LOCAL_ONLY_BLOCK_MESSAGE } from './loopback'

/** As the settings say, whole or not. */
export function readEndpoint(settings = readAiSettings()): ChatEndpoint {
  const { provider, model, customBaseUrl } = settings
  const isGateway = provider === 'kestrane'
  return {
    baseUrl: baseUrlOf(provider, customBaseUrl),
    apiKey: readKey(settings),
    // The gateway chooses a model for each task.
    model: model || (isGateway ? 'auto' : ''),
    provider,
    sendFeature: isGateway,
  }
}

/** Throws a sentence for the user when something is missing, or when the switch for local models forbids the service. */
export function requireEndpoint(): ChatEndpoint {
  const endpoint = readEndpoint()
  const { baseUrl, provider, model } = endpoint
  if (!baseUrl) throw new Error('请先在设置的「AI 助手」里填写服务地址')
  const refusal = refuseService(endpoint)
  if (refusal !== null) throw new Error(refusal)
  if (isKeyMissing(endpoint)) {
    throw new Error(
      provider === 'kestrane' ? '请先在设置的「AI 助手」里粘贴访问令牌' : '请先在设置的「AI 助手」里填写密钥',
    )
  }
  if (!model) throw new Error('请先在设置的「AI 助手」中填写模型名称')
  return endpoint
}

/** Why nothing may be sent there, in a sentence for the user: before anybody is asked, and before the ledger tells of it. */
export function refuseService({ baseUrl, model }: ChatEndpoint): string | null {
  if (!isWebAddress(baseUrl)) return `${describeBadAddress(baseUrl)}。请在设置的「AI 助手」里改正，材料没有发送`
  if (isLoopbackUrl(baseUrl) && isPassedOn(model)) {
    return `${model} 不在本机运行，材料会被转到云端，所以没有发送。请在设置的「AI 助手」里换一个下载到本机的模型`
  }
  return aiLocalOnly() && !isLoopbackUrl(baseUrl) ? LOCAL_ONLY_BLOCK_MESSAGE : null
}

export function isWebAddress(baseUrl: string): boolean {
  return serviceHostOf(baseUrl) !== null && URL.canParse(baseUrl)
}

export function isKeyMissing({ provider, baseUrl, apiKey }: ChatEndpoint): boolean {
  return !apiKey && needsKey(provider, baseUrl)
}

function baseUrlOf(provider: AiProvider, customBaseUrl: string): string {
  if (provider === 'custom') return normalizeBaseUrl(customBaseUrl)
  return provider === 'kestrane' ? gatewayBaseUrl() : AI_PROVIDERS[provider].baseUrl
}
