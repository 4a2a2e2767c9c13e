import { useRef, useState } from 'react'
import type { AiProvider } from '../../../../shared/ai/providers'
import type { ConnectionTestResult } from '../../../../shared/ai/settings'
import { useAppStore } from '../../../base/store'

export type ConnectionTest = { status: 'none' | 'running' } | { status: 'done'; result: ConnectionTestResult }

/** One real request to the service that is shown, and how it went. Only the last one shows. */
export function useConnectionTest(provider: AiProvider) {
  const [test, setTest] = useState<ConnectionTest>({ status: 'none' })
  const running = useRef<Promise<ConnectionTestResult | null>>(null)

  async function showTest<Result extends ConnectionTestResult | null>(asked: Promise<Result>): Promise<Result> {
    running.current = asked
    setTest({ status: 'running' })
    let ended: ConnectionTest = { status: 'none' }
    try {
      const result = await asked
      if (result) ended = { status: 'done', result }
      return result
    } finally {
      if (running.current === asked) {
        running.current = null
        setTest(ended)
      }
      // It has cost something, and may have stored a key.
      useAppStore.getState().markDataChanged()
    }
  }

  /** Whoever asks while one runs gets its result too. */
  async function runTest(): Promise<void> {
    await (running.current ?? showTest(kestrane.testAiConnection(provider)))
  }

  /** Before the settings change: what runs is about the old ones. */
  function forgetTest() {
    running.current = null
    setTest({ status: 'none' })
  }
  return { test, showTest, runTest, forgetTest }
}
