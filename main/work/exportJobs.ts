// Documents that take the main process too long. Those with notes read the notes' images from the database themselves:
// handed over, hundreds of them would be copied.

import BetterSqlite3 from 'better-sqlite3'
import type { FolderExportData, ImageResolver, LawExportData, NotesExportItem } from '../../shared/documents/exportData'
import type { ReviewReport } from '../../shared/review/report'
import { folderToHtml, notesToHtml } from '../documents/exportHtml'
import { folderToDocxBuffer, lawToDocxBuffer, notesToDocxBuffer } from '../documents/exportWord'
import { draftToDocxBuffer } from '../drafts/draftDocument'
import { readAttachment } from '../notes/attachments'
import { reviewReportToAnnotatedDocxBuffer } from '../review/annotatedContract'
import { reviewReportToDocxBuffer } from '../review/reportWord'
import { reviewReportToRevisedDocxBuffer } from '../review/revisedContract'

type WithImages<Data> = { data: Data; databasePath: string }

export const exportJobs = {
  draftToDocx: (markdown: string) => draftToDocxBuffer(markdown),
  lawToDocx: (data: LawExportData) => lawToDocxBuffer(data),
  notesToDocx: (input: WithImages<NotesExportItem[]>) => makeWithImages(input, notesToDocxBuffer),
  notesToHtml: (input: WithImages<NotesExportItem[]>) => makeWithImages(input, notesToHtml),
  folderToDocx: (input: WithImages<FolderExportData>) => makeWithImages(input, folderToDocxBuffer),
  reviewToDocx: (report: ReviewReport) => reviewReportToDocxBuffer(report),
  reviewToAnnotatedDocx: (report: ReviewReport) => reviewReportToAnnotatedDocxBuffer(report),
  reviewToRevisedDocx: (report: ReviewReport) => reviewReportToRevisedDocxBuffer(report),
  folderToHtml: (input: WithImages<FolderExportData>) => makeWithImages(input, folderToHtml),
}

async function makeWithImages<Data, Result>(
  { data, databasePath }: WithImages<Data>,
  make: (data: Data, resolveImage: ImageResolver) => Result | Promise<Result>,
): Promise<Result> {
  const db = new BetterSqlite3(databasePath, { readonly: true })
  try {
    return await make(data, (attachmentId) => readAttachment(db, attachmentId))
  } finally {
    db.close()
  }
}
