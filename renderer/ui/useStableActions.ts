import { useLayoutEffect, useRef, useState } from 'react'

type Actions = Record<string, (...args: never[]) => unknown>

/** The same object at every drawing, whose functions do what the newest ones do: for `memo` components in long lists. */
export function useStableActions<Named extends Actions>(actions: Named): Named {
  const latest = useRef(actions)
  useLayoutEffect(() => {
    latest.current = actions
  })
  const [stable] = useState(() => {
    const entries = Object.keys(actions).map((name) => [name, (...args: never[]) => latest.current[name]?.(...args)])
    return Object.fromEntries(entries) as Named
  })
  return stable
}
