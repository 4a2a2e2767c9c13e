/*
 * Checks when an error's own text reaches the user and when the fallback sentence takes its place,
 * by a table of messages and two errors built by hand. Each row goes through both toUserMessage
 * and asUserError, which must agree.
 */
import { expect, test } from 'vitest'
import { asUserError, toUserMessage } from './userMessages'

const cases = [
  { why: 'the program wrote it', message: '本地数据库初始化失败', isShown: true },
  { why: 'one Chinese character is enough', message: 'ENOENT: 案 missing', isShown: true },
  { why: 'a library wrote it', message: 'Unsupported image type', isShown: false },
  { why: 'full-width marks are no Chinese characters', message: 'Error：bad。', isShown: false },
]

for (const { why, message, isShown } of cases) {
  test(`"${message}" is ${isShown ? 'shown' : 'replaced'}: ${why}`, () => {
    const expected = isShown ? message : '没能读出文字'
    expect(toUserMessage(new Error(message), '没能读出文字')).toBe(expected)
    expect(asUserError(new Error(message), '没能读出文字').message).toBe(expected)
  })
}

// Both messages hold Chinese characters, so the character test alone would show them. The first is
// refused for its code, the second as a SyntaxError.
test('a Chinese file name or text in a foreign error makes no message for the user', () => {
  const noSpace = Object.assign(new Error("ENOSPC: no space left, write '/案件/合同.docx'"), { code: 'ENOSPC' })
  const noJson = new SyntaxError('Unexpected token 合, "合同" is not valid JSON')
  expect([noSpace, noJson].map((error) => toUserMessage(error, '没有保存成功'))).toEqual([
    '没有保存成功',
    '没有保存成功',
  ])
})
