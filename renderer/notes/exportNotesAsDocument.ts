import type { NotesExportFormat } from '../../shared/documents/exportData'
import { toastExportResult } from '../ui/toast'

/** Saves the notes where the user wants them, and tells the outcome. */
export async function exportNotesAsDocument(noteIds: string[], format: NotesExportFormat): Promise<void> {
  toastExportResult(await kestrane.exportNotesDocument(noteIds, format))
}
