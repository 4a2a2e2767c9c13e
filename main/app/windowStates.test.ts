// What a start makes of the windows that the last run left.

import fs from 'node:fs'
import path from 'node:path'
import { app } from 'electron'
import { expect, test } from 'vitest'
import { makeTestFolder } from '../base/testFolder'
import { fitWindowBounds, readWindowStates } from './windowStates'

const workArea = { x: 100, y: 25, width: 1280, height: 688 }

const fittings = [
  {
    why: 'a scaled display is smaller than a new window',
    wanted: { width: 1440, height: 960 },
    width: 1280,
    height: 688,
  },
  {
    why: 'it hangs over the right and lower edge',
    wanted: { x: 900, y: 500, width: 800, height: 600 },
    x: 580,
    y: 113,
  },
  { why: 'its display is gone', wanted: { x: -3000, y: -3000, width: 800, height: 600 }, x: 100, y: 25 },
  { why: 'it fits', wanted: { x: 200, y: 50, width: 800, height: 600 }, x: 200, y: 50 },
]

for (const { why, wanted, ...expected } of fittings) {
  test(`a window opens inside the work area: ${why}`, () => {
    expect(fitWindowBounds(wanted, workArea)).toEqual({ ...wanted, ...expected })
  })
}

const whole = { x: 10, y: 20, width: 720, height: 800 }

const files = [
  {
    why: 'a window with its route',
    text: [{ ...whole, route: '/settings?tab=data' }],
    states: [{ ...whole, route: '/settings?tab=data' }],
  },
  { why: 'the older format of a single window', text: whole, states: [whole] },
  {
    why: 'entries that are too small or no windows',
    text: [{ ...whole, width: 700 }, null, 'x', {}, whole],
    states: [whole],
  },
  {
    why: 'a position or route of the wrong type',
    text: [{ ...whole, x: '10', route: 7 }],
    states: [{ width: 720, height: 800 }],
  },
  {
    why: 'the window of cited articles',
    text: [{ ...whole, isReference: true }],
    states: [{ ...whole, isReference: true }],
  },
  { why: 'no list at all', text: null, states: [] },
]

for (const { why, text, states } of files) {
  test(`saved windows are read with care: ${why}`, () => {
    const folder = makeTestFolder()
    app.setPath('userData', folder)
    fs.writeFileSync(path.join(folder, 'window-state.json'), JSON.stringify(text))
    expect(readWindowStates()).toEqual(states)
  })
}
