import { useEffect, useState } from 'react'

const SEARCH_DELAY_MS = 200

/** What to search for: the text a moment after its last letter. An empty text counts at once. */
export function useCaseKeyword(text: string): string {
  const [keyword, setKeyword] = useState('')
  useEffect(() => {
    const timer = setTimeout(() => setKeyword(text), text ? SEARCH_DELAY_MS : 0)
    return () => clearTimeout(timer)
  }, [text])
  return text && keyword
}
