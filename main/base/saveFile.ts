// How the program writes a file for the user: it asks where, makes the content, writes it beside the target and puts it in
// place at the end. A failed export leaves an earlier file as it was.

import fs from 'node:fs/promises'
import path from 'node:path'
import type { FileFilter } from 'electron'
import type { FileActionResult } from '../../shared/app/app'
import { showSaveDialog } from './dialogs'
import { isHeld, renameHeld } from './heldFiles'
import { withFileBeside, withTemporaryFolder } from './temporaryFiles'
import { toUserMessage } from './userMessages'

const IN_USE =
  '这个文件正在别的程序里打开（比如 Word 或 WPS），或者设成了只读，没有保存。先关掉它，或换一个文件名再试一次。'

type SaveRequest = {
  title: string
  /** What the dialog proposes, with its extension. */
  fileName: string
  filter: FileFilter
  /** The sentence for a failure that has no Chinese words of its own. */
  failure: string
  /** What the system says of the failure reaches the user instead. */
  tellsSystemError?: boolean
}

/** `make` runs only once the user has chosen a place, which it is told. */
export function saveFileForUser(
  request: SaveRequest,
  make: (filePath: string) => string | Uint8Array | Promise<string | Uint8Array>,
): Promise<FileActionResult> {
  return writeFileForUser(request, async (temporary, filePath) => {
    await fs.writeFile(temporary, await make(filePath), { flush: true })
  })
}

/** For what is too large to be made in one piece: `write` fills the file `temporary`, which then takes the chosen place. */
export async function writeFileForUser(
  { title, fileName, filter, failure, tellsSystemError = false }: SaveRequest,
  write: (temporary: string, filePath: string) => Promise<unknown>,
): Promise<FileActionResult> {
  const { canceled, filePath } = await showSaveDialog({ title, defaultPath: fileName, filters: [filter] })
  if (canceled || !filePath) return { status: 'canceled' }
  try {
    await putInPlace(filePath, (temporary) => write(temporary, filePath))
    return { status: 'success', path: filePath }
  } catch (error) {
    console.error(`${title}:`, error)
    // The system names the temporary file, which the user doesn't know.
    const ownMessage = tellsSystemError && error instanceof Error ? error.message.replace(/, \w+ '.*/s, '') : ''
    return { status: 'failed', message: ownMessage || toUserMessage(error, failure) }
  }
}

/** `write` fills a file beside the target, which then takes the target's name. */
export async function putInPlace(target: string, write: (temporary: string) => Promise<unknown>): Promise<void> {
  await withFileBeside(target, async (temporary) => {
    if (!(await mayCreate(temporary))) return copyInPlace(target, write)
    await write(temporary)
    await renameHeld(temporary, target).catch((error) => {
      throw isHeld(error) ? new Error(IN_USE, { cause: error }) : error
    })
  })
}

/** In 文稿 or 桌面 macOS may allow the program the file that the user has chosen, and no other beside it. */
async function mayCreate(file: string): Promise<boolean> {
  // Windows knows no such rule, and there a virus scanner would hold the new file.
  if (process.platform === 'win32') return true
  try {
    await (await fs.open(file, 'wx')).close()
    await fs.rm(file)
    return true
  } catch (error) {
    if (isHeld(error)) return false
    throw error
  }
}

/** The chosen file is touched only once the new content is whole. */
async function copyInPlace(target: string, write: (temporary: string) => Promise<unknown>): Promise<void> {
  await withTemporaryFolder('file', async (folder) => {
    const temporary = path.join(folder, path.basename(target))
    await write(temporary)
    await fs.copyFile(temporary, target)
  })
}
