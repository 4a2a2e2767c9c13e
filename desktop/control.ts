// The door for tests of any language (--control): a JSON object a line on standard input acts as the user, the system or
// the answer to a dialog; what happens and what the program asks for comes out as JSON lines. README.md has the tables.

import { createInterface } from 'node:readline'
import { app } from './application'
import type { BrowserWindow } from './browserWindow'
import { clipboard } from './clipboard'
import { queueAnswer } from './dialogs'
import { newEvent } from './electronTypes'
import { chooseByLabels, describeMenu, Menu } from './menu'
import { focusedWindow, openWindows } from './openWindows'
import type { ContextMenuPlace } from './pageMessages'
import { reportEvent, WrongCommand, writeLine } from './report'
import { changeSystem, type System } from './system'

type Act = {
  window?: number
  bounds?: Partial<Electron.Rectangle>
  path?: string[]
  params?: Partial<ContextMenuPlace>
}
type Command = { id?: unknown } & ({ answer: string; value: object } | ({ do: string } & Act))

export function openControlDoor(): void {
  app.once('ready', () => reportEvent('ready'))
  process.on('exit', (code) => reportEvent('quit', { code }))
  const lines = createInterface({ input: process.stdin })
  // A test that has died can't end the program. When its end of the door is shut, an empty line shows whether it lives.
  lines.on('close', () => setInterval(() => process.stdout.write('\n'), 1000).unref())
  process.stdout.on('error', () => process.exit(1))
  lines.on('line', (line) => {
    const command = parse(line)
    if (!command) return
    try {
      obey(command)
    } catch (error) {
      if (!(error instanceof WrongCommand)) throw error
      writeLine({ error: error.message, id: command.id })
    }
  })
}

function parse(line: string): Command | null {
  try {
    const command: unknown = JSON.parse(line)
    if (command instanceof Object) return command as Command
  } catch {
    // Told below, like all else that is no object.
  }
  writeLine({ error: `No JSON object: ${line}` })
  return null
}

function obey(command: Command): void {
  if ('answer' in command) queueAnswer(command.answer, command.value)
  else if (command.do === 'state') void describeState().then((state) => writeLine({ state, id: command.id }))
  else if (Object.hasOwn(acts, command.do)) acts[command.do]?.(command)
  else throw new WrongCommand(`No such command: ${command.do}`)
}

/** What the user or the system does. */
const acts: Record<string, (act: Act) => void> = {
  quit: () => app.quit(),
  activate: () => app.emit('activate', newEvent(), openWindows().length > 0),
  close: (act) => findWindow(act).close(),
  focus: (act) => bringToFront(findWindow(act)),
  minimize: (act) => findWindow(act).minimize(),
  maximize: (act) => findWindow(act).maximize(),
  move: (act) => findWindow(act).setBounds(act.bounds ?? {}),
  menu: ({ path = [] }) => chooseByLabels(path),
  contextMenu: (act) => findWindow(act).webContents.askForContextMenu({ ...PLAIN_PLACE, ...act.params }),
  set: (act) => changeSystem(act as Partial<System>),
}

function findWindow({ window: id }: Act): BrowserWindow {
  const window = id === undefined ? focusedWindow() : openWindows().find((window) => window.id === id)
  if (!window) throw new WrongCommand(id === undefined ? 'No window has the focus' : `No such window: ${id}`)
  return window
}

/** A click on a minimised window in the task bar brings it back first. */
function bringToFront(window: BrowserWindow): void {
  if (window.isMinimized()) window.restore()
  window.focus()
}

const PLAIN_PLACE: ContextMenuPlace = {
  x: 0,
  y: 0,
  isEditable: false,
  selectionText: '',
  linkURL: '',
  srcURL: '',
  mediaType: 'none',
  editFlags: {
    canUndo: false,
    canRedo: false,
    canCut: false,
    canCopy: false,
    canPaste: false,
    canDelete: false,
    canSelectAll: true,
    canEditRichly: false,
  },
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
