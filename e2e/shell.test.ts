// The program's shell as its user meets it: started, started twice, locked, and started again.

import fs from 'node:fs'
import http from 'node:http'
import type { AddressInfo } from 'node:net'
import path from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import Database from 'better-sqlite3'
import type { Page } from 'playwright-core'
import { expect, onTestFinished } from 'vitest'
import { type Bridge, operations } from '../shared/operations'
import { makeTemporaryFolder, type Program, startProgram, test, until } from './program'

/**
 * The tests work on the program from two sides: `program` sends commands to the main process and
 * reports its windows, dialogs and exit code, while functions given to `page.evaluate` run in a
 * page and ask through `kestrane`. Tests about restarts call startInstalled several times with one
 * folder, which carries the database and window state from one run to the next. The others that
 * need a running program take the `program` fixture. Commands sent with `control` return nothing
 * to wait for, so each effect is awaited by polling or by taking the event it causes.
 */
declare const kestrane: Bridge

/** As on a user's machine: the database lies beside the settings. */
function startInstalled(userDataDir = makeTemporaryFolder()): Program {
  // Pass the same folder again to start on the data of an earlier run; without an argument every
  // call gets a new one.
  return startProgram({ userDataDir, resources: path.join(userDataDir, 'resources') })
}

async function openPage(program: Program, windowId?: number): Promise<Page> {
  const page = await program.page(windowId)
  // Any child of the root shows that the page's script has rendered. `attached` asks only that it
  // exists, not that it can be seen.
  await page.waitForSelector('#root > *', { state: 'attached' })
  return page
}

async function goTo(page: Page, route: string, heading: string): Promise<void> {
  // Changing the hash moves to the route without loading the page anew. JSON.stringify turns the
  // route into a quoted literal for the script text.
  await page.evaluate(`location.hash = ${JSON.stringify(route)}`)
  await page.getByRole('heading', { name: heading, level: 1 }).waitFor()
  // The page has reported its route by then, and what it tells arrives in order.
  await page.evaluate(() => kestrane.getAppLockStatus())
}

test('two starts at the same moment leave one process with one window', async () => {
  const userDataDir = makeTemporaryFolder()
  const starts = [startInstalled(userDataDir), startInstalled(userDataDir)]
  // Either start may win, so the test waits for whichever ends first and wants a clean exit from
  // it.
  expect(await Promise.race(starts.map(({ exited }) => exited))).toBe(0)
  // `exitCode` stays null as long as a process runs, which picks out the winner.
  const running = starts.find(({ process }) => process.exitCode === null) as Program
  await openPage(running)
  expect((await running.state()).windows).toHaveLength(1)

  running.control({ do: 'minimize' })
  // A later start ends at once too, but first brings the minimized window of the running program
  // to the front.
  expect(await startInstalled(userDataDir).exited).toBe(0)
  await until('the window to come back', async () => {
    const { windows } = await running.state()
    return windows.length === 1 && !windows[0]?.minimized && windows[0]?.focused
  })
  // Read-only, because the running program still has this file open. The check looks for damage
  // from the two starts that met on it.
  const db = new Database(path.join(userDataDir, 'kestrane.db'), { readonly: true })
  onTestFinished(() => void db.close())
  expect(db.pragma('integrity_check', { simple: true })).toBe('ok')
})

test('windows come back where they were and on their routes', async () => {
  const userDataDir = makeTemporaryFolder()
  const first = startInstalled(userDataDir)
  const firstPage = await openPage(first)
  first.control({ do: 'move', window: 1, bounds: { x: 40, y: 30, width: 900, height: 700 } })
  // The new window opens 32 pixels right of and below the first: 40 + 32 = 72 and 30 + 32 = 62,
  // the place expected after the restart. The move must therefore come before it.
  first.control({ do: 'menu', path: ['窗口', '新建窗口'] })
  await goTo(await openPage(first, 2), '/settings?tab=data', '设置')
  await goTo(firstPage, '/laws', '国家法律法规库')
  expect(await first.quit()).toBe(0)

  // Reduces each window to its bounds and the part of its address from the hash on, since the part
  // before it depends on where the program lies.
  const describe = async (program: Program) =>
    (await program.state()).windows.map(({ bounds, url }) => [bounds, url.slice(url.indexOf('#'))])
  const second = startInstalled(userDataDir)
  await openPage(second, 2)
  expect(await describe(second)).toEqual([
    [{ x: 40, y: 30, width: 900, height: 700 }, '#/laws'],
    [{ x: 72, y: 62, width: 900, height: 700 }, '#/settings?tab=data'],
  ])
  // Closing the windows one at a time differs from quitting with both open: window 1 is given up
  // while another remains, and only the last one comes back in the third start. Waiting for
  // `closed` keeps the two from counting as closed together.
  second.control({ do: 'close', window: 1 })
  await second.take('closed')
  second.control({ do: 'close', window: 2 })
  expect(await second.exited).toBe(0)

  const third = startInstalled(userDataDir)
  await openPage(third)
  expect(await describe(third)).toEqual([[{ x: 72, y: 62, width: 900, height: 700 }, '#/settings?tab=data']])
})

test('a locked program answers nothing but its status', async () => {
  const userDataDir = makeTemporaryFolder()
  const program = startInstalled(userDataDir)
  const page = await openPage(program)
  program.control({ do: 'menu', path: ['窗口', '锁定Kestrane'] })
  // Without a password the menu item locks nothing, so the status stays as it was.
  expect(await page.evaluate(() => kestrane.getAppLockStatus())).toMatchObject({ enabled: false, locked: false })
  await page.evaluate(() => kestrane.setAppLockPassword('', '1234'))
  program.control({ do: 'menu', path: ['窗口', '锁定Kestrane'] })
  await until('the lock', () => page.evaluate(async () => (await kestrane.getAppLockStatus()).locked))

  // The names are handed over as an argument because the function runs in the page, where the
  // imported `operations` does not exist.
  const served = await page.evaluate(findServedOperations, Object.keys(operations))
  // The last one answers nothing: it keeps what the lock has interrupted.
  expect(served).toEqual(['getAppLockStatus', 'unlockAppLock', 'keepTyped'])
  expect(await page.evaluate(() => kestrane.unlockAppLock('1234'))).toBe(true)
  expect(await page.evaluate(() => kestrane.listFolders())).toEqual([])
})

/** Runs in the page. The clipboard is written without an answer. */
async function findServedOperations(names: string[]): Promise<string[]> {
  const served: string[] = []
  for (const name of names.filter((name) => name !== 'writeClipboardText')) {
    // Each operation is called without arguments; the cast to one name only satisfies the type
    // checker.
    const ask = kestrane[name as 'listLaws'] as () => Promise<unknown>
    const failure = await ask().then(
      () => '',
      (error) => String(error),
    )
    // Any other outcome counts as served, even a failure over missing arguments, since it shows
    // that the call got past the lock. The end is compared because Electron puts its own words
    // before the message of a failed call.
    if (!failure.endsWith('Error: Kestrane已锁定，请先解锁')) served.push(name)
  }
  return served
}

test('a page reaches neither the network nor a file of the user', async ({ program }) => {
  const visits: string[] = []
  // The server notes each request and allows every origin, so a refusal cannot come from a missing
  // CORS header.
  const server = http.createServer((request, response) => {
    visits.push(request.url ?? '')
    response.writeHead(200, { 'access-control-allow-origin': '*' }).end('reached')
  })
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  onTestFinished(() => void server.close())
  const site = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  const secret = path.join(makeTemporaryFolder(), 'secret.txt')
  fs.writeFileSync(secret, 'secret')

  const page = await program.open()
  // The page's own policy would stop most of this before the main process could.
  const devtools = await page.context().newCDPSession(page)
  // The bypass applies to documents loaded after it, hence the reload.
  await devtools.send('Page.setBypassCSP', { enabled: true })
  await page.reload()
  const tryToReach = (url: string) =>
    page.evaluate(`fetch(${JSON.stringify(url)}).then((r) => r.text(), () => 'refused')`)
  expect(await tryToReach(`${site}/fetch`)).toBe('refused')
  expect(await tryToReach(`file://${secret}`)).toBe('refused')
  // The counterpart to the refusals: `fetch` does work here for the program's own file.
  expect(await tryToReach('index.html')).toContain('<title>Kestrane</title>')

  // Following a link out of the program must end in a request to open it externally, while the
  // page stays where it is and keeps its bridge.
  await page.evaluate(`location.href = ${JSON.stringify(`${site}/link`)}`)
  expect(await program.take('openExternal')).toMatchObject({ url: `${site}/link` })
  await wait(200) // A page that did go there would be gone by now.
  expect(await page.evaluate(() => typeof kestrane.listLaws)).toBe('function')
  expect(visits).toEqual([])
})

test('citations followed one after another share one window, which gives its caller the place back', async ({
  program,
}) => {
  const page = await program.open()
  program.control({ do: 'maximize' })
  /** Without the program's first window. */
  const listWindows = async () => (await program.state()).windows.slice(1)
  const describe = async () => (await listWindows()).map(({ bounds, maximized }) => ({ bounds, maximized }))
  // Taken while the caller is maximized, to compare with after the reference window has closed.
  const before = await describe()
  await page.evaluate(async () => {
    await kestrane.openReferenceWindow('/notes')
    await kestrane.openReferenceWindow('/laws')
  })
  const showsRoute = (route: string) =>
    until(route, async () => (await listWindows()).at(-1)?.url.endsWith(`#${route}`))
  await showsRoute('/laws')
  const reference = (await listWindows())[1]?.id
  await openPage(program, reference)
  await wait(200)
  program.control({ do: 'minimize', window: reference })
  await page.evaluate(() => kestrane.openReferenceWindow('/folders'))
  await showsRoute('/folders')
  expect((await listWindows())[1]).toMatchObject({ minimized: false, focused: true })
  // The two share a screen 1920 wide: the reference window takes 900 on the right and the caller
  // keeps 1920 - 900 = 1020.
  expect(await describe()).toEqual([
    { bounds: { x: 0, y: 0, width: 1020, height: 1080 }, maximized: false },
    { bounds: { x: 1020, y: 0, width: 900, height: 1080 }, maximized: false },
  ])
  program.control({ do: 'close', window: reference })
  await program.take('closed')
  expect(await describe()).toEqual(before)
  // Makes sure that the comparison above was about a maximized window and not an ordinary one.
  expect(before[0]?.maximized).toBe(true)
})

test('a window whose screen was unplugged is not sent back there when its reference window closes', async ({
  program,
}) => {
  const page = await program.open()
  // Two screens side by side, the second from x = 1920 to 3840. The caller, from 2600 to 3600,
  // lies wholly on the second.
  const screens = [0, 1920].map((x) => ({ bounds: { x, y: 0, width: 1920, height: 1080 } }))
  program.control({ do: 'set', displays: screens })
  const caller = (await program.state()).windows.at(-1)?.id
  program.control({ do: 'move', window: caller, bounds: { x: 2600, y: 40, width: 1000, height: 800 } })
  await page.evaluate(() => kestrane.openReferenceWindow('/notes'))
  const reference = (await program.state()).windows.at(-1)?.id
  program.control({ do: 'set', displays: screens.slice(0, 1) })
  program.control({ do: 'close', window: reference })
  await program.take('closed')
  const { bounds } = (await program.state()).windows.at(-1) ?? {}
  // Its old place no longer exists, so it is moved to the right edge of the remaining screen, 1920
  // - 1000 = 920, with its height on the screen and its size kept.
  expect(bounds).toEqual({ x: 920, y: 40, width: 1000, height: 800 })
})

test('a start without a database says so, ends, and leaves the saved windows alone', async () => {
  const userDataDir = makeTemporaryFolder()
  const windows = JSON.stringify([{ x: 0, y: 0, width: 900, height: 700, route: '/notes' }])
  fs.writeFileSync(path.join(userDataDir, 'window-state.json'), windows)
  // 11,000 bytes without the header of an SQLite file, so the database exists but cannot be
  // opened.
  fs.writeFileSync(path.join(userDataDir, 'kestrane.db'), 'no database'.repeat(1000))
  const program = startInstalled(userDataDir)
  const box = await program.take('showMessageBox')
  expect(box).toMatchObject({ title: 'Kestrane无法启动', buttons: ['选择别的备份…', '从空白开始', '退出'] })
  // The dot matches no line break, so the reason must fit on one line, with the log's path on the
  // next and nothing after it.
  expect(box.detail).toMatch(/本地数据库初始化失败：.+\n错误详情已记录到：.+main\.log$/)
  await program.exited
  // Compared as text: a program that ends without having opened a window must not save an empty
  // list over the old one.
  expect(fs.readFileSync(path.join(userDataDir, 'window-state.json'), 'utf8')).toBe(windows)
  expect(fs.readFileSync(path.join(userDataDir, 'logs/main.log'), 'utf8')).toContain('] database-init\n')
})
