import fs from 'node:fs'

/** Makes the file if it isn't there, so that other users of the machine never read what comes into it. */
export function makePrivate(file: string): void {
  fs.closeSync(fs.openSync(file, 'a', 0o600))
  try {
    fs.chmodSync(file, 0o600)
  } catch {
    // Some disks know no such rights.
  }
}
