// A lock takes the whole frame away, pages included, but must not cost any work: unsaved input and running tasks are kept
// here until the frame is back. They are kept in memory only.

import { useEffect, useEffectEvent, useLayoutEffect, useMemo } from 'react'
import { createStore, type StoreApi, useStore } from 'zustand'

const keptStores = new Map<string, unknown>()
let isFrameMounted = false

/**
 * State that a page keeps through a lock and loses when the user leaves the page. `key` belongs to one component, and
 * names the record too when the page edits one.
 *
 *     const [{ question, answer }, change] = usePageState('qa', { question: '', answer: '' })
 *
 *     async function ask() {
 *       // The task brings its own subscription: one in an effect of the page would end with the lock.
 *       const stop = kestrane.onAnswerText((text) => change((state) => ({ answer: state.answer + text })))
 *       await kestrane.askLawQuestion(question).finally(stop)
 *     }
 *     useOnLeave(() => kestrane.cancelLawQuestion())
 *
 * `change` merges fields, as a store's `setState` does, and after the user has left it changes nothing that is shown.
 */
export function usePageState<State extends object>(key: string, initial: State): [State, StoreApi<State>['setState']] {
  // biome-ignore lint/correctness/useExhaustiveDependencies: the first state counts.
  const store = useMemo(() => {
    // One component a key, so what lies here has its type.
    const kept = keptStores.get(key) as StoreApi<State> | undefined
    return kept ?? createStore(() => initial)
  }, [key])

  useEffect(() => {
    keptStores.set(key, store)
    return () => {
      if (isFrameMounted) keptStores.delete(key)
    }
  }, [key, store])

  return [useStore(store), store.setState]
}

/** Runs when the user leaves the page, and not when a lock takes it away: the place to cancel what the page started. */
export function useOnLeave(onLeave: () => void): void {
  const leave = useEffectEvent(onLeave)
  useEffect(
    () => () => {
      if (isFrameMounted) leave()
    },
    [],
  )
}

/** Called by the frame itself. By it a page knows whether it goes alone or with the frame. */
export function useFrameMark(): void {
  // A layout effect ends before the effects of the pages inside do.
  useLayoutEffect(() => {
    isFrameMounted = true
    return () => {
      isFrameMounted = false
    }
  }, [])
}
