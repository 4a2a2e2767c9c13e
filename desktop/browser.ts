// The one Chromium that draws the program's windows. It starts with the program, and it ends with it.

import { spawn } from 'node:child_process'
import fs from 'node:fs'
import path from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { DevTools, type Parameters } from './devtools'
import { chromiumSwitches, switchValue } from './switches'
import type { DisplaySetting } from './system'

/** A page of a Chromium window of its own. */
export type PageTarget = {
  targetId: string
  send<Result = Parameters>(method: string, params?: object): Promise<Result>
  on<Params = Parameters>(method: string, listener: (params: Params) => void): void
  /** Lets the page finish what it does when it is left. */
  close(): void
  /** At once. */
  destroy(): void
  /** Also when Chromium itself has ended. */
  closed: Promise<void>
}

type ScreenInfo = Record<
  'left' | 'top' | 'width' | 'height' | 'availLeft' | 'availTop' | 'availWidth' | 'availHeight' | 'devicePixelRatio',
  number
>
type TargetInfo = { targetId: string; type: string; url: string; openerId?: string }

export const isHeadless = process.platform === 'linux' && !process.env.DISPLAY

/** Names of the program in the order in which they are tried. */
const PROGRAMS = ['chromium', 'chromium-browser', 'google-chrome-stable', 'google-chrome']
const MAC_PROGRAMS = ['Chromium', 'Google Chrome'].map((name) => `/Applications/${name}.app/Contents/MacOS/${name}`)
/** Edge is a Chromium too, and part of Windows. */
const WINDOWS_PROGRAMS = ['Google/Chrome/Application/chrome.exe', 'Microsoft/Edge/Application/msedge.exe'].flatMap(
  (program) => {
    const folders = [process.env.ProgramFiles, process.env['ProgramFiles(x86)'], process.env.LOCALAPPDATA]
    return folders.map((folder) => path.join(folder ?? '', program))
  },
)

/** An app window of this address has no tabs and no address bar. */
const EMPTY_APP_PAGE = 'data:text/html,'

/** Pages that Chromium keeps ready: those of its own user interface, which nobody sees here, and an empty one. */
const PAGES_IN_RESERVE = [
  'WebUIOmniboxPopup',
  'WebUIOmniboxAimPopup',
  'WebUIOmniboxFullPopup',
  'SpareRendererForSitePerProcess',
]

/** Fewer processes start in less time, and the tests start many. */
const HEADLESS_SWITCHES = [
  '--headless',
  '--disable-gpu',
  '--screen-info={1920x1200}',
  '--in-process-gpu',
  '--enable-features=NetworkServiceInProcess2',
]

const LEFTOVER_GRACE_MS = 5000
const CLOSE_GRACE_MS = 5000
const PAGE_CLOSE_GRACE_MS = 1000

let started: Promise<DevTools> | null = null
let profile = ''
let earlyPage: PageTarget | null = null

/** Chromium keeps the pages' storage in `profileFolder`. */
export function startBrowser(profileFolder: string): Promise<DevTools> {
  profile = profileFolder
  started ??= launch()
  return started
}

export function browser(): Promise<DevTools> {
  return started ?? Promise.reject(new Error('Chromium is not started'))
}

/** For files that a page is to read at once. What a killed program has left there goes with the next start. */
export function handoverFolder(): string {
  return path.join(profile, 'handover')
}

/** Lets Chromium write what the pages have stored. One that takes too long is killed when the program ends. */
export async function closeBrowser(): Promise<void> {
  if (!started) return
  const devtools = await started.catch(() => null)
  if (!devtools || devtools.process.exitCode !== null) return
  devtools.send('Browser.close').catch(() => {})
  await Promise.race([devtools.ended, wait(CLOSE_GRACE_MS, null, { ref: false })])
}

export async function openPage(size: { width: number; height: number }): Promise<PageTarget> {
  const devtools = await browser()
  if (isHeadless) return attach(devtools, await openHeadlessWindow(devtools, size))
  const early = earlyPage
  earlyPage = null
  return early ?? attach(devtools, await openAppWindow())
}

/** The machine's displays, which only a page knows: the first window opens for it and waits until it is asked for. */
export async function readDisplays(): Promise<DisplaySetting[]> {
  const page = await attach(await browser(), await openAppWindow())
  earlyPage = page
  const { screenInfos } = await page.send<{ screenInfos: ScreenInfo[] }>('Emulation.getScreenInfos')
  return screenInfos.map((info) => ({
    bounds: { x: info.left, y: info.top, width: info.width, height: info.height },
    workArea: { x: info.availLeft, y: info.availTop, width: info.availWidth, height: info.availHeight },
    scaleFactor: info.devicePixelRatio,
  }))
}

async function attach(devtools: DevTools, targetId: string): Promise<PageTarget> {
  const { sessionId } = await devtools.send<{ sessionId: string }>('Target.attachToTarget', { targetId, flatten: true })
  const destroy = () => void devtools.send('Target.closeTarget', { targetId }).catch(() => {})
  const closed = new Promise<void>((resolve) => {
    void devtools.ended.then(resolve)
    devtools.on<{ targetId: string }>('Target.targetDestroyed', (target) => target.targetId === targetId && resolve())
  })
  // What a page was asked just before it closed, Chromium never answers.
  void closed.then(() => devtools.refuseWaiting('The page has closed', sessionId))
  return {
    targetId,
    send: (method, params) => devtools.send(method, params, sessionId),
    on: (method, listener) => devtools.on(method, listener, sessionId),
    close() {
      void devtools.send('Page.close', {}, sessionId).catch(() => {})
      // Chromium forgets the request when the page is just loading.
      setTimeout(destroy, PAGE_CLOSE_GRACE_MS).unref()
    },
    destroy,
    closed,
  }
}

async function launch(): Promise<DevTools> {
  await endLeftover()
  fs.rmSync(handoverFolder(), { recursive: true, force: true })
  fs.mkdirSync(handoverFolder(), { recursive: true })
  switchOffTranslation()
  const devtools = new DevTools(findProgram(), launchSwitches())
  printDebuggingAddress(devtools)
  devtools.on<{ targetInfo: TargetInfo }>('Target.targetCreated', ({ targetInfo: { targetId, url, openerId } }) => {
    // A page opens no window of its own: what it asked for goes to its window's open handler.
    if (openerId) void devtools.send('Target.closeTarget', { targetId }).catch(() => {})
    else if (url === EMPTY_APP_PAGE) onAppWindow(targetId)
  })
  await devtools.send('Target.setDiscoverTargets', { discover: true })
  // Electron asks nobody either.
  await devtools.send('Browser.grantPermissions', { permissions: ['clipboardReadWrite', 'clipboardSanitizedWrite'] })
  return devtools
}

function launchSwitches(): string[] {
  const port = switchValue('remote-debugging-port')
  return [
    `--user-data-dir=${profile}`,
    '--no-startup-window',
    // No page reaches a host, whatever the program's own filter says. This also stops what no filter sees: WebSockets.
    '--host-resolver-rules=MAP * ~NOTFOUND',
    // Hides the bar that warns of unusual switches.
    '--test-type',
    '--no-first-run',
    '--disable-background-networking',
    '--disable-component-update',
    '--disable-default-apps',
    '--disable-extensions',
    '--disable-sync',
    '--password-store=basic',
    '--accept-lang=zh-CN',
    '--disable-background-timer-throttling',
    `--disable-features=${PAGES_IN_RESERVE}`,
    ...forRoot(),
    ...(isHeadless ? HEADLESS_SWITCHES : []),
    ...(port ? [`--remote-debugging-port=${port}`] : []),
    ...chromiumSwitches,
  ]
}

function findProgram(): string {
  const folders = (process.env.PATH ?? '').split(path.delimiter)
  const inPath = PROGRAMS.flatMap((name) => folders.map((folder) => path.join(folder, name)))
  const program =
    process.env.CHROMIUM ?? [...inPath, ...MAC_PROGRAMS, ...WINDOWS_PROGRAMS].find((file) => fs.existsSync(file))
  if (!program) throw new Error("Chromium isn't installed. Install it, or name its program in the variable CHROMIUM.")
  return program
}

/** The Chromium of a killed program needs a moment to end. Until then a new one would hand its windows over to it. */
async function endLeftover(): Promise<void> {
  const pid = leftoverPid()
  if (pid) {
    const deadline = Date.now() + LEFTOVER_GRACE_MS
    while (Date.now() < deadline && leftoverPid() === pid) await wait(10)
    if (leftoverPid() === pid) process.kill(pid, 'SIGKILL')
  }
  // A profile that was copied from another machine would be refused for its lock.
  for (const name of ['SingletonLock', 'SingletonSocket', 'SingletonCookie']) {
    fs.rmSync(path.join(profile, name), { force: true })
  }
}

/** Chromium's lock is a link whose target ends with its pid. By now that pid may belong to another program. */
function leftoverPid(): number | null {
  try {
    const pid = Number(fs.readlinkSync(path.join(profile, 'SingletonLock')).split('-').at(-1))
    return fs.readFileSync(`/proc/${pid}/cmdline`, 'utf8').includes(profile) ? pid : null
  } catch {
    return null
  }
}

/** Else Chromium offers on a screen to translate the program. There is no switch for it. */
function switchOffTranslation(): void {
  const preferences = path.join(profile, 'Default/Preferences')
  if (fs.existsSync(preferences)) return
  fs.mkdirSync(path.dirname(preferences), { recursive: true })
  fs.writeFileSync(preferences, JSON.stringify({ translate: { enabled: false } }))
}

/** The usual words, by which tools find the port. */
function printDebuggingAddress(devtools: DevTools): void {
  devtools.process.stderr?.on('data', (output) => {
    const address = /DevTools listening on \S+/.exec(String(output))
    if (address) console.error(address[0])
  })
}

async function openHeadlessWindow(devtools: DevTools, size: { width: number; height: number }): Promise<string> {
  const options = { url: 'about:blank', newWindow: true, ...size }
  const { targetId } = await devtools.send<{ targetId: string }>('Target.createTarget', options)
  return targetId
}

let lastAppWindow: Promise<unknown> = Promise.resolve()
let onAppWindow: (targetId: string) => void = () => {}

/** On a screen, only a further start of Chromium opens a window without browser bars. One at a time, to know whose it is. */
function openAppWindow(): Promise<string> {
  const opened = lastAppWindow.then(() => {
    const args = [`--user-data-dir=${profile}`, '--test-type', `--app=${EMPTY_APP_PAGE}`, ...forRoot()]
    spawn(findProgram(), args, { stdio: 'ignore' }).unref()
    return new Promise<string>((resolve) => {
      onAppWindow = resolve
    })
  })
  lastAppWindow = opened
  return opened
}

/** Chromium's sandbox can't be had as root. */
function forRoot(): string[] {
  return process.getuid?.() === 0 ? ['--no-sandbox'] : []
}
