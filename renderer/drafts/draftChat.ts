// The talk about the open draft. It lasts as long as its panel is open, and ends with the draft.

import { create } from 'zustand'
import { buildDraftChatMessages, listUnreadDraft } from '../../shared/drafts/draftChatPrompts'
import type { DraftTemplate } from '../../shared/drafts/draftTemplate'
import { collectAnswer, noticeOf, type RunningAnswer } from '../ai/collectAnswer'
import { useDrafts } from './draftStore'
import { saveFields } from './editDraft'
import { draftMarkdown } from './saveDraft'

export type DraftChatTurn = {
  id: string
  role: 'user' | 'assistant'
  content: string
  /** What stands below an answer. */
  notice?: string
  doubts?: string[]
}

type DraftChat = {
  turns: DraftChatTurn[]
  /** The answer that is arriving; null while none is. */
  answer: string | null
}

export const useDraftChat = create<DraftChat>(() => ({ turns: [], answer: null }))
let running: RunningAnswer | null = null

export function askAboutDraft(template: DraftTemplate, text: string): void {
  const question = text.trim()
  const { turns, answer } = useDraftChat.getState()
  if (!question || answer !== null) return
  saveFields()
  const { draft } = useDrafts.getState()
  if (!draft) return
  const markdown = draftMarkdown(draft)
  const messages = buildDraftChatMessages({
    template,
    draftMarkdown: markdown,
    history: answeredTurns(turns),
    question,
  })
  useDraftChat.setState({ turns: [...turns, newTurn('u', question)], answer: '' })
  running = collectAnswer({
    messages,
    feature: '草稿对话',
    onText: (answer) => useDraftChat.setState({ answer }),
    onEnd(reply, end) {
      running = null
      useDraftChat.setState({ answer: null })
      if (end.kind === 'stopped') return
      if (end.kind === 'error') addTurn(newTurn('e', `⚠️ ${end.message}`))
      else if (reply.trim())
        addTurn({ ...newTurn('a', reply), notice: noticeOf(end, listUnreadDraft(markdown)), doubts: end.doubts })
    },
  })
}

export function stopDraftChat(): void {
  running?.stop()
}

export function closeDraftChat(): void {
  stopDraftChat()
  useDraftChat.setState({ turns: [], answer: null })
  useDrafts.setState({ isChatOpen: false })
}

/** A stopped question has no answer, and some services refuse two questions in a row. */
function answeredTurns(turns: DraftChatTurn[]): DraftChatTurn[] {
  return turns.filter(({ role }, index) => role === 'assistant' || turns[index + 1]?.role === 'assistant')
}

function addTurn(turn: DraftChatTurn): void {
  useDraftChat.setState(({ turns }) => ({ turns: [...turns, turn] }))
}

function newTurn(kind: 'u' | 'a' | 'e', content: string): DraftChatTurn {
  return { id: `${kind}-${Date.now()}`, role: kind === 'u' ? 'user' : 'assistant', content }
}

useDrafts.subscribe(({ draft }, old) => {
  if (draft?.id === old.draft?.id) return
  stopDraftChat()
  useDraftChat.setState({ turns: [], answer: null })
})
