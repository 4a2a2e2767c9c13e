// The pages' requests about case folders.

import type { Handlers } from '../../shared/operations'
import { getKestraneService } from '../app/service'
import { exportFolderIcs } from './calendarExport'
import { chooseFolderDir, rescanFolderDirs, revealFolderPath } from './directoryActions'
import { refreshFolderWatchers } from './watchers'

export const folderHandlers = {
  listFolders: () => getKestraneService().listFolders(),
  createFolder: (input) => getKestraneService().createFolder(input),
  updateFolder: (folderId, input) => getKestraneService().updateFolder(folderId, input),
  deleteFolder: (folderId) => thenWatch(() => getKestraneService().deleteFolder(folderId)),
  getFolderDetail: (folderId) => getKestraneService().getFolderDetail(folderId),
  addFolderItem: (folderId, targetType, targetId) => getKestraneService().addFolderItem(folderId, targetType, targetId),
  removeFolderItem: (folderId, targetType, targetId) =>
    getKestraneService().removeFolderItem(folderId, targetType, targetId),
  foldersForTarget: (targetType, targetId) => getKestraneService().foldersForTarget(targetType, targetId),

  addFolderSubject: (folderId, input) => getKestraneService().addFolderSubject(folderId, input),
  removeFolderSubject: (folderId, value) => getKestraneService().removeFolderSubject(folderId, value),
  saveFolderFact: (folderId, input) => getKestraneService().saveFolderFact(folderId, input),
  deleteFolderFact: (folderId, factId) => getKestraneService().deleteFolderFact(folderId, factId),

  listFolderEvents: (folderId) => getKestraneService().listFolderEvents(folderId),
  addFolderAnchor: (folderId, input) => getKestraneService().addFolderAnchor(folderId, input),
  updateFolderAnchor: (folderId, anchorId, input) => getKestraneService().updateFolderAnchor(folderId, anchorId, input),
  updateFolderDeadline: (folderId, eventId, input) =>
    getKestraneService().updateFolderDeadline(folderId, eventId, input),
  deleteFolderEvent: (folderId, eventId) => getKestraneService().deleteFolderEvent(folderId, eventId),
  upcomingDeadlines: (withinDays) => getKestraneService().upcomingDeadlines({ withinDays }),
  exportFolderIcs,
  applyShorthandDraft: (folderId, draft) => getKestraneService().applyShorthandDraft(folderId, draft),

  bindFolderDir: (folderId) => thenWatch(() => chooseFolderDir(folderId)),
  unbindFolderDir: (folderId, dirPath) => thenWatch(() => getKestraneService().unbindFolderDir(folderId, dirPath)),
  rescanFolderDirs,
  markFolderFilesSeen: (folderId, fileIds) => getKestraneService().markFolderFilesSeen(folderId, fileIds),
  revealFolderPath,
  searchFolderFiles: (query) => getKestraneService().searchFolderFiles(String(query || '')),
} satisfies Partial<Handlers>

/** Runs a change after which other directories may have to be watched. */
async function thenWatch<Result>(change: () => Result | Promise<Result>): Promise<Result> {
  const result = await change()
  refreshFolderWatchers()
  return result
}
