// Pages of clients' documents lie in the system's temporary folder while they are recognised or printed, and the whole
// library does while it is encrypted. Whoever makes them deletes them; after a crash nobody did.

import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'

const LEFTOVER = /^kestrane-(?:ocr|export|backup)-/
/** Younger ones may belong to another running program: no page takes that long. */
const MIN_AGE_MS = 5 * 60_000

/** For the program's start. */
export function removeLeftovers(): void {
  for (const name of fs.readdirSync(os.tmpdir()).filter((entry) => LEFTOVER.test(entry))) {
    const leftover = path.join(os.tmpdir(), name)
    try {
      const isOld = Date.now() - fs.statSync(leftover).mtimeMs > MIN_AGE_MS
      if (isOld) fs.rmSync(leftover, { recursive: true })
    } catch {
      // Gone meanwhile, or another user's.
    }
  }
}
