// How a page gets its data: `useAnswer('listArticles', lawId)` asks the main process and holds the answer. Whenever the
// data may have changed it asks again, and what is shown stays until the new answer is here.

import { useEffect, useEffectEvent, useRef, useState } from 'react'
import type { Bridge } from '../../shared/operations'
import { keepEqual } from './keepEqual'
import { useAppStore } from './store'

type Requests = {
  [Name in keyof Bridge as Bridge[Name] extends (...args: never[]) => Promise<unknown> ? Name : never]: Bridge[Name]
}
type Value<Name extends keyof Requests> = Awaited<ReturnType<Requests[Name]>>

type Answer<Shown> = {
  /** Null until the answer to these very arguments is here: an earlier question's never shows. */
  value: Shown | null
  /** Of the last attempt. A value that was here before is still shown. */
  error: unknown
  /** Until the first answer or failure. */
  isWaiting: boolean
  /** After an own change whose result isn't all that is shown. */
  reload: () => void
  /** Puts the result of an own change in, or what a function makes of the value, so that nothing is read again. */
  replace: (change: Shown | ((shown: Shown) => Shown)) => void
}

/** A `name` of null asks nothing. */
export function useAnswer<Name extends keyof Requests>(
  name: Name | null,
  ...args: Parameters<Requests[Name]>
): Answer<Value<Name>> {
  type Shown = { key: string; value: Value<Name> | null; error: unknown }
  const key = JSON.stringify([name, ...args])
  const dataVersion = useAppStore((state) => state.dataVersion)
  const [round, setRound] = useState(0)
  const [shown, setShown] = useState<Shown | null>(null)
  const isAsking = useRef(false)
  // The table of operations has checked the pair of name and arguments.
  const ask = useEffectEvent((request: Name) =>
    (kestrane[request] as (...args: unknown[]) => Promise<Value<Name>>)(...args),
  )

  // biome-ignore lint/correctness/useExhaustiveDependencies: another key, round or version of the data is another question.
  useEffect(() => {
    if (name === null) return
    let isLatest = true
    function show(answer: (old: Shown | null) => Shown) {
      if (!isLatest) return
      isAsking.current = false
      setShown(answer)
    }
    isAsking.current = true
    ask(name).then(
      (value) => show((old) => ({ key, value: keepEqual(old?.value, value), error: null })),
      (error) => show((old) => ({ key, value: old?.key === key ? old.value : null, error })),
    )
    return () => {
      isLatest = false
    }
  }, [key, round, dataVersion])

  const reload = () => setRound((old) => old + 1)
  function replace(change: Value<Name> | ((shown: Value<Name>) => Value<Name>)) {
    setShown((old) => {
      // The user may have gone on to another record meanwhile.
      if (old?.key !== key) return old
      const value = typeof change === 'function' ? old.value && change(old.value) : change
      return { key, value: keepEqual(old.value, value), error: null }
    })
    // An answer that is still on its way was read before the change.
    if (isAsking.current) reload()
  }
  const current = shown?.key === key ? shown : null
  return {
    value: current?.value ?? null,
    error: current?.error ?? null,
    isWaiting: name !== null && current === null,
    reload,
    replace,
  }
}
