// The JSON files of the program, most of them in the user-data folder. A kill at any moment leaves either the old file or the new one, never half.

import fs from 'node:fs'
import path from 'node:path'
import { app } from 'electron'
import { REMOVE_PATIENTLY, renameHeldSync, whileHeldSync } from './heldFiles'
import { asUserError } from './userMessages'

export type SettingsFile<Value> = {
  /** What is stored now. Throws for a file that is there and can't be read: it must not count as empty. */
  read(): Value
  /** Stores what `edit` makes of the newest value, and answers it. Throws when the file can't be read or written; it then
   *  stands unchanged. */
  change(edit: (value: Value) => Value): Value
  remove(): void
}

type Options = {
  indent?: number
  /** False for a file that changes all the time: a power cut may then take the last changes. */
  flush?: boolean
  /** In place of the user-data folder. */
  folder?: () => string
}

/** In place of what a file holds that is no JSON. */
const DAMAGED = Symbol('damaged')

/** `clean` makes a sound value of whatever the file holds: undefined for a missing one, a symbol for a damaged one. */
export function settingsFile<Value>(
  name: string,
  clean: (stored: unknown) => Value,
  { indent, flush = true, folder = () => app.getPath('userData') }: Options = {},
): SettingsFile<Value> {
  const file = () => path.join(folder(), name)
  return {
    read: () => clean(readStored(file())),
    change: (edit) => tellUser(() => change(edit)),
    remove: () => fs.rmSync(file(), REMOVE_PATIENTLY),
  }

  function change(edit: (value: Value) => Value): Value {
    const stored = readStored(file())
    const value = edit(clean(stored))
    if (stored === DAMAGED) fs.copyFileSync(file(), `${file()}.damaged`)
    // A file that is laid out for people ends with its last line.
    const text = JSON.stringify(value, null, indent) + (indent ? '\n' : '')
    replaceFile(file(), text, flush)
    return value
  }
}

/** The system says in English why it refuses a file, and names its path. */
function tellUser<Value>(change: () => Value): Value {
  try {
    return change()
  } catch (error) {
    throw asUserError(error, '设置没有改动：设置文件正被占用，或者磁盘已满。请稍后再试一次。')
  }
}

function readStored(file: string): unknown {
  const text = readText(file)
  if (text === undefined) return undefined
  try {
    return JSON.parse(text)
  } catch {
    return DAMAGED
  }
}

/** Undefined for a missing file. */
function readText(file: string): string | undefined {
  try {
    return whileHeldSync(() => fs.readFileSync(file, 'utf8'), 100)
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') return undefined
    throw error
  }
}

function replaceFile(file: string, text: string, flush: boolean): void {
  // Nobody else needs to look into a folder that is made here.
  fs.mkdirSync(path.dirname(file), { recursive: true, mode: 0o700 })
  // One name for all writes: what a killed one left behind is overwritten by the next.
  const temporary = `${file}.tmp`
  try {
    // Renaming data that is not on the disk yet could leave an empty file after a power cut.
    // Other users of the machine must not read any of them.
    whileHeldSync(() => fs.writeFileSync(temporary, text, { mode: 0o600, flush }))
    renameHeldSync(temporary, file)
  } catch (error) {
    fs.rmSync(temporary, REMOVE_PATIENTLY)
    throw error
  }
}
