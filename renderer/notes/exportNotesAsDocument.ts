import type { NotesExportFormat } from '../../shared/documents/exportData'
import { toastExportResult } from '../ui/toast'

export const NOTES_EXPORT_FAILURE = '没能导出笔记，笔记本身没有变化。换一个保存位置再试一次。'

/** Saves the notes where the user wants them, and tells the outcome. */
export async function exportNotesAsDocument(noteIds: string[], format: NotesExportFormat): Promise<void> {
  toastExportResult(await kestrane.exportNotesDocument(noteIds, format))
}

/** The same with pseudonyms for the parties. */
export async function exportNotesAnonymizedFile(noteIds: string[], format: NotesExportFormat): Promise<void> {
  toastExportResult(await kestrane.exportNotesAnonymized(noteIds, format))
}
