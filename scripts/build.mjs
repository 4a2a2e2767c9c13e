// Builds the program with Vite:
//   out/standin/   main.cjs, worker.cjs with exportJobs.cjs, preload.cjs, page.js (the stand-in's own end in every page)
//   out/electron/  main.cjs, worker.cjs with exportJobs.cjs, preload.cjs
//   out/pages/     the app page
// `node scripts/build.mjs` builds all of it; with --start only what a start on the stand-in needs.

import fs from 'node:fs'
import { builtinModules } from 'node:module'
import path from 'node:path'

const project = path.resolve(import.meta.dirname, '..')
const inProject = (...parts) => path.join(project, ...parts)

const SOURCES = ['bridge', 'desktop', 'main', 'renderer', 'scripts', 'shared', 'package.json', 'package-lock.json']
/** Holds what the sources looked like when they were built last. */
const STAMP = inProject('out/standin/sources.txt')

/** What brings native code or files of its own. All other packages are part of the scripts: an installer needs no copy. */
const SHIPPED_PACKAGES = ['better-sqlite3', '@napi-rs/canvas', 'pdfjs-dist']

const program = {
  main: inProject('main/app/main.ts'),
  worker: inProject('main/work/worker.ts'),
  preload: inProject('bridge/preload.ts'),
}

/** Whether a start on the stand-in can go on with what is there. */
export function isBuilt() {
  return fs.existsSync(STAMP) && fs.readFileSync(STAMP, 'utf8') === describeSources()
}

/** Plain Node may need an older better-sqlite3 than Electron. */
const databaseOnNode = { 'better-sqlite3': inProject('desktop/betterSqlite3.mjs') }

/** A main process on the stand-in. Its preload is the very one that Electron gets. */
export async function buildForStandin({ main, worker, preload }, outDir) {
  await Promise.all([
    buildOnStandin('main', main, outDir),
    worker && buildWorker(worker, outDir, databaseOnNode),
    buildForNode('preload', preload, outDir),
    buildScript('page', inProject('desktop/page/index.ts'), outDir, 'desktopPage'),
  ])
}

async function buildForElectron({ main, worker, preload }, outDir) {
  await Promise.all([
    buildForNode('main', main, outDir),
    buildWorker(worker, outDir),
    buildForNode('preload', preload, outDir),
  ])
}

async function buildWorker(input, outDir, alias) {
  await buildForNode('worker', input, outDir, { alias, plugins: [refuseElectron] })
}

const refuseElectron = {
  name: 'refuse-electron',
  enforce: 'pre',
  resolveId(name, importer) {
    if (name !== 'electron') return
    throw new Error(`${importer} needs electron, which no worker thread has: hand the job what it needs.`)
  },
}

/** A program without pages can also use the parts of the main process. */
export async function buildOnStandin(name, input, outDir) {
  const alias = { electron: inProject('desktop/index.ts'), ...databaseOnNode }
  await buildForNode(name, input, outDir, { alias })
}

/** One file each, since a sandboxed preload can load no other. What a worker imports later gets a file of its own. */
async function buildForNode(name, input, outDir, { alias, plugins = [] } = {}) {
  const external = [...builtinModules, /^node:/, ...(alias || plugins.length ? [] : ['electron'])]
  const output = { format: 'cjs', entryFileNames: '[name].cjs', chunkFileNames: '[name].cjs' }
  const rolldownOptions = { input: { [name]: input }, external, output }
  await bundle({
    resolve: { alias },
    plugins,
    ssr: { noExternal: true, external: SHIPPED_PACKAGES },
    build: { ssr: true, target: 'node20', outDir, minify: false, rolldownOptions },
  })
}

/** A classic script. What it exports becomes the global `globalName`. */
async function buildScript(name, input, outDir, globalName) {
  const output = { format: 'iife', entryFileNames: '[name].js', name: globalName }
  const rolldownOptions = { input: { [name]: input }, output, preserveEntrySignatures: 'strict' }
  await bundle({ build: { target: 'chrome140', outDir, minify: false, modulePreload: false, rolldownOptions } })
}

async function buildPages() {
  const { default: react } = await import('@vitejs/plugin-react')
  const outDir = inProject('out/pages')
  // Loaded before the page's module: the content policy allows no script inside the page itself.
  await buildScript('theme-boot', inProject('renderer/app/themeBoot.ts'), outDir)
  const plugins = [react(), leaveClassicScripts]
  await bundle({ root: inProject('renderer'), plugins, build: { target: 'chrome140', outDir } })
}

/** Vite would warn that it can't bundle them. */
const leaveClassicScripts = {
  name: 'leave-classic-scripts',
  transformIndexHtml: { order: 'pre', handler: (html) => html.replaceAll('<script src=', '<script vite-ignore src=') },
}

async function bundle({ build: settings, ...options }) {
  const { build } = await import('vite')
  // Older files stay: a program that still runs may load one of them later.
  const always = { emptyOutDir: false, reportCompressedSize: false, chunkSizeWarningLimit: 5000 }
  await build({
    root: project,
    base: './',
    configFile: false,
    publicDir: false,
    logLevel: 'warn',
    ...options,
    build: { ...always, ...settings },
  })
}

function describeSources() {
  const files = SOURCES.flatMap((name) => {
    if (!fs.statSync(inProject(name)).isDirectory()) return [name]
    return fs.readdirSync(inProject(name), { recursive: true }).map((file) => path.join(name, file))
  })
  return files
    .sort()
    .map((file) => [file, fs.statSync(inProject(file))])
    .filter(([, stat]) => stat.isFile())
    .map(([file, { size, mtimeMs }]) => `${file} ${size} ${mtimeMs}\n`)
    .join('')
}

/** Two starts at the same moment must not write the same files: the second waits here until the first is done. */
async function lockBuild() {
  const { default: Database } = await import('../desktop/betterSqlite3.mjs')
  fs.mkdirSync(inProject('out'), { recursive: true })
  const lock = new Database(inProject('out/build.lock'), { timeout: 120_000 })
  lock.exec('BEGIN EXCLUSIVE')
  return lock
}

async function buildProgram({ isForStart }) {
  const lock = await lockBuild()
  if (!isForStart || !isBuilt()) {
    const sources = describeSources()
    await Promise.all([
      buildForStandin(program, inProject('out/standin')),
      buildPages(),
      isForStart || buildForElectron(program, inProject('out/electron')),
    ])
    fs.writeFileSync(STAMP, sources)
  }
  lock.close()
}

if (process.argv[1] === import.meta.filename) {
  // Vitest says `test`, which would give the program the slow React of developers.
  process.env.NODE_ENV = 'production'
  const startedAt = performance.now()
  await buildProgram({ isForStart: process.argv.includes('--start') })
  console.log(`Built in ${((performance.now() - startedAt) / 1000).toFixed(1)} s`)
}
