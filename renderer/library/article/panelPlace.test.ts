import { expect, test } from 'vitest'
import { dragRect, fitRect } from './panelPlace'

const start = { x: 100, y: 100, width: 500, height: 400 }
const size = { width: 1000, height: 800 }

const drags = [
  { why: 'a part of it stays in sight on the left', kind: 'move', by: { x: -900, y: 0 }, end: { x: -340 } },
  { why: 'its bar stays above the lower edge', kind: 'move', by: { x: 0, y: 900 }, end: { y: 740 } },
  { why: 'it has a least size', kind: 'resize', by: { x: -400, y: -400 }, end: { width: 420, height: 320 } },
  { why: 'it fits into the window', kind: 'resize', by: { x: 900, y: 900 }, end: { width: 984, height: 784 } },
] as const
for (const { why, kind, by, end } of drags) {
  test(`a floating panel is dragged: ${why}`, () => {
    expect(dragRect(start, kind, by, size)).toEqual({ ...start, ...end })
  })
}

test('a panel placed in a larger window opens inside the smaller one', () => {
  expect(fitRect({ x: 300, y: 50, width: 900, height: 600 }, { width: 700, height: 800 })).toEqual({
    x: 16,
    y: 50,
    width: 684,
    height: 600,
  })
})
