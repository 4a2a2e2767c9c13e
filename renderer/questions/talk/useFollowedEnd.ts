import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react'

const NEAR_END_PX = 80

/** Keeps the end of a talk in sight while it grows, unless the user has scrolled up. Another `talk` begins at its end, and so
 *  does a new `question`; that one has ended changes nothing. */
export function useFollowedEnd(
  box: RefObject<HTMLElement | null>,
  { talk, question, content }: { talk?: string; question?: string; content: string },
): void {
  /** When it was scrolled last. What has come since doesn't count, or a quick stream would pull back who scrolls up. */
  const height = useRef(0)
  useEffect(() => {
    const element = box.current
    const watch = () => {
      if (element) height.current = element.scrollHeight
    }
    element?.addEventListener('scroll', watch)
    return () => element?.removeEventListener('scroll', watch)
  }, [box])
  // biome-ignore lint/correctness/useExhaustiveDependencies: a talk that was chosen.
  useLayoutEffect(() => {
    height.current = 0
  }, [talk])
  useLayoutEffect(() => {
    if (question) height.current = 0
  }, [question])
  // biome-ignore lint/correctness/useExhaustiveDependencies: the box grows with its content.
  useLayoutEffect(() => {
    const element = box.current
    if (!element || height.current - element.scrollTop - element.clientHeight >= NEAR_END_PX) return
    element.scrollTop = element.scrollHeight
    height.current = element.scrollHeight
  }, [box, talk, question, content])
}
