// Builds what the end-to-end tests start: the program, when its sources have changed, and the stand-in's test program.

import { execFileSync } from 'node:child_process'
import fs from 'node:fs'
import path from 'node:path'
import { buildForStandin } from '../scripts/build.mjs'

const project = path.resolve(import.meta.dirname, '..')

export async function setup() {
  execFileSync(process.execPath, [path.join(project, 'scripts/build.mjs'), '--start'], { stdio: 'inherit' })
  const source = path.join(project, 'desktop/program')
  const outDir = path.join(project, 'out/e2e/program')
  await buildForStandin({ main: path.join(source, 'main.ts'), preload: path.join(source, 'preload.ts') }, outDir)
  for (const page of ['index.html', 'page.mjs', 'reader.html', 'reader.mjs']) {
    fs.copyFileSync(path.join(source, page), path.join(outDir, page))
  }
}
