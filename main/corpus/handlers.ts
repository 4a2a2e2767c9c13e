// The pages' requests about guiding cases and gazette cases.

import type { corpusOperations } from '../../shared/corpus/operations'
import { type HandlersOf, onDatabase } from '../base/serve'
import {
  gazetteCaseLinksForLaw,
  getGazetteCase,
  getGuidingCase,
  guidingCaseLinksForLaw,
  listGazetteCases,
  listGuidingCases,
} from './cases'

export const corpusHandlers = onDatabase({
  listGuidingCases,
  getGuidingCase,
  guidingCaseLinksForLaw,
  listGazetteCases,
  getGazetteCase,
  gazetteCaseLinksForLaw,
}) satisfies HandlersOf<typeof corpusOperations>
