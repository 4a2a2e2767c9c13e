import type { NoteInput } from '../../shared/notes/notes'
import { toast } from '../ui/toast'

/** What stands behind every 存为笔记: a result that the program has made becomes a note, and only one. */
export async function saveAsNote(result: NoteInput, success = '已存为笔记'): Promise<void> {
  const isNew = await kestrane.saveAsNote(result)
  toast(isNew ? success : '这份内容已经存过笔记，没有再存一份', { tone: 'success' })
}
