// Shortcuts as Electron writes them, such as `CmdOrCtrl+Shift+L`.

import type { KeyPress } from './pageMessages'

/** Keys that have a name of their own in a shortcut. The plus lies on the key of the equals sign. */
const KEY_NAMES: Record<string, string[]> = {
  plus: ['+', '='],
  space: [' '],
  esc: ['escape'],
  return: ['enter'],
  up: ['arrowup'],
  down: ['arrowdown'],
  left: ['arrowleft'],
  right: ['arrowright'],
}

export function isPressed(accelerator: string, press: KeyPress, platform: NodeJS.Platform = process.platform): boolean {
  const parts = accelerator.toLowerCase().split('+')
  const key = parts.pop() ?? ''
  const wanted = { control: false, alt: false, shift: false, meta: false }
  for (const part of parts) wanted[modifierOf(part, platform)] = true
  const keys = KEY_NAMES[key] ?? [key]
  // On most keyboards the plus itself needs the shift key.
  const isShiftRight = wanted.shift === press.shift || (key === 'plus' && press.key === '+')
  const isKeyRight = keys.includes(press.key.toLowerCase()) || press.code.toLowerCase() === `key${key}`
  const { control, alt, meta } = press
  return isKeyRight && isShiftRight && wanted.control === control && wanted.alt === alt && wanted.meta === meta
}

function modifierOf(name: string, platform: NodeJS.Platform): 'control' | 'alt' | 'shift' | 'meta' {
  const isMac = platform === 'darwin'
  switch (name) {
    case 'cmdorctrl':
    case 'commandorcontrol':
      return isMac ? 'meta' : 'control'
    case 'ctrl':
    case 'control':
      return 'control'
    case 'alt':
    case 'option':
      return 'alt'
    case 'shift':
      return 'shift'
    case 'cmd':
    case 'command':
    case 'super':
    case 'meta':
      return 'meta'
    default:
      throw new Error(`No such modifier key: ${name}`)
  }
}
