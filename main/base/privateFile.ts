import fs from 'node:fs'

/** Makes the file if it isn't there, so that other users of the machine never read what comes into it. */
export function makePrivate(file: string): void {
  try {
    // First: a file that was made read-only can be written again then.
    fs.chmodSync(file, 0o600)
  } catch {
    // It isn't there yet, or the disk knows no such rights.
  }
  fs.closeSync(fs.openSync(file, 'a', 0o600))
}
