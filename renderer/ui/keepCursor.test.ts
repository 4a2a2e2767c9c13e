import { expect, test } from 'vitest'
import { keepCursor } from './keepCursor'

test.each([
  { why: 'words before it', to: '原告张三|诉称', from: '张三|诉称' },
  { why: 'words behind it', to: '张三|诉称，李四', from: '张三|诉称' },
  { why: 'words on both sides', to: '原告张三诉称|，李四', from: '张三诉称|' },
])('another window’s text leaves the cursor where it is: $why', ({ from, to }) => {
  const [text, next] = [from, to].map((marked) => marked.replace('|', '')) as [string, string]
  const field = document.createElement('textarea')
  document.body.replaceChildren(field)
  field.value = text
  field.focus()
  field.setSelectionRange(from.indexOf('|'), from.indexOf('|'))
  keepCursor('another field', next)
  expect(field.value).toBe(text)
  keepCursor(text, next)
  expect([field.value, field.selectionStart, field.selectionEnd]).toEqual([next, to.indexOf('|'), to.indexOf('|')])
})
