// The images of notes, stored in the database itself. An image is stored while its note is being written, and belongs to
// the note from its first save on.

import { randomUUID } from 'node:crypto'
import path from 'node:path'
import type { Database } from 'better-sqlite3'
import { IMAGE_REFERENCE } from '../../shared/base/markdown'
import type { AttachmentImportResult, NoteAttachment } from '../../shared/notes/notes'
import { placeholders } from '../base/sql'
import { describeUnopened } from '../base/unopenedFile'
import { toUserMessage } from '../base/userMessages'
import { compressImage, type EncodedImage } from './compressImage'

const REFERENCE_AT_START = new RegExp(`^${IMAGE_REFERENCE}`)

type ImportedImages = Omit<Extract<AttachmentImportResult, { status: 'ok' }>, 'status'>

/** A file that can't be stored is listed among the failures and holds up no other. */
export async function importImages(db: Database, filePaths: string[]): Promise<ImportedImages> {
  const attachments: NoteAttachment[] = []
  const failures: ImportedImages['failures'] = []
  for (const filePath of filePaths) {
    try {
      attachments.push(...(await compressImage(filePath)).map((image) => storeImage(db, image)))
    } catch (error) {
      const unusable = '没能处理这张图片，其他附件不受影响。换一张 PNG 或 JPG 再试。'
      const message = toUserMessage(error, describeUnopened(error, unusable))
      failures.push({ fileName: path.basename(filePath), message })
    }
  }
  return { attachments, failures }
}

/** The ids of the images that a note's Markdown refers to, each once. */
export function extractAttachmentIds(markdown: string): string[] {
  // Cut first: searched as a whole, a long text is read to its end from every "![" that nothing closes.
  const references = markdown.split(/(?=!\[)/).map((text) => REFERENCE_AT_START.exec(text))
  return [...new Set(references.flatMap((reference) => reference?.[2] ?? []))]
}

/** How many images the texts show. One that was taken out of its note stays stored. */
export function countShownImages(texts: readonly string[]): number {
  return new Set(texts.flatMap(extractAttachmentIds)).size
}

/** An image that two notes show belongs to the one saved last. */
export function claimAttachments(db: Database, noteId: string, attachmentIds: string[]): void {
  if (attachmentIds.length === 0) return
  const claim = db.prepare(`UPDATE note_attachments SET note_id = ? WHERE id IN (${placeholders(attachmentIds)})`)
  claim.run(noteId, ...attachmentIds)
}

export function readAttachment(db: Database, attachmentId: string): EncodedImage | null {
  const read = db.prepare<[string], EncodedImage>('SELECT data, mime, width, height FROM note_attachments WHERE id = ?')
  return read.get(attachmentId) ?? null
}

function storeImage(db: Database, { data, mime, width, height }: EncodedImage): NoteAttachment {
  const attachment = { id: randomUUID(), mime, width, height, byteSize: data.length }
  db.prepare(`
    INSERT INTO note_attachments (id, mime, width, height, byte_size, data, created_at)
    VALUES (@id, @mime, @width, @height, @byteSize, @data, @now)`).run({
    ...attachment,
    data,
    now: new Date().toISOString(),
  })
  return attachment
}
