// What a page asks of laws on their way in, and of the guiding cases and gazette cases.

import { change, request } from '../base/operations'
import type {
  GazetteCase,
  GazetteCaseLink,
  GazetteCaseSummary,
  GuidingCase,
  GuidingCaseLink,
  GuidingCaseSummary,
} from './cases'
import type { LawImportInput, LawImportPreviewResult, LawImportResult } from './lawImport'

export const corpusOperations = {
  /** Without a path the user chooses a file. */
  previewLawImport: request<(filePath?: string) => LawImportPreviewResult>('laws:importPreview'),
  pickLawDocuments: request<() => string[]>('laws:pickDocuments'),
  commitLawImport: change<(input: LawImportInput) => LawImportResult>('laws:importCommit'),
  listGuidingCases: request<(keyword?: string) => GuidingCaseSummary[]>('guidingCases:list'),
  getGuidingCase: request<(caseId: string) => GuidingCase | null>('guidingCases:get'),
  guidingCaseLinksForLaw: request<(lawId: string) => GuidingCaseLink[]>('guidingCases:linksForLaw'),
  listGazetteCases: request<(keyword?: string) => GazetteCaseSummary[]>('gazetteCases:list'),
  getGazetteCase: request<(caseId: string) => GazetteCase | null>('gazetteCases:get'),
  gazetteCaseLinksForLaw: request<(lawId: string) => GazetteCaseLink[]>('gazetteCases:linksForLaw'),
}
