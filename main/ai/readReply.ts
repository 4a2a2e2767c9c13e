// Reads what a service answers. Some send a whole answer where a stream was asked for, or a stream for a whole one: what
// arrives decides. Services report a late failure inside a reply that looks like a success: that is no answer.

import { parseJson } from '../../shared/base/parseJson'
import type { ChatCompletion, ChatRequest } from './chatRequest'
import { ENDLESS, UNFINISHED } from './isWholeAnswer'
import { jsonMember, jsonText } from './jsonMember'
import { type ChatUsage, extractSseDeltas, holdsThoughts, normalizeUsage, readContent } from './sseReader'
import { createThoughtFilter } from './thoughtFilter'
import { ChatHttpError } from './transportErrors'

export type Answer = {
  usage: ChatUsage | null
  completion: ChatCompletion
  /** The model has thought before it answered. */
  hasThoughts: boolean
}

/** No answer comes near these, also with all that services write around each word. */
const MAX_REPLY_BYTES = 64 * 1024 * 1024
/** In one event, or in a whole answer. */
const MAX_EVENT_CHARS = 2 * 1024 * 1024

/** Hands on the answer as it comes, in one piece or in many. */
export async function readReply(
  reply: Response,
  { model, maxTokens, maxChars = Number.POSITIVE_INFINITY }: ChatRequest,
  onText: (text: string) => void,
): Promise<Answer> {
  let length = 0
  const answer = createThoughtFilter((text) => {
    length += text.length
    onText(text)
  })
  const told = await readBody(reply, answer.push, () => length > maxChars)
  const hasThought = answer.finish()
  const usage = told.usage && { ...told.usage, model: told.usage.model || model }
  const completion = {
    model: told.model || model,
    finishReason: told.finishReason,
    maxTokens,
    completionTokens: usage?.completionTokens,
    promptTokens: usage?.promptTokens,
  }
  return { usage, completion, hasThoughts: hasThought || told.hasThoughts || Boolean(usage?.thoughtTokens) }
}

/** What a service tells of its answer. The model's name is empty when it keeps that to itself. */
type Told = { model: string; usage: ChatUsage | null; finishReason: string; hasThoughts: boolean }

async function readBody(reply: Response, onText: (text: string) => void, isEnough: () => boolean): Promise<Told> {
  const told: Told = { model: '', usage: null, finishReason: UNFINISHED, hasThoughts: false }
  let hasEvents = false
  let unread = ''
  for await (const events of readEvents(reply)) {
    for (const delta of events.deltas) onText(delta)
    refuseError(reply, events.error)
    told.usage = events.usage ?? told.usage
    told.hasThoughts ||= events.hasThoughts
    told.finishReason = events.finishReason || told.finishReason
    // Who ends properly and gives no reason has nothing more to say.
    if (events.isDone && told.finishReason === UNFINISHED) told.finishReason = ''
    if (isEnough()) return { ...told, finishReason: ENDLESS }
    hasEvents ||= events.eventCount > 0
    if (!hasEvents) unread += events.text
  }
  return hasEvents ? { ...told, model: told.usage?.model ?? '' } : readWhole(reply, unread, onText)
}

/** Ends at "[DONE]", whatever comes behind it; the connection is closed then. */
async function* readEvents({ status, body }: Response) {
  const decoder = new TextDecoder()
  let buffer = ''
  let size = 0
  // Leaving the loop cancels the body.
  for await (const bytes of body ?? []) {
    size += bytes.length
    if (size > MAX_REPLY_BYTES || buffer.length > MAX_EVENT_CHARS) {
      throw new ChatHttpError(status, '回答没有尽头，已停止接收')
    }
    const text = decoder.decode(bytes, { stream: true })
    buffer += text
    // The standard allows both line ends. A pair may also be split between two pieces. Without one no event has ended, and a long
    // answer isn't read anew with each piece.
    const mayEnd = /[\r\n]/.test(text)
    const events = extractSseDeltas(mayEnd ? buffer.replaceAll('\r\n', '\n') : '')
    if (mayEnd) buffer = events.rest
    yield { ...events, text }
    if (events.isDone) return
  }
  // The last event may lack its end.
  yield { ...extractSseDeltas(`${buffer}\n\n`), text: '' }
}

/** One JSON object, or what a service answers that is no model: a web page, or its error. */
function readWhole(reply: Response, text: string, onText: (text: string) => void): Told {
  const body = parseJson(text)
  refuseError(reply, jsonMember(body, 'error'))
  if (!Array.isArray(jsonMember(body, 'choices'))) throw new ChatHttpError(readStatus(reply, body), text.trim())
  const message = jsonMember(body, 'choices', 0, 'message')
  onText(readContent(jsonMember(message, 'content')))
  const model = jsonText(body, 'model')
  return {
    model,
    usage: normalizeUsage(model, jsonMember(body, 'usage')),
    finishReason: jsonText(body, 'choices', 0, 'finish_reason'),
    hasThoughts: holdsThoughts(message),
  }
}

/** An empty error tells of none. */
function refuseError(reply: Response, error: unknown): void {
  if (!error || JSON.stringify(error) === '{}') return
  throw new ChatHttpError(readStatus(reply, error), JSON.stringify({ error }))
}

/** The status that the service tells inside its error, when it is one of a failure. */
function readStatus({ status }: Response, error: unknown): number {
  const code = Number(jsonMember(error, 'code'))
  return code >= 400 && code <= 599 ? code : status
}
