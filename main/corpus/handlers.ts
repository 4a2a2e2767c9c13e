// The pages' requests about laws on their way in, guiding cases and gazette cases.

import { corpusOperations } from '../../shared/corpus/operations'
import { type HandlersOf, onDatabase } from '../base/serve'
import { stopTask } from '../base/tasks'
import { restoreCitedLaw } from './caseLinks'
import {
  gazetteCaseLinksForLaw,
  getGazetteCase,
  getGuidingCase,
  guidingCaseLinksForLaw,
  listGazetteCases,
  listGuidingCases,
} from './cases'
import { commitLawImport, pickLawDocuments, previewLawImport } from './importLaw'
import {
  applyLawDataUpdates,
  checkLawDataUpdates,
  getRegionCatalog,
  getRegionTitles,
  listOutdatedLaws,
  shelveRegion,
} from './lawData'

export const corpusHandlers = {
  ...onDatabase({
    commitLawImport,
    restoreLaw: restoreCitedLaw,
    listGuidingCases,
    getGuidingCase,
    guidingCaseLinksForLaw,
    listGazetteCases,
    getGazetteCase,
    gazetteCaseLinksForLaw,
  }),
  previewLawImport,
  pickLawDocuments,
  checkLawDataUpdates,
  listOutdatedLaws: (region) => listOutdatedLaws(asText(region)),
  applyLawDataUpdates,
  cancelLawDataUpdates: () => stopTask(corpusOperations.applyLawDataUpdates),
  fetchRegionCatalog: (region) => getRegionCatalog(asText(region)),
  fetchRegionTitles: () => getRegionTitles(),
  shelveRegionPack: (task, region) => shelveRegion(task, asText(region)),
  cancelRegionPack: (region) => stopTask(corpusOperations.shelveRegionPack, asText(region)),
} satisfies HandlersOf<typeof corpusOperations>

function asText(region: unknown): string {
  return typeof region === 'string' ? region : ''
}
