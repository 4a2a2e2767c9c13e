// The archived answers as talks: a question, and what was asked after it.

import type { AiRecord } from '../../shared/ai/records'
import { asRecord } from '../../shared/base/asRecord'
import type {
  QaAnswerSource,
  QaFollowUpContext,
  QaSearchRound,
  StoredQaAnswer,
} from '../../shared/questions/lawQuestion'
import { formatLocalTime, today } from '../ui/localTime'

export type QaEntry = {
  answer: StoredQaAnswer
  createdAt: string
  /** Missing when the answer could not be stored. */
  recordId?: string
}

export type QaThread = {
  id: string
  /** The first question. */
  title: string
  updatedAt: string
  /** The oldest first. */
  entries: QaEntry[]
}

/** The one that was talked in last comes first. An answer without a thread is one of its own, which may be followed up. */
export function groupQaThreads(records: readonly AiRecord[], unstored: readonly StoredQaAnswer[]): QaThread[] {
  const entries: QaEntry[] = [
    ...records.map(({ id, payload, createdAt }) => ({ answer: readStoredAnswer(payload), createdAt, recordId: id })),
    ...unstored.map((answer) => ({ answer, createdAt: answer.answeredAt })),
  ]
  const byThread = new Map<string, QaEntry[]>()
  for (const entry of entries) {
    const id = entry.answer.threadId ?? entry.recordId ?? entry.createdAt
    byThread.set(id, [...(byThread.get(id) ?? []), entry])
  }
  return [...byThread].map(toThread).sort((one, other) => compare(other.updatedAt, one.updatedAt))
}

function toThread([id, unordered]: [string, QaEntry[]]): QaThread {
  const entries = unordered.toSorted((one, other) => compare(one.createdAt, other.createdAt))
  return { id, title: entries[0]?.answer.question ?? '', updatedAt: entries.at(-1)?.createdAt ?? '', entries }
}

function compare(one: string, other: string): number {
  return one < other ? -1 : Number(one > other)
}

/** A payload is what some version of the program has stored. */
function readStoredAnswer(payload: unknown): StoredQaAnswer {
  const { question, answeredAt, model, answer, sources, searchRounds, followUpChips, followUpOf, threadId, articleId } =
    asRecord(payload)
  return {
    question: asText(question),
    answeredAt: asText(answeredAt),
    model: asText(model),
    answer: asText(answer),
    sources: asList<QaAnswerSource>(sources),
    searchRounds: asList<QaSearchRound>(searchRounds),
    followUpChips: asList<string>(followUpChips),
    ...(typeof followUpOf === 'string' && { followUpOf }),
    ...(typeof threadId === 'string' && { threadId }),
    ...(typeof articleId === 'string' && { articleId }),
  }
}

const asText = (value: unknown) => (typeof value === 'string' ? value : '')
/** Lists are stored whole or not at all. */
const asList = <Item>(value: unknown) => (Array.isArray(value) ? (value as Item[]) : [])

/** Of a long talk its beginning, which says what it is about, and what was asked last. */
const MAX_EARLIER_QUESTIONS = 5

/** What the model is told of the talk before the next question. Null at its beginning. */
export function describeContext(entries: readonly QaEntry[]): QaFollowUpContext | null {
  const questions = entries.map(({ answer }) => answer.question)
  const last = entries.at(-1)?.answer
  if (!last) return null
  const earlier = questions.slice(0, -1)
  const earlierQuestions =
    earlier.length > MAX_EARLIER_QUESTIONS
      ? [...earlier.slice(0, 1), ...earlier.slice(1 - MAX_EARLIER_QUESTIONS)]
      : earlier
  return { question: last.question, answer: last.answer, earlierQuestions }
}

/** The hour of today's talks, the day of all others. */
export function formatThreadTime(timestamp: string): string {
  const time = formatLocalTime(timestamp)
  return time.startsWith(today()) ? time.slice(11) : time.slice(5, 10)
}
