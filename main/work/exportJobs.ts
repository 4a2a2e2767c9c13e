// Documents that take the main process too long. Those with notes read the notes and their images from the database
// themselves: to read and hand over thousands would hold up the windows.

import BetterSqlite3, { type Database } from 'better-sqlite3'
import type {
  ExportedNotes,
  FolderExportData,
  ImageResolver,
  LawExportData,
  NotesExportItem,
} from '../../shared/documents/exportData'
import type { ReviewReport } from '../../shared/review/report'
import { folderToHtml, notesToHtml } from '../documents/exportHtml'
import { folderToDocxBuffer, lawToDocxBuffer, notesToDocxBuffer } from '../documents/exportWord'
import { draftToDocxBuffer } from '../drafts/draftDocument'
import { readAttachment } from '../notes/attachments'
import { getNotesExportData } from '../notes/exportData'
import { exportNoteMarkdown } from '../notes/noteMarkdown'
import { exportNotes } from '../notes/notesFile'
import { reviewReportToAnnotatedDocxBuffer } from '../review/annotatedContract'
import { reviewReportToDocxBuffer } from '../review/reportWord'
import { type OriginalFormat, reviewInOriginal } from '../review/reviewInOriginal'
import { reviewReportToRevisedDocxBuffer } from '../review/revisedContract'

type WithDatabase<Data> = { data: Data; databasePath: string }

export const exportJobs = {
  draftToDocx: (markdown: string) => draftToDocxBuffer(markdown),
  lawToDocx: (data: LawExportData) => lawToDocxBuffer(data),
  notesToDocx: (input: WithDatabase<ExportedNotes>) =>
    readDatabase(input, (notes, db) => notesToDocxBuffer(readNotes(db, notes), imagesOf(db))),
  notesToHtml: (input: WithDatabase<ExportedNotes>) =>
    readDatabase(input, (notes, db) => notesToHtml(readNotes(db, notes), imagesOf(db))),
  notesToMarkdown: (input: WithDatabase<ExportedNotes>) =>
    readDatabase(input, (notes, db) => readNotes(db, notes).map(exportNoteMarkdown).join('\n\n---\n\n')),
  exportNotes: (input: WithDatabase<null>) => readDatabase(input, (_, db) => exportNotes(db)),
  folderToDocx: (input: WithDatabase<FolderExportData>) =>
    readDatabase(input, (folder, db) => folderToDocxBuffer(folder, imagesOf(db))),
  folderToHtml: (input: WithDatabase<FolderExportData>) =>
    readDatabase(input, (folder, db) => folderToHtml(folder, imagesOf(db))),
  reviewToDocx: (report: ReviewReport) => reviewReportToDocxBuffer(report),
  reviewToAnnotatedDocx: (report: ReviewReport) => reviewReportToAnnotatedDocxBuffer(report),
  reviewToRevisedDocx: (report: ReviewReport) => reviewReportToRevisedDocxBuffer(report),
  reviewInOriginal: (input: { report: ReviewReport; format: OriginalFormat }) =>
    reviewInOriginal(input.report, input.format),
}

async function readDatabase<Data, Result>(
  { data, databasePath }: WithDatabase<Data>,
  make: (data: Data, db: Database) => Result | Promise<Result>,
): Promise<Result> {
  const db = new BetterSqlite3(databasePath, { readonly: true })
  try {
    return await make(data, db)
  } finally {
    db.close()
  }
}

function readNotes(db: Database, notes: ExportedNotes): NotesExportItem[] {
  return areIds(notes) ? getNotesExportData(db, notes) : notes
}

function areIds(notes: ExportedNotes): notes is string[] {
  return typeof notes[0] === 'string'
}

function imagesOf(db: Database): ImageResolver {
  return (attachmentId) => readAttachment(db, attachmentId)
}
