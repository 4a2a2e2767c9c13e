// What a request wishes beside the bare chat, and how it looks without each wish. Every feature asks for all that it would
// like; a service that refuses a part gets the request without that part.

import { isDeepStrictEqual } from 'node:util'
import type { ChatMessage } from '../../shared/ai/chat'
import type { ChatRequest } from './chatRequest'

/** What is sent. The members after the first three are those that the service's protocol gives a request. */
export type ChatBody = { model: string; messages: ChatMessage[]; stream: boolean; [member: string]: unknown }

type Wish = {
  /** How services refuse it. */
  refusal: RegExp
  without: (body: ChatBody) => ChatBody
}

const STREAMED = { stream: true, stream_options: { include_usage: true } }

/** In tokens. Some services count what a model thinks as a part of its answer. */
const ROOM_FOR_THOUGHTS = 16_000

/** In the order in which they are given up. */
const WISHES = {
  /** That the limit is for the answer alone. No service refuses it in words: the answer is missing then. */
  tightLimit: {
    refusal: /(?!)/,
    without: (body) => (body.max_tokens ? { ...body, max_tokens: Number(body.max_tokens) + ROOM_FOR_THOUGHTS } : body),
  },
  oldLimitName: {
    refusal: /max_completion_tokens/,
    without: ({ max_tokens, ...body }) => (max_tokens ? { ...body, max_completion_tokens: max_tokens } : body),
  },
  temperature: { refusal: /temperature/i, without: ({ temperature: _, ...body }) => body },
  json: { refusal: /response_format|json/i, without: ({ response_format: _, ...body }) => body },
  effort: { refusal: /reasoning|thinking/i, without: ({ reasoning_effort: _, thinking: __, ...body }) => body },
  whole: { refusal: /stream/i, without: (body) => (body.stream ? body : { ...body, ...STREAMED }) },
  usage: { refusal: /stream_options|include_usage/i, without: ({ stream_options: _, ...body }) => body },
  stream: { refusal: /stream/i, without: ({ stream_options: _, ...body }) => ({ ...body, stream: false }) },
  system: {
    refusal: /system (?:role|message|prompt|instruction)|role\W*system/i,
    without: (body) => ({ ...body, messages: joinNeighbours(body.messages, 'user') }),
  },
  turns: {
    refusal: /alternat|consecutive/i,
    without: (body) => ({ ...body, messages: joinNeighbours(body.messages, 'system') }),
  },
  limit: {
    refusal: /max_\w*tokens|length|too (?:long|large)/i,
    without: ({ max_tokens: _, max_completion_tokens: __, ...body }) => body,
  },
} satisfies Record<string, Wish>

export type WishName = keyof typeof WISHES

/** The whole body, without what the service has refused before. */
export function buildBody(request: ChatRequest, isStreamed: boolean, refused: ReadonlySet<WishName>): ChatBody {
  const { model, messages, maxTokens, temperature, reasoningEffort, jsonMode } = request
  const whole: ChatBody = {
    model,
    messages,
    stream: false,
    ...(isStreamed ? STREAMED : {}),
    ...(maxTokens ? { max_tokens: maxTokens } : {}),
    ...(typeof temperature === 'number' ? { temperature } : {}),
    ...(reasoningEffort ? describeEffort(model, reasoningEffort) : {}),
    ...(jsonMode ? { response_format: { type: 'json_object' } } : {}),
  }
  return listNames()
    .filter((name) => refused.has(name))
    .reduce((body, name) => WISHES[name].without(body), whole)
}

/** The wish that the service refuses in so many words, if the body still holds it. */
export function findRefused(body: ChatBody, said: string, refused: ReadonlySet<WishName>): WishName | undefined {
  return listNames().find((name) => !refused.has(name) && WISHES[name].refusal.test(said) && holds(body, name))
}

/** All that a service may mind that only says that something is wrong. */
export function listSpareWishes(body: ChatBody): WishName[] {
  const spare: WishName[] = ['temperature', 'json', 'effort', 'usage', 'system', 'limit']
  return spare.filter((name) => holds(body, name))
}

function listNames(): WishName[] {
  return Object.keys(WISHES) as WishName[]
}

function holds(body: ChatBody, name: WishName): boolean {
  return !isDeepStrictEqual(WISHES[name].without(body), body)
}

/** Models that are told in their own way not to think. */
const MODELS_WITH_THINKING_SWITCH = ['deepseek-flash', 'deepseek-v4-pro']

function describeEffort(model: string, effort: string): object {
  const isSwitchedOff = effort === 'none' && MODELS_WITH_THINKING_SWITCH.includes(model)
  return isSwitchedOff ? { thinking: { type: 'disabled' } } : { reasoning_effort: effort }
}

/** For templates that want user and assistant in turn. */
function joinNeighbours(messages: ChatMessage[], systemRole: ChatMessage['role']): ChatMessage[] {
  const joined: ChatMessage[] = []
  for (const { role: given, content } of messages) {
    const role = given === 'system' ? systemRole : given
    const last = joined.at(-1)
    if (last?.role === role && typeof last.content === 'string' && typeof content === 'string') {
      joined[joined.length - 1] = { role, content: `${last.content}\n\n${content}` }
    } else joined.push({ role, content })
  }
  return joined
}
