// What serves each request of a page. A page's arguments are unknown data: those that steer the shell are converted here,
// the others are checked by the area that they go to.

import { app, clipboard } from 'electron'
import type { AppUpdateInfo } from '../../shared/app/app'
import type { Handlers } from '../../shared/operations'
import { getPreferences, setPreferences } from '../base/preferences'
import { dataUpdatePublicKey } from '../corpus/signedFiles'
import { folderHandlers } from '../folders/handlers'
import { noteHandlers } from '../notes/handlers'
import { disableAppLock, getAppLockStatus, setAppLockIdleMinutes, setAppLockPassword, unlockApp } from './appLock'
import { openCompanionWindow, openReferenceWindow } from './companionWindows'
import { checkAppUpdate, noUpdate } from './releaseCheck'
import { getKestraneService } from './service'
import { createWindow } from './windows'

const shellHandlers = {
  getAppLockStatus: () => getAppLockStatus(),
  unlockAppLock: (password) => unlockApp(asText(password)),
  setAppLockPassword: (currentPassword, newPassword) =>
    setAppLockPassword(asText(currentPassword), asText(newPassword)),
  disableAppLock: (password) => disableAppLock(asText(password)),
  setAppLockIdleMinutes: (minutes) => setAppLockIdleMinutes(Number(minutes) || 0),
  getPreferences: () => getPreferences(),
  setPreferences: (input) => setPreferences(input),
  checkAppUpdate: () => checkAppUpdateIfAllowed(),
  openWindow: (route) => openWindow(asText(route)),
  // The page does not wait for the window.
  openReferenceWindow: (route) => void openReferenceWindow(asText(route)),
  writeClipboardText: (text) => clipboard.writeText(typeof text === 'string' ? text : ''),
} satisfies Partial<Handlers>

const libraryHandlers = {
  dashboard: () => getKestraneService().dashboard(),
  listLaws: () => getKestraneService().listLaws(),
  deskSummary: () => getKestraneService().deskSummary(),
  archivedDeskLaws: () => getKestraneService().archivedDeskLaws(),
  listLawDataVersions: () => getKestraneService().listLawDataVersions(),
  resolveLawRefs: (refs) => getKestraneService().resolveLawRefs(Array.isArray(refs) ? refs : []),
  createLaw: (input) => getKestraneService().createLaw(input),
  updateLaw: (lawId, input) => getKestraneService().updateLaw(lawId, input),
  deleteLaw: (lawId) => getKestraneService().deleteLaw(lawId),
  restoreLaw: (lawId) => getKestraneService().restoreLaw(lawId),
  permanentlyDeleteLaw: (lawId) => getKestraneService().permanentlyDeleteLaw(lawId),
  listDeletedLaws: () => getKestraneService().listDeletedLaws(),
  listArticles: (lawId) => getKestraneService().listArticles(lawId),
  getArticle: (articleId) => getKestraneService().getArticle(articleId),
  createArticle: (input) => getKestraneService().createArticle(input),
  updateArticleText: (articleId, text) => getKestraneService().updateArticleText(articleId, text),
  deleteArticle: (articleId) => getKestraneService().deleteArticle(articleId),
  listArticleVersions: (articleId) => getKestraneService().listArticleVersions(articleId),
  articleRelations: (articleId) => getKestraneService().articleRelations(articleId),
  articleRelationsForLaw: (lawId) => getKestraneService().articleRelationsForLaw(lawId),
  createArticleRelation: (input) => getKestraneService().createArticleRelation(input),
  deleteArticleRelation: (relationId) => getKestraneService().deleteArticleRelation(relationId),
  toggleArticleFavorite: (articleId) => getKestraneService().toggleArticleFavorite(articleId),
  toggleLawFavorite: (lawId) => getKestraneService().toggleLawFavorite(lawId),
  search: (input) => getKestraneService().search(input),
  searchFacets: () => getKestraneService().searchFacets(),
  listGuidingCases: (keyword) => getKestraneService().listGuidingCases(keyword),
  getGuidingCase: (caseId) => getKestraneService().getGuidingCase(caseId),
  guidingCaseLinksForLaw: (lawId) => getKestraneService().guidingCaseLinksForLaw(lawId),
  listGazetteCases: (keyword) => getKestraneService().listGazetteCases(keyword),
  getGazetteCase: (caseId) => getKestraneService().getGazetteCase(caseId),
  gazetteCaseLinksForLaw: (lawId) => getKestraneService().gazetteCaseLinksForLaw(lawId),
} satisfies Partial<Handlers>

const recordHandlers = {
  listAiRecords: (kind, limit) => getKestraneService().listAiRecords(kind, limit),
  saveAiRecord: (kind, title, payload) => getKestraneService().saveAiRecord(kind, title, payload),
  updateAiRecord: (recordId, payload) => getKestraneService().updateAiRecord(recordId, payload),
  deleteAiRecord: (recordId) => getKestraneService().deleteAiRecord(recordId),
  clearAiRecords: () => getKestraneService().clearAiRecords(),
  listDraftTemplates: () => getKestraneService().listDraftTemplates(),
  saveDraftTemplate: (input) => getKestraneService().saveDraftTemplate(input),
  deleteDraftTemplate: (templateId) => getKestraneService().deleteDraftTemplate(templateId),
  addReviewChecklistItem: (contractType, title, description) =>
    getKestraneService().createChecklistItem(contractType, title, description),
  deleteReviewChecklistItem: (itemId) => getKestraneService().deleteChecklistItem(itemId),
} satisfies Partial<Handlers>

export const handlers: Handlers = {
  ...shellHandlers,
  ...libraryHandlers,
  ...recordHandlers,
  ...noteHandlers,
  ...folderHandlers,
}

/** A route opens beside the focused window; without one the window is a plain new one, as the menu's command opens. */
async function openWindow(route: string): Promise<void> {
  if (route) await openCompanionWindow(route)
  else createWindow()
}

async function checkAppUpdateIfAllowed(): Promise<AppUpdateInfo> {
  if (!getPreferences().startupUpdateCheck) return noUpdate(app.getVersion())
  return checkAppUpdate(app.getVersion(), dataUpdatePublicKey())
}

function asText(value: unknown): string {
  return value === undefined || value === null ? '' : String(value)
}
