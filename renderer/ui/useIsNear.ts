import { type RefObject, useEffect, useState } from 'react'

/** True once the browser has drawn the element, which has `content-visibility: auto`: it does so shortly before the element
 *  comes into view. */
export function useIsNear(drawn: RefObject<HTMLElement | null>): boolean {
  const [isNear, setNear] = useState(false)
  useEffect(() => {
    const element = drawn.current
    const see = (event: Event) => setNear((wasNear) => wasNear || !('skipped' in event && event.skipped))
    element?.addEventListener('contentvisibilityautostatechange', see)
    return () => element?.removeEventListener('contentvisibilityautostatechange', see)
  }, [drawn])
  return isNear
}
