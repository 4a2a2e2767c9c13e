// Files that ship with the program: in the project during development, among the program's resources once it is packaged.

import path from 'node:path'
import { app } from 'electron'

/** `file` is a path such as `data/icon.png`. It need not exist. */
export function findResource(file: string): string {
  return app.isPackaged ? path.join(process.resourcesPath, file) : path.resolve(__dirname, '../..', file)
}
