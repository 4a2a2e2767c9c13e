import { useState } from 'react'
import type { CaseReference } from '../../../shared/notes/notes'

type FormState = { isOpen: boolean; edited?: CaseReference }

const CLOSED: FormState = { isOpen: false }

/** One form at a time, for a new case reference or an old one. */
export function useCaseReferenceForm(onSaved: () => void) {
  const [state, setState] = useState(CLOSED)
  const close = () => setState(CLOSED)
  return {
    ...state,
    create: () => setState({ isOpen: true }),
    edit: (edited: CaseReference) => setState({ isOpen: true, edited }),
    close,
    finish() {
      close()
      onSaved()
    },
  }
}
