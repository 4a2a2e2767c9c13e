// When a window reads again what it shows: a moment after another window has changed the data, when the user comes back to
// it, and on a new day, since deadlines count days.

import { useEffect } from 'react'
import { useAppStore } from '../base/store'
import { today } from '../ui/localTime'

/** An import changes a law a hundred times: one reading after it is enough. */
const PAUSE_MS = 250
const DAY_CHECK_MS = 60_000

export function useDataSignals(): void {
  useEffect(() => {
    let pause: ReturnType<typeof setTimeout> | undefined
    let day = today()
    function readSoon() {
      clearTimeout(pause)
      pause = setTimeout(useAppStore.getState().markDataChanged, PAUSE_MS)
    }
    const clock = setInterval(() => {
      if (day !== today()) readSoon()
      day = today()
    }, DAY_CHECK_MS)
    window.addEventListener('focus', readSoon)
    const stopChanges = kestrane.onDataChanged(readSoon)
    return () => {
      clearTimeout(pause)
      clearInterval(clock)
      window.removeEventListener('focus', readSoon)
      stopChanges()
    }
  }, [])
}
