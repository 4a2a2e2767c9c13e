// Wrong advice would cost the user data: an older backup put over a file that is whole.

import { expect, test } from 'vitest'
import { adviceFor } from './failedDatabase'

const cases = [
  { message: 'database is locked', advice: /请关闭所有Kestrane窗口后重试/ },
  { message: "EBUSY: resource busy or locked, open 'kestrane.db'", advice: /请关闭所有Kestrane窗口后重试/ },
  { message: 'database or disk is full', advice: /^磁盘空间不足/ },
  { message: 'ENOSPC: no space left on device, mkdir', advice: /^磁盘空间不足/ },
  { message: 'file is not a database', advice: /^请尝试恢复数据库备份/ },
]

for (const { message, advice } of cases) {
  test(message, () => expect(adviceFor(message)).toMatch(advice))
}
