// The archived results of one kind, the newest first, and the way to the earlier ones.

import { useMemo, useRef, useState } from 'react'
import type { AiRecordKind } from '../../shared/ai/records'
import { useAnswer } from '../base/useAnswer'

/** `count` are here at first, and that many more with each `showEarlier`, which is undefined when these are all. */
export function useAiRecords(kind: AiRecordKind, count: number) {
  const [limit, setLimit] = useState(count)
  // One more than is shown tells whether there are earlier ones.
  const answer = useAnswer('listAiRecords', kind, limit + 1)
  // The short list stays until the longer one is here.
  const last = useRef({ found: answer.value, limit })
  if (answer.value) last.current = { found: answer.value, limit }
  const { found, limit: shown } = last.current
  const value = useMemo(() => found?.slice(0, shown), [found, shown])
  const showEarlier = found && found.length > shown ? () => setLimit(shown + count) : undefined
  return { ...answer, value, showEarlier }
}
