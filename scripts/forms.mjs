// `npm run forms`: makes the schemas and templates of the court forms in data/forms.

import { spawnSync } from 'node:child_process'
import path from 'node:path'
import { buildOnStandin } from './build.mjs'

const project = path.resolve(import.meta.dirname, '..')
const outDir = path.join(project, 'out/forms')

await buildOnStandin('forms', path.join(import.meta.dirname, 'forms/run.ts'), outDir)
const { status } = spawnSync(process.execPath, [path.join(outDir, 'forms.cjs')], { cwd: project, stdio: 'inherit' })
process.exitCode = status ?? 1
