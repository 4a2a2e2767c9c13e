// A shortcut fires on exactly its keys, whatever the keyboard makes of them.

import { expect, test } from 'vitest'
import { isPressed } from './accelerators'

const press = (key: string, held: string, code = '') => ({
  key,
  code,
  control: held.includes('c'),
  alt: held.includes('a'),
  shift: held.includes('s'),
  meta: held.includes('m'),
})

const cases = [
  { why: 'the plain case', shortcut: 'CmdOrCtrl+N', key: press('n', 'c'), fires: true },
  { why: 'a further key is held', shortcut: 'CmdOrCtrl+N', key: press('N', 'cs'), fires: false },
  { why: 'with shift the letter is large', shortcut: 'CmdOrCtrl+Shift+L', key: press('L', 'cs'), fires: true },
  { why: 'another alphabet is switched on', shortcut: 'Ctrl+N', key: press('т', 'c', 'KeyN'), fires: true },
  { why: 'the plus without shift', shortcut: 'CmdOrCtrl+Plus', key: press('=', 'c'), fires: true },
  { why: 'the plus with shift', shortcut: 'CmdOrCtrl+Plus', key: press('+', 'cs'), fires: true },
  { why: 'no modifier', shortcut: 'F11', key: press('F11', ''), fires: true },
  { why: 'the other modifier', shortcut: 'Alt+F4', key: press('F4', 'c'), fires: false },
]

for (const { why, shortcut, key, fires } of cases) {
  test(`${shortcut}: ${why}`, () => expect(isPressed(shortcut, key, 'linux')).toBe(fires))
}

test('on macOS the command key takes the place of control', () => {
  expect(isPressed('CmdOrCtrl+N', press('n', 'm'), 'darwin')).toBe(true)
  expect(isPressed('CmdOrCtrl+N', press('n', 'c'), 'darwin')).toBe(false)
})
