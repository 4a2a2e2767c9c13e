// The pages' requests about case folders.

import type { folderOperations } from '../../shared/folders/operations'
import { getDatabase } from '../base/database'
import { type HandlersOf, onDatabase } from '../base/serve'
import { exportFolderIcs } from './calendarExport'
import { markFolderFilesSeen, searchFolderFiles, unbindFolderDir } from './directories'
import { chooseFolderDir, rescanFolderDirs, revealFolderPath } from './directoryActions'
import {
  addFolderAnchor,
  deleteFolderEvent,
  listFolderEvents,
  upcomingDeadlines,
  updateFolderAnchor,
  updateFolderDeadline,
} from './events'
import { exportFolder, exportFolderAnonymized, exportNotesAnonymized } from './exportFolder'
import { deleteFolderFact, saveFolderFact } from './facts'
import {
  addFolderItem,
  createFolder,
  deleteFolder,
  foldersForTarget,
  getFolderDetail,
  listFolders,
  removeFolderItem,
  updateFolder,
} from './folders'
import { applyShorthandDraft } from './shorthand'
import { addFolderSubject, removeFolderSubject } from './subjects'
import { refreshFolderWatchers } from './watchers'

export const folderHandlers = {
  ...onDatabase({
    listFolders,
    createFolder,
    updateFolder,
    getFolderDetail,
    addFolderItem,
    removeFolderItem,
    foldersForTarget,
    addFolderSubject,
    removeFolderSubject,
    saveFolderFact,
    deleteFolderFact,
    addFolderAnchor,
    updateFolderAnchor,
    updateFolderDeadline,
    deleteFolderEvent,
    applyShorthandDraft,
    markFolderFilesSeen,
  }),
  deleteFolder: (folderId) => thenWatch(() => deleteFolder(getDatabase(), folderId)),
  listFolderEvents: (folderId) => listFolderEvents(getDatabase(), folderId),
  upcomingDeadlines: (withinDays) => upcomingDeadlines(getDatabase(), { withinDays }),
  exportFolder,
  exportFolderAnonymized,
  exportNotesAnonymized,
  exportFolderIcs,
  bindFolderDir: (folderId) => thenWatch(() => chooseFolderDir(folderId)),
  unbindFolderDir: (folderId, dirPath) => thenWatch(() => unbindFolderDir(getDatabase(), folderId, dirPath)),
  rescanFolderDirs,
  revealFolderPath,
  searchFolderFiles: (query, folderId?: string) => searchFolderFiles(getDatabase(), String(query || ''), { folderId }),
} satisfies HandlersOf<typeof folderOperations>

/** Runs a change after which other directories may have to be watched. */
async function thenWatch<Result>(change: () => Result | Promise<Result>): Promise<Result> {
  const result = await change()
  refreshFolderWatchers()
  return result
}
