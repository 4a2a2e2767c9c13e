// The program itself, from its start to its end.

import { expect, test } from 'vitest'
import type { Bridge } from '../shared/operations'
import { startProgram } from './program'

/** The pages' own object, for functions that run there. */
declare const kestrane: Bridge

test('the program shows its window, answers its pages and ends cleanly', async () => {
  const program = startProgram()
  const page = await program.page()
  await page.getByRole('complementary', { name: '导航' }).waitFor()
  expect(await page.evaluate(() => kestrane.getAppLockStatus())).toEqual({
    enabled: false,
    locked: false,
    idleMinutes: 0,
  })
  expect(await program.quit()).toBe(0)
})
