// The pages' requests about notes, their images, highlights and case references.

import { type AttachmentImportResult, IMAGE_EXTENSIONS, type Note, type NoteBase } from '../../shared/notes/notes'
import type { noteOperations } from '../../shared/notes/operations'
import { chooseFiles } from '../base/chooseFiles'
import { getDatabase } from '../base/database'
import { type HandlersOf, onDatabase } from '../base/serve'
import { track } from '../statistics/telemetry'
import { claimAttachments, extractAttachmentIds, importImages } from './attachments'
import { caseReferencesForNote, createCaseReference, deleteCaseReference, updateCaseReference } from './caseReferences'
import { getNotesExportData } from './exportData'
import { exportNotesDocument, exportNotesJsonFile } from './exportNotes'
import { createHighlight, deleteHighlight, listHighlights } from './highlights'
import { importNoteDocuments } from './importNotes'
import { importNotes } from './importNotesFile'
import { exportNoteMarkdown } from './noteMarkdown'
import { getNote } from './noteRows'
import {
  createNote,
  createNoteOnce,
  deleteNote,
  editNote,
  findNotesWithText,
  listAllNotes,
  listDeletedNotes,
  listLinkedArticles,
  listNewestNotes,
  listNoteBeginnings,
  notesForArticle,
  permanentlyDeleteNotes,
  restoreNote,
  toggleNoteStar,
  updateNote,
} from './notes'
import { exportNotes } from './notesFile'

export const noteHandlers = {
  ...onDatabase({
    listNotes: listAllNotes,
    listNoteBeginnings,
    listNewestNotes,
    findNotesWithText,
    listDeletedNotes,
    listLinkedArticles,
    notesForArticle,
    deleteNote,
    restoreNote,
    permanentlyDeleteNotes,
    getNote,
    exportNotes,
    importNotes,
    toggleNoteStar,
    listHighlights,
    createHighlight,
    deleteHighlight,
    caseReferencesForNote,
    createCaseReference,
    updateCaseReference,
    deleteCaseReference,
  }),
  createNote(input) {
    const note = claimImages(createNote(getDatabase(), input))
    track('note_create')
    return note
  },
  saveAsNote(result) {
    const note = createNoteOnce(getDatabase(), result)
    if (note) track('note_create')
    return note !== null
  },
  updateNote(noteId, input, basedOn?: string, base?: NoteBase) {
    const db = getDatabase()
    return claimImages(basedOn ? editNote(db, noteId, input, basedOn, base) : updateNote(db, noteId, input))
  },
  exportNoteMarkdown: (noteId) => getNotesExportData(getDatabase(), [noteId]).map(exportNoteMarkdown).join(''),
  exportNotesDocument,
  exportNotesJsonFile,
  importNoteDocuments,
  importNoteImages,
} satisfies HandlersOf<typeof noteOperations>

/** The images that a note shows are stored before the note is. */
function claimImages<Stored extends Note>(note: Stored): Stored {
  claimAttachments(getDatabase(), note.id, extractAttachmentIds(note.content))
  return note
}

const IMAGES = { name: '图片', extensions: IMAGE_EXTENSIONS.map((extension) => extension.slice(1)) }

/** Takes the files dropped on a note, or asks for some. */
async function importNoteImages(droppedPaths?: unknown): Promise<AttachmentImportResult> {
  const dropped = Array.isArray(droppedPaths) ? droppedPaths.filter(isPath) : []
  const filePaths = dropped.length > 0 ? dropped : await chooseFiles({ title: '插入图片', filter: IMAGES })
  if (filePaths.length === 0) return { status: 'canceled' }
  return { status: 'ok', ...(await importImages(getDatabase(), filePaths)) }
}

function isPath(value: unknown): value is string {
  return typeof value === 'string' && value !== ''
}
