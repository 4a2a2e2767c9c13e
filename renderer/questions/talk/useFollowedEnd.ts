import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react'

const NEAR_END_PX = 80

/** Keeps the end of a talk in sight while it grows, unless the user has scrolled up. Another `talk` begins at its end. */
export function useFollowedEnd(box: RefObject<HTMLElement | null>, talk: string | undefined, content: string): void {
  const isFollowing = useRef(true)
  useEffect(() => {
    const element = box.current
    const watch = () => {
      if (element) isFollowing.current = element.scrollHeight - element.scrollTop - element.clientHeight < NEAR_END_PX
    }
    element?.addEventListener('scroll', watch)
    return () => element?.removeEventListener('scroll', watch)
  }, [box])
  // biome-ignore lint/correctness/useExhaustiveDependencies: a talk that was chosen, or a question that was asked.
  useLayoutEffect(() => {
    isFollowing.current = true
  }, [talk])
  // biome-ignore lint/correctness/useExhaustiveDependencies: the box grows with its content.
  useLayoutEffect(() => {
    if (isFollowing.current && box.current) box.current.scrollTop = box.current.scrollHeight
  }, [box, talk, content])
}
