import { expect, test } from 'vitest'
import { noteFirstLine, notePreviewText } from './noteText'

test('a note in one line: marks go, sums and images stay', () => {
  const note = '\n![收据](kestrane-att://a =480x)\n> **违约金** 3.5万元\n12. <c red>第三期</c>\n\n- 2024年\n-5万元'
  expect(notePreviewText(note)).toBe('[图片] 违约金 3.5万元 第三期 2024年 -5万元')
  expect([note, '2024年<u>度</u>', ' \n'].map(noteFirstLine)).toEqual(['[图片]', '2024年度', ''])
})
