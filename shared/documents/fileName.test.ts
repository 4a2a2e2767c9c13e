import { expect, test } from 'vitest'
import { sanitizeFileName } from './fileName'

test('a title becomes a name that every file system takes', () => {
  const titles = ['合同/审查:报告', ' 甲\n\u3000乙 ', '?*', ' ']
  expect(titles.map(sanitizeFileName)).toEqual(['合同 审查 报告', '甲 乙', '未命名', '未命名'])
})
