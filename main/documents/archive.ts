// Word and Pages files are ZIP archives. Only the parts that are asked for are unpacked, pictures never.

import { unzipSync } from 'fflate'

export type Archive = {
  names: string[]
  /** Null for a part that the archive lacks. Throws for one that is too big to be read. */
  read: (name: string) => Uint8Array | null
}

const MAX_PART_MB = 200

/** Throws the library's own error for what is no archive. */
export function openArchive(bytes: Uint8Array): Archive {
  // A name may stand there several times, and each of its parts would be unpacked.
  const sizes = new Map<string, number>()
  const noteSize = (name: string, size: number) => void sizes.set(name, (sizes.get(name) ?? 0) + size)
  unzipSync(bytes, { filter: ({ name, originalSize }) => Boolean(noteSize(name, originalSize)) })
  return { names: [...sizes.keys()], read }

  function read(name: string): Uint8Array | null {
    if ((sizes.get(name) ?? 0) > MAX_PART_MB * 1024 * 1024) {
      throw new Error(`这份文档解压后超过 ${MAX_PART_MB} MB，没有读入。请拆成几份再试。`)
    }
    return unzipSync(bytes, { filter: (entry) => entry.name === name })[name] ?? null
  }
}
