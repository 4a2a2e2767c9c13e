// Some services take one request at a time, and all have moments in which they are full. The next request waits then.

import { pause } from '../base/pause'
import { describeKnownFault } from './chatErrors'
import type { ChatHttpError } from './transportErrors'

/** The answers that each service is writing for this program. */
const written = new Map<string, Set<Promise<unknown>>>()

const MAX_PAUSE_MS = 30_000
const LONGEST_ANSWER_MS = 10 * 60_000

/** Others can wait for the end of this answer. */
export async function countAnswer<Answer>(service: string, answer: Promise<Answer>): Promise<Answer> {
  const answers = written.get(service) ?? new Set()
  written.set(service, answers)
  const end = answer.catch(() => {})
  answers.add(end)
  try {
    return await answer
  } finally {
    answers.delete(end)
  }
}

/** Too much was asked at once, or a model is still being loaded. An account without money stays without. */
export function isBusy({ status, detail, retryAfterMs = 0 }: ChatHttpError): boolean {
  return [429, 503, 529].includes(status) && retryAfterMs <= MAX_PAUSE_MS && !describeKnownFault(detail)
}

/** Until an answer of ours is written, however long that takes, and without one for a pause that grows with `pauses`. Answers
 *  how many pauses there have been now. */
export async function waitForTurn(
  service: string,
  { retryAfterMs }: ChatHttpError,
  pauses: number,
  signal?: AbortSignal,
): Promise<number> {
  const answers = [...(written.get(service) ?? [])]
  if (answers.length > 0) {
    await Promise.race([...answers, pause(LONGEST_ANSWER_MS, signal)])
    return pauses
  }
  await pause(Math.min(retryAfterMs ?? 1000 * 2 ** pauses, MAX_PAUSE_MS), signal)
  return pauses + 1
}
