// Asks the model for one turn after the other. A reply that can't be read, or that isn't what the turn asks for, is asked for
// once more, and never shown to the user.

import type { ChatMessage } from '../../shared/ai/chat'
import type { AiTier } from '../../shared/ai/tiers'
import type { ChatEndpoint } from '../ai/chatRequest'
import { isWholeAnswer } from '../ai/isWholeAnswer'
import { completeChat } from '../ai/transport'
import {
  type AgentMessage,
  buildTurnMessages,
  fits,
  instructionFor,
  type ModelTurn,
  type ModelTurnRequest,
  parseModelTurn,
} from './modelTurn'

const UNREADABLE = '助手两次返回的格式都无法读取，没有可核实的结论。请重试任务或更换模型'
const CUT_OFF = '模型的回复被截断了：到了长度上限，或被模型服务中断。没有可核实的结论，请把任务拆小一点再试'

/** How much of a bad reply the model sees again. */
const QUOTED_CHARS = 400
/** A shorter text is no answer that stands by itself. */
const MIN_PROSE_CHARS = 40

type ModelCallerOptions = {
  endpoint: Pick<ChatEndpoint, 'baseUrl' | 'apiKey' | 'model' | 'sendFeature'>
  tier: AiTier
  signal: AbortSignal
  complete?: typeof completeChat
}

export type AskModel = (request: ModelTurnRequest) => Promise<ModelTurn>

export function createModelCaller({ endpoint, tier, signal, complete = completeChat }: ModelCallerOptions): AskModel {
  const { baseUrl, apiKey, model, sendFeature } = endpoint
  return async (request) => {
    const messages = buildTurnMessages(request)
    let isCutOff = false
    const ask = (asked: AgentMessage[]) =>
      complete({
        baseUrl,
        apiKey,
        model,
        sendFeature,
        tier,
        signal,
        messages: asked.map(toChatMessage),
        feature: '法库问答',
        askedBy: 'assistant',
        jsonMode: true,
        noCache: true,
        onCompletion: (completion) => {
          isCutOff = !isWholeAnswer(completion)
        },
      })

    const first = await ask(messages)
    const turn = parseModelTurn(first, request)
    if (turn.kind !== 'error' && fits(turn, request)) return turn
    const correction = turn.kind === 'error' ? turn.error : instructionFor(request)
    const second = await ask([
      ...messages,
      { role: 'assistant', content: first.slice(0, QUOTED_CHARS) },
      { role: 'user', content: correction },
    ])
    const repaired = parseModelTurn(second, request)
    if (repaired.kind !== 'error' && fits(repaired, request)) return repaired
    const prose = request.phase === 'act' ? [second, first].map((reply) => reply.trim()).find(isProse) : undefined
    if (prose) return { kind: 'text', text: prose }
    // The run ends there, and says why.
    if (request.mustConclude && repaired.kind === 'tool_calls') return repaired
    throw new Error(isCutOff ? CUT_OFF : UNREADABLE)
  }
}

/** The services know tool results only as answers to calls of their own. */
function toChatMessage({ role, content }: AgentMessage): ChatMessage {
  return { role: role === 'tool' ? 'user' : role, content }
}

/** Some models answer well, yet not in JSON. */
function isProse(reply: string): boolean {
  const looksLikeJson = /[{}[\]]|```|"(?:tool|tools|args|plan|text)"\s*[:：]/.test(reply)
  return reply.length >= MIN_PROSE_CHARS && !looksLikeJson
}
