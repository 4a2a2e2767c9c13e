// What a lawyer sees of a proposed rewrite.

import { expect, test } from 'vitest'
import { diffChars } from './diffChars'

const signs = { same: '=', del: '-', add: '+' }
const show = (before: string, after: string) => diffChars(before, after).map(({ type, text }) => signs[type] + text)

const cases = [
  { why: 'one changed character', before: '第三条', after: '第四条', runs: ['=第', '-三', '+四', '=条'] },
  { why: 'a deletion comes first on a tie', before: 'ab', after: 'ba', runs: ['-a', '=b', '+a'] },
  {
    why: 'neighbours of one type are one run',
    before: '甲方应当支付',
    after: '乙方可以支付',
    runs: ['-甲', '+乙', '=方', '-应当', '+可以', '=支付'],
  },
  { why: 'equal texts', before: '同', after: '同', runs: ['=同'] },
  { why: 'two empty texts', before: '', after: '', runs: [] },
  { why: 'nothing before', before: '', after: '新增', runs: ['+新增'] },
  { why: 'nothing after', before: '删除', after: '', runs: ['-删除'] },
  // Both characters begin with the same UTF-16 unit.
  { why: 'a rare character is never split', before: '𠮷', after: '𠮶', runs: ['-𠮷', '+𠮶'] },
]

for (const { why, before, after, runs } of cases) {
  test(why, () => expect(show(before, after)).toEqual(runs))
}

test('of texts too long to compare only what differs is shown whole', () => {
  const [start, end] = ['甲'.repeat(1500), '乙'.repeat(1500)]
  expect(show(`${start}五${end}`, `${start}六${end}`)).toEqual([`=${start}`, '-五', '+六', `=${end}`])
  const [before, after] = ['丙'.repeat(2001), '丁'.repeat(2000)]
  expect(show(`${start}${before}丙`, `${start}丁丙${after}`)).toEqual([`=${start}`, `-${before}丙`, `+丁丙${after}`])
})

test('in a text too long to compare, two changes far apart leave the sentences between them alone', () => {
  const between = Array.from({ length: 300 }, (_, index) => `第${index}批货物已经送达。`).join('')
  expect(show(`甲方付款。${between}乙方收货。`, `甲方应付款。${between}丙方收货。`)).toEqual([
    '=甲方',
    '+应',
    `=付款。${between}`,
    '-乙',
    '+丙',
    '=方收货。',
  ])
})
