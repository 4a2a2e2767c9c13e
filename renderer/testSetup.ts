// The test files of one worker share a page and its modules: nothing of one test may be left for the next.

import { cleanup, configure } from '@testing-library/react'
import { afterEach, vi } from 'vitest'
import type * as Zustand from 'zustand'
import { rememberStores, resetStores } from './testStores'

vi.mock('zustand', async (importOriginal) => rememberStores(await importOriginal<typeof Zustand>()))

// On a machine with much else to do.
configure({ asyncUtilTimeout: 10_000 })

/** What pages use of the browser's locks, which jsdom lacks. */
const locks = new Set<string>()
Object.defineProperty(navigator, 'locks', {
  configurable: true,
  value: {
    async request(name: string, _: { ifAvailable: true }, run: (lock: object | null) => Promise<unknown>) {
      if (locks.has(name)) return run(null)
      locks.add(name)
      return run({ name }).finally(() => locks.delete(name))
    },
  },
})

afterEach(async () => {
  cleanup()
  vi.useRealTimers()
  // What a page starts when it goes ends before the next test.
  await new Promise((resolve) => setTimeout(resolve))
  resetStores()
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
  localStorage.clear()
  for (const name of Object.keys(document.documentElement.dataset)) delete document.documentElement.dataset[name]
})
