// What the user does with a case's directories through the system: choose one, scan them again, show one.

import fs from 'node:fs'
import { shell } from 'electron'
import type { FolderDir, RescanResult } from '../../shared/folders/folders'
import { getDatabase } from '../base/database'
import { showOpenDialog } from '../base/dialogs'
import { bindFolderDir, indexFolderDir, listBoundPaths, listFolderDirs, watchFolderDirs } from './directories'
import { lookAtDirectory } from './otherHosts'

/** Null when the user chose none. */
export async function chooseFolderDir(folderId: string): Promise<FolderDir[] | null> {
  const { canceled, filePaths } = await showOpenDialog({
    title: '选择这个案子的卷宗文件夹',
    properties: ['openDirectory', 'createDirectory'],
  })
  const [dirPath] = filePaths
  return canceled || !dirPath ? null : bindFolderDir(getDatabase(), folderId, dirPath)
}

/** A directory whose disk isn't connected is only named. */
export async function rescanFolderDirs(folderId: string): Promise<RescanResult> {
  const db = getDatabase()
  watchFolderDirs(db, folderId)
  const result: RescanResult = { added: 0, missingPaths: [], unreadFolders: 0 }
  for (const dirPath of listBoundPaths(db, folderId)) {
    if (await lookAtDirectory(dirPath)) result.added += (await indexFolderDir(db, folderId, dirPath)).added
    else result.missingPaths.push(dirPath)
  }
  for (const { path, unreadFolders } of listFolderDirs(db, folderId)) {
    if (!result.missingPaths.includes(path)) result.unreadFolders += unreadFolders
  }
  return result
}

export function revealFolderPath(targetPath: string): void {
  // The file manager gives no sign when it is asked for something that is gone.
  if (!fs.existsSync(targetPath)) {
    throw new Error(
      '这个位置已经不在了（文件或文件夹被移动、删除或所在磁盘未连接）。重新绑定目录，或在电脑上找一下它。',
    )
  }
  shell.showItemInFolder(targetPath)
}
