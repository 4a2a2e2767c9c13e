// npm run bench -- FOLDER measures the library on a folder of law files, npm run bench -- FILE.db the law questions on a
// database. Either is bundled first, since Node cannot run it as TypeScript.

import { spawnSync } from 'node:child_process'
import path from 'node:path'
import { buildOnStandin } from '../scripts/build.mjs'

const outDir = path.resolve(import.meta.dirname, '../out/bench')

const source = process.argv[2]?.endsWith('.db') ? 'questions.ts' : 'bench.ts'
await buildOnStandin('bench', path.join(import.meta.dirname, source), outDir)
const { status } = spawnSync(process.execPath, [path.join(outDir, 'bench.cjs'), ...process.argv.slice(2)], {
  stdio: 'inherit',
})
process.exitCode = status ?? 1
