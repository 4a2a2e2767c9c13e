// The files of the preinstalled corpus.

import fs from 'node:fs'
import path from 'node:path'

/** Names the file, since the user or the packager has to replace it. */
export class DamagedCorpusError extends Error {
  constructor(fileName: string, cause: unknown) {
    super(`${fileName}: ${cause instanceof Error ? cause.message : cause}`, { cause })
    this.name = 'DamagedCorpusError'
  }
}

/** Reads a file and hands its content on to be stored. The files ship with the program: a member that is missing is
 *  refused where it is used or by its column. */
export function takeCorpusFile<Content, Result>(
  folder: string,
  fileName: string,
  take: (content: Content) => Result,
): Result {
  try {
    const text = fs.readFileSync(path.join(folder, fileName), 'utf8')
    // A byte order mark, which some editors write first, is no damage.
    return take(JSON.parse(text.replace(/^\uFEFF/, '')))
  } catch (error) {
    throw isFaultOfFile(error) ? new DamagedCorpusError(fileName, error) : error
  }
}

/** Errors of the system and of the database have a code: a full disk or a locked database is no damage to the file, a
 *  value that a column refuses is. */
function isFaultOfFile(error: unknown): boolean {
  const code = error instanceof Error && 'code' in error ? String(error.code) : ''
  return code === '' || code.startsWith('SQLITE_CONSTRAINT')
}
