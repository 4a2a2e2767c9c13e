// The pages' requests about laws on their way in, guiding cases and gazette cases.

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
import { commitLawImport, pickLawDocuments, previewLawImport } from './importLaw'

export const corpusHandlers = {
  ...onDatabase({
    commitLawImport,
    listGuidingCases,
    getGuidingCase,
    guidingCaseLinksForLaw,
    listGazetteCases,
    getGazetteCase,
    gazetteCaseLinksForLaw,
  }),
  previewLawImport,
  pickLawDocuments,
} satisfies HandlersOf<typeof corpusOperations>
