// What a page asks of notes, their images, highlights and case references.

import type { FileActionResult } from '../app/app'
import { change, request, task } from '../base/operations'
import type { NotesExportFormat } from '../documents/exportData'
import type {
  AttachmentImportResult,
  CaseReference,
  CaseReferenceInput,
  EditedNote,
  Highlight,
  HighlightInput,
  LinkedArticle,
  Note,
  NoteBase,
  NoteDocumentImportResult,
  NoteInput,
  NotesImportResult,
  WholeNote,
} from './notes'

export const noteOperations = {
  /** With a law id only the notes on its articles; likewise the highlights. */
  listNotes: request<(lawId?: string) => Note[]>('notes:list'),
  /** All notes, of whose texts only the beginning is there. */
  listNoteBeginnings: request<() => Note[]>('notes:beginnings'),
  /** Of these the first `NEWEST_NOTES`, by their time of change. */
  listNewestNotes: request<() => Note[]>('notes:newest'),
  /** Answers the ids of the notes that hold the text. */
  findNotesWithText: request<(text: string) => string[]>('notes:withText'),
  listDeletedNotes: request<() => Note[]>('notes:deleted'),
  /** The articles on which there are notes or highlights. */
  listLinkedArticles: request<() => LinkedArticle[]>('notes:linkedArticles'),
  notesForArticle: request<(articleId: string) => Note[]>('notes:forArticle'),
  getNote: request<(noteId: string) => WholeNote>('notes:get'),
  createNote: change<(input: NoteInput) => WholeNote>('notes:create'),
  /** For what the program has made. False when there is such a note already. */
  saveAsNote: change<(result: NoteInput) => boolean>('notes:saveResult'),
  /** With `basedOn`, the `updatedAt` of the text that was edited, it is an edit of the text: passage, star and links stay.
   *  `base` is that text. */
  updateNote:
    change<(noteId: string, input: NoteInput, basedOn?: string, base?: NoteBase) => EditedNote>('notes:update'),
  deleteNote: change<(noteId: string) => void>('notes:delete'),
  restoreNote: change<(noteId: string) => void>('notes:restore'),
  /** Answers how many were deleted: one that another window restored meanwhile stays. */
  permanentlyDeleteNotes: change<(noteIds: string[]) => number>('notes:permanentDelete'),
  toggleNoteStar: change<(noteId: string) => boolean>('notes:toggleStar'),
  exportNotes: request<() => string>('notes:export'),
  exportNotesJsonFile: request<() => FileActionResult>('notes:exportJson'),
  importNotes: change<(filePath: string) => NotesImportResult>('notes:import'),
  exportNoteMarkdown: request<(noteId: string) => string>('notes:exportMarkdown'),
  exportNotesDocument:
    request<(noteIds: string[], format: NotesExportFormat) => FileActionResult>('notes:exportDocument'),
  importNoteDocuments: task<(filePaths?: string[]) => NoteDocumentImportResult>('notes:importDocuments'),
  listHighlights: request<(lawId?: string) => Highlight[]>('highlights:list'),
  createHighlight: change<(input: HighlightInput) => Highlight>('highlights:create'),
  deleteHighlight: change<(highlightId: string) => void>('highlights:delete'),
  caseReferencesForNote: request<(noteId: string) => CaseReference[]>('caseReferences:forNote'),
  createCaseReference: change<(input: CaseReferenceInput) => CaseReference>('caseReferences:create'),
  updateCaseReference:
    change<(caseReferenceId: string, input: CaseReferenceInput) => CaseReference>('caseReferences:update'),
  deleteCaseReference: change<(caseReferenceId: string) => void>('caseReferences:delete'),
  importNoteImages: request<(filePaths?: string[]) => AttachmentImportResult>('attachments:import'),
}
