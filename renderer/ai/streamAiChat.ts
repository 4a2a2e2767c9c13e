// Starts a chat whose prompt the page has written, and hands on its answer. A page that must not lose a running answer
// keeps it in its area's store.

import { archiveNoticeText } from '../../shared/ai/archiveNotice'
import type { ChatMessage } from '../../shared/ai/chat'
import type { AiTier } from '../../shared/ai/tiers'
import { errorMessage } from '../ui/errorMessage'
import { toast } from '../ui/toast'

type ChatOptions = {
  messages: ChatMessage[]
  /** The task in the user's words, such as 文书起草: previews and the ledger show it. */
  feature: string
  tier?: AiTier
  /** The next piece of the answer: at most one in a frame. */
  onDelta: (text: string) => void
  /** With `isCutOff` the answer stops in mid-sentence: show `CUT_OFF_NOTICE` below it. */
  onDone: (end: { isCutOff: boolean }) => void
  /** The message is for the user. */
  onError: (message: string) => void
  /** The answer was stored before. Without this a toast says so. */
  onCached?: (storedAt: string) => void
}

export type RunningChat = {
  /** Nothing is called any more afterwards. */
  cancel: () => void
}

let chatCount = 0

export function streamAiChat(options: ChatOptions): RunningChat {
  const { messages, feature, tier, onDelta, onDone, onError, onCached = tellCached } = options
  chatCount += 1
  const requestId = `chat-${Date.now()}-${chatCount}`
  const pieces = gatherPieces(onDelta)
  const unsubscribe = kestrane.onAiStreamEvent((event) => {
    if (event.requestId !== requestId) return
    if (event.kind === 'chunk') pieces.add(event.delta)
    else if (event.kind === 'cached') onCached(event.at)
    else end(() => (event.kind === 'done' ? onDone(event) : onError(event.message)))
  })
  let hasEnded = false

  function end(tell: () => void) {
    if (hasEnded) return
    hasEnded = true
    unsubscribe()
    pieces.handOver()
    tell()
  }
  // A refused request, as while the program is locked, sends no event.
  kestrane
    .startAiChat(requestId, messages, feature, tier)
    .catch((error) => end(() => onError(errorMessage(error, '没有开始回答，请再试一次'))))

  return {
    cancel() {
      if (hasEnded) return
      hasEnded = true
      unsubscribe()
      pieces.drop()
      void kestrane.cancelAiChat(requestId)
    },
  }
}

function tellCached(storedAt: string) {
  toast(archiveNoticeText(storedAt))
}

const FRAME_MS = 16

/** With each piece a page may draw the whole answer anew: what comes within one frame is handed on together. */
export function gatherPieces(onText: (text: string) => void) {
  let text = ''
  let timer: ReturnType<typeof setTimeout> | undefined
  function drop() {
    clearTimeout(timer)
    timer = undefined
    text = ''
  }
  function handOver() {
    const gathered = text
    drop()
    if (gathered) onText(gathered)
  }
  function add(piece: string) {
    text += piece
    timer ??= setTimeout(handOver, FRAME_MS)
  }
  return { add, handOver, drop }
}
