import { expect, test } from 'vitest'
import type { FormSlot } from './formTypes'
import { EMPTY_LAWYER_PROFILE } from './lawyerProfile'
import { applyLawyerProfile, captureLawyerProfile, matchLawyerSlot } from './lawyerSlots'

test.each([
  ['委托诉讼代理人·姓名', 'name', 'auto'],
  ['委托诉讼代理人 · 联系 电话：', 'phone', 'auto'],
  ['辩护人·联系方式', 'phone', 'auto'],
  ['申请执行人·银行账号', 'payeeAccount', 'suggest'],
])('%s is the lawyer’s', (label, field, mode) => {
  expect(matchLawyerSlot(label)).toEqual({ field, mode })
})

test.each([
  '委托诉讼代理人（其他）·姓名',
  '委托代理人（实习律师、公司员工及其他）·姓名',
  '原告（自然人）·联系电话',
  '姓名',
])('%s is not the lawyer’s', (label) => expect(matchLawyerSlot(label)).toBeNull())

const slots = ['委托诉讼代理人·姓名', '委托诉讼代理人·单位', '委托诉讼代理人（二）·姓名', '收款账户·开户名'].map(
  (label, index): FormSlot => ({ key: `s${index}`, label, type: 'text', required: false, blockIndex: 0 }),
)

test('the profile fills what is empty and asks before it gives an account', () => {
  const profile = { ...EMPTY_LAWYER_PROFILE, name: '王律', firm: '海堤律所', payeeName: '海堤律所' }
  expect(applyLawyerProfile(slots, { s0: '李四', s1: '' }, profile)).toEqual({
    values: { s0: '李四', s1: '海堤律所', s2: '王律' },
    labels: ['委托诉讼代理人·单位', '委托诉讼代理人（二）·姓名'],
  })
})

test.each([
  ['the first of two agents', { s0: ' 张三 ', s2: '李四', s3: '张三' }, { name: '张三' }],
  ['no word for a missing agent', { s0: '无', s1: '——' }, {}],
  ['no passage', { s0: '张'.repeat(21) }, {}],
])('a form teaches %s', (_what, values, found) => {
  expect(captureLawyerProfile(slots, values, EMPTY_LAWYER_PROFILE)).toEqual(found)
  expect(captureLawyerProfile(slots, values, { ...EMPTY_LAWYER_PROFILE, name: '王律' })).toEqual({})
})

test('a colleague’s telephone and firm are never the lawyer’s', () => {
  const profile = { ...EMPTY_LAWYER_PROFILE, name: '王律' }
  expect(captureLawyerProfile(slots, { s0: '李律', s1: '青屿律所' }, profile)).toEqual({})
  expect(captureLawyerProfile(slots, { s0: '王律', s1: '海堤律所', s2: '李律' }, profile)).toEqual({ firm: '海堤律所' })
})
