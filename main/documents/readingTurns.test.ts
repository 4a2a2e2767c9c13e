// A file from the other side must not end the program, and sound files must not suffer for it.

import { afterEach, expect, test, vi } from 'vitest'
import { pause } from '../base/pause'
import { readInTurn } from './readingTurns'

afterEach(() => {
  vi.restoreAllMocks()
})

test('what takes too much memory is stopped with a sentence, what ran beside it is read after all', async () => {
  let memory = 0
  vi.spyOn(process.memoryUsage, 'rss').mockImplementation(() => memory)
  const together: string[][] = []
  const running = new Set<string>()
  const reading = (name: string, size: number) =>
    readInTurn(async ({ signal }) => {
      running.add(name)
      together.push([...running])
      memory += size
      await pause(300, signal).catch(() => {})
      memory -= size
      running.delete(name)
      signal.throwIfAborted()
      return name
    })
  const results = await Promise.allSettled([reading('scan', 2e9), reading('bomb', 4e9), reading('letter', 1e6)])
  expect(results).toMatchObject([
    { value: 'scan' },
    { reason: { message: '读这份文档要用的内存太多，没有读入。请拆成几份再试。' } },
    { value: 'letter' },
  ])
  expect(together.slice(0, 3)).toEqual([['scan'], ['scan', 'bomb'], ['scan', 'bomb', 'letter']])
  for (const alone of together.slice(3)) expect(alone).toHaveLength(1)
})
