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
  IndexedFolderFile,
  RescanResult,
  UpcomingEvent,
} from './folders'

export const folderOperations = {
  listFolders: request<() => Folder[]>('folders:list'),
  createFolder: change<(input: FolderInput) => Folder>('folders:create'),
  updateFolder: change<(folderId: string, input: FolderInput, from?: FolderInput) => Folder>('folders:update'),
  deleteFolder: change<(folderId: string) => void>('folders:delete'),
  getFolderDetail: request<(folderId: string) => FolderDetail>('folders:detail'),
  addFolderItem: change<(folderId: string, targetType: FolderTargetType, targetId: string) => void>('folders:addItem'),
  removeFolderItem:
    change<(folderId: string, targetType: FolderTargetType, targetId: string) => void>('folders:removeItem'),
  foldersForTarget: request<(targetType: FolderTargetType, targetId: string) => string[]>('folders:forTarget'),
  addFolderSubject: request<(folderId: string, input: FolderSubjectInput) => FolderSubject[]>('folders:addSubject'),
  removeFolderSubject: request<(folderId: string, value: string) => FolderSubject[]>('folders:removeSubject'),
  saveFolderFact: request<(folderId: string, input: FolderFactInput) => FolderFact[]>('folders:saveFact'),
  deleteFolderFact: request<(folderId: string, factId: string) => FolderFact[]>('folders:deleteFact'),
  listFolderEvents: request<(folderId: string) => FolderEvent[]>('folders:events'),
  addFolderAnchor: request<(folderId: string, input: AnchorInput) => FolderEvent[]>('folders:addAnchor'),
  updateFolderAnchor:
    request<(folderId: string, anchorId: string, input: AnchorUpdate) => FolderEvent[]>('folders:updateAnchor'),
  updateFolderDeadline:
    request<(folderId: string, eventId: string, input: DeadlineUpdate) => FolderEvent[]>('folders:updateDeadline'),
  deleteFolderEvent: request<(folderId: string, eventId: string) => FolderEvent[]>('folders:deleteEvent'),
  upcomingDeadlines: request<(withinDays?: number) => UpcomingEvent[]>('folders:upcoming'),
  exportFolder: request<(folderId: string, format: 'docx' | 'pdf') => FileActionResult>('folders:export'),
  /** Copies with pseudonyms. That of notes is here too, since the parties stand in the folders. */
  exportFolderAnonymized:
    request<(folderId: string, format: 'docx' | 'pdf') => FileActionResult>('folders:exportAnonymized'),
  exportNotesAnonymized:
    request<(noteIds: string[], format: NotesExportFormat) => FileActionResult>('notes:exportAnonymized'),
  exportFolderIcs: request<(folderId: string) => FileActionResult>('folders:exportIcs'),
  applyShorthandDraft: request<(folderId: string, draft: ConfirmedShorthand) => FolderDetail>('folders:applyShorthand'),
  bindFolderDir: request<(folderId: string) => FolderDir[] | null>('folders:bindDir'),
  unbindFolderDir: request<(folderId: string, dirPath: string) => FolderDir[]>('folders:unbindDir'),
  rescanFolderDirs: request<(folderId: string) => RescanResult>('folders:rescanDirs'),
  markFolderFilesSeen: request<(folderId: string, fileIds: string[]) => FolderFile[]>('folders:markFilesSeen'),
  revealFolderPath: request<(targetPath: string) => void>('folders:revealPath'),
  /** In all folders, or in one. */
  searchFolderFiles: request<(query: string, folderId?: string) => IndexedFolderFile[]>('folders:searchFiles'),
}
