import type { MouseEvent } from 'react'

/** What is pressed inside a card is no press of the card. */
export function stopThen(act: () => void) {
  return (event: MouseEvent) => {
    event.stopPropagation()
    act()
  }
}
