// Reads documents that are to become notes.

import path from 'node:path'
import { plainTextToNoteDoc } from '../../shared/notes/noteDocument'
import { noteDocToMarkdown } from '../../shared/notes/noteMarkdown'
import type { NoteDocumentImportResult } from '../../shared/notes/notes'
import { chooseFiles } from '../base/chooseFiles'
import type { Task } from '../base/serve'
import { toUserMessage } from '../base/userMessages'
import { ocrProgressReporter } from '../documents/documentTexts'
import { detectDocumentFormat, documentToNoteDraft } from '../documents/extractDocument'
import { readTexts } from './notesFile'

const DOCUMENTS = { name: '文档', extensions: ['docx', 'doc', 'pdf', 'pages', 'md', 'txt'] }

/** Reads the documents one after another. Nothing is stored: the user chooses first. */
export async function importNoteDocuments(task: Task, droppedPaths?: unknown): Promise<NoteDocumentImportResult> {
  const dropped = readTexts(droppedPaths)?.filter(Boolean) ?? []
  const filePaths = dropped.length > 0 ? dropped : await chooseFiles({ title: '从文档导入笔记', filter: DOCUMENTS })
  if (filePaths.length === 0) return { status: 'canceled' }
  const result: NoteDocumentImportResult = { status: 'ok', drafts: [], failures: [] }
  for (const filePath of filePaths) {
    const fileName = path.basename(filePath)
    try {
      const options = { allowOcr: true, onOcrProgress: ocrProgressReporter(task), signal: task.signal }
      const draft = await documentToNoteDraft(filePath, options)
      const isMarkdown = detectDocumentFormat(filePath) === 'markdown'
      result.drafts.push({ fileName, ...draft, ...(isMarkdown ? {} : writePlainText(draft.content)) })
    } catch (error) {
      result.failures.push({ fileName, message: toUserMessage(error, '没能读出文字，可能是扫描件或文件已损坏') })
    }
  }
  return result
}

/** With the editor's document, so that no sign in it is taken for a mark. */
function writePlainText(text: string): { content: string; contentRich: string } {
  const doc = plainTextToNoteDoc(text)
  return { content: noteDocToMarkdown(doc), contentRich: JSON.stringify(doc) }
}
