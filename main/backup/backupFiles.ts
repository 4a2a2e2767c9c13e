import fs from 'node:fs'
import path from 'node:path'
import { app } from 'electron'
import { REMOVE_PATIENTLY } from '../base/heldFiles'

export function backupsDirectory(): string {
  return path.join(app.getPath('userData'), 'backups')
}

/** The log first: without its database it would be played into the next one of that name. */
export function removeDatabaseFiles(file: string): void {
  for (const suffix of ['-wal', '-shm', '-journal', '']) fs.rmSync(`${file}${suffix}`, REMOVE_PATIENTLY)
}
