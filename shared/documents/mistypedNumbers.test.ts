import { expect, test } from 'vitest'
import { findMistypedNumbers } from './mistypedNumbers'

test.each([
  ['原告：张三\n身份证号：110105194912310021', ['身份证号 110105194912310021 2'], 'a wrong check digit'],
  ['张三，110105194912310021，住上海', ['身份证号 110105194912310021 1'], 'one without a label'],
  ['身份证号：11010519491231002', ['身份证号 11010519491231002 1'], 'a digit is missing'],
  ['统一社会信用代码：91350100M000100Y44', ['统一社会信用代码 91350100M000100Y44 1'], 'a firm'],
  ['身份证号：11010519491231002X，统一社会信用代码：91350100M000100Y43', [], 'both are right'],
  ['身份证号：110105491231002，账号：622202100011223344', [], 'an old card and an account'],
])('%s', (text, expected, _why) => {
  expect(findMistypedNumbers(text).map(({ label, written, paragraph }) => `${label} ${written} ${paragraph}`)).toEqual(
    expected,
  )
})
