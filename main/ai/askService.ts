// Asks a service until it has answered as well as it can: without what it refuses, with more room when the model has only
// thought, and later when it is busy. What it has taught holds for all features until the program ends.

import { contextLimitFor, estimateTokens } from '../../shared/ai/contextLimits'
import { getFocusedAppWindow, listAppWindows, pushEvent } from '../base/appWindows'
import { countAnswer, isBusy, waitForTurn } from './busyService'
import { describeKnownFault } from './chatErrors'
import type { ChatRequest } from './chatRequest'
import { outgoingText } from './outgoingText'
import { type Answer, readReply } from './readReply'
import { type MaskRecord, sendChat } from './sendChat'
import { ChatHttpError, ChatInputTooLargeError } from './transportErrors'
import { recordAiUsage } from './usage'
import { buildBody, type ChatBody, findRefused, listSpareWishes, type WishName } from './wishes'

/** What each service has refused, with its model. */
const refusedWishes = new Map<string, ReadonlySet<WishName>>()

/** What a model counts may be that much less than the estimate. */
const COUNT_MARGIN = 0.9

/** In all about a minute. */
const MAX_PAUSES = 6

type Asked = {
  /** With masked messages. */
  request: ChatRequest
  record: MaskRecord
  /** Hears a streamed answer as it comes. That can't be taken back: a failure after the first piece is final. */
  onPiece?: (piece: string) => void
}

type WholeAnswer = Answer & { text: string }

export async function askService(asked: Asked): Promise<WholeAnswer> {
  const { request, onPiece } = asked
  const service = `${request.baseUrl}|${request.model}`
  const refused = new Set(refusedWishes.get(service))
  let pauses = request.isWithoutMaterial ? MAX_PAUSES : 0
  while (true) {
    const body = buildBody(request, onPiece !== undefined, refused)
    const reply = await tryBody(asked, body, service)
    const hasFailed = reply instanceof ChatHttpError
    if (hasFailed && pauses < MAX_PAUSES && isBusy(reply)) {
      if (request.onWait) request.onWait()
      else pushEvent(getFocusedAppWindow() ?? listAppWindows()[0] ?? null, 'onServiceBusy')
      pauses = await waitForTurn(service, reply, pauses, request.signal)
      continue
    }
    const minded = hasFailed ? findMinded(reply, body, refused) : findTooTight(reply, asked, refused)
    if (minded.length > 0) {
      for (const wish of minded) refused.add(wish)
      continue
    }
    if (hasFailed) throw reply
    refusedWishes.set(service, reply.hasThoughts ? refused.add('tightLimit') : refused)
    refuseHalfRead(request, reply)
    return reply
  }
}

/** Answers a failure that another try may mend. */
async function tryBody(
  { request, record, onPiece }: Asked,
  body: ChatBody,
  service: string,
): Promise<WholeAnswer | ChatHttpError> {
  let text = ''
  const takePiece = (piece: string) => {
    text += piece
    onPiece?.(piece)
  }
  try {
    const reply = await sendChat(request, body, record)
    let usage: Answer['usage'] = null
    try {
      const answer = await countAnswer(service, readReply(reply, request, takePiece))
      usage = answer.usage
      return { ...answer, text }
    } finally {
      // One that breaks off or is stopped has its price too.
      recordAiUsage(usage)
    }
  } catch (error) {
    if (error instanceof ChatHttpError && !(onPiece && text)) return error
    throw error
  }
}

/** The wishes behind a refusal. None when it is about something else, such as the material. */
function findMinded({ status, detail }: ChatHttpError, body: ChatBody, refused: ReadonlySet<WishName>): WishName[] {
  if (![400, 422, 500].includes(status)) return []
  const named = findRefused(body, detail, refused)
  if (named) return [named]
  return status === 500 || describeKnownFault(detail) ? [] : listSpareWishes(body)
}

/** More room for an answer that the model's thoughts have left none, as long as nobody has heard of it. */
function findTooTight(
  { text, completion, hasThoughts }: WholeAnswer,
  { request, onPiece }: Asked,
  refused: ReadonlySet<WishName>,
): WishName[] {
  const { maxTokens, isWithoutMaterial, isUsable = () => true } = request
  const isLost = !text.trim() || (!onPiece && (hasThoughts || !isUsable(text)))
  if (!maxTokens || isWithoutMaterial || !isLost || !/length|max_tokens/i.test(completion.finishReason)) return []
  const [next] = (['tightLimit', 'limit'] as const).filter((wish) => !refused.has(wish))
  return next ? [next] : []
}

/** Local runners drop the beginning of what they have no room for, and say nothing. Then they count just as much as their window
 *  holds, a round number. Any other small count is fine: some leave out what they had read before. The models of a known window are
 *  no local ones, and what is too long for them was never sent. */
function refuseHalfRead({ model, messages }: ChatRequest, { usage }: Answer): void {
  if (contextLimitFor(model) !== null) return
  const read = usage?.promptTokens ?? 0
  const sent = estimateTokens(outgoingText(messages).replaceAll(/\s+/g, ' '))
  if (read > 0 && read % 1024 === 0 && read < COUNT_MARGIN * sent) throw new ChatInputTooLargeError(model, sent, read)
}
