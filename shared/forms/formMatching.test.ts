import { expect, test } from 'vitest'
import { type ExtractedValue, extractByRules } from '../documents/extraction'
import { llmLeakIntoDeterministicSlots, mapExtractionToSlots } from './formMatching'
import type { FormSchema, FormSlot } from './formTypes'

const slot = (label: string, fields: Partial<FormSlot>): FormSlot => ({
  key: label,
  label,
  type: 'text',
  required: false,
  blockIndex: 0,
  ...fields,
})
const makeForm = (...slots: FormSlot[]) => ({ slots }) as FormSchema
const numberOf = (party: string) => slot(`${party}·身份证号`, { type: 'idCard', carryFrom: '身份证号' })

const FIRST = '11010519491231002X'
const SECOND = '110105198705063212'
const numbers = extractByRules(`${FIRST}，${SECOND}，${FIRST}`)

test('numbers go to the parties in the order of the text, and what a case has confirmed comes before them', () => {
  const form = makeForm(numberOf('原告'), numberOf('委托诉讼代理人'), numberOf('被告'))
  const found = mapExtractionToSlots(form, numbers)
  expect(found.values).toEqual({ 原告·身份证号: FIRST, 被告·身份证号: SECOND })
  expect(found.unmatched).toEqual(numbers.slice(2))
  expect(mapExtractionToSlots(form, numbers, { 身份证号: SECOND }).unmatched).toEqual(numbers)
})

test.each<[text: string, values: Record<string, string>]>([
  ['被告尚欠货款1,000元，已付200元。', { 欠付货款金额: '1,000元', 已付货款: '200元' }],
  ['请求判令被告支付货款1000元和违约金50元。', { 欠付货款金额: '1000元', 违约金数额: '50元' }],
  // Neither claimed nor owed, nor said to be paid.
  ['合同约定货款1000元。', {}],
  // Told twice it is still one sum.
  ['请求判令被告支付货款1000元。货款1000元早已到期。', { 欠付货款金额: '1000元' }],
  ['律师费8000元。', {}],
])('a sum stands where the words beside it say: %s', (text, values) => {
  const form = makeForm(...['欠付货款金额', '已付货款', '违约金数额'].map((label) => slot(label, { type: 'amount' })))
  expect(mapExtractionToSlots(form, extractByRules(text)).values).toEqual(values)
})

test('a model’s number is named when the form takes numbers only from rules', () => {
  const [rule] = numbers
  const guess = { ...rule, method: 'llm' } as ExtractedValue
  const name = { ...guess, field: 'name' }
  expect(llmLeakIntoDeterministicSlots(makeForm(numberOf('原告')), [...numbers, guess, name])).toEqual([guess])
  expect(llmLeakIntoDeterministicSlots(makeForm(slot('原告·姓名', {})), [guess])).toEqual([])
})
