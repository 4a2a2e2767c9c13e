// The user's annotations as they cross the bridge: notes, highlights, case references and note images.

/** The readable label of a linked article that was deleted for good. */
export type ArchivedLink = { lawTitle: string; displayNumber: string }

export type Note = {
  id: string
  title: string
  /** The body as Markdown, derived from the document. */
  content: string
  /** The editor's document as JSON text; null for notes saved without one. */
  contentRich: string | null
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

/** A note as another machine of the user wrote it. */
export type SyncedNote = {
  id: string
  title: string
  content: string
  contentRich?: string | null
  updatedAt: string
}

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
  | { status: 'ok'; attachments: NoteAttachment[]; failures: { fileName: string; message: string }[] }
  | { status: 'canceled' }
