// What a page asks of notes, their images, highlights and case references.

import { change, request } from '../base/operations'
import type {
  AttachmentImportResult,
  CaseReference,
  CaseReferenceInput,
  Highlight,
  HighlightInput,
  Note,
  NoteInput,
} from './notes'

export const noteOperations = {
  /** With a law id only the notes on its articles; likewise the highlights. */
  listNotes: request<(lawId?: string) => Note[]>('notes:list'),
  listDeletedNotes: request<() => Note[]>('notes:deleted'),
  notesForArticle: request<(articleId: string) => Note[]>('notes:forArticle'),
  createNote: change<(input: NoteInput) => Note>('notes:create'),
  updateNote: change<(noteId: string, input: NoteInput) => Note>('notes:update'),
  deleteNote: change<(noteId: string) => void>('notes:delete'),
  restoreNote: change<(noteId: string) => void>('notes:restore'),
  permanentlyDeleteNote: change<(noteId: string) => void>('notes:permanentDelete'),
  toggleNoteStar: change<(noteId: string) => boolean>('notes:toggleStar'),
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
