// One real request to the chosen service, on the road that all others take.

import { type AiProvider, isAiProvider } from '../../shared/ai/providers'
import { isOwnService } from '../../shared/ai/serviceAddress'
import type { ConnectionTestResult, KeyCheckResult, KeyInput } from '../../shared/ai/settings'
import { cleanKey, keyStorageOf, readAiSettings, storeKey } from './aiSettings'
import { describeChatError } from './chatErrors'
import type { ChatEndpoint } from './chatRequest'
import { isKeyMissing, readEndpoint, refuseService } from './endpoint'
import { ChatHttpError, completeChat } from './transport'

const TIMEOUT_MS = 20_000
/** A model on the user's own machine is loaded first. */
const LOADING_TIMEOUT_MS = 120_000
const STILL_LOADING = '模型服务两分钟没有应答：大的模型要先装进内存。请等一会儿再试，或换一个小一些的模型'
/** Whoever can't be reached is given up before the time limit. */
const SLOW_ANSWER = '服务连得上，但 20 秒内没有答完：多半正忙，或者模型在思考。可以先用着，一直这样就换一个快一些的模型'
const MAX_TOKENS = 8
/** Statistics leave these requests out. */
const CONNECTION_TEST_FEATURE = '连接测试'

/** Ends with its window, so that no preview is left over. */
export function testAiConnection(
  signal?: AbortSignal,
  { provider, timeoutMs }: { provider?: AiProvider; timeoutMs?: number } = {},
): Promise<ConnectionTestResult> {
  return testEndpoint(readEndpoint(readAiSettings(provider)), signal, timeoutMs)
}

/** Stores a pasted key unless its service refuses it. It replaces an old key only when the service has taken it. */
export async function checkAiKey(
  { provider, model, apiKey }: KeyInput,
  signal: AbortSignal,
): Promise<KeyCheckResult | null> {
  if (!isAiProvider(provider)) throw new Error(`Unknown provider: ${provider}`)
  const endpoint = readEndpoint({ ...readAiSettings(provider), model: String(model) })
  const hadKey = keyStorageOf(provider) !== 'none'
  // At once: the test may have to wait for the user's word, and some services show a key only once.
  if (!hadKey) storeKey(provider, String(apiKey))
  const result = await testEndpoint({ ...endpoint, apiKey: cleanKey(String(apiKey)) }, signal)
  if (signal.aborted) return null
  const isStored = result.ok || (result.isKeyUnjudged === true && !hadKey)
  if (isStored) storeKey(provider, String(apiKey))
  else if (!hadKey) storeKey(provider, '')
  return { ...result, isStored, keyStorage: keyStorageOf(provider) }
}

async function testEndpoint(
  endpoint: ChatEndpoint,
  signal?: AbortSignal,
  timeoutMs = isOwnService(endpoint.baseUrl) ? LOADING_TIMEOUT_MS : TIMEOUT_MS,
): Promise<ConnectionTestResult> {
  const missing = findMissing(endpoint)
  if (missing) return { ok: false, message: missing, isKeyUnjudged: true }
  const limit = limitTime(timeoutMs)
  let { model } = endpoint
  try {
    await completeChat({
      baseUrl: endpoint.baseUrl,
      apiKey: endpoint.apiKey,
      model,
      messages: [{ role: 'user', content: '你好' }],
      feature: CONNECTION_TEST_FEATURE,
      isWithoutMaterial: true,
      maxTokens: MAX_TOKENS,
      noCache: true,
      signal: AbortSignal.any(signal ? [signal, limit.signal] : [limit.signal]),
      onApproval: limit.setPaused,
      onCompletion: (completion) => {
        // Only who counts tokens says which model has served.
        if (completion.completionTokens !== undefined) model = completion.model
      },
    })
    return { ok: true, message: '连接正常', latencyMs: limit.readTime(), model }
  } catch (error) {
    // Others, such as a 403 for a free quota that is used up, say nothing of the key.
    const isRefused = error instanceof ChatHttpError && error.status === 401
    const late = isOwnService(endpoint.baseUrl) ? STILL_LOADING : SLOW_ANSWER
    const message = limit.signal.aborted ? late : describeChatError(error, endpoint.provider)
    return { ok: false, message, isKeyUnjudged: !isRefused }
  } finally {
    limit.setPaused(true)
  }
}

function findMissing(endpoint: ChatEndpoint): string | null {
  if (!endpoint.baseUrl) return '请先填写服务地址'
  return refuseService(endpoint) ?? (isKeyMissing(endpoint) ? '尚未填写密钥' : null)
}

/** A time limit that stands still while the user reads a preview. */
function limitTime(timeoutMs: number) {
  const controller = new AbortController()
  let passedMs = 0
  let startedAt = Date.now()
  let timer: NodeJS.Timeout | undefined
  const readTime = () => passedMs + Date.now() - startedAt
  function setPaused(isPaused: boolean) {
    clearTimeout(timer)
    if (isPaused) {
      passedMs = readTime()
    } else {
      startedAt = Date.now()
      timer = setTimeout(() => controller.abort(), timeoutMs - passedMs)
    }
  }
  setPaused(false)
  return { signal: controller.signal, setPaused, readTime }
}
