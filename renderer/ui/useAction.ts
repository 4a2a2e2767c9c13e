import { useRef, useState } from 'react'
import { errorMessage } from './errorMessage'
import { toast } from './toast'

/**
 * What a button or a key starts, one run at a time: a double click or a held key starts nothing more. A failure is told in
 * the main process's own words, or by `failure` when it has none. The second value holds while it runs.
 */
export function useAction<Args extends unknown[]>(run: (...args: Args) => Promise<unknown>, failure: string) {
  const isRunning = useRef(false)
  const [isBusy, setBusy] = useState(false)
  async function start(...args: Args): Promise<void> {
    if (isRunning.current) return
    isRunning.current = true
    setBusy(true)
    try {
      await run(...args)
    } catch (error) {
      toast(errorMessage(error, failure), { tone: 'danger' })
    }
    isRunning.current = false
    setBusy(false)
  }
  return [start, isBusy] as const
}
