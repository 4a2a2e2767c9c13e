import { expect, test } from 'vitest'
import { corpusGapFor, corpusGapText, isGapClosed } from './corpusGaps'

test('a law with a gap carries a notice until the library has moved on', () => {
  const gap = corpusGapFor('xzfg-d34e23ff9d')
  if (!gap) throw new Error('The gap is missing')
  expect(corpusGapText(gap)).toBe(
    '这部条例已废止；取代它的《市场监督管理所条例》（2026-11-01 施行）还没收进法律库（截至 2026-11-19 的比对）。' +
      '新规的正文两边来源都暂时取不到，法律库里现在找不到现行规定，引用前请对照官方版本。',
  )
  const law = { id: gap.lawId, title: gap.title, status: 'repealed', promulgationDate: '1991-04-22' }
  expect(isGapClosed(gap, [])).toBe(false)
  expect(isGapClosed(gap, [law])).toBe(false)
  expect(isGapClosed(gap, [law, { ...law, id: 'own', title: '市场监督管理所条例' }])).toBe(true)
  expect(isGapClosed(gap, [law, { ...law, id: 'own', title: '市场监督管理所条例（2026年公布）' }])).toBe(true)
  expect(isGapClosed(gap, [{ ...law, status: 'effective' }])).toBe(true)
  expect(isGapClosed({ ...gap, libraryPromulgation: '1991-04-22' }, [law])).toBe(false)
  expect(isGapClosed({ ...gap, libraryPromulgation: '1990-01-01' }, [law])).toBe(true)
})
