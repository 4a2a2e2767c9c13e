// The pages' requests about notes, their images, highlights and case references.

import { dialog, type OpenDialogOptions } from 'electron'
import { type AttachmentImportResult, IMAGE_EXTENSIONS, type Note } from '../../shared/notes/notes'
import type { Handlers } from '../../shared/operations'
import { getKestraneService } from '../app/service'
import { getFocusedAppWindow } from '../base/appWindows'
import { getDatabase } from '../database/connection'
import { claimAttachments, extractAttachmentIds, importImages } from './attachments'

export const noteHandlers = {
  listNotes: () => getKestraneService().listAllNotes(),
  listDeletedNotes: () => getKestraneService().listDeletedNotes(),
  notesForArticle: (articleId) => getKestraneService().notesForArticle(articleId),
  createNote: (input) => claimImages(getKestraneService().createNote(input)),
  updateNote: (noteId, input) => claimImages(getKestraneService().updateNote(noteId, input)),
  deleteNote: (noteId) => getKestraneService().deleteNote(noteId),
  restoreNote: (noteId) => getKestraneService().restoreNote(noteId),
  permanentlyDeleteNote: (noteId) => getKestraneService().permanentlyDeleteNote(noteId),
  toggleNoteStar: (noteId) => getKestraneService().toggleNoteStar(noteId),
  importNoteImages,

  listHighlights: () => getKestraneService().listHighlights(),
  createHighlight: (input) => getKestraneService().createHighlight(input),
  deleteHighlight: (highlightId) => getKestraneService().deleteHighlight(highlightId),

  caseReferencesForNote: (noteId) => getKestraneService().caseReferencesForNote(noteId),
  createCaseReference: (input) => getKestraneService().createCaseReference(input),
  updateCaseReference: (caseReferenceId, input) => getKestraneService().updateCaseReference(caseReferenceId, input),
  deleteCaseReference: (caseReferenceId) => getKestraneService().deleteCaseReference(caseReferenceId),
} satisfies Partial<Handlers>

/** The images that a note shows are stored before the note is. */
function claimImages(note: Note): Note {
  claimAttachments(getDatabase(), note.id, extractAttachmentIds(note.content))
  return note
}

/** Takes the files dropped on a note, or asks for some. */
async function importNoteImages(droppedPaths?: unknown): Promise<AttachmentImportResult> {
  const dropped = Array.isArray(droppedPaths) ? droppedPaths.filter(isPath) : []
  const filePaths = dropped.length > 0 ? dropped : await chooseImages()
  if (filePaths.length === 0) return { status: 'canceled' }
  return { status: 'ok', ...(await importImages(getDatabase(), filePaths)) }
}

function isPath(value: unknown): value is string {
  return typeof value === 'string' && value !== ''
}

async function chooseImages(): Promise<string[]> {
  const options: OpenDialogOptions = {
    title: '插入图片',
    properties: ['openFile', 'multiSelections'],
    filters: [{ name: '图片', extensions: IMAGE_EXTENSIONS.map((extension) => extension.slice(1)) }],
  }
  const window = getFocusedAppWindow()
  const { canceled, filePaths } = await (window
    ? dialog.showOpenDialog(window, options)
    : dialog.showOpenDialog(options))
  return canceled ? [] : filePaths
}
