// One real request to the chosen service, on the road that all others take.

import type { ConnectionTestResult } from '../../shared/ai/settings'
import { aiLocalOnly } from '../base/preferences'
import { describeChatError } from './chatErrors'
import type { ChatEndpoint } from './chatRequest'
import { isKeyMissing, readEndpoint } from './endpoint'
import { isLoopbackUrl, LOCAL_ONLY_BLOCK_MESSAGE } from './loopback'
import { ChatHttpError, completeChat } from './transport'

const TIMEOUT_MS = 20_000
const MAX_TOKENS = 8
/** Statistics leave these requests out. */
const CONNECTION_TEST_FEATURE = '连接测试'

/** Ends with its window, so that no preview is left over. */
export async function testAiConnection(signal?: AbortSignal, timeoutMs = TIMEOUT_MS): Promise<ConnectionTestResult> {
  const endpoint = readEndpoint()
  const missing = findMissing(endpoint)
  if (missing) return { ok: false, message: missing, isKeyUnjudged: true }
  const startedAt = Date.now()
  const limit = limitTime(timeoutMs)
  let { model } = endpoint
  try {
    await completeChat({
      baseUrl: endpoint.baseUrl,
      apiKey: endpoint.apiKey,
      model,
      messages: [{ role: 'user', content: '你好' }],
      feature: CONNECTION_TEST_FEATURE,
      maxTokens: MAX_TOKENS,
      noCache: true,
      signal: AbortSignal.any(signal ? [signal, limit.signal] : [limit.signal]),
      onApproval: limit.setPaused,
      onCompletion: (completion) => {
        // Only who counts tokens says which model has served.
        if (completion.completionTokens !== undefined) model = completion.model
      },
    })
    return { ok: true, message: '连接正常', latencyMs: Date.now() - startedAt, model }
  } catch (error) {
    const isRefused = error instanceof ChatHttpError && [401, 403].includes(error.status)
    return { ok: false, message: describeChatError(error, endpoint.provider), isKeyUnjudged: !isRefused }
  } finally {
    limit.setPaused(true)
  }
}

function findMissing(endpoint: ChatEndpoint): string | null {
  if (!endpoint.baseUrl) return '请先填写服务地址'
  if (aiLocalOnly() && !isLoopbackUrl(endpoint.baseUrl)) return LOCAL_ONLY_BLOCK_MESSAGE
  return isKeyMissing(endpoint) ? '尚未填写密钥' : null
}

/** A time limit that stands still while the user reads a preview. */
function limitTime(timeoutMs: number) {
  const controller = new AbortController()
  let left = timeoutMs
  let startedAt = 0
  let timer: NodeJS.Timeout | undefined
  function setPaused(isPaused: boolean) {
    clearTimeout(timer)
    if (isPaused) {
      left -= Date.now() - startedAt
    } else {
      startedAt = Date.now()
      timer = setTimeout(() => controller.abort(), left)
    }
  }
  setPaused(false)
  return { signal: controller.signal, setPaused }
}
