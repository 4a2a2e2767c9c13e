// What leaves the program as a document: laws, notes and case folders as the Word and PDF writers take them.

import type { Folder } from '../folders/folders'
import type { Article, Law } from '../library/laws'
import type { CaseReference, Note } from '../notes/notes'

export type LawExportItem =
  { kind: 'section'; title: string; level: number } | { kind: 'article'; displayNumber: string; text: string }

export type LawExportFormat = 'docx' | 'pdf' | 'json'

/** Headings and articles merged in reading order. */
export type LawExportData = { law: Law; items: LawExportItem[] }

export type NotesExportFormat = 'docx' | 'pdf' | 'markdown'

export type NotesExportItem = {
  note: Note
  /** By law title, then in the order of the law. */
  linkedArticles: Pick<Article, 'lawTitle' | 'displayNumber' | 'path' | 'status'>[]
  /** The last changed first. */
  caseReferences: CaseReference[]
}

/** By their ids, or as they are to leave: a copy with pseudonyms differs from what is stored. */
export type ExportedNotes = string[] | NotesExportItem[]

export type FolderExportData = {
  folder: Folder
  articles: Pick<Article, 'lawTitle' | 'displayNumber' | 'text' | 'status'>[]
  notes: NotesExportItem[]
}

/** A stored image of a note, PNG or JPEG. */
export type ExportImage = { data: Uint8Array; mime: string; width: number; height: number }

/** Finds an image by the id in a note's text. Without an answer the image's description is written. */
export type ImageResolver = (attachmentId: string) => ExportImage | null
