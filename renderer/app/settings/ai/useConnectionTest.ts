import { useRef, useState } from 'react'
import type { ConnectionTestResult } from '../../../../shared/ai/settings'

export type ConnectionTest = { status: 'none' | 'running' } | { status: 'done'; result: ConnectionTestResult }

/** Tests the chosen service with one real request. Only the last test shows. */
export function useConnectionTest(onEnded: () => void) {
  const [test, setTest] = useState<ConnectionTest>({ status: 'none' })
  const lastTest = useRef(0)
  function show(next: ConnectionTest) {
    lastTest.current++
    setTest(next)
    return lastTest.current
  }

  async function runTest(): Promise<ConnectionTestResult> {
    const own = show({ status: 'running' })
    let ended: ConnectionTest = { status: 'none' }
    try {
      const result = await kestrane.testAiConnection()
      ended = { status: 'done', result }
      return result
    } finally {
      if (lastTest.current === own) setTest(ended)
      onEnded()
    }
  }
  return { test, runTest, forgetTest: () => void show({ status: 'none' }) }
}
