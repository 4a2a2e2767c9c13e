// What a page asks of the law library.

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
  AttachedCounts,
  AttachedTo,
  DeskSummary,
  Law,
  LawDataVersion,
  LawInput,
} from './laws'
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
  /** What a deletion for good takes along. */
  countAttached: request<(target: AttachedTo) => AttachedCounts>('articles:attached'),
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
}
