// Files that ship with the program: in the project during development, among the program's resources once it is packaged.

import fs from 'node:fs'
import path from 'node:path'
import { brotliDecompressSync } from 'node:zlib'
import { app } from 'electron'

/** `file` is a path such as `data/icon.png`. It need not exist. */
export function findResource(file: string): string {
  return app.isPackaged ? path.join(process.resourcesPath, file) : path.resolve(__dirname, '../..', file)
}

/** What a file such as `data/words.br` holds. */
export function unpackResource(file: string): Buffer {
  // In pieces of the usual 16 kB a large one takes three times as long.
  return brotliDecompressSync(fs.readFileSync(findResource(file)), { chunkSize: 1 << 20 })
}
