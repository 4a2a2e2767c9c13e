// Saves a case folder as a memorandum: its articles in full, its notes with their images.

import type { Database } from 'better-sqlite3'
import type { FileActionResult } from '../../shared/app/app'
import type { FolderExportData } from '../../shared/documents/exportData'
import { sanitizeFileName } from '../../shared/documents/fileName'
import { getDatabase } from '../base/database'
import { runJob } from '../base/runJob'
import { saveFileForUser } from '../base/saveFile'
import { renderHtmlToPdf } from '../documents/printPdf'
import { getNotesExportData } from '../notes/exportData'
import { getFolderDetail } from './folders'

/** Throws for an unknown folder, before any dialog. */
export async function exportFolder(folderId: string, format: 'docx' | 'pdf'): Promise<FileActionResult> {
  const data = getFolderExportData(getDatabase(), folderId)
  const input = { data, databasePath: getDatabase().name }
  // The page's word becomes part of a path.
  const extension = format === 'docx' ? 'docx' : 'pdf'
  const request = {
    title: '导出案件夹',
    fileName: `${sanitizeFileName(data.folder.name)}.${extension}`,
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
