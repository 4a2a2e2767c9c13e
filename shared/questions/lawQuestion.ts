// A question about the law on its way: what a page asks, what it hears meanwhile, and the answer with its materials.

import type { QaSource } from '../library/search'

/** The talk so far. */
export type QaFollowUpContext = {
  /** The question before this one, and its answer. */
  question: string
  answer: string
  /** What was asked before that, the oldest first: a chain of short follow-ups holds no word of what it is about. */
  earlierQuestions?: string[]
}

/** A document that is asked about. */
export type QaAttachment = { name: string; text: string }

/** The rest of a longer document isn't read. In UTF-16 code units. */
export const MAX_ATTACHMENT_CHARS = 6000

export type QaOptions = {
  /** Comes back with each event. */
  questionId?: string
  /** The talk that the answer belongs to. */
  threadId?: string
  /** No stored answer will do. */
  isFresh?: boolean
}

/** A question that was cancelled says nothing more. */
export type QaEvent = { kind: 'stage'; message: string } | { kind: 'chunk'; delta: string } | QaEnd

export type QaEnd =
  | { kind: 'error'; message: string }
  /** `recordId` is missing when the answer could not be stored. */
  | { kind: 'done'; answer: StoredQaAnswer; recordId?: string }

/** `ref` is the number by which the answer cites it. */
export type QaAnswerSource = QaSource & { ref: number; cited: boolean }

/** `addedCount` counts the materials that the search has brought. */
export type QaSearchRound = { keywords: string[]; addedCount: number }

/** Stored as it stands, with what `StoredQaAnswer` adds. */
export type QaAnswer = {
  question: string
  answeredAt: string
  model: string
  answer: string
  /** All that the model was given. */
  sources: QaAnswerSource[]
  searchRounds: QaSearchRound[]
  followUpOf?: string
  followUpChips: string[]
}

export type StoredQaAnswer = QaAnswer & {
  /** Without one the answer is a talk of its own. */
  threadId?: string
  /** The article that was asked about in the reader. */
  articleId?: string
}
