// A chat whose prompt the page has written, and its answer as a growing text. A page that must not lose a running answer
// keeps it in its area's store.

import { archiveNoticeText } from '../../shared/ai/archiveNotice'
import type { ChatMessage } from '../../shared/ai/chat'
import { describeDoubts } from '../../shared/ai/doubts'
import { tellLawyer } from '../../shared/ai/leftOut'
import { CUT_OFF_NOTICE } from '../../shared/ai/pageChats'
import type { AiTier } from '../../shared/ai/tiers'
import { withoutThoughts } from '../../shared/ai/withoutThoughts'
import { errorMessage } from '../ui/errorMessage'
import { say, toast, toastRunFailure } from '../ui/toast'
import { gatherPieces } from './gatherPieces'

/** `cutOff`: the service has broken the answer off, and it stops in mid-sentence. `doubts` are words that nothing bears out. */
export type AnswerEnd =
  { kind: 'done' | 'cutOff'; doubts: string[] } | { kind: 'stopped' } | { kind: 'error'; message: string }

type AnswerRequest = {
  messages: ChatMessage[]
  /** The name of the task in the ledger of what was sent. */
  feature: string
  tier?: AiTier
  /** The user has seen the answer to this very request, and wants another. */
  isFresh?: boolean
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
  const { messages, feature, tier, isFresh, pauseMs = DRAWING_PAUSE_MS, onText, onEnd } = request
  const requestId = `chat-${crypto.randomUUID()}`
  let answer = ''
  let hasEnded = false
  const pieces = gatherPieces((text) => {
    answer += text
    onText(withoutThoughts(answer))
  }, pauseMs)
  const unsubscribe = kestrane.onAiStreamEvent((event) => {
    if (event.requestId !== requestId) return
    if (event.kind === 'chunk') pieces.add(event.delta)
    else if (event.kind === 'cached') toast(archiveNoticeText(event.at))
    else if (event.kind === 'error') end({ kind: 'error', message: event.message })
    else end({ kind: event.isCutOff ? 'cutOff' : 'done', doubts: event.doubts })
  })
  function end(how: AnswerEnd) {
    if (hasEnded) return
    hasEnded = true
    unsubscribe()
    if (how.kind === 'done') say(`${feature}：已写完`)
    onEnd(withoutThoughts(answer + pieces.take()), how)
  }
  say(`${feature}：模型正在写…`)
  // A refused request, as while the program is locked, sends no event.
  kestrane
    .startAiChat(requestId, messages, feature, tier, isFresh)
    .catch((error) => end({ kind: 'error', message: errorMessage(error, '没有开始回答，请再试一次') }))
  return {
    stop() {
      if (!hasEnded) void kestrane.cancelAiChat(requestId)
      end({ kind: 'stopped' })
    },
  }
}

/** Tells the user what is wrong with an answer that has ended. False when nothing is: it is whole, or was stopped. */
export function tellAnswerFault(answer: string, end: AnswerEnd): boolean {
  const fault = describeFault(answer, end)
  if (fault) toastRunFailure(fault)
  return fault !== null
}

function describeFault(answer: string, end: AnswerEnd): string | null {
  if (end.kind === 'stopped') return null
  if (end.kind === 'error') return end.message
  if (!answer.trim()) return '模型没有写出内容，请再试一次'
  return end.kind === 'cutOff' ? CUT_OFF_NOTICE : null
}

/** What to say below an answer that has arrived; empty where it is whole and founded, and its material was. */
export function noticeOf(end: AnswerEnd, leftOut: readonly string[] = []): string {
  const unread = tellLawyer(leftOut)
  if (end.kind === 'stopped' || end.kind === 'error') return `生成在此处中断，以上内容不完整。${unread}`
  return (end.kind === 'cutOff' ? CUT_OFF_NOTICE : '') + unread + (describeDoubts(end.doubts) ?? '')
}

/** With that as its last line, so that no copy of it looks better. */
export function addNotice(answer: string, end: AnswerEnd, leftOut?: readonly string[]): string {
  const notice = noticeOf(end, leftOut)
  return notice && answer.trim() ? `${answer.trimEnd()}\n\n> ⚠️ ${notice}` : answer
}
