// What runs beside the main process, by name. A job gets plain data and paths and answers plain data. It knows neither
// `electron` nor the open connection: it reads the database by a connection of its own and never writes to it.

import { backupJobs } from '../backup/backupJobs'
import { drawPdfPage } from '../documents/pdfImages'
import { readDocument } from '../documents/readDocument'
import { exportJobs } from './exportJobs'

export type JobContext = {
  /** Reaches the caller's `onProgress`. */
  tell: (progress: unknown) => void
}

export const jobs = { readDocument, drawPdfPage, ...exportJobs, ...backupJobs }
