import { expect, test } from 'vitest'
import { cleanAnchorStartOffset, cleanAnchorText, cleanOptionalText } from './textInput'

test('remarks are trimmed, quoted passages put on one line, and offsets kept only when they can be one', () => {
  expect([undefined, null, ' \n', ' 备注 '].map(cleanOptionalText)).toEqual(['', '', '', '备注'])
  expect([undefined, null, ' \n', ' 违约　\n 责任 '].map(cleanAnchorText)).toEqual([null, null, null, '违约 责任'])
  const offsets = [0, 7, -1, 3.5, Number.NaN, '2', null, undefined]
  expect(offsets.map(cleanAnchorStartOffset)).toEqual([0, 7, null, null, null, null, null, null])
})
