// What a page asks of laws on their way in, and of the guiding cases and gazette cases.

import { change, pushed, request, sideBySide, task } from '../base/operations'
import type {
  GazetteCase,
  GazetteCaseLink,
  GazetteCaseSummary,
  GuidingCase,
  GuidingCaseLink,
  GuidingCaseSummary,
} from './cases'
import type {
  LawDataApplyResult,
  LawDataCheckResult,
  LawUpdateProgress,
  RegionCatalogResult,
  RegionPackProgress,
  RegionPackResult,
  RegionTitlesResult,
} from './lawData'
import type { LawImportInput, LawImportPreviewResult, LawImportResult } from './lawImport'

export const corpusOperations = {
  /** Without a path the user chooses a file. */
  previewLawImport: request<(filePath?: string) => LawImportPreviewResult>('laws:importPreview'),
  pickLawDocuments: request<() => string[]>('laws:pickDocuments'),
  commitLawImport: change<(input: LawImportInput) => LawImportResult>('laws:importCommit'),
  /** From the trash. */
  restoreLaw: change<(lawId: string) => void>('laws:restore'),
  listGuidingCases: request<(keyword?: string) => GuidingCaseSummary[]>('guidingCases:list'),
  getGuidingCase: request<(caseId: string) => GuidingCase | null>('guidingCases:get'),
  guidingCaseLinksForLaw: request<(lawId: string) => GuidingCaseLink[]>('guidingCases:linksForLaw'),
  listGazetteCases: request<(keyword?: string) => GazetteCaseSummary[]>('gazetteCases:list'),
  getGazetteCase: request<(caseId: string) => GazetteCase | null>('gazetteCases:get'),
  gazetteCaseLinksForLaw: request<(lawId: string) => GazetteCaseLink[]>('gazetteCases:linksForLaw'),
  checkLawDataUpdates: request<(isThorough?: boolean) => LawDataCheckResult>('dataUpdate:check'),
  /** Without a region the national ones. */
  listOutdatedLaws: request<(region: string) => string[]>('dataUpdate:outdated'),
  applyLawDataUpdates: task<(lawIds: string[]) => LawDataApplyResult>('dataUpdate:apply', {
    announced: true,
    outlivesPage: true,
    // Single laws are put on the desk side by side.
    ...sideBySide,
  }),
  /** Ends all that runs of the kind, after the law in hand. */
  cancelLawDataUpdates: request<() => void>('dataUpdate:cancel'),
  fetchRegionCatalog: request<(region: string) => RegionCatalogResult>('dataUpdate:region'),
  fetchRegionTitles: request<() => RegionTitlesResult>('dataUpdate:regionTitles'),
  /** A whole province or nothing of it. */
  shelveRegionPack: task<(region: string) => RegionPackResult>('dataUpdate:regionPack', {
    announced: true,
    outlivesPage: true,
    taskKey: (region) => region,
  }),
  cancelRegionPack: request<(region: string) => void>('dataUpdate:cancelRegionPack'),
}

export const corpusEvents = {
  onLawDataProgress: pushed<(progress: LawUpdateProgress) => void>('dataUpdate:progress'),
  onRegionPackProgress: pushed<(progress: RegionPackProgress) => void>('dataUpdate:packProgress'),
}
