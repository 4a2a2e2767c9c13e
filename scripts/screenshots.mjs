// `npm run screenshots -- PATTERN`: e2e/screenshots.ts tells what it photographs.

import { spawnSync } from 'node:child_process'
import path from 'node:path'

const project = path.resolve(import.meta.dirname, '..')
const vitest = path.join(project, 'node_modules/vitest/vitest.mjs')
const env = { ...process.env, SCREENS: process.argv.slice(2).join(' ') }
const args = [vitest, 'run', '--project=screenshots']
const { status } = spawnSync(process.execPath, args, { cwd: project, env, stdio: 'inherit' })
process.exitCode = status ?? 1
