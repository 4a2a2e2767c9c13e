// The data service: every operation on the user's data, bound to the one open connection. SQL and rules live in the
// areas' modules; this file is their catalogue.

import type { Database } from 'better-sqlite3'
import {
  gazetteCaseLinksForLaw,
  getGazetteCase,
  getGuidingCase,
  guidingCaseLinksForLaw,
  listGazetteCases,
  listGuidingCases,
} from '../corpus/cases'
import {
  bindFolderDir,
  indexFolderDir,
  listFolderDirs,
  listIndexedFolderFiles,
  listWatchedDirs,
  markFolderFilesSeen,
  newFolderFiles,
  searchFolderFiles,
  unbindFolderDir,
} from '../folders/directories'
import {
  addFolderAnchor,
  deleteFolderEvent,
  dueReminders,
  listFolderEvents,
  upcomingDeadlines,
  updateFolderAnchor,
  updateFolderDeadline,
} from '../folders/events'
import { deleteFolderFact, saveFolderFact } from '../folders/facts'
import {
  addFolderItem,
  createFolder,
  deleteFolder,
  foldersForTarget,
  getFolderDetail,
  listFolders,
  removeFolderItem,
  updateFolder,
} from '../folders/folders'
import { applyShorthandDraft } from '../folders/shorthand'
import { addFolderSubject, isStatuteVocabulary, listAllSubjects, removeFolderSubject } from '../folders/subjects'
import {
  createArticle,
  deleteArticle,
  getArticle,
  listArticles,
  listArticleVersions,
  updateArticleText,
} from '../library/articles'
import { findArticleReference, resolveLawRefs } from '../library/citedArticles'
import {
  archivedDeskLaws,
  dashboard,
  deskSummary,
  listDeletedLaws,
  listLawDataVersions,
  listLaws,
} from '../library/desk'
import { toggleArticleFavorite, toggleLawFavorite } from '../library/favorites'
import { exportLawJson, getLawExportData } from '../library/lawExport'
import { createLaw, deleteLaw, permanentlyDeleteLaw, restoreLaw, updateLaw } from '../library/laws'
import {
  clearAiRecords,
  createChecklistItem,
  deleteAiRecord,
  deleteChecklistItem,
  deleteDraftTemplate,
  getAiCacheEntry,
  listAiRecords,
  listCustomChecklistItems,
  listDraftTemplates,
  putAiCacheEntry,
  saveAiRecord,
  saveDraftTemplate,
  updateAiRecord,
} from '../library/records'
import {
  articleRelations,
  articleRelationsForLaw,
  createArticleRelation,
  deleteArticleRelation,
} from '../library/relations'
import { retrieveQaSources, searchCaseFactsHits } from '../library/retrieval'
import { search, searchFacets } from '../library/search'
import {
  caseReferencesForNote,
  createCaseReference,
  deleteCaseReference,
  updateCaseReference,
} from '../notes/caseReferences'
import { createHighlight, deleteHighlight, listHighlights } from '../notes/highlights'
import {
  applySyncedNote,
  createNote,
  deleteNote,
  listAllNotes,
  listDeletedNotes,
  notesForArticle,
  permanentlyDeleteNote,
  restoreNote,
  toggleNoteStar,
  updateNote,
} from '../notes/notes'

const operations = {
  listLaws,
  listDeletedLaws,
  archivedDeskLaws,
  dashboard,
  deskSummary,
  listLawDataVersions,
  createLaw,
  updateLaw,
  deleteLaw,
  restoreLaw,
  permanentlyDeleteLaw,
  listArticles,
  getArticle,
  createArticle,
  updateArticleText,
  deleteArticle,
  listArticleVersions,
  getLawExportData,
  exportLawJson,
  articleRelations,
  articleRelationsForLaw,
  createArticleRelation,
  deleteArticleRelation,
  toggleArticleFavorite,
  toggleLawFavorite,
  search,
  searchFacets,
  findArticleReference,
  resolveLawRefs,
  retrieveQaSources,
  searchCaseFactsHits,
  listGuidingCases,
  getGuidingCase,
  guidingCaseLinksForLaw,
  listGazetteCases,
  getGazetteCase,
  gazetteCaseLinksForLaw,

  listAiRecords,
  saveAiRecord,
  updateAiRecord,
  deleteAiRecord,
  clearAiRecords,
  getAiCacheEntry,
  putAiCacheEntry,
  listDraftTemplates,
  saveDraftTemplate,
  deleteDraftTemplate,
  listCustomChecklistItems,
  createChecklistItem,
  deleteChecklistItem,

  listAllNotes,
  listDeletedNotes,
  notesForArticle,
  createNote,
  updateNote,
  deleteNote,
  restoreNote,
  permanentlyDeleteNote,
  toggleNoteStar,
  applySyncedNote,
  listHighlights,
  createHighlight,
  deleteHighlight,
  caseReferencesForNote,
  createCaseReference,
  updateCaseReference,
  deleteCaseReference,

  listFolders,
  createFolder,
  updateFolder,
  deleteFolder,
  getFolderDetail,
  addFolderItem,
  removeFolderItem,
  foldersForTarget,
  listAllSubjects,
  isStatuteVocabulary,
  addFolderSubject,
  removeFolderSubject,
  saveFolderFact,
  deleteFolderFact,
  listFolderEvents,
  addFolderAnchor,
  updateFolderAnchor,
  updateFolderDeadline,
  deleteFolderEvent,
  upcomingDeadlines,
  dueReminders,
  applyShorthandDraft,
  listFolderDirs,
  bindFolderDir,
  unbindFolderDir,
  indexFolderDir,
  listWatchedDirs,
  listIndexedFolderFiles,
  searchFolderFiles,
  newFolderFiles,
  markFolderFilesSeen,
}

type Operations = typeof operations

/** Each operation of the catalogue, without its first argument, the connection. */
export type KestraneService = {
  [Name in keyof Operations]: Operations[Name] extends (db: Database, ...args: infer Args) => infer Result
    ? (...args: Args) => Result
    : never
}

/** The service reads and writes `db` and owns nothing: after a restore, make a new one over the new connection. */
export function createKestraneService(db: Database): KestraneService {
  const bound = Object.entries(operations).map(([name, operation]) => [
    name,
    // The loop loses each operation's types; `KestraneService` keeps them.
    (...args: unknown[]) => (operation as (db: Database, ...args: unknown[]) => unknown)(db, ...args),
  ])
  return Object.fromEntries(bound) as KestraneService
}

let current: KestraneService | null = null

export function setKestraneService(service: KestraneService): void {
  current = service
}

/** Ask anew at every use: a restored database brings a new service. */
export function getKestraneService(): KestraneService {
  if (!current) throw new Error('Kestrane service is not initialized')
  return current
}
