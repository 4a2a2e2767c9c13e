// Saves notes for the user: as a Word document, a PDF, a Markdown file, or the file that another installation reads.

import type { Database } from 'better-sqlite3'
import type { FileActionResult } from '../../shared/app/app'
import type { NotesExportFormat, NotesExportItem } from '../../shared/documents/exportData'
import { KESTRANE_FILE_VERSION, kestraneFileName, NOTES_FILE_KIND } from '../../shared/documents/fileKinds'
import { sanitizeFileName } from '../../shared/documents/fileName'
import { noteTitle } from '../../shared/notes/notes'
import { getDatabase } from '../base/database'
import { runJob } from '../base/runJob'
import { saveFileForUser } from '../base/saveFile'
import { renderHtmlToPdf } from '../documents/printPdf'
import { getNotesExportData } from './exportData'
import { exportNoteMarkdown } from './noteMarkdown'
import { queryWholeNotes } from './noteRows'

/** Throws for an unknown note, before any dialog. */
export async function exportNotesDocument(noteIds: string[], format: NotesExportFormat): Promise<FileActionResult> {
  return saveNotesDocument(getNotesExportData(getDatabase(), noteIds), format, { title: '导出笔记', suffix: '' })
}

/** `suffix` ends the file's name: all that a reader sees of it before opening the file. */
export async function saveNotesDocument(
  items: NotesExportItem[],
  format: NotesExportFormat,
  { title, suffix }: { title: string; suffix: string },
): Promise<FileActionResult> {
  if (items.length === 0) return { status: 'failed', message: '没有可导出的笔记' }
  const input = { data: items, databasePath: getDatabase().name }
  const makers: Record<NotesExportFormat, () => string | Promise<string | Uint8Array>> = {
    docx: () => runJob('notesToDocx', input),
    pdf: async () => renderHtmlToPdf(await runJob('notesToHtml', input)),
    markdown: () => items.map(exportNoteMarkdown).join('\n\n---\n\n'),
  }
  // The page's word becomes part of a path.
  if (!Object.hasOwn(makers, format)) throw new Error(`Unknown form of notes: ${format}`)
  const extension = format === 'markdown' ? 'md' : format
  const request = {
    title,
    fileName: `${sanitizeFileName(nameExport(items))}${suffix}.${extension}`,
    filter: { name: extension.toUpperCase(), extensions: [extension] },
    failure: '没能导出笔记，笔记本身没有变化。换一个保存位置再试一次。',
  }
  return saveFileForUser(request, makers[format])
}

function nameExport(items: NotesExportItem[]): string {
  const [first, ...others] = items
  if (first && others.length === 0) return noteTitle(first.note)
  return `Kestrane笔记-${new Date().toISOString().slice(0, 10)}`
}

export function exportNotesJsonFile(): Promise<FileActionResult> {
  const request = {
    title: '导出笔记迁移文件',
    fileName: kestraneFileName(NOTES_FILE_KIND, new Date()),
    filter: { name: 'JSON', extensions: ['json'] },
    failure: '文件没有保存成功，请换个保存位置或检查磁盘空间后再试',
  }
  return saveFileForUser(request, () => exportNotes(getDatabase()))
}

/** Every note outside the trash, the last changed first. Images stay here. */
export function exportNotes(db: Database): string {
  const notes = queryWholeNotes(db, 'WHERE notes.is_deleted = 0 ORDER BY notes.updated_at DESC')
  const file = { kind: NOTES_FILE_KIND, version: KESTRANE_FILE_VERSION, exportedAt: new Date().toISOString(), notes }
  return JSON.stringify(file, null, 2)
}
