// What a page asks of the case folders, their deadlines and directories.

import type { FileActionResult } from '../app/app'
import { change, request } from '../base/operations'
import type { NotesExportFormat } from '../documents/exportData'
import type {
  AnchorInput,
  AnchorUpdate,
  ConfirmedShorthand,
  DeadlineUpdate,
  Folder,
  FolderDetail,
  FolderDir,
  FolderEvent,
  FolderFact,
  FolderFactInput,
  FolderFile,
  FolderInput,
  FolderSubject,
  FolderSubjectInput,
  FolderTargetType,
  FoundFolder,
  IndexedFolderFile,
  KnownName,
  RescanResult,
  UpcomingEvent,
} from './folders'

/**
 * Ties every call that a page can make on the case folders to a name and a typed signature, and
 * holds no logic of its own. A call is declared through `request` or `change`; creating, editing
 * and deleting go through `change`, while lists, searches, exports, `bindFolderDir` and
 * `rescanFolderDirs` go through `request`. Edits of parties, facts and events are typed to return
 * the folder's list, not the one item, so a page can show the answer in place of what it had. The
 * name's prefix is `folders:` but for the export of notes, and `bindFolderDir` may answer null,
 * which its callers must handle.
 */
export const folderOperations = {
  listFolders: request<() => Folder[]>('folders:list'),
  /** Those that hold the words in their name, description, parties or facts. */
  findFolders: request<(words: string) => FoundFolder[]>('folders:find'),
  createFolder: change<(input: FolderInput) => Folder>('folders:create'),
  updateFolder: change<(folderId: string, input: FolderInput, from?: FolderInput) => Folder>('folders:update'),
  deleteFolder: change<(folderId: string) => void>('folders:delete'),
  getFolderDetail: request<(folderId: string) => FolderDetail>('folders:detail'),
  addFolderItem: change<(folderId: string, targetType: FolderTargetType, targetId: string) => void>('folders:addItem'),
  removeFolderItem:
    change<(folderId: string, targetType: FolderTargetType, targetId: string) => void>('folders:removeItem'),
  foldersForTarget: request<(targetType: FolderTargetType, targetId: string) => string[]>('folders:forTarget'),
  addFolderSubject: change<(folderId: string, input: FolderSubjectInput) => FolderSubject[]>('folders:addSubject'),
  removeFolderSubject: change<(folderId: string, value: string) => FolderSubject[]>('folders:removeSubject'),
  /** The parties of deleted cases whom other texts still name. They go on being replaced until the user forgets them. */
  listKeptNames: request<() => KnownName[]>('folders:keptNames'),
  forgetKeptName: change<(value: string) => KnownName[]>('folders:forgetKeptName'),
  saveFolderFact: change<(folderId: string, input: FolderFactInput) => FolderFact[]>('folders:saveFact'),
  deleteFolderFact: change<(folderId: string, factId: string) => FolderFact[]>('folders:deleteFact'),
  listFolderEvents: request<(folderId: string) => FolderEvent[]>('folders:events'),
  addFolderAnchor: change<(folderId: string, input: AnchorInput) => FolderEvent[]>('folders:addAnchor'),
  updateFolderAnchor:
    change<(folderId: string, anchorId: string, input: AnchorUpdate) => FolderEvent[]>('folders:updateAnchor'),
  updateFolderDeadline:
    change<(folderId: string, eventId: string, input: DeadlineUpdate) => FolderEvent[]>('folders:updateDeadline'),
  deleteFolderEvent: change<(folderId: string, eventId: string) => FolderEvent[]>('folders:deleteEvent'),
  upcomingDeadlines: request<(withinDays?: number) => UpcomingEvent[]>('folders:upcoming'),
  exportFolder: request<(folderId: string, format: 'docx' | 'pdf') => FileActionResult>('folders:export'),
  /** Copies with pseudonyms. That of notes is here too, since the parties stand in the folders. */
  exportFolderAnonymized:
    request<(folderId: string, format: 'docx' | 'pdf') => FileActionResult>('folders:exportAnonymized'),
  exportNotesAnonymized:
    request<(noteIds: string[], format: NotesExportFormat) => FileActionResult>('notes:exportAnonymized'),
  exportFolderIcs: request<(folderId: string) => FileActionResult>('folders:exportIcs'),
  applyShorthandDraft: change<(folderId: string, draft: ConfirmedShorthand) => FolderDetail>('folders:applyShorthand'),
  bindFolderDir: request<(folderId: string) => FolderDir[] | null>('folders:bindDir'),
  unbindFolderDir: change<(folderId: string, dirPath: string) => FolderDir[]>('folders:unbindDir'),
  rescanFolderDirs: request<(folderId: string) => RescanResult>('folders:rescanDirs'),
  markFolderFilesSeen: change<(folderId: string, fileIds: string[]) => FolderFile[]>('folders:markFilesSeen'),
  revealFolderPath: request<(targetPath: string) => void>('folders:revealPath'),
  /** In all folders, or in one. */
  searchFolderFiles: request<(query: string, folderId?: string) => IndexedFolderFile[]>('folders:searchFiles'),
}
