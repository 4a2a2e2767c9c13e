// Reads what a service answers, whole or piece by piece. Services report a late failure inside a reply that looks like a
// success: that is no answer.

import { parseJson } from '../../shared/base/parseJson'
import type { ChatCompletion, ChatRequest } from './chatRequest'
import { jsonMember, jsonText } from './jsonMember'
import { type ChatUsage, extractSseDeltas, normalizeUsage } from './sseReader'
import { ChatHttpError } from './transportErrors'

export type Answer = { text: string; usage: ChatUsage | null; completion: ChatCompletion }

export async function readWholeReply(reply: Response, request: ChatRequest): Promise<Answer> {
  const text = await reply.text()
  const body = parseJson(text)
  refuseError(reply, jsonMember(body, 'error'))
  if (!Array.isArray(jsonMember(body, 'choices'))) throw new ChatHttpError(reply.status, text.trim())
  const usage = normalizeUsage(jsonText(body, 'model') || request.model, jsonMember(body, 'usage'))
  return {
    text: jsonText(body, 'choices', 0, 'message', 'content'),
    usage,
    completion: {
      model: jsonText(body, 'model') || request.model,
      finishReason: jsonText(body, 'choices', 0, 'finish_reason'),
      maxTokens: request.maxTokens,
      completionTokens: usage?.completionTokens,
    },
  }
}

/** Hands on each piece as it comes. The answer's text is left to the caller, who may still change the pieces. */
export async function readStreamedReply(
  reply: Response,
  request: ChatRequest,
  onDelta: (text: string) => void,
): Promise<Omit<Answer, 'text'>> {
  if (!reply.body) throw new ChatHttpError(reply.status, '')
  let finishReason = ''
  let usage: ChatUsage | null = null
  let hasEvents = false
  // What a service answers that sends no events at all: a web page, or its error as plain JSON.
  let unread = ''
  for await (const events of readEvents(reply.body)) {
    for (const delta of events.deltas) onDelta(delta)
    refuseError(reply, events.error)
    usage = events.usage ?? usage
    finishReason = events.finishReason || finishReason
    hasEvents ||= events.eventCount > 0
    if (!hasEvents) unread += events.text
  }
  if (!hasEvents) {
    refuseError(reply, jsonMember(parseJson(unread), 'error'))
    throw new ChatHttpError(reply.status, unread.trim())
  }
  usage &&= { ...usage, model: usage.model || request.model }
  const { maxTokens } = request
  const model = usage?.model ?? request.model
  return { usage, completion: { model, finishReason, maxTokens, completionTokens: usage?.completionTokens } }
}

/** Ends at "[DONE]", whatever comes behind it; the connection is closed then. */
async function* readEvents(body: ReadableStream<Uint8Array>) {
  const decoder = new TextDecoder()
  let buffer = ''
  // Leaving the loop cancels the body.
  for await (const bytes of body) {
    const text = decoder.decode(bytes, { stream: true })
    // The standard allows both line ends. A pair may also be split between two pieces.
    const events = extractSseDeltas((buffer + text).replaceAll('\r\n', '\n'))
    buffer = events.rest
    yield { ...events, text }
    if (events.isDone) return
  }
}

/** The status that the service tells inside its error, when it is one of a failure. */
function refuseError(reply: Response, error: unknown): void {
  if (error === undefined || error === null) return
  const code = Number(jsonMember(error, 'code'))
  const status = code >= 400 && code <= 599 ? code : reply.status
  throw new ChatHttpError(status, jsonText(error, 'message') || JSON.stringify(error))
}
