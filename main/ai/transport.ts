// The one road by which text reaches a model. Whatever a caller hands in, a stored answer is replayed here, a request that
// no model could read is refused, the privacy step is taken, and real names are put back into the answer.

import { estimateTokens, inputBudgetFor } from '../../shared/ai/contextLimits'
import { withoutThoughts } from '../../shared/ai/withoutThoughts'
import type { ChatRequest } from './chatRequest'
import { isWholeAnswer } from './isWholeAnswer'
import { outgoingText } from './outgoingText'
import { type OutgoingChat, passPrivacyStep } from './privacyStep'
import { type Answer, readReply } from './readReply'
import { openArchive } from './replayCache'
import { DEFAULT_FEATURE, sendChat } from './sendChat'
import { ChatInputTooLargeError, classifyFailure } from './transportErrors'
import { installedHooks } from './transportHooks'
import { recordAiUsage } from './usage'

export { ChatHttpError, ChatInputTooLargeError, EgressCanceledError } from './transportErrors'

/** The whole answer. Fails with one of the errors above, with an abort, or with what the network says. */
export function completeChat(request: ChatRequest): Promise<string> {
  return runChat(request, async (outgoing) => {
    let text = ''
    const reply = await sendChat(outgoing.request, outgoing.counters, false)
    const answer = await readReply(reply, request, (piece) => {
      text += piece
    })
    return { ...answer, text: outgoing.restore(text) }
  })
}

/** Hands on the answer piece by piece, a stored one as one piece, and gives it back whole, without thoughts that went out
 *  before anything told that they were none. What was handed on before a failure stays. */
export function streamChat(request: ChatRequest, onDelta: (text: string) => void): Promise<string> {
  const readAnswer = async (outgoing: OutgoingChat): Promise<WholeAnswer> => {
    let text = ''
    const restorer = outgoing.createRestorer((restored) => {
      text += restored
      onDelta(restored)
    })
    const reply = await sendChat(outgoing.request, outgoing.counters, true)
    const answer = await readReply(reply, request, (delta) => restorer.push(delta))
    restorer.flush()
    return { ...answer, text: withoutThoughts(text) }
  }
  return runChat(request, readAnswer, onDelta)
}

type WholeAnswer = Answer & { text: string }

async function runChat(
  request: ChatRequest,
  readAnswer: (outgoing: OutgoingChat) => Promise<WholeAnswer>,
  onReplay?: (text: string) => void,
): Promise<string> {
  const { isUsable = () => true } = request
  const archive = openArchive(request)
  const stored = archive?.replay()
  if (stored && isUsable(stored.response)) {
    request.onCacheHit?.(stored.createdAt)
    onReplay?.(stored.response)
    return stored.response
  }
  return reportTask(request, async () => {
    request.signal?.throwIfAborted()
    refuseTooLong(request)
    const { text, usage, completion } = await askWithRoom(await passPrivacyStep(request), readAnswer)
    if (usage) recordAiUsage(usage)
    request.onCompletion?.(completion)
    // What is stored would come again at the next try.
    if (isWholeAnswer(completion) && isUsable(text)) archive?.keep(text)
    return text
  })
}

/** Services, each with its model, that count thoughts as a part of the answer: a limit would end it before its first word. */
const thinkingServices = new Set<string>()

async function askWithRoom(
  outgoing: OutgoingChat,
  readAnswer: (outgoing: OutgoingChat) => Promise<WholeAnswer>,
): Promise<WholeAnswer> {
  const { baseUrl, model } = outgoing.request
  const service = `${baseUrl}|${model}`
  if (!thinkingServices.has(service)) {
    const answer = await readAnswer(outgoing)
    if (!isLostInThought(outgoing.request, answer)) return answer
    if (answer.usage) recordAiUsage(answer.usage)
    thinkingServices.add(service)
  }
  return readAnswer({ ...outgoing, request: { ...outgoing.request, maxTokens: undefined } })
}

function isLostInThought({ maxTokens, isWithoutMaterial }: ChatRequest, { text, completion }: WholeAnswer): boolean {
  return Boolean(maxTokens) && !isWithoutMaterial && completion.finishReason === 'length' && text.trim() === ''
}

async function reportTask<Result>(request: ChatRequest, run: () => Promise<Result>): Promise<Result> {
  const { feature = DEFAULT_FEATURE, tier } = request
  const task = { feature, ...(tier ? { tier } : {}) }
  const startedAt = Date.now()
  installedHooks.recordTask?.({ ...task, phase: 'start' })
  try {
    const result = await run()
    installedHooks.recordTask?.({ ...task, phase: 'done', durationMs: Date.now() - startedAt })
    return result
  } catch (error) {
    const durationMs = Date.now() - startedAt
    installedHooks.recordTask?.({ ...task, phase: 'fail', durationMs, reason: classifyFailure(error) })
    throw error
  }
}

/** Before anybody is shown a preview of what could not be sent anyway. */
function refuseTooLong({ model, maxTokens, messages }: ChatRequest): void {
  const budget = inputBudgetFor(model, maxTokens)
  if (budget === null) return
  const estimated = estimateTokens(outgoingText(messages))
  if (estimated > budget) throw new ChatInputTooLargeError(model, estimated, budget)
}
