// Each test has a home folder of its own, where it finds and leaves no settings but its own: the developer's stay as they
// are.

import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { afterAll, beforeEach } from 'vitest'

const homes = fs.mkdtempSync(path.join(os.tmpdir(), 'kestrane-homes-'))
delete process.env.XDG_CONFIG_HOME
moveHome()
beforeEach(moveHome)
afterAll(() => fs.rmSync(homes, { recursive: true, force: true }))

function moveHome(): void {
  const home = fs.mkdtempSync(`${homes}${path.sep}`)
  process.env.HOME = home
  process.env.USERPROFILE = home
}
