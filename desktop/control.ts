// The door for tests of any language (--control): a JSON object a line on standard input acts as the user, the system or
// the answer to a dialog; what happens and what the program asks for comes out as JSON lines. README.md has the tables.

import { createInterface } from 'node:readline'
import { app } from './application'
import type { BrowserWindow } from './browserWindow'
import { clipboard } from './clipboard'
import { type Command, checkCommand, EMPTY_PLACE, parseCommand } from './commands'
import { forgetAnswers, queueAnswer } from './dialogs'
import { newEvent } from './electronTypes'
import { chooseByLabels, describeMenu, Menu } from './menu'
import { focusedWindow, openWindows } from './openWindows'
import { reportEvent, WrongCommand, writeLine } from './report'
import { changeSystem, usualSystem } from './system'

export function openControlDoor(): void {
  app.once('ready', () => reportEvent('ready'))
  process.on('exit', (code) => reportEvent('quit', { code }))
  const lines = createInterface({ input: process.stdin })
  // A test that has died can't end the program. When its end of the door is shut, an empty line shows whether it lives.
  lines.on('close', () => setInterval(() => process.stdout.write('\n'), 1000).unref())
  process.stdout.on('error', () => process.exit(1))
  lines.on('line', (line) => {
    let id: unknown
    try {
      const command = parseCommand(line)
      id = command.id
      checkCommand(command)
      obey(command)
    } catch (error) {
      if (!(error instanceof WrongCommand)) throw error
      writeLine({ error: error.message, id })
    }
  })
}

function obey(command: Command): void {
  if (command.answer) queueAnswer(command.answer, command.value)
  else if (command.do === 'state') void describeState().then((state) => writeLine({ state, id: command.id }))
  else if (command.do && Object.hasOwn(acts, command.do)) acts[command.do]?.(command)
  else throw new WrongCommand(`No such command: ${command.do}`)
}

/** What the user or the system does. */
const acts: Record<string, (command: Command) => void> = {
  quit: () => app.quit(),
  activate: () => {
    const hasVisibleWindows = openWindows().some((window) => window.isVisible())
    app.emit('activate', newEvent(), hasVisibleWindows)
  },
  close: (command) => findWindow(command).close(),
  focus: (command) => bringToFront(findWindow(command)),
  minimize: (command) => findWindow(command).minimize(),
  maximize: (command) => findWindow(command).maximize(),
  move: (command) => findWindow(command).setBounds(command.bounds ?? {}),
  menu: ({ path = [] }) => chooseByLabels(path),
  contextMenu: (command) => {
    const editFlags = { ...EMPTY_PLACE.editFlags, ...command.params?.editFlags }
    findWindow(command).webContents.askForContextMenu({ ...EMPTY_PLACE, ...command.params, editFlags })
  },
  set: (command) => {
    if (command.displays?.length === 0) throw new WrongCommand('No machine is without a display')
    changeSystem(command)
  },
  reset: () => {
    forgetAnswers()
    changeSystem(usualSystem)
  },
}

function findWindow({ window: id }: Command): BrowserWindow {
  const window = id === undefined ? focusedWindow() : openWindows().find((window) => window.id === id)
  if (!window) throw new WrongCommand(id === undefined ? 'No window has the focus' : `No such window: ${id}`)
  return window
}

/** A click on a minimised window in the task bar brings it back first. */
function bringToFront(window: BrowserWindow): void {
  if (window.isMinimized()) window.restore()
  window.focus()
}

/** Windows that were never shown are none to the user. */
async function describeState(): Promise<object> {
  return {
    windows: openWindows()
      .filter((window) => window.isVisible())
      .map((window) => ({
        id: window.id,
        bounds: window.getBounds(),
        focused: window.isFocused(),
        url: window.webContents.getURL(),
        // By this id a DevTools client finds the window's page.
        targetId: window.webContents.targetId,
        minimized: window.isMinimized(),
        maximized: window.isMaximized(),
        fullScreen: window.isFullScreen(),
      })),
    menu: describeMenu(Menu.getApplicationMenu()),
    clipboard: await clipboard.readText(),
  }
}
