// npm run bench -- FOLDER: bundles the benchmark, which Node cannot run as TypeScript, and runs it on a folder of law files.

import { spawnSync } from 'node:child_process'
import path from 'node:path'
import { build } from 'vite'

const project = path.resolve(import.meta.dirname, '..')
const outDir = path.join(project, 'out/bench')

await build({
  configFile: false,
  logLevel: 'warn',
  root: project,
  build: {
    ssr: true,
    target: 'node20',
    outDir,
    rolldownOptions: {
      input: path.join(import.meta.dirname, 'bench.ts'),
      output: { format: 'cjs', entryFileNames: '[name].cjs' },
    },
  },
})
const { status } = spawnSync(process.execPath, [path.join(outDir, 'bench.cjs'), ...process.argv.slice(2)], {
  stdio: 'inherit',
})
process.exitCode = status ?? 1
