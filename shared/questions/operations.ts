// What a page asks of the assistance that rests on the library.

import type { AiRecord } from '../ai/records'
import type { AiTier } from '../ai/tiers'
import { pushed, request, sideBySide, task } from '../base/operations'
import type { CaseSearchResult } from './caseSearch'
import type { QaAttachment, QaEnd, QaEvent, QaFollowUpContext, QaOptions } from './lawQuestion'
import type { ShorthandDraft } from './shorthandPipeline'
import type { ShorthandTemplateKey } from './shorthandPrompts'

/** One question runs in the whole program. Which one has to give way is known only when the next may really be asked, so
 *  each begins as a task of its own. */
const nextQuestion = { outlivesPage: true, ...sideBySide }

export const questionOperations = {
  /** Answers when the question has ended: false when it was cancelled, and no event tells its end. */
  askLawQuestion: task<
    (
      question: string,
      context?: QaFollowUpContext | null,
      attachment?: QaAttachment | null,
      tier?: AiTier,
      options?: QaOptions,
    ) => boolean
  >('qa:ask', nextQuestion),
  /** About one article, which is the first of the materials. */
  askArticleQuestion: task<
    (
      articleId: string,
      question: string,
      tier?: AiTier,
      options?: QaOptions,
      attachment?: QaAttachment | null,
    ) => boolean
  >('qa:askArticle', nextQuestion),
  /** For a page that has loaded again since it asked: how its question ended, as soon as it has. Null when it was
   *  cancelled. */
  awaitLawQuestion: request<(questionId: string) => QaEnd | null>('qa:await'),
  cancelLawQuestion: request<() => void>('qa:cancel'),
  /** Null for blank facts and for a search that a newer one has overtaken: one runs in the whole program. */
  searchCaseFacts: task<(facts: string) => CaseSearchResult | null>('search:caseFacts', {
    // Blank facts search nothing, so they overtake nothing.
    taskKey: (facts) => (facts.trim() ? '' : 'blank'),
  }),
  /** Facts and key dates from pasted notes, for the user to confirm. Stores nothing. */
  extractShorthand:
    request<(folderId: string, template: ShorthandTemplateKey, text: string) => ShorthandDraft>(
      'folders:extractShorthand',
    ),
  /** What a list of the `count` newest answers lacks of the talks that it holds. */
  listRestOfQaThreads: request<(count: number) => AiRecord[]>('qa:listRest'),
  /** How many answers a talk has, also those that no list shows any more. They all go with it. */
  countQaThread: request<(threadId: string) => number>('qa:countThread'),
  deleteQaThread: request<(threadId: string) => void>('qa:deleteThread'),
}

export const questionEvents = {
  onQaProgress: pushed<(event: QaEvent, questionId: string) => void>('qa:progress'),
}
