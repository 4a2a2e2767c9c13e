// The pages' requests about the law library.

import type { libraryOperations } from '../../shared/library/operations'
import { getDatabase } from '../base/database'
import { type HandlersOf, onDatabase } from '../base/serve'
import {
  createArticle,
  deleteArticle,
  getArticle,
  listArticles,
  listArticlesByIds,
  updateArticleText,
} from './articles'
import { listArticleVersions } from './articleVersions'
import { resolveLawRefs } from './citedArticles'
import {
  archivedDeskLaws,
  dashboard,
  deskSummary,
  favoriteArticles,
  listDeletedLaws,
  listLawDataVersions,
  listLaws,
} from './desk'
import { countAttached } from './detachArticles'
import { exportLaw } from './exportLaw'
import { toggleArticleFavorite, toggleLawFavorite } from './favorites'
import { createLaw, deleteLaw, permanentlyDeleteLaw, updateLaw } from './laws'
import { articleRelations, articleRelationsForLaw, createArticleRelation, deleteArticleRelation } from './relations'
import { search, searchFacets } from './search'

export const libraryHandlers = {
  ...onDatabase({
    dashboard,
    listLaws,
    deskSummary,
    archivedDeskLaws,
    listLawDataVersions,
    createLaw,
    updateLaw,
    deleteLaw,
    permanentlyDeleteLaw,
    listDeletedLaws,
    listArticles,
    listArticlesByIds,
    favoriteArticles,
    getArticle,
    createArticle,
    updateArticleText,
    deleteArticle,
    countAttached,
    listArticleVersions,
    articleRelations,
    articleRelationsForLaw,
    createArticleRelation,
    deleteArticleRelation,
    toggleArticleFavorite,
    toggleLawFavorite,
    search,
    searchFacets,
  }),
  resolveLawRefs: (refs) => resolveLawRefs(getDatabase(), Array.isArray(refs) ? refs : []),
  exportLaw,
} satisfies HandlersOf<typeof libraryOperations>
