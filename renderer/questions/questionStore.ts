// The questions about the law that this window has asked. They outlive their pages: whoever leaves to read a cited law finds
// the answer stored, once. One question runs in the whole program; another window's may end this one's.

import { create } from 'zustand'
import type { AiTier } from '../../shared/ai/tiers'
import type {
  QaAnswer,
  QaAttachment,
  QaEvent,
  QaFollowUpContext,
  StoredQaAnswer,
} from '../../shared/questions/lawQuestion'
import { gatherPieces } from '../ai/gatherPieces'
import { keepSaved, saveRescued, saveUnsaved } from '../base/autosave'
import { useAppStore } from '../base/store'
import { errorMessage } from '../ui/errorMessage'
import { toast, toastRunFailure } from '../ui/toast'

/** Where it was asked: in a talk, or beside an article in the reader. */
export type QuestionPlace = 'talk' | 'reader'

export type RunningQuestion = {
  id: string
  question: string
  /** Of a talk. */
  threadId?: string
  articleId?: string
  /** What was done so far, the last still under way. */
  stageLog: string[]
  streamText: string
}

/** An answer that the list of records may not have yet. */
export type FreshAnswer = { key: string; answer: StoredQaAnswer; recordId?: string; hasFailed?: boolean }

type Questions = {
  running: Partial<Record<QuestionPlace, RunningQuestion>>
  /** What is being written. */
  inputs: Record<QuestionPlace, string>
  /** Goes with the next question of a talk. */
  attachment: QaAttachment | null
  fresh: FreshAnswer[]
  /** The last answer about each article. */
  articleQaAnswers: Record<string, QaAnswer | undefined>
  /** Null for a new talk; undefined until one was chosen, which shows the newest. */
  shownThread: string | null | undefined
}

export const useQuestions = create<Questions>(() => ({
  running: {},
  inputs: { talk: '', reader: '' },
  attachment: null,
  fresh: [],
  articleQaAnswers: {},
  shownThread: undefined,
}))

export function setInput(place: QuestionPlace, text: string): void {
  useQuestions.setState(({ inputs }) => ({ inputs: { ...inputs, [place]: text } }))
}

type NewQuestion = {
  place: QuestionPlace
  question: string
  threadId?: string
  /** The article that is asked about. */
  articleId?: string
  context?: QaFollowUpContext | null
  tier?: AiTier
  /** Asked again: no stored answer will do. */
  isFresh?: boolean
}

/** Nothing happens while another one of the same place runs. */
export function askQaQuestion(asked: NewQuestion): void {
  const { place, threadId, articleId, context = null, tier, isFresh } = asked
  const question = asked.question.trim()
  const { running, attachment } = useQuestions.getState()
  if (!question || running[place]) return
  const id = crypto.randomUUID()
  const file = place === 'talk' ? attachment : null
  setRunning(place, {
    id,
    question,
    threadId,
    articleId,
    stageLog: [place === 'talk' ? '正在连接模型…' : '正在检索相关法条…'],
    streamText: '',
  })
  const pieces = gatherPieces((text) => change(place, id, ({ streamText }) => ({ streamText: streamText + text })))
  const unsubscribe = kestrane.onQaProgress((event, questionId) => {
    if (questionId === id) follow(event)
  })

  function follow(event: QaEvent) {
    if (event.kind === 'chunk') return pieces.add(event.delta)
    if (event.kind === 'stage') {
      return change(place, id, ({ stageLog }) => ({
        stageLog: stageLog.at(-1) === event.message ? stageLog : [...stageLog, event.message],
      }))
    }
    end(() => {
      if (event.kind === 'error') return giveBack(question, place, event.message)
      // The file has its answer now.
      if (useQuestions.getState().attachment === file) useQuestions.setState({ attachment: null })
      takeAnswer({ ...event.answer, ...(threadId && { threadId }), ...(articleId && { articleId }) }, place)
    })
  }
  /** Only once, and not after the user's stop. */
  function end(tell: () => void) {
    unsubscribe()
    pieces.take()
    if (useQuestions.getState().running[place]?.id !== id) return
    setRunning(place, undefined)
    tell()
  }
  const options = { questionId: id, isFresh }
  const call = articleId
    ? kestrane.askArticleQuestion(articleId, question, tier, options)
    : kestrane.askLawQuestion(question, context, file, tier, options)
  call.then(
    // An end that is told by an event may still be on its way.
    (hasEnded) => hasEnded || end(() => giveBack(question, place, '这一问被另一个新的提问停下了，问题已放回输入框')),
    (error) => end(() => giveBack(question, place, errorMessage(error, '没有开始回答，请再试一次'))),
  )
}

export function stopQuestion(place: QuestionPlace): void {
  const running = useQuestions.getState().running[place]
  if (!running) return
  void kestrane.cancelLawQuestion()
  setRunning(place, undefined)
  returnInput(running.question, place)
  toast('已停止回答')
}

function giveBack(question: string, place: QuestionPlace, message: string): void {
  returnInput(question, place)
  toastRunFailure(message)
}

/** What was written meanwhile stays. */
function returnInput(question: string, place: QuestionPlace): void {
  const written = useQuestions.getState().inputs[place]
  setInput(place, written.trim() ? `${question}\n${written}` : question)
}

function takeAnswer(answer: StoredQaAnswer, place: QuestionPlace): void {
  const key = `${RECORD_KEY}${crypto.randomUUID()}`
  useQuestions.setState(({ fresh, articleQaAnswers, shownThread }) => ({
    fresh: [...fresh, { key, answer }],
    articleQaAnswers:
      place === 'reader' && answer.articleId ? { ...articleQaAnswers, [answer.articleId]: answer } : articleQaAnswers,
    shownThread: place === 'talk' ? answer.threadId : shownThread,
  }))
  keepSaved(key, answer, writerOf(key))
}

const RECORD_KEY = 'law-answer-'
const onTheirWay = new Set<string>()

/** Stores an answer once, though a closing window asks for all that isn't stored yet. */
function writerOf(key: string) {
  return async (answer: StoredQaAnswer): Promise<void> => {
    if (onTheirWay.has(key)) return
    onTheirWay.add(key)
    try {
      const { id } = await kestrane.saveAiRecord('qa', answer.question, answer)
      changeFresh(key, { recordId: id, hasFailed: false })
      useAppStore.getState().markDataChanged()
    } catch (error) {
      changeFresh(key, { hasFailed: true })
      throw error
    } finally {
      onTheirWay.delete(key)
    }
  }
}

export const saveAnswerAgain = saveUnsaved

/** Answers that an earlier window could not store. */
export function takeUpAnswers(): void {
  saveRescued(RECORD_KEY, writerOf)
}

/** The list of records was read anew and has them. */
export function forgetStoredAnswers(): void {
  const { fresh } = useQuestions.getState()
  if (fresh.some(({ recordId }) => recordId)) {
    useQuestions.setState({ fresh: fresh.filter(({ recordId }) => !recordId) })
  }
}

function changeFresh(key: string, news: Partial<FreshAnswer>): void {
  useQuestions.setState(({ fresh }) => ({ fresh: fresh.map((one) => (one.key === key ? { ...one, ...news } : one)) }))
}

function setRunning(place: QuestionPlace, question: RunningQuestion | undefined): void {
  useQuestions.setState(({ running }) => ({ running: { ...running, [place]: question } }))
}

function change(place: QuestionPlace, id: string, news: (old: RunningQuestion) => Partial<RunningQuestion>): void {
  const old = useQuestions.getState().running[place]
  if (old?.id === id) setRunning(place, { ...old, ...news(old) })
}
