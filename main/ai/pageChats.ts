// Chats whose prompts the pages write themselves: drafts, digests, summaries of a case folder. The answer goes to the page
// that asked, piece by piece.

import type { ChatMessage } from '../../shared/ai/chat'
import type { AiStreamNews } from '../../shared/ai/pageChats'
import type { AiTier } from '../../shared/ai/tiers'
import type { Task } from '../base/serve'
import { describeChatError } from './chatErrors'
import type { ChatEndpoint, ChatRequest } from './chatRequest'
import { ensureCloudSendConsent } from './consent'
import { isKeyMissing, readEndpoint, refuseService } from './endpoint'
import { isWholeAnswer } from './isWholeAnswer'
import { gateTier } from './tierGate'
import { streamChat } from './transport'
import { doubtAnswer } from './unfounded'

/** Ends with one event, "done" or "error". A chat that was cancelled says nothing more. */
export async function startAiChat(
  task: Task,
  requestId: string,
  messages: ChatMessage[],
  feature: string,
  rawTier?: unknown,
  isFresh?: unknown,
): Promise<void> {
  const tell = (news: AiStreamNews) => task.push('onAiStreamEvent', { requestId, ...news })
  const { tier, refusal } = gateTier(rawTier)
  tell(
    tier === undefined
      ? { kind: 'error', message: refusal }
      : await runPageChat({ messages, feature, tier, isFresh: isFresh === true, signal: task.signal }, tell),
  )
}

type PageChat = { messages: ChatMessage[]; feature: string; tier: AiTier; isFresh: boolean; signal: AbortSignal }

/** Answers how it ended. */
async function runPageChat(chat: PageChat, tell: (news: AiStreamNews) => void): Promise<AiStreamNews> {
  const endpoint = readEndpoint()
  const { baseUrl, apiKey, model, provider } = endpoint
  const refusal = refuseEndpoint(endpoint) ?? (await ensureCloudSendConsent(provider, baseUrl))
  if (refusal !== null) return { kind: 'error', message: refusal }
  let isCutOff = false
  const request: ChatRequest = {
    ...chat,
    baseUrl,
    apiKey,
    model,
    onCacheHit: (at) => tell({ kind: 'cached', at }),
    onCompletion: (completion) => {
      isCutOff = !isWholeAnswer(completion)
    },
  }
  try {
    const answer = await streamChat(request, (delta) => tell({ kind: 'chunk', delta }))
    return { kind: 'done', isCutOff, doubts: doubtAnswer(answer, chat.messages) }
  } catch (error) {
    return { kind: 'error', message: describeChatError(error, provider) }
  }
}

function refuseEndpoint(endpoint: ChatEndpoint): string | null {
  if (!endpoint.baseUrl || isKeyMissing(endpoint)) return 'AI 尚未配置，请到设置中完成模型配置'
  return refuseService(endpoint)
}
