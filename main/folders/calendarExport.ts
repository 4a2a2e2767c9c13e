// Saves the open deadlines of a case folder as a calendar file.

import fs from 'node:fs/promises'
import { dialog } from 'electron'
import type { FileActionResult } from '../../shared/app/app'
import { buildFolderIcs, icsDeadlinesFromEvents } from '../../shared/folders/icsExport'
import { getDatabase } from '../base/database'
import { getFolderDetail } from './folders'

export async function exportFolderIcs(folderId: string): Promise<FileActionResult> {
  const { folder, events } = getFolderDetail(getDatabase(), folderId)
  const deadlines = events.filter(({ kind, status }) => kind === 'deadline' && status === 'open')
  if (deadlines.length === 0) {
    return {
      status: 'failed',
      message: '这个案件夹还没有期限，没有东西可以导出。先在「期限与日程」里加一个锚点（比如判决书送达日）。',
    }
  }
  const { canceled, filePath } = await dialog.showSaveDialog({
    title: '导出期限到日历',
    defaultPath: `${folder.name.replace(/[/\\:*?"<>|]/g, '_')}-期限.ics`,
    filters: [{ name: '日历', extensions: ['ics'] }],
  })
  if (canceled || !filePath) return { status: 'canceled' }
  const calendar = buildFolderIcs({
    folderName: folder.name,
    deadlines: icsDeadlinesFromEvents(deadlines),
    now: new Date(),
  })
  try {
    await fs.writeFile(filePath, calendar)
    return { status: 'success', path: filePath }
  } catch (error) {
    console.error('ics export failed:', error)
    return { status: 'failed', message: '日历文件没有保存成功，换个保存位置再试一次。' }
  }
}
