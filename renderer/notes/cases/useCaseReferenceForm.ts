import { useState } from 'react'
import type { CaseReference } from '../../../shared/notes/notes'
import { useAnswer } from '../../base/useAnswer'

type FormState = { isOpen: boolean; edited?: CaseReference; takesFocus: boolean }

const CLOSED: FormState = { isOpen: false, takesFocus: false }

const PLACES = 'case-reference '
/** Where a citation is typed. `id` names the case reference, or the note for a new one. */
export const citationPlace = (id: string) => PLACES + id

/** One form at a time, for a new case reference or an old one. What was typed and neither saved nor given up opens it again. */
export function useCaseReferenceForm(noteId: string, references: CaseReference[], onSaved: () => void) {
  const [state, setState] = useState<FormState | null>(null)
  const { value: places } = useAnswer(state ? null : 'listTypedPlaces', PLACES)
  const unfinished = state ? null : findUnfinished(noteId, references, places ?? [])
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
function findUnfinished(noteId: string, references: CaseReference[], places: string[]): FormState | null {
  const edited = references.find(({ id }) => places.includes(citationPlace(id)))
  return edited || places.includes(citationPlace(noteId)) ? { isOpen: true, edited, takesFocus: false } : null
}
