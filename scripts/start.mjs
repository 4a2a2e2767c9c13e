// `npm start`: sets the machine up, builds what has changed and starts the program, in Electron where its binary is
// installed, else on the stand-in in desktop/. The program gets all arguments.

import { execFileSync, spawn } from 'node:child_process'
import fs from 'node:fs'
import { createRequire } from 'node:module'
import path from 'node:path'
import { isBuilt } from './build.mjs'
import { findElectron, setUp } from './setup.mjs'

const project = path.resolve(import.meta.dirname, '..')
const buildScript = path.join(import.meta.dirname, 'build.mjs')

const HOW_TO_LOOK = `There is no display here, so the program runs without a screen. To look at it, start it with
  npm start -- --remote-debugging-port=9222
and open chrome://inspect in a Chromium browser on this machine. Control+C ends it.`

await setUp()
const electron = findElectron()
if (electron) startElectron(electron)
else startStandin()

function startElectron(program) {
  execFileSync(process.execPath, [buildScript], { stdio: ['ignore', 2, 2] })
  const running = spawn(program, [project, ...process.argv.slice(2)], { stdio: 'inherit' })
  for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => running.kill(signal))
  running.on('exit', (code) => process.exit(code ?? 1))
}

/** The program runs in this very process, so that whoever ends it ends the program. */
function startStandin() {
  if (!isBuilt()) execFileSync(process.execPath, [buildScript, '--start'], { stdio: ['ignore', 2, 2] })
  const isHeadless = process.platform === 'linux' && !process.env.DISPLAY
  if (isHeadless) console.error(HOW_TO_LOOK)
  endWithNpm()
  createRequire(import.meta.url)(path.join(project, 'out/standin/main.cjs'))
}

/**
 * npm starts a shell, and the shell this process. A signal to npm ends at the shell, and signal 9 at npm itself: without
 * this the program would go on alone and hold the user's data.
 */
function endWithNpm() {
  const shell = process.ppid
  const npm = parentOfShell(shell)
  if (process.env.npm_lifecycle_event !== 'start' || !npm) return
  const watch = setInterval(() => {
    const isShellGone = process.ppid !== shell
    if (!isShellGone && parentOfShell(shell) === npm) return
    clearInterval(watch)
    process.kill(process.pid, isShellGone ? 'SIGTERM' : 'SIGKILL')
  }, 50)
  watch.unref()
}

/** Null where the system doesn't tell, or when the process is no shell. */
function parentOfShell(pid) {
  const stat = path.join('/proc', String(pid), 'stat')
  if (!fs.existsSync(stat)) return null
  return /\((?:ba|da|z)?sh\) \S+ (\d+)/.exec(fs.readFileSync(stat, 'utf8'))?.[1] ?? null
}
