import { useState } from 'react'
import type { CaseReference } from '../../../shared/notes/notes'
import { keepInPage } from '../../ui/pageStorage'

type FormState = { isOpen: boolean; edited?: CaseReference; takesFocus: boolean }

const CLOSED: FormState = { isOpen: false, takesFocus: false }

/** One form at a time, for a new case reference or an old one. What was typed and neither saved nor given up opens it again. */
export function useCaseReferenceForm(noteId: string, references: CaseReference[], onSaved: () => void) {
  const [state, setState] = useState<FormState | null>(null)
  const unfinished = state ? null : findUnfinished(noteId, references)
  if (unfinished) setState(unfinished)
  const close = () => setState(CLOSED)
  return {
    ...(state ?? CLOSED),
    create: () => setState({ isOpen: true, takesFocus: true }),
    edit: (edited: CaseReference) => setState({ isOpen: true, edited, takesFocus: true }),
    close,
    finish() {
      close()
      onSaved()
    },
  }
}

/** The user may only be passing by: it leaves the focus where it is. */
function findUnfinished(noteId: string, references: CaseReference[]): FormState | null {
  const edited = references.find(({ id }) => readTypedCitation(id) !== null)
  return edited || readTypedCitation(noteId) !== null ? { isOpen: true, edited, takesFocus: false } : null
}

const storageKey = (id: string) => `kestrane-case-reference-draft-${id}`

/** `id` names the case reference, or the note for a new one. */
export function readTypedCitation(id: string): string | null {
  return localStorage.getItem(storageKey(id))
}

/** Null when nothing waits any more. */
export function keepTypedCitation(id: string, text: string | null): void {
  if (text === null) localStorage.removeItem(storageKey(id))
  else keepInPage(storageKey(id), text)
}
