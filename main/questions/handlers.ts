// The pages' requests about the assistance that rests on the library.

import type { questionOperations } from '../../shared/questions/operations'
import { type HandlersOf, onDatabase } from '../base/serve'
import { answerLawQuestion, awaitLawQuestion, cancelLawQuestion } from './askLawQuestion'
import { extractShorthand } from './extractShorthand'
import { countQaThread, deleteQaThread, listRestOfQaThreads } from './qaThreads'
import { searchCaseFacts } from './searchCaseFacts'

export const questionHandlers = {
  askLawQuestion: (task, question, context, attachment, tier, options) =>
    answerLawQuestion(task, { question: String(question), context, attachment, tier, options }),
  askArticleQuestion: (task, articleId, question, tier, options, attachment) =>
    answerLawQuestion(task, { question: String(question), articleId: String(articleId), attachment, tier, options }),
  awaitLawQuestion,
  cancelLawQuestion,
  searchCaseFacts,
  extractShorthand,
  ...onDatabase({ countQaThread, deleteQaThread, listRestOfQaThreads }),
} satisfies HandlersOf<typeof questionOperations>
