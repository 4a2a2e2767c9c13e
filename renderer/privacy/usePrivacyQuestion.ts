import { useEffect, useState } from 'react'
import type { Listeners } from '../../shared/operations'

type QuestionEvent = 'onEgressPreview' | 'onImagePreview'
type Question<Event extends QuestionEvent> = Parameters<Listeners[Event]>[0]

/** What this window has to ask the user about a request that wants to leave; `close` is for who has answered it. */
export function usePrivacyQuestion<Event extends QuestionEvent>(event: Event) {
  const [question, setQuestion] = useState<Question<Event> | null>(null)
  useEffect(() => {
    // The event's name and its question belong together.
    const subscribe = kestrane[event] as (listener: (asked: Question<Event>) => void) => () => void
    const unsubscribe = subscribe(setQuestion)
    const forget = kestrane.onPrivacyQuestionClosed((id) => setQuestion((old) => (old?.id === id ? null : old)))
    // Another may have come, or this one have ended, while the lock hid the page.
    void kestrane.repeatPrivacyQuestion().then((id) => setQuestion((old) => (old?.id === id ? old : null)))
    return () => {
      unsubscribe()
      forget()
    }
  }, [event])
  return { question, close: () => setQuestion(null) }
}
