// npm run bench -- FOLDER: bundles the benchmark, which Node cannot run as TypeScript, and runs it on a folder of law files.

import { spawnSync } from 'node:child_process'
import path from 'node:path'
import { buildOnStandin } from '../scripts/build.mjs'

const outDir = path.resolve(import.meta.dirname, '../out/bench')

await buildOnStandin('bench', path.join(import.meta.dirname, 'bench.ts'), outDir)
const { status } = spawnSync(process.execPath, [path.join(outDir, 'bench.cjs'), ...process.argv.slice(2)], {
  stdio: 'inherit',
})
process.exitCode = status ?? 1
