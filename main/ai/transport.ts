// The one road by which text reaches a model. Whatever a caller hands in, a stored answer is replayed here, a request that
// no model could read is refused, the privacy step is taken, and real names are put back into the answer.

import { estimateTokens, inputBudgetFor } from '../../shared/ai/contextLimits'
import { withoutThoughts } from '../../shared/ai/withoutThoughts'
import { askService } from './askService'
import type { ChatRequest } from './chatRequest'
import { isWholeAnswer } from './isWholeAnswer'
import { outgoingText } from './outgoingText'
import { type OutgoingChat, passPrivacyStep } from './privacyStep'
import { openArchive } from './replayCache'
import { DEFAULT_FEATURE } from './sendChat'
import { ChatInputTooLargeError, classifyFailure } from './transportErrors'
import { installedHooks } from './transportHooks'

export { ChatHttpError, ChatInputTooLargeError, EgressCanceledError } from './transportErrors'

/** The whole answer. Fails with one of the errors above, with an abort, or with what the network says. */
export function completeChat(request: ChatRequest): Promise<string> {
  return runChat(request)
}

/** Hands on the answer piece by piece, a stored one as one piece, and gives it back whole. Pieces may hold thoughts that nothing
 *  told to be none of the answer yet; the whole never does. What was handed on before a failure stays. */
export function streamChat(request: ChatRequest, onDelta: (text: string) => void): Promise<string> {
  return runChat(request, onDelta)
}

async function runChat(request: ChatRequest, onDelta?: (text: string) => void): Promise<string> {
  const { isUsable = () => true } = request
  const archive = openArchive(request)
  const stored = archive?.replay()
  if (stored && isUsable(stored.response)) {
    request.onCacheHit?.(stored.createdAt)
    onDelta?.(stored.response)
    return stored.response
  }
  return reportTask(request, async () => {
    request.signal?.throwIfAborted()
    refuseTooLong(request)
    const { text, completion } = await readAnswer(await passPrivacyStep(request), onDelta)
    request.onCompletion?.(completion)
    // What is stored would come again at the next try.
    if (isWholeAnswer(completion) && isUsable(text)) archive?.keep(text)
    return text
  })
}

/** With the names back in it. */
async function readAnswer({ request, record, ...outgoing }: OutgoingChat, onDelta?: (text: string) => void) {
  if (!onDelta) {
    const answer = await askService({ request, record })
    return { ...answer, text: outgoing.restore(answer.text) }
  }
  let text = ''
  const restorer = outgoing.createRestorer((restored) => {
    text += restored
    onDelta(restored)
  })
  const answer = await askService({ request, record, onPiece: restorer.push })
  restorer.flush()
  return { ...answer, text: withoutThoughts(text) }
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
