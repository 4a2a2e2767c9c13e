import { startTransition, useEffect, useState } from 'react'

const DELAY_MS = 40

/** The text a moment after its last letter. What filters thousands of rows follows it, so that the letter is drawn first. */
export function useSettled(text: string): string {
  const [settled, setSettled] = useState(text)
  useEffect(() => {
    const timer = setTimeout(() => startTransition(() => setSettled(text)), DELAY_MS)
    return () => clearTimeout(timer)
  }, [text])
  return settled
}
