// Saves a case folder as a memorandum: its articles in full, its notes with their images. The copies with pseudonyms are
// made here, those of notes too, since the parties stand in the folders.

import type { Database } from 'better-sqlite3'
import type { FileActionResult } from '../../shared/app/app'
import type { FolderExportData, NotesExportFormat, NotesExportItem } from '../../shared/documents/exportData'
import { sanitizeFileName } from '../../shared/documents/fileName'
import { getDatabase } from '../base/database'
import { runJob } from '../base/runJob'
import { saveFileForUser } from '../base/saveFile'
import { renderHtmlToPdf } from '../documents/printPdf'
import { countShownImages } from '../notes/attachments'
import { getNotesExportData } from '../notes/exportData'
import { saveNotesDocument } from '../notes/exportNotes'
import { anonymizeFolderExport, anonymizeNotesExport, approveCopy } from '../privacy/pseudonymisedCopies'
import { getFolderDetail } from './folders'
import { buildMaskRules } from './maskRules'

/** Throws for an unknown folder, before any dialog. */
export async function exportFolder(folderId: string, format: 'docx' | 'pdf'): Promise<FileActionResult> {
  return saveFolderDocument(getFolderExportData(getDatabase(), folderId), format, { title: '导出案件夹', suffix: '' })
}

/** A copy for readers outside the case. Its name, too, is made from the copy. */
export async function exportFolderAnonymized(folderId: string, format: 'docx' | 'pdf'): Promise<FileActionResult> {
  const db = getDatabase()
  const data = getFolderExportData(db, folderId)
  const copy = await approveCopy(() => anonymizeFolderExport(data, buildMaskRules(db, folderId)))
  if (!copy) return { status: 'canceled' }
  const result = await saveFolderDocument(copy, format, { title: '导出化名版案件夹', suffix: '-化名版' })
  return tellOfImages(result, data.notes)
}

/** The parties of all case folders are replaced, so that a note needs no folder for it. */
export async function exportNotesAnonymized(noteIds: string[], format: NotesExportFormat): Promise<FileActionResult> {
  const db = getDatabase()
  const data = getNotesExportData(db, noteIds)
  const copy = await approveCopy(() => anonymizeNotesExport(data, buildMaskRules(db)))
  if (!copy) return { status: 'canceled' }
  const result = await saveNotesDocument(copy, format, { title: '导出化名版笔记', suffix: '-化名版' })
  return tellOfImages(result, data)
}

/** A copy leaves them out: they may show whom its text hides. */
function tellOfImages(result: FileActionResult, notes: NotesExportItem[]): FileActionResult {
  const count = countShownImages(notes.map(({ note }) => note.content))
  if (result.status !== 'success' || count === 0) return result
  return { ...result, message: `图片不能化名，${count} 张没有收入` }
}

async function saveFolderDocument(
  data: FolderExportData,
  format: 'docx' | 'pdf',
  { title, suffix }: { title: string; suffix: string },
): Promise<FileActionResult> {
  const input = { data, databasePath: getDatabase().name }
  // The page's word becomes part of a path.
  const extension = format === 'docx' ? 'docx' : 'pdf'
  const request = {
    title,
    fileName: `${sanitizeFileName(data.folder.name)}${suffix}.${extension}`,
    filter: { name: extension.toUpperCase(), extensions: [extension] },
    failure: '没能导出这个案件夹，案件夹本身没有变化。换一个保存位置再试一次。',
  }
  return saveFileForUser(request, async () =>
    extension === 'docx' ? runJob('folderToDocx', input) : renderHtmlToPdf(await runJob('folderToHtml', input)),
  )
}

export function getFolderExportData(db: Database, folderId: string): FolderExportData {
  const { folder, articles, notes } = getFolderDetail(db, folderId)
  const noteIds = notes.map(({ id }) => id)
  return { folder, articles, notes: getNotesExportData(db, noteIds) }
}
