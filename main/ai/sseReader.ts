// Reads what services that speak the OpenAI protocol answer: the events of a stream, and the usage that each vendor
// writes in its own way.

import { asRecord, isRecord } from '../../shared/base/asRecord'
import { parseJson } from '../../shared/base/parseJson'
import { jsonMember, jsonText } from './jsonMember'

/** The tokens of one answer. */
export type ChatUsage = {
  /** As the service names it; empty when it doesn't. */
  model: string
  promptTokens: number
  completionTokens: number
  totalTokens: number
  /** Of the prompt: what the vendor had in its own cache, and what it had not. Both 0 when it doesn't tell. */
  cacheHitTokens: number
  cacheMissTokens: number
  /** Of the completion: what the model has thought. */
  thoughtTokens: number
}

export type StreamedEvents = {
  /** The pieces of the answer, in order. */
  deltas: string[]
  /** The unfinished tail, for the next call. */
  rest: string
  isDone: boolean
  /** The last that was told. */
  usage: ChatUsage | null
  /** How many events could be read. */
  eventCount: number
  finishReason: string
  hasThoughts: boolean
  /** What went wrong after the answer had begun. */
  error?: unknown
}

/** Null when it tells nothing. */
export function normalizeUsage(model: string, usage: unknown): ChatUsage | null {
  const count = (...path: string[]) => {
    const value = jsonMember(usage, ...path)
    return typeof value === 'number' ? value : undefined
  }
  const promptTokens = count('prompt_tokens') ?? 0
  const completionTokens = count('completion_tokens') ?? 0
  if (!promptTokens && !completionTokens) return null
  const hits = count('prompt_cache_hit_tokens') ?? count('prompt_tokens_details', 'cached_tokens')
  const misses = count('prompt_cache_miss_tokens')
  return {
    model,
    promptTokens,
    completionTokens,
    totalTokens: count('total_tokens') ?? promptTokens + completionTokens,
    cacheHitTokens: hits ?? 0,
    cacheMissTokens: misses ?? (hits === undefined ? 0 : Math.max(0, promptTokens - hits)),
    thoughtTokens: count('completion_tokens_details', 'reasoning_tokens') ?? 0,
  }
}

/** Takes the complete events out of what has arrived so far. */
export function extractSseDeltas(buffer: string): StreamedEvents {
  // Some services leave out the empty line that ends an event.
  const events = buffer.replaceAll(/^(data:.*\n)(?!\n)/gm, '$1\n').split('\n\n')
  const found: StreamedEvents = {
    deltas: [],
    rest: events.pop() ?? '',
    isDone: false,
    usage: null,
    eventCount: 0,
    finishReason: '',
    hasThoughts: false,
  }
  for (const event of events) {
    for (const line of event.split('\n')) readLine(line.trim(), found)
    if (/^event: ?error\s*$/m.test(event)) found.error ||= event.replace(/^event:.*$|^data: ?/gm, '').trim()
  }
  return found
}

function readLine(line: string, found: StreamedEvents): void {
  if (!line.startsWith('data:')) return
  const payload = line.slice('data:'.length).trim()
  if (payload === '[DONE]') {
    found.isDone = true
    return
  }
  const chunk = parseJson(payload)
  if (!isRecord(chunk)) return
  found.eventCount++
  found.error ||= jsonMember(chunk, 'error') || (isFailure(chunk) && chunk)
  const message = jsonMember(chunk, 'choices', 0, 'delta')
  const delta = readContent(jsonMember(message, 'content'))
  if (delta) found.deltas.push(delta)
  found.hasThoughts ||= holdsThoughts(message)
  found.finishReason = jsonText(chunk, 'choices', 0, 'finish_reason') || found.finishReason
  found.usage = normalizeUsage(jsonText(chunk, 'model'), jsonMember(chunk, 'usage')) ?? found.usage
}

/** Some gateways tell a late failure without the member "error", and some a success in the same words. */
function isFailure(chunk: unknown): boolean {
  const choices = jsonMember(chunk, 'choices')
  if (Array.isArray(choices) && choices.length > 0) return false
  return [chunk, jsonMember(chunk, 'base_resp')].some((told) => {
    const code = ['code', 'status_code', 'error_code', 'status']
      .map((name) => jsonMember(told, name))
      .find((one) => one !== undefined)
    const hasWords = ['message', 'msg', 'error_msg', 'status_msg', 'detail'].some((name) => jsonMember(told, name))
    return (hasWords || jsonMember(told, 'error_code')) && !/^(?:0|200|ok|success)$/i.test(String(code))
  })
}

/** A text, or a list of parts of which some are text. */
export function readContent(content: unknown): string {
  if (!Array.isArray(content)) return typeof content === 'string' ? content : ''
  return content.map((part) => jsonText(part, 'text')).join('')
}

/** Beside the answer, as in `reasoning_content`. */
export function holdsThoughts(message: unknown): boolean {
  return Object.entries(asRecord(message)).some(([name, value]) => /reason|think/i.test(name) && value)
}
