// What the program asks of the desktop, and what happens to it, told to whoever watches: as JSON lines when the door for
// tests is open (--control), else as plain lines for a reader of the terminal.

import { hasSwitch } from './switches'

export const isControlled = hasSwitch('control')

/** Something that happened: a window opened, the program quits. Only tests want to know. */
export function reportEvent(event: string, details: object = {}): void {
  if (isControlled) writeLine({ event, ...details })
}

/** Something the program asked for: a dialog, a notification, a link to open. */
export function reportWish(event: string, details: object): void {
  if (isControlled) writeLine({ event, ...details })
  else console.log(`[desktop] ${event}`, details)
}

/** A command through the door that can't be carried out. Any other error is the program's own. */
export class WrongCommand extends Error {}

export function writeLine(line: object): void {
  process.stdout.write(`${JSON.stringify(line)}\n`)
}
