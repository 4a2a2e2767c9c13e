// The pages' requests about the assistance that rests on the library.

import type { questionOperations } from '../../shared/questions/operations'
import type { HandlersOf } from '../base/serve'
import { searchCaseFacts } from './searchCaseFacts'

export const questionHandlers = { searchCaseFacts } satisfies HandlersOf<typeof questionOperations>
