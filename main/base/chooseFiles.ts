// The dialog in which the user chooses files that the program is to read.

import type { FileFilter } from 'electron'
import { showOpenDialog } from './dialogs'

/** `folder` is where the dialog begins, if not where the last one ended. */
type ChoiceRequest = { title: string; filter: FileFilter; folder?: string | undefined }

/** Undefined when the user cancels. */
export async function chooseFile(request: ChoiceRequest): Promise<string | undefined> {
  const [filePath] = await askForFiles(request, ['openFile'])
  return filePath
}

/** Empty when the user cancels. */
export function chooseFiles(request: ChoiceRequest): Promise<string[]> {
  return askForFiles(request, ['openFile', 'multiSelections'])
}

async function askForFiles(
  { title, filter, folder }: ChoiceRequest,
  properties: ('openFile' | 'multiSelections')[],
): Promise<string[]> {
  const { canceled, filePaths } = await showOpenDialog({
    title,
    properties,
    filters: [filter],
    ...(folder && { defaultPath: folder }),
  })
  return canceled ? [] : filePaths
}
