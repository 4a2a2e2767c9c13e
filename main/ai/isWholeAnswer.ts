import type { ChatCompletion } from './chatRequest'

/** How services say that a model had nothing more to say. The standard knows the first alone. */
const NATURAL_ENDS = ['stop', 'normal', 'eos', 'eos_token', 'end_turn', 'stop_sequence']

/** A stream has ended and told neither a reason nor its end: the connection was lost. */
export const UNFINISHED = 'unfinished'
/** The answer was longer than its caller can use, and wasn't read to its end. */
export const ENDLESS = 'endless'

/** False for an answer that the service has broken off, for whatever reason: its length, a filter, a machine without room.
 *  Who gives no reason has come to the end. */
export function isWholeAnswer({ finishReason }: Pick<ChatCompletion, 'finishReason'>): boolean {
  return finishReason === '' || NATURAL_ENDS.includes(finishReason.toLowerCase())
}
