// Saves the open deadlines and the coming hearings of a case folder as a calendar file.

import type { FileActionResult } from '../../shared/app/app'
import { isOpen } from '../../shared/folders/dueState'
import { buildFolderIcs, icsDeadlinesFromEvents } from '../../shared/folders/icsExport'
import { getDatabase } from '../base/database'
import { saveFileForUser } from '../base/saveFile'
import { getFolderDetail } from './folders'

/** An abort while the dialog is open leaves no file. */
export async function exportFolderIcs(folderId: string, signal?: AbortSignal): Promise<FileActionResult> {
  const { folder, events } = getFolderDetail(getDatabase(), folderId)
  const deadlines = events.filter(isOpen)
  if (deadlines.length === 0) {
    const message = events.some(({ kind }) => kind === 'deadline')
      ? '期限都已完成，也没有将来的开庭，没有东西可以导出。'
      : '这个案件夹还没有期限，没有东西可以导出。先在「期限与日程」里加一个关键日期（比如判决书送达日）。'
    return { status: 'failed', message }
  }
  const request = {
    title: '导出期限到日历',
    fileName: `${folder.name.replace(/\s+/g, ' ').replace(/[/\\:*?"<>|]/g, '_')}-期限.ics`,
    filter: { name: '日历', extensions: ['ics'] },
    failure: '日历文件没有保存成功，换个保存位置再试一次。',
  }
  return saveFileForUser(request, () => {
    signal?.throwIfAborted()
    return buildFolderIcs({ folderName: folder.name, deadlines: icsDeadlinesFromEvents(deadlines), now: new Date() })
  })
}
