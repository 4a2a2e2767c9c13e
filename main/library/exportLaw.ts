// Saves a law for the user: as a Word document, a PDF, or the file that the program imports again.

import type { FileActionResult } from '../../shared/app/app'
import type { LawExportFormat } from '../../shared/documents/exportData'
import { sanitizeFileName } from '../../shared/documents/fileName'
import { getDatabase } from '../base/database'
import { runJob } from '../base/runJob'
import { saveFileForUser } from '../base/saveFile'
import { lawToHtml } from '../documents/exportHtml'
import { renderHtmlToPdf } from '../documents/printPdf'
import { exportLawJson, getLawExportData } from './exportData'

/** Throws for an unknown law, before any dialog. */
export async function exportLaw(lawId: string, format: LawExportFormat): Promise<FileActionResult> {
  const data = getLawExportData(getDatabase(), lawId)
  const makers: Record<LawExportFormat, () => string | Promise<string | Uint8Array>> = {
    docx: () => runJob('lawToDocx', data),
    pdf: () => renderHtmlToPdf(lawToHtml(data)),
    json: () => exportLawJson(getDatabase(), lawId),
  }
  // The page's word becomes part of a path.
  if (!Object.hasOwn(makers, format)) throw new Error(`Unknown form of a law: ${format}`)
  const request = {
    title: '导出法规',
    fileName: `${sanitizeFileName(data.law.title)}.${format}`,
    filter: { name: format.toUpperCase(), extensions: [format] },
    failure: '没能导出这部法规，本地法库没有变化。换一个保存位置再试一次。',
  }
  return saveFileForUser(request, makers[format])
}
