// npm run bench -- FOLDER measures the library on a folder of law files, npm run bench -- FILE.db the law questions on a
// database, and npm run bench -- FILE.db FOLDER what of the names in annotated texts leaves the machine. Each is bundled first,
// since Node cannot run it as TypeScript. npm run bench -- FILE.db COUNT measures the whole program with so many notes.

import { spawnSync } from 'node:child_process'
import fs from 'node:fs'
import path from 'node:path'
import { buildOnStandin } from '../scripts/build.mjs'

/** The notes that are opened and saved lie far apart. */
const FEWEST_NOTES = 2000

const [input, more] = process.argv.slice(2)
const noteCount = more && fs.existsSync(more) ? undefined : more
if (noteCount && !(noteCount >= FEWEST_NOTES)) throw new Error(`COUNT must be ${FEWEST_NOTES} or more.`)
if (noteCount) measureLongWork()
else await measureInNode()

function measureLongWork() {
  const vitest = path.resolve(import.meta.dirname, '../node_modules/vitest/vitest.mjs')
  const env = { ...process.env, LIBRARY: path.resolve(input), NOTES: noteCount }
  run([vitest, 'run', '--project=bench'], env)
}

async function measureInNode() {
  const outDir = path.resolve(import.meta.dirname, '../out/bench')
  const onLibrary = more ? 'names.ts' : 'questions.ts'
  const source = input?.endsWith('.db') ? onLibrary : 'bench.ts'
  await buildOnStandin('bench', path.join(import.meta.dirname, source), outDir)
  run([path.join(outDir, 'bench.cjs'), ...process.argv.slice(2)])
}

function run(args, env = process.env) {
  process.exitCode = spawnSync(process.execPath, args, { env, stdio: 'inherit' }).status ?? 1
}
