// On Windows a virus scanner, an indexer or a sync program holds a file for a moment after it was written. Until it lets go, the
// system refuses to rename, replace or remove the file.

import fs from 'node:fs'
import { setTimeout as delay } from 'node:timers/promises'

const HELD = ['EPERM', 'EBUSY', 'EACCES']

/** For `fs.promises.rm`, which only waits when it is told to. */
export const REMOVE_PATIENTLY = { recursive: true, force: true, maxRetries: 10, retryDelay: 50 }

/** The whole program waits meanwhile: a longer limit is for the start alone. */
export function renameHeldSync(from: string, to: string, limitMs = 300): void {
  for (let pause = 10; ; pause *= 2) {
    try {
      fs.renameSync(from, to)
      return
    } catch (error) {
      if (pause > limitMs || !isHeld(error)) throw error
      Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, pause)
    }
  }
}

export async function renameHeld(from: string, to: string): Promise<void> {
  for (let pause = 10; ; pause *= 2) {
    try {
      await fs.promises.rename(from, to)
      return
    } catch (error) {
      if (pause > 1500 || !isHeld(error)) throw error
      await delay(pause)
    }
  }
}

export function isHeld(error: unknown): boolean {
  return error instanceof Error && 'code' in error && HELD.includes(String(error.code))
}
