import { useEffect, useState } from 'react'
import { useNavigationType } from 'react-router'
import { historyIndex } from '../../base/navigationHistory'

const SEARCH_DELAY_MS = 200

/** What to search for: the text a moment after its last letter. An empty text counts at once. */
export function useCaseKeyword(text: string): string {
  const [keyword, setKeyword] = useState(text)
  useEffect(() => {
    const timer = setTimeout(() => setKeyword(text), text ? SEARCH_DELAY_MS : 0)
    return () => clearTimeout(timer)
  }, [text])
  return text && keyword
}

/** By entry of the window's history. */
const typedTexts = new Map<number, string>()

/** Whoever comes back from one of the cases that were found goes on to the next. */
export function useCaseSearchText() {
  const isReturn = useNavigationType() === 'POP'
  const [text, setText] = useState(() => (isReturn && typedTexts.get(historyIndex())) || '')
  useEffect(() => void typedTexts.set(historyIndex(), text), [text])
  return [text, setText] as const
}
