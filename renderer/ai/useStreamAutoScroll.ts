// Keeps a pane at its newest text while an answer arrives, as long as the user stays near the end.

import { type RefObject, useLayoutEffect, useRef, useState } from 'react'

const NEAR_END_PX = 80
const HIDDEN_TEXT_PX = 4

/** Give `handleScroll` to the pane, and show a button 跳到最新 for `jumpToLatest` while `hasNewBelow`. */
export function useStreamAutoScroll(pane: RefObject<HTMLElement | null>, content: unknown, isStreaming: boolean) {
  const isFollowing = useRef(false)
  const jump = useRef<{ top: number } | null>(null)
  const [hasNewBelow, setNewBelow] = useState(false)

  // biome-ignore lint/correctness/useExhaustiveDependencies: the pane grows with each change of the content.
  useLayoutEffect(() => {
    const box = pane.current
    if (!isStreaming) {
      isFollowing.current = false
      setNewBelow(false)
    } else if (isFollowing.current) {
      if (box) box.scrollTop = box.scrollHeight
    } else if (box && box.scrollHeight > box.clientHeight + HIDDEN_TEXT_PX) {
      setNewBelow(true)
    }
  }, [pane, content, isStreaming])

  function handleScroll() {
    const box = pane.current
    if (!box) return
    const isNearEnd = box.scrollHeight - box.scrollTop - box.clientHeight < NEAR_END_PX
    // On its way to the end the pane reports places that are still far from it. Only the user scrolls up.
    const isOnItsWay = !isNearEnd && jump.current !== null && box.scrollTop >= jump.current.top
    jump.current = isOnItsWay ? { top: box.scrollTop } : null
    if (isOnItsWay) return
    isFollowing.current = isNearEnd
    if (isNearEnd) setNewBelow(false)
  }

  function jumpToLatest() {
    const box = pane.current
    if (!box) return
    isFollowing.current = true
    jump.current = { top: box.scrollTop }
    setNewBelow(false)
    box.scrollTo({ top: box.scrollHeight, behavior: 'smooth' })
  }

  return { handleScroll, jumpToLatest, hasNewBelow }
}
