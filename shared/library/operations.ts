// What a page asks of the law library and of the small stores of AI results.

import type { Dashboard, FileActionResult } from '../app/app'
import { change, request } from '../base/operations'
import type { LawExportFormat } from '../documents/exportData'
import type {
  Article,
  ArticleInput,
  ArticleRelation,
  ArticleRelationInput,
  ArticleRelationLists,
  ArticleVersion,
  DeskSummary,
  Law,
  LawDataVersion,
  LawInput,
} from './laws'
import type { AiRecord, AiRecordKind, ChecklistItem, DraftTemplateInput, SavedDraftTemplate } from './records'
import type { LawRef, ResolvedLawRef, SearchFacets, SearchInput, SearchResult } from './search'

export const libraryOperations = {
  dashboard: request<() => Dashboard>('dashboard'),
  listLaws: request<() => Law[]>('laws:list'),
  deskSummary: request<() => DeskSummary>('laws:desk'),
  archivedDeskLaws: request<() => Law[]>('laws:archivedOnDesk'),
  listLawDataVersions: request<() => LawDataVersion[]>('laws:versions'),
  resolveLawRefs: request<(refs: LawRef[]) => ResolvedLawRef[]>('laws:resolveRefs'),
  createLaw: change<(input: LawInput) => Law>('laws:create'),
  updateLaw: change<(lawId: string, input: LawInput) => Law>('laws:update'),
  deleteLaw: change<(lawId: string) => void>('laws:delete'),
  restoreLaw: change<(lawId: string) => void>('laws:restore'),
  permanentlyDeleteLaw: change<(lawId: string) => void>('laws:permanentDelete'),
  listDeletedLaws: request<() => Law[]>('laws:deleted'),
  exportLaw: request<(lawId: string, format: LawExportFormat) => FileActionResult>('laws:export'),
  listArticles: request<(lawId: string) => Article[]>('articles:list'),
  favoriteArticles: request<() => Article[]>('articles:favorites'),
  listArticlesByIds: request<(articleIds: string[]) => Article[]>('articles:byIds'),
  getArticle: request<(articleId: string) => Article | null>('articles:get'),
  createArticle: change<(input: ArticleInput) => Article>('articles:create'),
  updateArticleText: change<(articleId: string, text: string) => Article>('articles:update'),
  deleteArticle: change<(articleId: string) => void>('articles:delete'),
  listArticleVersions: request<(articleId: string) => ArticleVersion[]>('articles:versions'),
  articleRelations: request<(articleId: string) => ArticleRelationLists>('articleRelations:list'),
  articleRelationsForLaw:
    request<(lawId: string) => Record<string, ArticleRelationLists>>('articleRelations:listForLaw'),
  createArticleRelation: change<(input: ArticleRelationInput) => ArticleRelation>('articleRelations:create'),
  deleteArticleRelation: change<(relationId: string) => void>('articleRelations:delete'),
  toggleArticleFavorite: change<(articleId: string) => boolean>('favorites:toggleArticle'),
  toggleLawFavorite: change<(lawId: string) => boolean>('favorites:toggleLaw'),
  search: request<(input: SearchInput) => SearchResult[]>('search'),
  searchFacets: request<() => SearchFacets>('search:facets'),

  listAiRecords: request<(kind: AiRecordKind, limit?: number) => AiRecord[]>('aiRecords:list'),
  /** Null once it is deleted. */
  getAiRecord: request<(recordId: string) => AiRecord | null>('aiRecords:get'),
  saveAiRecord: request<(kind: AiRecordKind, title: string, payload: unknown) => AiRecord>('aiRecords:save'),
  /** Answers whether there still is such a record. */
  updateAiRecord: request<(recordId: string, payload: unknown) => boolean>('aiRecords:update'),
  deleteAiRecord: request<(recordId: string) => void>('aiRecords:delete'),
  clearAiRecords: request<() => number>('aiRecords:clear'),
  listDraftTemplates: request<() => SavedDraftTemplate[]>('draftTemplates:list'),
  saveDraftTemplate: request<(input: DraftTemplateInput) => SavedDraftTemplate>('draftTemplates:save'),
  deleteDraftTemplate: request<(templateId: string) => void>('draftTemplates:delete'),
  addReviewChecklistItem:
    request<(contractType: string, title: string, description: string) => ChecklistItem>('review:addChecklistItem'),
  deleteReviewChecklistItem: request<(itemId: string) => void>('review:deleteChecklistItem'),
}
