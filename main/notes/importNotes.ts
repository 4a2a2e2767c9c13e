// Reads the notes of another installation, and documents that are to become notes.

import { randomUUID } from 'node:crypto'
import path from 'node:path'
import type { Database } from 'better-sqlite3'
import { asRecord } from '../../shared/base/asRecord'
import { parseJson } from '../../shared/base/parseJson'
import { NOTES_FILE_KIND, wrongKindMessage } from '../../shared/documents/fileKinds'
import { plainTextToNoteDoc } from '../../shared/notes/noteDocument'
import { noteDocToMarkdown } from '../../shared/notes/noteMarkdown'
import type { NoteDocumentImportResult, NoteInput, NotesImportResult } from '../../shared/notes/notes'
import { chooseFiles } from '../base/chooseFiles'
import type { Task } from '../base/serve'
import { toUserMessage } from '../base/userMessages'
import { ocrProgressReporter } from '../documents/documentTexts'
import { detectDocumentFormat, documentToNoteDraft } from '../documents/extractDocument'
import { type ImportedNote, storeImportedNote } from './notes'

/** Takes every note of the file, or none. A note that is here already gets the file's text, also out of the trash; where
 *  its own was newer, that stays as a copy in the trash. */
export function importNotes(db: Database, payload: string): NotesImportResult {
  const file = parseJson(payload)
  const list = Array.isArray(file) ? file : asRecord(file).notes
  if (file === undefined) throw new Error('笔记 JSON 格式无效')
  if (!Array.isArray(list)) throw new Error(wrongKindMessage(file, NOTES_FILE_KIND))
  const notes = list.map(parseImportedNote).filter((note) => note !== null)
  db.transaction(() => {
    for (const note of notes) storeImportedNote(db, note)
  })()
  return { importedCount: notes.length, skippedCount: list.length - notes.length }
}

/** Null for what holds no text. A field of the wrong type counts as absent. */
export function parseImportedNote(item: unknown): ImportedNote | null {
  const fields = asRecord(item)
  const readText = (field: string) => {
    const value = fields[field]
    return typeof value === 'string' ? value : undefined
  }
  const content = readText('content')
  if (!content?.trim()) return null
  const offset = fields.anchorStartOffset
  const input: NoteInput = {
    title: readText('title') ?? '',
    content,
    contentRich: readText('contentRich') ?? null,
    anchorText: readText('anchorText') ?? null,
    anchorStartOffset: typeof offset === 'number' ? offset : null,
    isStarred: Boolean(fields.isStarred),
    tags: readTexts(fields.tags) ?? [],
    articleIds: readTexts(fields.linkedArticleIds) ?? readTexts(fields.articleIds) ?? [],
  }
  const now = new Date().toISOString()
  return {
    id: readText('id') || randomUUID(),
    input,
    createdAt: readText('createdAt') ?? now,
    updatedAt: readText('updatedAt') ?? now,
  }
}

function readTexts(value: unknown): string[] | undefined {
  return Array.isArray(value) ? value.filter((item) => typeof item === 'string') : undefined
}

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
