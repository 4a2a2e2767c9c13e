import { expect, test } from 'vitest'
import type { ExtractedValue } from './extraction'
import { assertEnvelopeDiscipline, checkAmountConsistency, validateExtraction } from './extractionGate'

function makeValue(field: string, value: string, method: ExtractedValue['method'] = 'rule'): ExtractedValue {
  return { field, value, sourceQuote: '', sourceOffset: 7, confidence: 1, method }
}

const values = [
  {
    why: 'wrong check character',
    value: makeValue('idCard', '110105194912310021'),
    severity: 'error',
    says: '校验位不对',
  },
  { why: 'wrong credit code', value: makeValue('uscc', '91350100M000100Y44'), severity: 'error', says: '营业执照' },
  {
    why: 'no such day',
    value: makeValue('date', '2024-02-30'),
    severity: 'error',
    says: '2024-02-30 不是一个存在的日期',
  },
  { why: 'wrong mobile number', value: makeValue('phone', '12800138000'), severity: 'warning', says: '号段' },
  {
    why: 'a checkable value of a model is reported once',
    value: makeValue('idCard', '110105194912310021', 'llm'),
    severity: 'error',
    says: '「idCard」是可校验字段，这次却是模型给的值（110105194912310021）',
  },
  {
    why: 'a stranger to the case',
    value: makeValue('name', '王五'),
    severity: 'warning',
    says: '「王五」不在这个案件夹',
  },
]
for (const { why, value, severity, says } of values) {
  test(`the gate reports: ${why}`, () => {
    const issues = validateExtraction([value], { roster: ['北京青禾科技有限公司'] })
    expect(issues).toEqual([{ field: value.field, severity, sourceOffset: 7, message: expect.stringContaining(says) }])
  })
}

test('sound values pass, a short form of a party and a narrative of a model among them', () => {
  const sound = [
    makeValue('idCard', '11010519491231002X'),
    makeValue('name', '青禾科技'),
    makeValue('name', '原告北京青禾科技有限公司'),
    makeValue('dispute', '货款', 'llm'),
  ]
  expect(validateExtraction(sound, { roster: ['北京青禾科技有限公司'] })).toEqual([])
  expect(validateExtraction([makeValue('name', '王五')])).toEqual([])
  expect(() => assertEnvelopeDiscipline(sound)).not.toThrow()
  const violations = [makeValue('phone', '13800138000', 'llm'), makeValue('name', '王五', 'llm')]
  expect(() => assertEnvelopeDiscipline(violations)).toThrow('确定性字段不许由模型产出：phone=13800138000、name=王五')
})

const sums = [
  {
    why: 'ten thousand against a hundred thousand',
    text: '共壹万元整（小写：¥100,000.00元）',
    says: ['是 10000，小写是 100000。'],
  },
  { why: 'the same sum', text: '壹万贰仟元伍角（￥12,000.50）、贰拾万元（20万元）', says: [] },
  { why: 'another sentence', text: '壹万元整。另付100000元；贰万元\n5元', says: [] },
  { why: 'a third decimal', text: '壹拾元零伍分，10.059元', says: [] },
  { why: 'a single character before 元', text: '伍元，共6元', says: [] },
  { why: 'two 亿', text: '壹万亿零壹亿元整，1元', says: ['「壹万亿零壹亿元整」读不出数'] },
]
for (const { why, text, says } of sums) {
  test(`sums in words and figures: ${why}`, () => {
    const issues = checkAmountConsistency(text)
    expect(issues.map(({ message }) => message)).toEqual(says.map((words) => expect.stringContaining(words)))
    expect(validateExtraction([], { sourceText: text })).toEqual(issues)
  })
}
