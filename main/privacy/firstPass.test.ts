// What loads the reader before somebody waits for it must work, since nobody would notice, and leave nothing behind.

import { expect, test } from 'vitest'
import { passSample } from './firstPass'
import { listKnownIdentifiers } from './knownIdentifiers'

test('the sample goes through the whole pass, and nothing of it is remembered', async () => {
  const masked = await passSample()
  expect(masked).toContain('原告王某甲诉甲公司')
  for (const known of ['王建国', '泓泰', '13800138000', '前进中路']) expect(masked).not.toContain(known)
  expect(listKnownIdentifiers().size).toBe(0)
})
