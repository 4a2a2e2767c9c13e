// What a model has filled in wrongly from texts that hold every one of its values.

import { expect, test } from 'vitest'
import type { FormSchema } from '../../shared/forms/formTypes'
import { KnownTexts } from '../ai/knownTexts'
import { getFormSchema } from './formCatalogue'
import { findOtherReadings } from './otherReadings'

/**
 * Both telephones and both sums stand in these papers, so merely finding a value in the text
 * proves nothing; it has to belong to the right person or field.
 */
const papers = [
  `授权委托书
委托人：张三，男，汉族，联系电话13800138000
受委托人：王律，海堤律师事务所律师，电话13700137000`,
  `原告：张三，男，住上海市徐汇区宛平路5号。
被告：青屿建材有限公司，统一社会信用代码91330621MA288F4N6Y，住所地杭州市滨江区江南大道8号。
买卖合同总价款800000元，被告尚欠货款120000元。`,
]
const schema = getFormSchema('民事起诉状（买卖合同纠纷）') as FormSchema
/**
 * Each case starts from these and overrides some. The address lacks 上海市 on purpose of the first
 * case: an address may be a part of what was read.
 */
const right = {
  '原告·姓名（名称）': '张三',
  '被告·姓名（名称）': '青屿建材有限公司',
  原告·联系电话: '13800138000',
  原告·住所地: '徐汇区宛平路5号',
  货款·欠付货款金额: '120000',
}

// Doubts come in the order of the schema's slots. The papers tell no telephone of the defendant,
// so that case is decided by whose name stands before the number.
test.each<[why: string, values: Record<string, string>, doubts: string[]]>([
  ['all is right', {}, []],
  ['the lawyer’s telephone', { 原告·联系电话: '13700137000' }, ['原告·联系电话 原文是「13800138000」']],
  [
    'the lawyer’s telephone for the other side',
    { 被告·联系电话: '13700137000' },
    ['被告·联系电话 原文写在「王律」之后'],
  ],
  ['the whole price', { 货款·欠付货款金额: '800000' }, ['货款·欠付货款金额 原文是「120000元」']],
  [
    'the parties exchanged',
    { '原告·姓名（名称）': '青屿建材有限公司', '被告·姓名（名称）': '张三' },
    ['原告·姓名（名称） 原文是「张三」', '被告·姓名（名称） 原文是「青屿建材有限公司」'],
  ],
])('%s', (_why, values, doubts) => {
  // A label the schema lacks would become its own key, which findOtherReadings never looks up.
  const keyOf = new Map(schema.slots.map(({ key, label }) => [label, key]))
  const filled = Object.entries({ ...right, ...values }).map(([label, value]) => [keyOf.get(label) ?? label, value])
  const known = new KnownTexts(...papers)
  const texts = { given: papers, findOwners: (value: string, names: string[]) => known.findLastBefore(value, names) }
  const found = findOtherReadings(schema, Object.fromEntries(filled), {}, texts)
  expect(found.map(({ slot, doubt }) => `${slot.label} ${doubt}`)).toEqual(doubts)
})
