import { expect, test } from 'vitest'
import { amountToChineseCapital, parseChineseCapitalAmount } from './capitalAmounts'

const amounts: [number, string][] = [
  [0, '零元整'],
  [0.05, '零元零伍分'],
  [0.5, '零元伍角'],
  [1.05, '壹元零伍分'],
  [1.005, '壹元整'],
  [10, '壹拾元整'],
  [101, '壹佰零壹元整'],
  [1010, '壹仟零壹拾元整'],
  [100010, '壹拾万零壹拾元整'],
  [10001000, '壹仟万壹仟元整'],
  [100000005, '壹亿零伍元整'],
  [100001000, '壹亿壹仟元整'],
  [123456.78, '壹拾贰万叁仟肆佰伍拾陆元柒角捌分'],
  [1e12, '壹万亿元整'],
  [1e12 + 1e8, '壹万亿零壹亿元整'],
  [1e16, '壹亿亿元整'],
]
for (const [amount, words] of amounts) {
  test(`${amount} in capital words`, () => {
    expect(amountToChineseCapital(amount)).toBe(words)
  })
}

test('only a sum of money has capital words', () => {
  for (const amount of [-0.001, -1, Number.NaN, Number.POSITIVE_INFINITY]) {
    expect(() => amountToChineseCapital(amount)).toThrow('金额必须是非负有限数')
  }
})

test('capital words read back as the sum that they were written from', () => {
  for (let digits = 1; digits <= 12; digits++) {
    for (const fraction of [0.111111111111, 0.100000000001, 0.100010001, 0.999999999999, 0.120300450067]) {
      const amount = Math.round(fraction * 10 ** digits * 100) / 100
      expect(parseChineseCapitalAmount(amountToChineseCapital(amount))).toBe(amount)
    }
  }
})

test('words around the sum are passed over, and what is no capital sum is NaN', () => {
  const texts = ['人民币 壹万元整', '一万二千元', '壹万亿零壹亿元整', '两万元', '10000元', '万元']
  expect(texts.map(parseChineseCapitalAmount)).toEqual([10000, 12000, NaN, NaN, NaN, NaN])
})
