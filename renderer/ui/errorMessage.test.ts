import { expect, test } from 'vitest'
import { errorMessage } from './errorMessage'

test.each([
  { why: 'a failed request', message: "Error invoking remote method 'x': Error: 名称不能为空", shown: '名称不能为空' },
  { why: 'all that follows the first prefix', message: 'x: Error: 甲\nError: 乙', shown: '甲\nError: 乙' },
  { why: 'a plain message', message: '磁盘已满', shown: '磁盘已满' },
  { why: 'a prefix without words', message: 'Error:  ', shown: '请再试一次' },
  { why: 'a full disk', message: 'x: SqliteError: database or disk is full', shown: '请再试一次' },
  { why: 'no message', message: '', shown: '请再试一次' },
])('shows the user $why', ({ message, shown }) => {
  expect(errorMessage(new Error(message), '请再试一次')).toBe(shown)
})

test('a thrown text is no message', () => expect(errorMessage('内部', '请再试一次')).toBe('请再试一次'))
