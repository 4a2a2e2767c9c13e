// Installs what this machine lacks to run and test the program, and says what. When nothing is missing it is silent.

import { execSync, spawnSync } from 'node:child_process'
import fs from 'node:fs'
import path from 'node:path'

const project = path.resolve(import.meta.dirname, '..')

export async function setUp() {
  if (!hasPackages()) {
    const hadElectron = findElectron()
    say('Installing the npm packages. The first time this takes about a minute.')
    // The one install script compiles what only an older Node needs.
    run('npm ci --ignore-scripts --no-audit --no-fund')
    if (hadElectron) say('That has removed the binary of Electron. To have it again: npx install-electron')
  }
  const { default: Database, packageName } = await import('../desktop/betterSqlite3.mjs')
  if (!canOpen(Database)) {
    say('Compiling better-sqlite3 for this version of Node.')
    run(`npm rebuild ${packageName}`)
  }
  if (process.platform === 'linux' && !findElectron()) installDebianPackages()
}

/** The program of Electron, when its binary is installed. The npm package alone doesn't hold it. */
export function findElectron() {
  const folder = path.join(project, 'node_modules/electron')
  const nameFile = path.join(folder, 'path.txt')
  if (!fs.existsSync(nameFile)) return null
  const program = path.join(folder, 'dist', fs.readFileSync(nameFile, 'utf8'))
  return fs.existsSync(program) ? program : null
}

/** npm keeps beside the packages a list of what it has installed. */
function hasPackages() {
  const installedList = path.join(project, 'node_modules/.package-lock.json')
  if (!fs.existsSync(installedList)) return false
  const wanted = readPackages(path.join(project, 'package-lock.json'))
  const installed = readPackages(installedList)
  return Object.entries(wanted).every(([name, { version, optional }]) => {
    const isProject = name === ''
    return isProject || installed[name]?.version === version || (optional && !installed[name])
  })
}

function readPackages(file) {
  return JSON.parse(fs.readFileSync(file, 'utf8')).packages
}

function canOpen(Database) {
  try {
    new Database(':memory:').close()
    return true
  } catch {
    return false
  }
}

function installDebianPackages() {
  const missing = []
  const hasChromium = ['chromium', 'chromium-browser', 'google-chrome-stable', 'google-chrome'].some(isInPath)
  if (!hasChromium && !process.env.CHROMIUM) missing.push('chromium', 'chromium-l10n')
  // The next start asks fontconfig again.
  if (!hasChineseFont()) missing.push('fontconfig', 'fonts-noto-cjk')
  if (!missing.length) return
  if (!isInPath('apt-get') || process.getuid() !== 0) {
    say(`This machine lacks ${missing.join(', ')}. Please install: sudo apt-get install ${missing.join(' ')}`)
    if (missing.includes('chromium')) process.exit(1)
    return
  }
  say(`Installing ${missing.join(', ')} by apt-get.`)
  run('apt-get update -qq')
  run(`apt-get install -y -qq --no-install-recommends ${missing.join(' ')}`, { DEBIAN_FRONTEND: 'noninteractive' })
}

function isInPath(program) {
  return (process.env.PATH ?? '').split(path.delimiter).some((folder) => fs.existsSync(path.join(folder, program)))
}

function hasChineseFont() {
  const { stdout } = spawnSync('fc-list', [':lang=zh', 'family'], { encoding: 'utf8' })
  return Boolean(stdout)
}

/** In a shell: on Windows npm is no program but a script of it. */
function run(command, env = {}) {
  execSync(command, { cwd: project, stdio: 'inherit', env: { ...process.env, ...env } })
}

/** On the error output, since a test may read the program's lines on the other. */
function say(text) {
  console.error(text)
}

if (process.argv[1] === import.meta.filename) await setUp()
