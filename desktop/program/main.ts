// A small program written against `electron` alone, to test the stand-in with. A test hands it a function, which runs here
// as if it were the program's own.

import path from 'node:path'
import { pathToFileURL } from 'node:url'
import * as electron from 'electron'

const { app, BrowserWindow, ipcMain, protocol } = electron

export function openWindow(options: Electron.BrowserWindowConstructorOptions = {}): Electron.BrowserWindow {
  const webPreferences = { preload: path.join(__dirname, 'preload.cjs') }
  const window = new BrowserWindow({ ...options, webPreferences })
  window.loadURL(pathToFileURL(path.join(__dirname, 'index.html')).href).catch((error) => console.error(error))
  return window
}

protocol.registerSchemesAsPrivileged([
  { scheme: 'program-image', privileges: { standard: true, secure: true, bypassCSP: true } },
])

for (const event of ['will-finish-launching', 'ready', 'before-quit', 'will-quit', 'quit'] as const) {
  app.on(event as 'ready', () => console.log(`life: ${event}`))
}

ipcMain.handle('run', (event, source: string, argument: unknown) => {
  const run = new Function('tools', 'argument', `return (${source})(tools, argument)`)
  return run({ ...electron, openWindow, event }, argument)
})

if (process.argv.includes('--fail')) throw new Error('Failed in the midst of the start')

if (app.requestSingleInstanceLock({ from: process.pid })) {
  app.on('second-instance', (_event, argv, workingDirectory, data) => {
    console.log(`second start: ${JSON.stringify({ last: argv.at(-1), workingDirectory, data })}`)
  })
  void app.whenReady().then(() => openWindow())
} else {
  app.quit()
}
