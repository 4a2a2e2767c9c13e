import { expect, test } from 'vitest'
import { fitPieces, tellLawyer, tellModel } from './leftOut'

const piece = (name: string, length: number) => ({ name, text: name.repeat(length) })

test('short pieces stay whole, and the long ones get equal shares', () => {
  const { kinds, leftOut } = fitPieces([[piece('甲', 5000), piece('乙', 100)], [piece('丙', 9000)]], 2104)
  expect(kinds.map((texts) => texts.map((text) => text.length))).toEqual([[1000, 100], [1000]])
  expect(leftOut).toEqual(['甲、丙只读了开头'])
  expect(fitPieces([[piece('甲', 1000)]], 1000)).toEqual({ kinds: [['甲'.repeat(1000)]], leftOut: [] })
})

test('of too many pieces each kind keeps its first ones', () => {
  const articles = Array.from({ length: 30 }, () => piece('法', 500))
  const notes = Array.from({ length: 10 }, () => piece('记', 500))
  const { kinds, leftOut } = fitPieces([articles, notes], 3000)
  expect(kinds.map((texts) => texts.length)).toEqual([5, 5])
  expect(leftOut).toEqual(['法、记、法、记、法等 10 项只读了开头', '法、记、法、记、法等 30 项没有读'])
})

test('nothing is said of what was read whole', () => {
  expect([tellLawyer([]), tellModel([])]).toEqual(['', ''])
  expect(tellLawyer(['甲只读了开头', '乙没有读'])).toBe('材料没有读全：甲只读了开头；乙没有读。')
})
