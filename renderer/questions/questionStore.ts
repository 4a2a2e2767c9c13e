// The questions about the law that this window has asked. They outlive their pages, also one that loads again: whoever leaves
// to read a cited law finds the answer stored. One question runs in the whole program; another window's may end this one's.

import { create } from 'zustand'
import type { AiTier } from '../../shared/ai/tiers'
import { withoutThoughts } from '../../shared/ai/withoutThoughts'
import type {
  QaAnswer,
  QaAttachment,
  QaEnd,
  QaEvent,
  QaFollowUpContext,
  StoredQaAnswer,
} from '../../shared/questions/lawQuestion'
import { gatherPieces } from '../ai/gatherPieces'
import { forgetText, holdText, storeText } from '../base/keptTexts'
import { useAppStore } from '../base/store'
import { editText, type Typed, useTyped } from '../base/typedTexts'
import { errorMessage } from '../ui/errorMessage'
import { keepOverReload } from '../ui/pageStorage'
import { say, toast, toastRunFailure } from '../ui/toast'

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

type Questions = {
  running: Partial<Record<QuestionPlace, RunningQuestion>>
  /** Goes with the next question of a talk. */
  attachment: QaAttachment | null
  /** Answers that could not be stored. */
  unstored: StoredQaAnswer[]
  /** The last answer about each article. */
  articleQaAnswers: Record<string, QaAnswer | undefined>
  /** Null for a new talk; undefined until one was chosen, which shows the newest. */
  shownThread: string | null | undefined
}

export const useQuestions = create<Questions>(() => ({
  running: {},
  attachment: null,
  unstored: [],
  articleQaAnswers: {},
  shownThread: undefined,
}))

keepOverReload('kestrane-questions', useQuestions)
takeUpQuestions()

/** Those that ran when the page was loaded again. */
function takeUpQuestions(): void {
  for (const [place, asked] of Object.entries(useQuestions.getState().running) as [QuestionPlace, RunningQuestion][]) {
    holdText(asked.id)
    change(place, asked.id, () => ({ stageLog: ['页面重新加载过，回答写完后会整篇显示…'], streamText: '' }))
    const takeEnd = expectEnd(place, asked)
    const unanswered: QaEnd = { kind: 'error', message: '页面重新加载后，这一问没有答完，问题已放回输入框' }
    kestrane
      .awaitLawQuestion(asked.id)
      .then(
        (event) => takeEnd(event ?? unanswered),
        () => takeEnd(unanswered),
      )
      .then(useAppStore.getState().markDataChanged)
  }
}

const inputOf = (place: QuestionPlace) => `question ${place}`

/** What is being written. */
export function useQuestionInput(place: QuestionPlace): Typed<string> {
  return useTyped(inputOf(place), '')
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
  const asking = {
    id,
    question,
    threadId,
    articleId,
    stageLog: [place === 'talk' ? '正在连接模型…' : '正在检索相关法条…'],
    streamText: '',
  }
  setRunning(place, asking)
  // Until it is answered: after a crash it stands in its field again.
  storeText({ id, place: inputOf(place), value: question }).catch(() => {})
  let written = ''
  const pieces = gatherPieces((text) => {
    written += text
    change(place, id, () => ({ streamText: withoutThoughts(written) }))
  })
  const takeEnd = expectEnd(place, asking)
  const unsubscribe = kestrane.onQaProgress((event, questionId) => {
    if (questionId === id) follow(event)
  })

  function follow(event: QaEvent) {
    if (event.kind === 'chunk') return pieces.add(event.delta)
    if (event.kind !== 'stage') return end(event)
    say(event.message)
    change(place, id, ({ stageLog }) => ({
      stageLog: stageLog.at(-1) === event.message ? stageLog : [...stageLog, event.message],
    }))
  }
  function end(event: QaEnd | null) {
    unsubscribe()
    pieces.take()
    takeEnd(event)
  }
  const options = { questionId: id, threadId, isFresh }
  const file = place === 'talk' ? attachment : null
  const call = articleId
    ? kestrane.askArticleQuestion(articleId, question, tier, options, file)
    : kestrane.askLawQuestion(question, context, file, tier, options)
  call.then(
    // An end that is told by an event may still be on its way.
    (hasEnded) => hasEnded || end(null),
    (error) => end({ kind: 'error', message: errorMessage(error, '没有开始回答，请再试一次') }),
  )
}

/** Takes the end of a question, only once and not after the user's stop. Null when something else has stopped it. */
function expectEnd(place: QuestionPlace, { id, question }: RunningQuestion) {
  const file = place === 'talk' ? useQuestions.getState().attachment : null
  return (event: QaEnd | null) => {
    if (useQuestions.getState().running[place]?.id !== id) return
    endRunning(place, id)
    if (event?.kind !== 'done') {
      return giveBack(question, place, event?.message ?? '这一问被另一个新的提问停下了，问题已放回输入框')
    }
    // The file has its answer now.
    if (useQuestions.getState().attachment === file) useQuestions.setState({ attachment: null })
    say('回答完成')
    takeAnswer(event.answer, place)
    if (event.recordId === undefined) keepUnstored(event.answer)
  }
}

export function stopQuestion(place: QuestionPlace): void {
  const running = useQuestions.getState().running[place]
  if (!running) return
  void kestrane.cancelLawQuestion()
  endRunning(place, running.id)
  returnInput(running.question, place)
  toast('已停止回答')
}

function giveBack(question: string, place: QuestionPlace, message: string): void {
  returnInput(question, place)
  toastRunFailure(message)
}

/** What was written meanwhile stays. */
export function returnInput(question: string, place: QuestionPlace): void {
  void editText<string>(inputOf(place), (written = '') => (written.trim() ? `${question}\n${written}` : question))
}

function takeAnswer(answer: StoredQaAnswer, place: QuestionPlace): void {
  useQuestions.setState(({ articleQaAnswers, shownThread }) => ({
    articleQaAnswers:
      place === 'reader' && answer.articleId ? { ...articleQaAnswers, [answer.articleId]: answer } : articleQaAnswers,
    shownThread: place === 'talk' ? answer.threadId : shownThread,
  }))
}

function keepUnstored(answer: StoredQaAnswer): void {
  useQuestions.setState(({ unstored }) => ({ unstored: [...unstored, answer] }))
  toast('这一答没有存下来。检查磁盘空间后，到「法库问答」里再存一次。', { tone: 'danger' })
}

/** They are stored by now, or deleted. */
export function forgetUnstored(answers: readonly StoredQaAnswer[]): void {
  useQuestions.setState(({ unstored }) => ({ unstored: unstored.filter((answer) => !answers.includes(answer)) }))
}

/** It has its answer, or stands in its field again. */
function endRunning(place: QuestionPlace, id: string): void {
  setRunning(place, undefined)
  forgetText(id).catch(() => {})
}

function setRunning(place: QuestionPlace, question: RunningQuestion | undefined): void {
  useQuestions.setState(({ running }) => ({ running: { ...running, [place]: question } }))
}

function change(place: QuestionPlace, id: string, news: (old: RunningQuestion) => Partial<RunningQuestion>): void {
  const old = useQuestions.getState().running[place]
  if (old?.id === id) setRunning(place, { ...old, ...news(old) })
}
