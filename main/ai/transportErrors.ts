// How a model call fails. None of these errors carries the request: errors are logged whole.

import { contextOverflowMessage } from '../../shared/ai/contextLimits'
import { parseJson } from '../../shared/base/parseJson'
import { jsonText } from './jsonMember'

const MAX_DETAIL = 300
/** Where services say what is wrong. */
const SAID_AT = [['error', 'message'], ['error'], ['message'], ['msg'], ['error_msg'], ['detail']]

/** The service refused the request or answered with nothing that can be read. `describeChatError` speaks to users. */
export class ChatHttpError extends Error {
  /** The beginning of what the service says. */
  readonly detail: string

  constructor(
    readonly status: number,
    answered: string,
    /** After which the service wants to be asked again. */
    readonly retryAfterMs?: number,
  ) {
    super(`chat completion failed with status ${status}`)
    const body = parseJson(answered)
    const said = SAID_AT.map((path) => jsonText(body, ...path)).find(Boolean)
    this.detail = (said ?? answered).slice(0, MAX_DETAIL)
  }
}

/** The text was not sent, by the user's own word or by a switch; earlier steps of the same task may have been. The message is
 *  for the user. */
export class EgressCanceledError extends Error {
  constructor(message = '已取消：这一步的材料没有发送') {
    super(message)
  }
}

/** The message is for the user. */
export class ChatInputTooLargeError extends Error {
  constructor(model: string, estimated: number, budget: number) {
    super(contextOverflowMessage({ model, estimated, budget }))
  }
}

export type FailureClass = 'canceled' | 'upstream' | 'network' | 'other'

/** All that statistics learn of a failure. */
export function classifyFailure(error: unknown): FailureClass {
  if (error instanceof EgressCanceledError) return 'other'
  const { name, message } = error instanceof Error ? error : { name: '', message: String(error) }
  if (/abort|cancel/i.test(`${name} ${message}`)) return 'canceled'
  if (error instanceof ChatHttpError) return 'upstream'
  return /fetch|network|ENOTFOUND|ECONNR|timeout/i.test(message) ? 'network' : 'other'
}
