// The pages' requests about case folders.

import type { folderOperations } from '../../shared/folders/operations'
import { getDatabase } from '../base/database'
import { type HandlersOf, onDatabase } from '../base/serve'
import { forgetTypedOf } from '../base/typedTexts'
import { track } from '../statistics/telemetry'
import { exportFolderIcs } from './calendarExport'
import { markFolderFilesSeen, searchFolderFiles, unbindFolderDir } from './directories'
import { chooseFolderDir, rescanFolderDirs, revealFolderPath } from './directoryActions'
import { upcomingDeadlines } from './dueDates'
import {
  addFolderAnchor,
  deleteFolderEvent,
  listFolderEvents,
  updateFolderAnchor,
  updateFolderDeadline,
} from './events'
import { exportFolder, exportFolderAnonymized, exportNotesAnonymized } from './exportFolder'
import { deleteFolderFact, saveFolderFact } from './facts'
import {
  addFolderItem,
  createFolder,
  deleteFolder,
  findFolders,
  foldersForTarget,
  getFolderDetail,
  listFolders,
  removeFolderItem,
  updateFolder,
} from './folders'
import { forgetKeptName, listKeptNames } from './knownNames'
import { applyShorthandDraft } from './shorthand'
import { addFolderSubject, removeFolderSubject } from './subjects'
import { refreshFolderWatchers } from './watchers'

export const folderHandlers = {
  ...onDatabase({
    listFolders,
    findFolders,
    updateFolder,
    getFolderDetail,
    addFolderItem,
    removeFolderItem,
    foldersForTarget,
    addFolderSubject,
    removeFolderSubject,
    listKeptNames,
    forgetKeptName,
    saveFolderFact,
    deleteFolderFact,
    updateFolderAnchor,
    updateFolderDeadline,
    deleteFolderEvent,
    applyShorthandDraft,
    markFolderFilesSeen,
  }),
  deleteFolder: (folderId) =>
    thenWatch(() => {
      deleteFolder(getDatabase(), folderId)
      forgetTypedOf(folderId)
    }),
  listFolderEvents: (folderId) => listFolderEvents(getDatabase(), folderId),
  upcomingDeadlines: (withinDays) => upcomingDeadlines(getDatabase(), { withinDays }),
  createFolder(input) {
    const folder = createFolder(getDatabase(), input)
    track('folder_create')
    return folder
  },
  addFolderAnchor(folderId, input) {
    const known = new Set(listFolderEvents(getDatabase(), folderId).map(({ id }) => id))
    const events = addFolderAnchor(getDatabase(), folderId, input)
    for (const { id, kind, rule } of events) {
      if (kind === 'deadline' && !known.has(id)) track('deadline_create', { rule: rule || 'unknown' })
    }
    return events
  },
  exportFolder,
  async exportFolderIcs(folderId) {
    const result = await exportFolderIcs(folderId)
    if (result.status === 'success') track('calendar_export')
    return result
  },
  exportFolderAnonymized,
  exportNotesAnonymized,
  bindFolderDir: (folderId) => thenWatch(() => chooseFolderDir(folderId)),
  unbindFolderDir: (folderId, dirPath) => thenWatch(() => unbindFolderDir(getDatabase(), folderId, dirPath)),
  rescanFolderDirs: (folderId) => thenWatch(() => rescanFolderDirs(folderId)),
  revealFolderPath(targetPath) {
    revealFolderPath(targetPath)
    track('folder_open_dir')
  },
  searchFolderFiles: (query, folderId?: string) => searchFolderFiles(getDatabase(), String(query || ''), { folderId }),
} satisfies HandlersOf<typeof folderOperations>

/** Runs a change after which other directories may have to be watched. */
async function thenWatch<Result>(change: () => Result | Promise<Result>): Promise<Result> {
  const result = await change()
  refreshFolderWatchers()
  return result
}
