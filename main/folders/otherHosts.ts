// Directories on other computers, named \\host\share. While such a one is out of reach, the system may take half a minute to
// say so: only checks beside the main process ask for it, and all else goes by what they found last.

import fs from 'node:fs'

const inReach = new Set<string>()

export function isOnOtherHost(dirPath: string): boolean {
  return /^[\\/]{2}/.test(dirPath)
}

/** Answers at once. */
export function isDirectoryThere(dirPath: string): boolean {
  return isOnOtherHost(dirPath) ? inReach.has(dirPath) : fs.existsSync(dirPath)
}

/** Null for a directory that isn't there. */
export async function lookAtDirectory(dirPath: string): Promise<fs.Stats | null> {
  const stats = await fs.promises.stat(dirPath).catch(() => null)
  if (stats) inReach.add(dirPath)
  else inReach.delete(dirPath)
  return stats
}
