// A streamed answer as a growing text. A service sends a few letters at a time: pages draw what has come together.

import type { ChatMessage } from '../../shared/ai/chat'
import type { AiTier } from '../../shared/ai/tiers'
import { streamAiChat } from './streamAiChat'

/** `cutOff`: the answer reached the service's greatest length, and stops in mid-sentence. */
export type AnswerEnd = { kind: 'done' | 'cutOff' | 'stopped' } | { kind: 'error'; message: string }

type AnswerRequest = {
  messages: ChatMessage[]
  /** The name of the task in the ledger of what was sent. */
  feature: string
  tier?: AiTier
  /** Between two drawings. */
  pauseMs?: number
  onText: (answer: string) => void
  /** Comes once, with all that has arrived. */
  onEnd: (answer: string, end: AnswerEnd) => void
}

/** `stop` ends it at once. */
export type RunningAnswer = { stop: () => void }

const DRAWING_PAUSE_MS = 50

export function collectAnswer(request: AnswerRequest): RunningAnswer {
  const { messages, feature, tier, pauseMs = DRAWING_PAUSE_MS, onText, onEnd } = request
  let answer = ''
  let hasEnded = false
  let pause: ReturnType<typeof setTimeout> | undefined

  function end(how: AnswerEnd) {
    if (hasEnded) return
    hasEnded = true
    clearTimeout(pause)
    onEnd(answer, how)
  }
  const chat = streamAiChat({
    messages,
    feature,
    tier,
    onDelta(text) {
      answer += text
      pause ??= setTimeout(() => {
        pause = undefined
        onText(answer)
      }, pauseMs)
    },
    onDone: ({ isCutOff }) => end({ kind: isCutOff ? 'cutOff' : 'done' }),
    onError: (message) => end({ kind: 'error', message }),
  })
  return {
    stop() {
      chat.cancel()
      end({ kind: 'stopped' })
    },
  }
}
