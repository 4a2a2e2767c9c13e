import type { FileActionResult } from '../../shared/app/app'
import { runJob } from '../base/runJob'
import { saveFileForUser } from '../base/saveFile'

const MAX_NAME_LENGTH = 60

/** Asks where, and saves the draft as a court takes it. */
export function exportDraftDocx(title: string, markdown: string): Promise<FileActionResult> {
  const request = {
    title: '导出文书草稿',
    fileName: `${draftFileName(title)}.docx`,
    filter: { name: 'Word 文档', extensions: ['docx'] },
    failure: '文件没有保存成功，请换个保存位置或检查磁盘空间后再试',
    // The system's words tell which of the two it is.
    tellsSystemError: true,
  }
  return saveFileForUser(request, () => runJob('draftToDocx', markdown))
}

function draftFileName(title: string): string {
  return title.replace(/[\\/:*?"<>|]/g, '-').slice(0, MAX_NAME_LENGTH) || '文书草稿'
}
