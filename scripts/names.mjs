// `npm run names`: learns from the annotated texts in scripts/names/texts what a name looks like, and writes data/names.br.

import { spawnSync } from 'node:child_process'
import path from 'node:path'
import { buildOnStandin } from './build.mjs'

const project = path.resolve(import.meta.dirname, '..')
const outDir = path.join(project, 'out/names')

await buildOnStandin('names', path.join(import.meta.dirname, 'names/run.ts'), outDir)
const { status } = spawnSync(process.execPath, [path.join(outDir, 'names.cjs'), ...process.argv.slice(2)], {
  cwd: project,
  stdio: 'inherit',
})
process.exitCode = status ?? 1
