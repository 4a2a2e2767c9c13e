import { useState } from 'react'
import type { CaseReference } from '../../../shared/notes/notes'
import { keepInPage } from '../../ui/pageStorage'

type FormState = { isOpen: boolean; edited?: CaseReference }

const CLOSED: FormState = { isOpen: false }

/** One form at a time, for a new case reference or an old one. What was typed and neither saved nor given up opens it again. */
export function useCaseReferenceForm(noteId: string, references: CaseReference[], onSaved: () => void) {
  const [chosen, setChosen] = useState<FormState | null>(null)
  const close = () => setChosen(CLOSED)
  return {
    ...(chosen ?? findUnfinished(noteId, references)),
    takesFocus: chosen !== null,
    create: () => setChosen({ isOpen: true }),
    edit: (edited: CaseReference) => setChosen({ isOpen: true, edited }),
    close,
    finish() {
      close()
      onSaved()
    },
  }
}

function findUnfinished(noteId: string, references: CaseReference[]): FormState {
  if (readTypedCitation(noteId) !== null) return { isOpen: true }
  const edited = references.find(({ id }) => readTypedCitation(id) !== null)
  return edited ? { isOpen: true, edited } : CLOSED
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
