import { useMemo, useState } from 'react'
import { useAnswer } from '../../base/useAnswer'

/** The ids of the notes that hold the text, or null for an empty one. Until they are known, those of the text before. */
export function useNotesWithText(text: string): ReadonlySet<string> | null {
  const { value } = useAnswer(text ? 'findNotesWithText' : null, text)
  const [last, setLast] = useState(value)
  const shown = text ? (value ?? last) : null
  if (shown !== last) setLast(shown)
  return useMemo(() => shown && new Set(shown), [shown])
}
