import { useState } from 'react'

/** While the answer to another question is on its way, what was shown stays. Null until there was any. */
export function useLastValue<Value>(value: Value | null): Value | null {
  const [last, setLast] = useState(value)
  if (value !== null && value !== last) setLast(value)
  return value ?? last
}
