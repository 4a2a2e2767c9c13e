// The files of the preinstalled corpus.

import fs from 'node:fs'

/** Names the file, since the user or the packager has to replace it. */
export class DamagedCorpusError extends Error {
  constructor(fileName: string, cause: unknown) {
    super(`${fileName}: ${cause instanceof Error ? cause.message : cause}`, { cause })
    this.name = 'DamagedCorpusError'
  }
}

/** A byte order mark, which some editors write first, is no damage. */
export function readCorpusFile(file: string): unknown {
  return JSON.parse(fs.readFileSync(file, 'utf8').replace(/^\uFEFF/, ''))
}
