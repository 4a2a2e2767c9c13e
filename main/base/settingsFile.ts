// The JSON files in the user-data folder. A kill at any moment leaves either the old file or the new one, never half.

import fs from 'node:fs'
import path from 'node:path'

/** Undefined when the file is missing, unreadable or no JSON. */
export function readSettingsFile(file: string): unknown {
  try {
    return JSON.parse(fs.readFileSync(file, 'utf8'))
  } catch {
    return undefined
  }
}

/** Throws when the folder or the disk refuses; the old file then stands unchanged. */
export function writeSettingsFile(file: string, text: string): void {
  fs.mkdirSync(path.dirname(file), { recursive: true })
  // One name for all writes: what a killed one left behind is overwritten by the next.
  const temporary = `${file}.tmp`
  try {
    // Renaming data that is not on the disk yet could leave an empty file after a power cut.
    fs.writeFileSync(temporary, text, { flush: true })
    fs.renameSync(temporary, file)
  } catch (error) {
    fs.rmSync(temporary, { force: true })
    throw error
  }
}
