// Saves notes for the user: as a Word document, a PDF, a Markdown file, or the file that another installation reads.

import type { Database } from 'better-sqlite3'
import type { FileActionResult } from '../../shared/app/app'
import type { ExportedNotes, NotesExportFormat } from '../../shared/documents/exportData'
import { kestraneFileName, NOTES_FILE_KIND } from '../../shared/documents/fileKinds'
import { sanitizeFileName } from '../../shared/documents/fileName'
import { noteTitle } from '../../shared/notes/notes'
import { getDatabase } from '../base/database'
import { runJob } from '../base/runJob'
import { saveFileForUser } from '../base/saveFile'
import { renderHtmlToPdf } from '../documents/printPdf'
import { countShownImages } from './attachments'
import { getNote } from './noteRows'

/** Throws for an unknown note, before any dialog. */
export async function exportNotesDocument(noteIds: string[], format: NotesExportFormat): Promise<FileActionResult> {
  const findUnknown = getDatabase().prepare<[string], string>(
    'SELECT value FROM json_each(?) WHERE value NOT IN (SELECT id FROM notes)',
  )
  const unknownId = findUnknown.pluck().get(JSON.stringify(noteIds))
  if (unknownId !== undefined) throw new Error(`Note not found: ${unknownId}`)
  return saveNotesDocument(noteIds, format, { title: '导出笔记', suffix: '' })
}

/** `suffix` ends the file's name: all that a reader sees of it before opening the file. */
export async function saveNotesDocument(
  notes: ExportedNotes,
  format: NotesExportFormat,
  { title, suffix }: { title: string; suffix: string },
): Promise<FileActionResult> {
  if (notes.length === 0) return { status: 'failed', message: '没有可导出的笔记' }
  const input = { data: notes, databasePath: getDatabase().name }
  const makers: Record<NotesExportFormat, () => string | Promise<string | Uint8Array>> = {
    docx: () => runJob('notesToDocx', input),
    pdf: async () => renderHtmlToPdf(await runJob('notesToHtml', input)),
    markdown: () => runJob('notesToMarkdown', input),
  }
  // The page's word becomes part of a path.
  if (!Object.hasOwn(makers, format)) throw new Error(`Unknown form of notes: ${format}`)
  const extension = format === 'markdown' ? 'md' : format
  const request = {
    title,
    fileName: `${sanitizeFileName(nameExport(notes))}${suffix}.${extension}`,
    filter: { name: extension.toUpperCase(), extensions: [extension] },
    failure: '没能导出笔记，笔记本身没有变化。换一个保存位置再试一次。',
  }
  return saveFileForUser(request, makers[format])
}

function nameExport([first, ...others]: ExportedNotes): string {
  if (!first || others.length > 0) return `Kestrane笔记-${new Date().toISOString().slice(0, 10)}`
  return noteTitle(typeof first === 'string' ? getNote(getDatabase(), first) : first.note)
}

export async function exportNotesJsonFile(): Promise<FileActionResult> {
  const request = {
    title: '导出笔记迁移文件',
    fileName: kestraneFileName(NOTES_FILE_KIND, new Date()),
    filter: { name: 'JSON', extensions: ['json'] },
    failure: '文件没有保存成功，请换个保存位置或检查磁盘空间后再试',
  }
  const db = getDatabase()
  const result = await saveFileForUser(request, () => runJob('exportNotes', { data: null, databasePath: db.name }))
  return result.status === 'success' ? { ...result, message: describeNotesFile(db) } : result
}

/** What to do with the file, and what of the notes isn't in it. */
function describeNotesFile(db: Database): string {
  const texts = db.prepare<[], string>('SELECT content FROM notes WHERE is_deleted = 0').pluck().all()
  const images = countShownImages(texts)
  const count = (table: string, noteId = 'note_id') =>
    db
      .prepare<[], number>(
        `SELECT count(*) FROM ${table} JOIN notes ON notes.id = ${noteId} WHERE notes.is_deleted = 0`,
      )
      .pluck()
      .get()
  const cases = count('case_references')
  const places = count("(SELECT target_id FROM folder_items WHERE target_type = 'note')", 'target_id')
  const left = [images && `${images} 张图片`, cases && `${cases} 条案例引用`, places && `${places} 处案件收录`]
    .filter(Boolean)
    .join('、')
  const use = '另一台Kestrane在笔记页「导入」里选它即可'
  if (!left) return use
  return `${use}；${left}不在文件里，要连它们一起搬走，请用「设置 → 数据」里的备份`
}
