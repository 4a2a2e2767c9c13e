// The stand-in's life cycle: one program for each folder, and nothing left of it, however it ends.

import { spawnSync } from 'node:child_process'
import fs from 'node:fs'
import path from 'node:path'
import { expect, test } from 'vitest'
import { makeTemporaryFolder, until } from './program'
import { inMain, startTestProgram, TEST_PROGRAM } from './testProgram'

/**
 * Keeps the lines that start with 'life: ' and cuts that off, so 'life: ready' becomes 'ready'. It
 * reads the output anew at each call and can therefore be polled.
 */
const lifeOf = ({ output }: { output: string[] }) =>
  output.filter((line) => line.startsWith('life: ')).map((line) => line.slice('life: '.length))

/**
 * Finds processes by their command line, as Linux shows it under /proc, where the folders with
 * numeric names are the processes. It relies on the folder's path being unique, which a fresh
 * temporary folder gives.
 */
function processesOf(folder: string): number[] {
  const pids = fs.readdirSync('/proc').filter((name) => /^\d+$/.test(name))
  return pids.map(Number).filter((pid) => {
    try {
      return fs.readFileSync(`/proc/${pid}/cmdline`, 'utf8').includes(folder)
    } catch {
      return false // It has ended meanwhile.
    }
  })
}

test('the events of a life come in order', async () => {
  const program = startTestProgram()
  await program.take('window')
  expect(await program.quit()).toBe(0)
  expect(lifeOf(program)).toEqual(['will-finish-launching', 'ready', 'before-quit', 'will-quit', 'quit'])
  // The 'window' event is absent because `take` has already removed it from the list.
  expect(program.events.map(({ event }) => event)).toEqual(['ready', 'closed', 'quit'])
  // Chromium's processes may outlast the program by a moment, so their end is polled and not
  // checked once.
  await until('Chromium to end', () => processesOf(program.userDataDir).length === 0)
})

test('closing the last window ends the program', async () => {
  const program = startTestProgram()
  await program.take('window')
  program.control({ do: 'close', window: 1 })
  expect(await program.exited).toBe(0)
})

test('a window that refuses to close keeps the program alive', async () => {
  const program = startTestProgram()
  const page = await program.page()
  await inMain(page, ({ BrowserWindow }) => {
    // `once` refuses a single close. The first request to quit is used up by it, and the `quit` at
    // the end of the test succeeds.
    BrowserWindow.getAllWindows()[0]?.once('close', (event) => event.preventDefault())
  })
  program.control({ do: 'quit' })
  // Only after 'before-quit' is it certain that the request has arrived; before that, a window
  // still open would say nothing about the refusal.
  await until('the refused end', () => lifeOf(program).includes('before-quit'))
  expect((await program.state()).windows).toHaveLength(1)
  expect(await program.quit()).toBe(0)
})

test('a page can still speak to the main process while its window closes', async () => {
  const program = startTestProgram()
  const page = await program.page()
  // `void` drops the emitter that `on` returns, so that it does not become the result that has to
  // travel back to the test.
  await inMain(page, ({ ipcMain }) => void ipcMain.on('draft', (_event, text) => console.log(`draft: ${text}`)))
  await page.evaluate("addEventListener('pagehide', () => program.send('draft', '未保存的笔记'))")
  await program.quit()
  expect(program.output).toContain('draft: 未保存的笔记')
})

test('a killed program leaves no Chromium, and the next start finds all that the pages had stored', async () => {
  const userDataDir = makeTemporaryFolder()
  const first = startTestProgram({ userDataDir })
  const page = await first.page()
  await page.evaluate(() => localStorage.setItem('kestrane-theme-mode', 'dark'))
  await first.kill()
  // The killed program had no chance to tidy up, so Chromium has to notice by itself that it is
  // alone. It must be gone before a second one opens the same profile.
  await until('Chromium to end', () => processesOf(userDataDir).length === 0)
  // Its lock names a process that by now is another program's, this very test's.
  const chromiumLock = path.join(userDataDir, 'chromium/SingletonLock')
  // The lock is a symbolic link whose target names a machine and a process. An old one has to go
  // first, since `symlinkSync` fails on a name that exists; `force` covers the case that there is
  // none.
  fs.rmSync(chromiumLock, { force: true })
  fs.symlinkSync(`machine-${process.pid}`, chromiumLock)
  const second = startTestProgram({ userDataDir })
  const stored = await (await second.page()).evaluate(() => localStorage.getItem('kestrane-theme-mode'))
  expect(stored).toBe('dark')
  await second.kill()
  await until('Chromium to end', () => processesOf(userDataDir).length === 0)
})

test('of many starts at the same moment one goes on, and it hears of the others', async () => {
  const userDataDir = makeTemporaryFolder()
  const programs = Array.from({ length: 4 }, () => startTestProgram({ userDataDir, args: ['案件.docx'] }))
  const running = await until('all others to end', () => {
    // `process` is the child of each start here, not the test's own. An exit code of null means
    // that it still runs, and the wait goes on until exactly one is left.
    const left = programs.filter(({ process }) => process.exitCode === null)
    return left.length === 1 ? left[0] : undefined
  })
  await running.take('window')
  // A function, because the output keeps growing while the test waits.
  const told = () => running.output.filter((line) => line.startsWith('second start: '))
  // One that ended before the first was listening could tell nobody.
  await until('a later start', () => told().length > 0)
  expect(told()[0]).toContain('"last":"案件.docx"')
})

test('programs with folders of their own run side by side', async () => {
  const programs = [startTestProgram(), startTestProgram()]
  for (const program of programs) await program.take('window')
  for (const program of programs) expect(await program.quit()).toBe(0)
})

test('without Chromium the program ends too', async () => {
  const killed = startTestProgram()
  await killed.take('window')
  // The longer path picks Chromium's processes by its own profile folder. The program's folder
  // alone could also match the program, which has to live on to notice the loss.
  for (const pid of processesOf(path.join(killed.userDataDir, 'chromium'))) process.kill(pid, 'SIGKILL')
  expect(await killed.exited).toBe(1)

  // It also ends one that lives on but listens no more, as Chromium does after a message that is too long.
  const deaf = path.join(makeTemporaryFolder(), 'deaf')
  // The script closes descriptors 3 and 4 and then lets `tail` take its place under the same
  // process id. `tail -f` never ends by itself, and its argument keeps the script's path in the
  // command line, where `processesOf` looks for it.
  fs.writeFileSync(deaf, `#!/bin/sh\nexec 3<&- 4>&-\nexec tail -f ${deaf}\n`, { mode: 0o755 })
  const program = startTestProgram({ env: { CHROMIUM: deaf } })
  expect(await program.exited).toBe(1)
  // The exit code alone would not show whether the deaf process was left behind.
  expect(processesOf(deaf)).toEqual([])
})

test('a start that fails ends with an error and no window', () => {
  const folder = makeTemporaryFolder()
  // `spawnSync` waits for the end. A status of 1 also shows that the program ended by itself, for
  // one ended by a signal has the status null.
  const { status, stderr } = spawnSync(process.execPath, [TEST_PROGRAM, '--fail', `--user-data-dir=${folder}`])
  expect(status).toBe(1)
  expect(String(stderr)).toContain('Failed in the midst of the start')
  // No profile folder means that the failure came before Chromium had written anything there.
  expect(fs.existsSync(path.join(folder, 'chromium'))).toBe(false)
})
