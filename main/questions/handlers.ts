// The pages' requests about the assistance that rests on the library.

import type { questionOperations } from '../../shared/questions/operations'
import { type HandlersOf, onDatabase } from '../base/serve'
import { cancelLawQuestion, startLawQaHandler } from './askLawQuestion'
import { deleteQaThread } from './deleteQaThread'
import { extractShorthandHandler } from './extractShorthand'
import { searchCaseFacts } from './searchCaseFacts'

export const questionHandlers = {
  askLawQuestion: (task, question, context, attachment, tier, options) =>
    startLawQaHandler(task, { question: String(question), context, attachment, tier, options }),
  askArticleQuestion: (task, articleId, question, tier, options) =>
    startLawQaHandler(task, { question: String(question), articleId: String(articleId), tier, options }),
  cancelLawQuestion,
  searchCaseFacts,
  extractShorthand: extractShorthandHandler,
  ...onDatabase({ deleteQaThread }),
} satisfies HandlersOf<typeof questionOperations>
