// What the stand-in tells the program about the machine. A test changes it through the door.

import { EventEmitter } from 'node:events'

export type DisplaySetting = {
  id?: number
  bounds: Electron.Rectangle
  workArea?: Electron.Rectangle
  scaleFactor?: number
}

export type System = {
  /** Since the last key press or mouse movement anywhere on the machine. */
  idleSeconds: number
  dark: boolean
  displays: DisplaySetting[]
  /** Whether the machine can show notifications. */
  notifications: boolean
  /** Whether the machine has a store for secrets. */
  secretStore: boolean
}

export const usualSystem: Readonly<System> = {
  idleSeconds: 0,
  dark: false,
  displays: [{ bounds: { x: 0, y: 0, width: 1920, height: 1080 } }],
  notifications: true,
  secretStore: true,
}

export const system: System = { ...usualSystem }

/** Emits the name of each changed setting. */
export const systemChanges = new EventEmitter().setMaxListeners(0)

/** Names that are no setting are left alone. */
export function changeSystem(change: Partial<System>): void {
  for (const [name, value] of Object.entries(change)) {
    if (!Object.hasOwn(system, name) || system[name as keyof System] === value) continue
    Object.assign(system, { [name]: value })
    systemChanges.emit(name)
  }
}
