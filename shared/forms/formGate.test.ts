// A form that a court sends back, or one with a wrong sum, is what these checks are there to stop.

import { describe, expect, test } from 'vitest'
import { filledRatio, missingSlots, previewFormText, renderSlotValue } from './formFill'
import { canExport, validateFormValues } from './formGate'
import type { FormSchema, FormSlot, FormValue } from './formTypes'

const slot = (fields: Partial<FormSlot>): FormSlot => ({
  key: 'a',
  label: '原告·项目',
  type: 'text',
  required: false,
  blockIndex: 0,
  ...fields,
})
const schema = (slots: FormSlot[], text = ''): FormSchema => ({
  schemaVersion: 1,
  id: '',
  name: '',
  category: '',
  sourceUrl: '',
  sourceFile: '',
  sourceHash: '',
  slots,
  blocks: [{ index: 0, text, slots: [] }],
})
const check = (fields: Partial<FormSlot>, value: FormValue) => validateFormValues(schema([slot(fields)]), { a: value })

const sex: Partial<FormSlot> = { type: 'enum', options: ['男', '女'] }
test.each<[why: string, fields: Partial<FormSlot>, value: FormValue, severity: string | undefined]>([
  ['blanks fill no required slot', { required: true }, ' \n', 'error'],
  ['an empty slot is no wrong date', { type: 'date' }, ' ', undefined],
  ['one digit too few', { type: 'phone' }, '1380013800', 'warning'],
  ['a company’s number', { type: 'phone' }, '0571-88006699', undefined],
  [
    'several numbers, in groups and with a remark',
    { type: 'phone' },
    '138 0013 8000（微信同号）、010-88006699',
    undefined,
  ],
  ['the second of two lacks a digit', { type: 'phone' }, '13800138000、1390013900', 'warning'],
  ['a line for all of the country', { type: 'phone' }, '400-800-1234', undefined],
  ['a wrong check character', { type: 'idCard' }, '110105194912310021', 'error'],
  ['a lower-case X is one', { type: 'idCard' }, '11010519491231002x', undefined],
  ['so is one in groups', { type: 'idCard' }, '110105 19491231 002X', undefined],
  ['a leap day', { type: 'date' }, '2024-02-29', undefined],
  ['no leap year', { type: 'date' }, '2023-02-29', 'error'],
  ['a year typed with two digits', { type: 'date' }, '0024-03-05', 'error'],
  ['ASCII brackets', { type: 'caseNumber' }, '(2024)京0105民初1234号', undefined],
  ['of an arbitral award', { type: 'caseNumber' }, '浙杭劳人仲案〔2026〕12号', undefined],
  ['no brackets', { type: 'caseNumber' }, '2024京0105民初1234号', 'warning'],
  ['blanks around an option', sex, '男 ', undefined],
  ['no option', sex, '未知', 'error'],
  ['a choice that has lost its options takes anything', { type: 'enum' }, '未知', undefined],
  ['a table where a line belongs', {}, [['甲']], 'error'],
  ['a line where a table belongs', { type: 'table' }, '甲', 'error'],
])('%s', (_why, fields, value, severity) => {
  expect(check(fields, value).map((issue) => issue.severity)).toEqual(severity ? [severity] : [])
})

test('an identity number ends in a large X', () => {
  expect(renderSlotValue(slot({ type: 'idCard' }), '110105 19491231 002x')).toBe('11010519491231002X')
})

describe('a sum is written in figures and words, or not at all', () => {
  test.each([
    ['12,000.5', '12,000.50元（壹万贰仟元伍角）'],
    ['人民币 800 元', '800.00元（捌佰元整）'],
    ['¥1,234,567元整', '1,234,567.00元（壹佰贰拾叁万肆仟伍佰陆拾柒元整）'],
    ['0', '0.00元（零元整）'],
    ['５，０００．５', '5,000.50元（伍仟元伍角）'],
  ])('%s', (value, written) => {
    expect(check({ type: 'amount' }, value)).toEqual([])
    expect(renderSlotValue(slot({ type: 'amount' }), value)).toBe(written)
  })

  test.each(['12万', '一万元', '1,2345', '50000美元', '-500', '按年利率3.45%计算', '1.005', '99999999999999999'])(
    '%s is refused and stays as it was typed',
    (value) => {
      expect(check({ type: 'amount' }, value)).toMatchObject([{ severity: 'error' }])
      expect(renderSlotValue(slot({ type: 'amount' }), value)).toBe(value)
    },
  )
})

test('a passport number has no check character, whether its kind is typed or chosen', () => {
  const number = slot({ key: 'number', label: '原告·证件号码', type: 'idCard' })
  const typed = schema([slot({ key: 'kind', label: '原告·证件类型' }), number])
  const chosen = schema([
    slot({ key: 'kind', label: '原告·选择', type: 'enum', options: ['居民身份证', '护照'] }),
    number,
  ])
  const errors = (form: FormSchema, kind: string) => validateFormValues(form, { kind, number: 'E12345678' }).length
  expect([errors(typed, '护照'), errors(typed, ''), errors(typed, '身份证')]).toEqual([0, 1, 1])
  expect([errors(chosen, '护照'), errors(chosen, '居民身份证')]).toEqual([0, 1])
  // Most forms ask for the number of the identity card alone.
  const numbers = ['E12345678', '港澳居民来往内地通行证 H12345678', '11010519491231002Y']
  expect(numbers.map((value) => validateFormValues(schema([number]), { number: value }).length)).toEqual([0, 0, 1])
})

test('a name from another case is questioned, a short form and a phone number are not', () => {
  const slots = [
    slot({ key: 'name', label: '甲方·姓名', carryFrom: '当事人' }),
    slot({ key: 'phone', label: '原告·联系电话' }),
  ]
  const question = (name: string) =>
    validateFormValues(schema(slots), { name, phone: '13800138000' }, { roster: ['青屿建材有限公司', '李四'] })
  expect(question('青屿建材')).toEqual([])
  const issues = question('王五')
  expect(issues).toMatchObject([{ slotKey: 'name', severity: 'warning' }])
  expect(canExport(issues)).toBe(true)
})

test('a marker without a slot is an error of the template', () => {
  const issues = validateFormValues(schema([slot({})], '原告：{{plaintiff_0}}{{a.b}}'), {})
  expect(issues).toMatchObject([{ slotKey: 'plaintiff_0', message: expect.stringContaining('第 1 段') }])
  expect(canExport(issues)).toBe(false)
})

test('the preview shows values as they will be written, and what is missing begins with what is required', () => {
  const slots = [slot({ key: 'day', type: 'date' }), slot({ key: 'rows', type: 'table' }), slot({ required: true })]
  const form = schema(slots, '日期：{{day}}{{rows}}')
  expect(previewFormText(form, { day: '2024-03-05', rows: [['甲']] })).toBe('日期：2024年3月5日')
  expect(filledRatio(form, { day: ' ', rows: [['甲']] })).toEqual({ filled: 1, total: 3 })
  expect(missingSlots(form, {}).map(({ key }) => key)).toEqual(['a', 'day', 'rows'])
})
