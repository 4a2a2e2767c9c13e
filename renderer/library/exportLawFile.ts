import type { LawExportFormat } from '../../shared/documents/exportData'
import { toastExportResult } from '../ui/toast'

/** Saves a law where the user wants it, and tells the outcome. */
export async function exportLawFile(lawId: string, format: LawExportFormat): Promise<void> {
  toastExportResult(await kestrane.exportLaw(lawId, format))
}
