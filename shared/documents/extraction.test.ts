import { expect, test } from 'vitest'
import { measureCpu } from '../../main/base/testCpu'
import { parseAmount } from '../base/numbers'
import { extractByRules, normalizeChineseDate, quoteAround } from './extraction'

/** A number that passes the check of identity numbers and that of credit codes. */
const TWOFOLD = findTwofoldNumber()
/** Its check character is that of a credit code alone. */
const MISTYPED = '330182197803120041'

const found = [
  {
    why: 'an identity number with a small x',
    text: '身份证号11010519491231002x。',
    values: ['idCard 11010519491231002X'],
  },
  { why: 'a wrong check character', text: '11010519491231002112345、110105194912310021', values: [] },
  { why: 'a credit code', text: '代码：91350100M000100Y43', values: ['uscc 91350100M000100Y43'] },
  { why: 'a credit code in small letters', text: '91350100m000100y43', values: [] },
  { why: 'one number, two rules', text: TWOFOLD, values: [`idCard ${TWOFOLD}`, `uscc ${TWOFOLD}`] },
  {
    why: 'an identity number in wide characters',
    text: '１１０１０５１９４９１２３１００２Ｘ',
    values: ['idCard 11010519491231002X'],
  },
  { why: 'a mistyped one that passes for a credit code', text: MISTYPED, values: [] },
  {
    why: 'a mobile number, in groups too',
    text: '电话13800138000转3，138-0013-8000',
    values: ['phone 13800138000', 'phone 13800138000'],
  },
  { why: 'a mobile number within a longer one', text: '138001380001、12800138000', values: [] },
  {
    why: 'case numbers, with ASCII brackets, blanks, a court without digits and a 第',
    text: '(2024) 京 0105 民初 123 号、（2023）最高法民申第45号、(2009)虹民三(民)初字第912号',
    values: [
      'caseNumber （2024）京0105民初123号',
      'caseNumber （2023）最高法民申第45号',
      'caseNumber （2009）虹民三（民）初字第912号',
    ],
  },
  {
    why: 'each way to write a date',
    text: '2024年3月5日、2024-03-05、2024.3.5、2024/3/05、2024 年 3 月 5 日、二〇二四年三月五日、24年3月5日',
    values: Array(7).fill('date 2024-03-05'),
  },
  { why: 'a day that does not exist', text: '2024年2月30日', values: [] },
  {
    why: 'a month before a number that counts something else, and a day without 日',
    text: '2024年6月一审判决，2025年12月二审维持，2023年5月一年期LPR，2024年5月3名员工；2024年8月1.5万元，2023年7月15万元到账；2024年3月8上午',
    values: ['amount 15000元', 'amount 150000元', 'date 2024-03-08'],
  },
  { why: 'a month right before a date', text: '入职2020年5月 2023.11.3受伤', values: ['date 2023-11-03'] },
  {
    why: 'sums with currency, separators and blanks',
    text: '人民币 1,250,000.50 元，￥300元，0元，人民币50，000元',
    values: ['amount 人民币1,250,000.50元', 'amount ￥300元', 'amount 0元', 'amount 人民币50000元'],
  },
  {
    why: 'figures that are no sum',
    text: '300、300美元、付300万美元、行驶里程12万、几十万元、3-5万元、三五万元、二审元旦',
    values: [],
  },
  {
    why: 'other money than yuan, wherever its name stands',
    text: '货款港币30万元，定金：美金2.5万；欧元 3,000.00元；20万元港币；港币叁拾万元整；HK$300元；另付人民币5万元',
    values: ['amount 人民币50000元'],
  },
  {
    why: 'sums as people write them',
    text: '借15万，又借20万3千5和1万5千元；¥368,000.00，伍万元整，壹佰元零伍分；¥ 15 000.00',
    values: [
      'amount 150000元',
      'amount 203500元',
      'amount 15000元',
      'amount ¥368,000.00',
      'amount 50000元',
      'amount 100.05元',
      'amount ¥15000.00',
    ],
  },
  {
    why: 'sums in 万 and 亿, in figures',
    text: '20万元；人民币12.3456万元；2万3000元；1亿零500万元；1.5 亿 元；1,000万元',
    values: [
      'amount 200000元',
      'amount 人民币123456元',
      'amount 23000元',
      'amount 105000000元',
      'amount 150000000元',
      'amount 10000000元',
    ],
  },
  {
    why: 'neither the end of a sum is one nor a sum behind its number',
    text: '1, 250, 000元、¥50, 000、0.125元、12,34元；1，200元；2，350元',
    values: [],
  },
  {
    why: 'rates',
    text: '年利率为 12.5%，逾期利率：2 分，利息按3厘',
    values: ['interestRate 年利率为12.5%', 'interestRate 逾期利率：2分', 'interestRate 利息按3厘'],
  },
  {
    why: 'a landline, but no other number like it',
    text: '电话：0571-88990011，单号0571-88990011',
    values: ['phone 0571-88990011'],
  },
  {
    why: 'rates in 分 with the 厘 behind them',
    text: '月利息1分5，利息1分5厘；利息2分3个月一付；利息2分2026年起算',
    values: ['interestRate 月利息1分5', 'interestRate 利息1分5厘', 'interestRate 利息2分', 'interestRate 利息2分'],
  },
  {
    why: 'the order of the text',
    text: '2024年3月5日付500元，电话13800138000',
    values: ['date 2024-03-05', 'amount 500元', 'phone 13800138000'],
  },
]
for (const { why, text, values } of found) {
  test(`facts found by rule: ${why}`, () => {
    expect(extractByRules(text).map(({ field, value }) => `${field} ${value}`)).toEqual(values)
  })
}

test('a value comes with its exact source, the blanks before it included', () => {
  const text = '货款如下：\n 20 万元，一次付清。逾期另计。'
  expect(extractByRules(text)).toEqual([
    {
      field: 'amount',
      value: '200000元',
      sourceText: '\n 20 万元',
      sourceQuote: '20 万元，一次付清。',
      sourceOffset: 5,
      confidence: 1,
      method: 'rule',
    },
  ])
})

test('a quote is one sentence, of a long one the first 200 characters', () => {
  expect(quoteAround('甲；乙方付款；丙', 3, 1)).toBe('乙方付款；')
  expect(quoteAround('没有标点', 1, 1)).toBe('没有标点')
  expect(quoteAround(`始${'长'.repeat(300)}末`, 301, 1)).toBe(`始${'长'.repeat(199)}`)
})

test('a date that a model wrote becomes a date; other texts stay', () => {
  expect(['起诉于2024.3.5', '近日'].map(normalizeChineseDate)).toEqual(['2024-03-05', '近日'])
})

test('the first number of a text, to two decimals', () => {
  expect(['人民币 1,2 00.567 元', '12,000.5', '20万', '一万'].map(parseAmount)).toEqual([
    1200.56,
    12000.5,
    20,
    Number.NaN,
  ])
})

test('long runs of blanks and digits are read at once', () => {
  const runs = [' ', '1', '2 ', '利率 ', '2024 ', '1,', '年 ', '一', '（2024）']
  const time = measureCpu(() => {
    for (const run of runs) expect(extractByRules(run.trim() + run.slice(-1).repeat(200_000))).toEqual([])
    for (const run of runs) expect(extractByRules(run.repeat(100_000))).toEqual([])
  })
  expect(time).toBeLessThan(5000)
})

function findTwofoldNumber(): string {
  for (let serial = 0; serial < 1000; serial++) {
    const stem = `11010518900101${String(serial).padStart(3, '0')}`
    for (let check = 0; check < 10; check++) {
      if (extractByRules(`${stem}${check}`).length === 2) return `${stem}${check}`
    }
  }
  throw new Error('No such number')
}
