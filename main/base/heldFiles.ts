// On Windows a virus scanner, an indexer or a sync program holds a file for a moment after it was written. Until it lets go, the
// system refuses to rename, replace or remove the file.

import fs from 'node:fs'
import { pause } from './pause'

const HELD = ['EPERM', 'EBUSY', 'EACCES']

/** For `rm` and `rmSync`, which only wait when they are told to. */
export const REMOVE_PATIENTLY = { recursive: true, force: true, maxRetries: 10, retryDelay: 50 }

export function renameHeldSync(from: string, to: string, limitMs?: number): void {
  whileHeldSync(() => fs.renameSync(from, to), limitMs)
}

/** Tries again until the file is free. The whole program waits meanwhile: a longer limit is for the start alone. */
export function whileHeldSync<Result>(use: () => Result, limitMs = 300): Result {
  for (let pauseMs = 10; ; pauseMs *= 2) {
    try {
      return use()
    } catch (error) {
      if (pauseMs > limitMs || !isHeld(error)) throw error
      Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, pauseMs)
    }
  }
}

export async function renameHeld(from: string, to: string): Promise<void> {
  for (let pauseMs = 10; ; pauseMs *= 2) {
    try {
      await fs.promises.rename(from, to)
      return
    } catch (error) {
      if (pauseMs > 1500 || !isHeld(error)) throw error
      await pause(pauseMs)
    }
  }
}

export function isHeld(error: unknown): boolean {
  return error instanceof Error && 'code' in error && HELD.includes(String(error.code))
}
