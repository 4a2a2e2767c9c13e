// The user's annotations as they cross the bridge: notes, highlights, case references and note images.

import type { DocumentNoteDraft } from '../documents/documents'

/** The readable label of a linked article that was deleted for good. */
export type ArchivedLink = { lawTitle: string; displayNumber: string }

export type Note = {
  id: string
  title: string
  /** The body as Markdown, derived from the document. */
  content: string
  anchorText: string | null
  anchorStartOffset: number | null
  tags: string[]
  linkedArticleIds: string[]
  archivedLinks: ArchivedLink[]
  isStarred: boolean
  isDeleted: boolean
  createdAt: string
  updatedAt: string
}

/** With the editor's document as JSON text, which is as long as all the rest; null for a note saved without one. Lists leave
 *  it out. */
export type WholeNote = Note & { contentRich: string | null }

/** `otherVersion` is the title of the note that holds a text which came from elsewhere while this one was being written. */
export type EditedNote = WholeNote & {
  otherVersion?: string
  /** It holds more than the page has sent. */
  isJoined?: boolean
}

/** As many as a list shows at once. */
export const NEWEST_NOTES = 60

export type NoteInput = {
  title: string
  content: string
  contentRich?: string | null
  anchorText?: string | null
  anchorStartOffset?: number | null
  /** Absent means not starred, on an update too. */
  isStarred?: boolean
  tags: string[]
  articleIds: string[]
}

/** The text that the user began from. */
export type NoteBase = { title: string; tags: string[]; contentRich: string }

/** A note as another machine of the user wrote it. */
export type SyncedNote = {
  id: string
  title: string
  content: string
  contentRich?: string | null
  updatedAt: string
}

export type LinkedArticle = { id: string; lawTitle: string; displayNumber: string }

/** `replacedCount`: notes whose text here was another one, which lies in the trash now. */
export type NotesImportResult = { importedCount: number; skippedCount: number; replacedCount: number }

type FileFailure = { fileName: string; message: string }

/** Documents read for the user to choose from. */
export type NoteDocumentImportResult =
  | {
      status: 'ok'
      drafts: (DocumentNoteDraft & { fileName: string; contentRich?: string })[]
      failures: FileFailure[]
    }
  | { status: 'canceled' }

export type Highlight = {
  id: string
  articleId: string
  text: string
  startOffset: number
  color: string
  createdAt: string
  updatedAt: string
}

export type HighlightInput = { articleId: string; text: string; startOffset: number; color?: string }

/** The fields of a case reference that its text form produces and reads. */
export type CaseCitation = {
  title: string
  court: string
  caseNumber: string
  /** Free text, as entered. */
  judgmentDate: string
  source: string
  url: string
  summary: string
  relevance: string
  quote: string
  tags: string[]
}

export type CaseReference = CaseCitation & { id: string; noteId: string; createdAt: string; updatedAt: string }

export type CaseReferenceInput = { noteId: string; title: string; tags: string[] } & Partial<
  Omit<CaseCitation, 'title' | 'tags'>
>

/** The files that a note takes as images. */
export const IMAGE_EXTENSIONS = ['.png', '.jpg', '.jpeg', '.webp', '.gif', '.bmp', '.heic']

export type NoteAttachment = { id: string; mime: string; width: number; height: number; byteSize: number }

export type AttachmentImportResult =
  { status: 'ok'; attachments: NoteAttachment[]; failures: FileFailure[] } | { status: 'canceled' }

/** A note's name for the reader. */
export function noteTitle({ title }: Pick<Note, 'title'>): string {
  return title.trim() || '未命名笔记'
}
