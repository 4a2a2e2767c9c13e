// What runs beside the main process, by name. A job gets plain data and paths and answers plain data. It knows neither
// `electron` nor the open connection: it reads the database by a connection of its own and never writes to it.

import { backupJobs } from '../backup/backupJobs'
import { drawPdfPage } from '../documents/pdfImages'
import { readDocument } from '../documents/readDocument'
import { readNotesFile } from '../notes/notesFile'
import type { exportJobs } from './exportJobs'

export type JobContext = {
  /** Reaches the caller's `onProgress`. */
  tell: (progress: unknown) => void
}

const jobs = { readDocument, drawPdfPage, readNotesFile, ...backupJobs }

export type Jobs = typeof jobs & typeof exportJobs
type Job = (input: unknown, context: JobContext) => unknown

/** Undefined for an unknown name. What writes documents is loaded for its own jobs alone: that takes as long as many
 *  another job runs. */
export async function findJob(name: string): Promise<Job | undefined> {
  const table = Object.hasOwn(jobs, name) ? jobs : (await import('./exportJobs')).exportJobs
  // `runJob` has checked the pair of name and input.
  return (table as Record<string, Job>)[name]
}
