// The record of the main process's failures, kept on this machine only. It lies outside the database, since a database
// that does not open is one of the failures that it records.

import fs from 'node:fs'
import path from 'node:path'
import { app } from 'electron'
import { renameHeldSync, whileHeldSync } from './heldFiles'

const MAX_LOG_BYTES = 512 * 1024

type ReportMeta = { appVersion: string; platform: string; arch: string; scope: string }

export function mainLogPath(): string {
  return path.join(app.getPath('userData'), 'logs', 'main.log')
}

/** Never throws. Answers the log's path, so that a message can name it. */
export function logMainError(scope: string, error: unknown): string {
  const meta = { appVersion: app.getVersion(), platform: process.platform, arch: process.arch, scope }
  appendWithRotation(mainLogPath(), formatCrashReport(error, meta))
  return mainLogPath()
}

export function formatCrashReport(error: unknown, meta: ReportMeta): string {
  const detail = error instanceof Error ? error.stack || error.message : String(error)
  const build = `version=${meta.appVersion} platform=${meta.platform} arch=${meta.arch}`
  return `[${new Date().toISOString()}] ${meta.scope}\n${build}\n${detail}\n\n`
}

/** Keeps one older generation, beside the file with ".1" at its end. */
export function appendWithRotation(file: string, entry: string, maxBytes = MAX_LOG_BYTES): void {
  try {
    fs.mkdirSync(path.dirname(file), { recursive: true })
    const size = fs.statSync(file, { throwIfNoEntry: false })?.size
    if (size !== undefined && size + Buffer.byteLength(entry) > maxBytes) {
      renameHeldSync(file, `${file}.1`)
    }
    whileHeldSync(() => fs.appendFileSync(file, entry))
  } catch {
    // The caller is handling a failure that matters more than its record.
  }
}
