import { useEffectEvent, useLayoutEffect, useState } from 'react'

/** True once the browser has drawn the element, which has `content-visibility: auto`: it does so shortly before the element
 *  comes into view. `findElement` must know it as soon as it stands in the page. */
export function useIsNear(findElement: () => HTMLElement | null): boolean {
  const [isNear, setNear] = useState(false)
  const find = useEffectEvent(findElement)
  // Before the browser draws it: who comes back to the midst of a list has it in view at once, and it is told only once.
  useLayoutEffect(() => {
    const element = find()
    const see = (event: Event) => setNear((wasNear) => wasNear || !('skipped' in event && event.skipped))
    element?.addEventListener('contentvisibilityautostatechange', see)
    return () => element?.removeEventListener('contentvisibilityautostatechange', see)
  }, [])
  return isNear
}
