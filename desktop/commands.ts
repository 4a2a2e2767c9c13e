// The commands that come through the door for tests. What is wrong with one is found here: further inside, it would look
// like a fault of the program.

import type { ContextMenuPlace } from './pageMessages'
import { WrongCommand } from './report'
import { system } from './system'

/** Where there is neither text nor link nor picture. */
export const EMPTY_PLACE: ContextMenuPlace = {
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

/** All that a command can hold besides its id, each with a value of its kind. */
const FIELDS = {
  answer: 'showOpenDialog',
  value: { canceled: false, filePaths: [''], filePath: '', response: 0, checkboxChecked: false } as object,
  do: 'menu',
  window: 1,
  bounds: { x: 0, y: 0, width: 0, height: 0 } as Partial<Electron.Rectangle>,
  path: ['窗口'],
  params: EMPTY_PLACE as Partial<ContextMenuPlace>,
  ...system,
}

export type Command = { id?: unknown } & Partial<typeof FIELDS>

export function parseCommand(line: string): Command {
  try {
    const command: unknown = JSON.parse(line)
    if (command instanceof Object) return command
  } catch {
    // Told below, like all else that is no object.
  }
  throw new WrongCommand(`No JSON object: ${line}`)
}

export function checkCommand({ id: _, ...fields }: Command): void {
  for (const [name, value] of Object.entries(fields)) {
    if (!Object.hasOwn(FIELDS, name)) throw new WrongCommand(`No such field: ${name}`)
    const example = FIELDS[name as keyof typeof FIELDS]
    if (!isLike(example, value)) throw new WrongCommand(`Wrong value of ${name}: ${JSON.stringify(value)}`)
  }
}

/** Objects may lack some of their parts, but not those in a list. */
function isLike(example: unknown, value: unknown, mayLackParts = true): boolean {
  if (Array.isArray(example)) return Array.isArray(value) && value.every((item) => isLike(example[0], item, false))
  if (!(example instanceof Object)) return typeof value === typeof example
  if (!(value instanceof Object) || Array.isArray(value)) return false
  const parts = new Map(Object.entries(value))
  return Object.entries(example).every(([name, part]) => {
    return parts.has(name) ? isLike(part, parts.get(name), mayLackParts) : mayLackParts
  })
}
