import { expect, test } from 'vitest'
import { chineseNumeralToInt, chineseNumeralToNumber, numberToChineseNumeral } from './chineseNumerals'

const numbers: [number, string][] = [
  [1, '一'],
  [10, '十'],
  [15, '十五'],
  [20, '二十'],
  [105, '一百零五'],
  [110, '一百一十'],
  [577, '五百七十七'],
  [1001, '一千零一'],
  [1010, '一千零一十'],
  [1100, '一千一百'],
  [10000, '一万'],
  [10005, '一万零五'],
  [10010, '一万零十'],
  [10100, '一万零一百'],
  [11000, '一万一千'],
  [99999, '九万九千九百九十九'],
]

test.each(numbers)('%i is written %s', (number, numeral) => {
  expect(numberToChineseNumeral(number)).toBe(numeral)
})

test('every article number is read as it was written', () => {
  for (let number = 1; number < 100_000; number += 1) {
    const numeral = numberToChineseNumeral(number)
    if (chineseNumeralToInt(numeral) !== number) throw new Error(`${number} is written ${numeral}`)
    if (number < 10_000 && chineseNumeralToNumber(numeral) !== number) throw new Error(`${numeral} is misread`)
  }
})

test.each([0, -1, 1.5, 100_000])('%d is no article number', (number) => {
  expect(() => numberToChineseNumeral(number)).toThrow(`Unsupported article number: ${number}`)
})

const cited: [string, number | null][] = [
  ['577', 577],
  ['两百', 200],
  ['千', 1000],
  ['五七七', 577],
  ['', null],
  ['零', null],
  ['一〇五', 105],
  ['〇〇', null],
  ['一万', null],
  ['5百', null],
]

test.each(cited)('a citation of %s means %s', (numeral, number) => {
  expect(chineseNumeralToNumber(numeral)).toBe(number)
})

test('the numbers of a statute reach ten thousands and may hold 〇 and 两', () => {
  expect(['十万', '两万零五', '一千零十', '一〇五', ''].map(chineseNumeralToInt)).toEqual([
    100_000, 20_005, 1010, 105, 0,
  ])
  expect(() => chineseNumeralToInt('第五条')).toThrow('Unsupported Chinese numeral: 第五条')
})
