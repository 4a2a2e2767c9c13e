// `npm test`: everything that must hold before a change is done. Stops at the first step that fails.

import { spawn } from 'node:child_process'
import fs from 'node:fs'
import path from 'node:path'
import { setUp } from './setup.mjs'

const project = path.resolve(import.meta.dirname, '..')
const results = path.join(project, 'out/test-results')

await setUp()
await step('Types', ...typeChecks(), [process.execPath, path.join(import.meta.dirname, 'checkStandin.mjs')])
await step('Style', command('@biomejs/biome/bin/biome', 'check'))
await step('Unit tests', tests('unit', '--project=node', '--project=pages'))
await step('Build', [process.execPath, path.join(import.meta.dirname, 'build.mjs')])
await step('End-to-end tests', tests('end-to-end', '--project=e2e'))
console.log(countTests())

function typeChecks() {
  const configurations = ['tsconfig.json', 'tsconfig.main.json', 'tsconfig.renderer.json', 'desktop/page/tsconfig.json']
  return configurations.map((configuration) => command('typescript/bin/tsc', '-p', configuration))
}

/** Runs a package's script by this Node: what npm puts into `.bin` is no program on Windows. */
function command(script, ...args) {
  return [process.execPath, path.join(project, 'node_modules', script), ...args]
}

function tests(name, ...projects) {
  return command(
    'vitest/vitest.mjs',
    'run',
    ...projects,
    '--reporter=default',
    '--reporter=json',
    `--outputFile=${results}/${name}.json`,
  )
}

/** Runs the commands side by side. */
async function step(name, ...commands) {
  console.log(`\n— ${name}`)
  const codes = await Promise.all(commands.map(runCommand))
  if (codes.every((code) => code === 0)) return
  console.error(`\n${name}: failed`)
  process.exit(1)
}

function runCommand([program, ...args]) {
  return new Promise((resolve) => {
    spawn(program, args, { cwd: project, stdio: ['ignore', 'inherit', 'inherit'] }).on('exit', resolve)
  })
}

function countTests() {
  const files = fs.readdirSync(results).map((file) => JSON.parse(fs.readFileSync(path.join(results, file), 'utf8')))
  const sum = (count) => files.reduce((total, file) => total + file[count], 0)
  return `\n${sum('numPassedTests')} passed, ${sum('numFailedTests')} failed, ${sum('numPendingTests')} skipped`
}
