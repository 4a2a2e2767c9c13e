// Puts a whole copy of a file in place, or nothing: two processes may try at the same moment.

import fs from 'node:fs'
import path from 'node:path'
import { REMOVE_PATIENTLY, renameHeldSync } from '../base/heldFiles'

const FORGOTTEN_AFTER_MS = 3_600_000

/** Removes what killed processes left of their copies. A younger one may still be written. */
export function removeForgottenCopies(target: string): void {
  const folder = path.dirname(target)
  for (const name of fs.readdirSync(folder)) {
    if (!name.startsWith(`${path.basename(target)}.seed-`) || !name.endsWith('.tmp')) continue
    const copy = path.join(folder, name)
    const modifiedAt = fs.statSync(copy, { throwIfNoEntry: false })?.mtimeMs ?? Date.now()
    if (Date.now() - modifiedAt > FORGOTTEN_AFTER_MS) fs.rmSync(copy, { force: true })
  }
}

/** False when a file already stood at `target`, or another process placed one first; that file stays untouched. */
export function copyFileAtomically(source: string, target: string): boolean {
  if (fs.existsSync(target)) return false
  const temporary = `${target}.seed-${process.pid}-${Date.now()}.tmp`
  try {
    fs.copyFileSync(source, temporary)
    writeToDisk(temporary)
    return renameUnlessTaken(temporary, target)
  } finally {
    fs.rmSync(temporary, REMOVE_PATIENTLY)
  }
}

/** Renaming data that is not on the disk yet could leave a broken file after a power cut. */
function writeToDisk(file: string): void {
  fs.chmodSync(file, 0o600) // The copy of a read-only file is read-only too.
  const descriptor = fs.openSync(file, 'r+')
  try {
    fs.fsyncSync(descriptor)
  } finally {
    fs.closeSync(descriptor)
  }
}

function renameUnlessTaken(temporary: string, target: string): boolean {
  if (fs.existsSync(target)) return false
  try {
    // Without the copy a first start takes minutes.
    renameHeldSync(temporary, target, 10_000)
    return true
  } catch (error) {
    // Some platforms refuse to rename onto a file that has appeared since.
    if (fs.existsSync(target)) return false
    throw error
  }
}
