// What a page asks of the guiding cases and gazette cases.

import { request } from '../base/operations'
import type {
  GazetteCase,
  GazetteCaseLink,
  GazetteCaseSummary,
  GuidingCase,
  GuidingCaseLink,
  GuidingCaseSummary,
} from './cases'

export const corpusOperations = {
  listGuidingCases: request<(keyword?: string) => GuidingCaseSummary[]>('guidingCases:list'),
  getGuidingCase: request<(caseId: string) => GuidingCase | null>('guidingCases:get'),
  guidingCaseLinksForLaw: request<(lawId: string) => GuidingCaseLink[]>('guidingCases:linksForLaw'),
  listGazetteCases: request<(keyword?: string) => GazetteCaseSummary[]>('gazetteCases:list'),
  getGazetteCase: request<(caseId: string) => GazetteCase | null>('gazetteCases:get'),
  gazetteCaseLinksForLaw: request<(lawId: string) => GazetteCaseLink[]>('gazetteCases:linksForLaw'),
}
