// The lists are changed from two places at once, and no word is said to be on them that takes no part.

import { expect, test } from 'vitest'
import { getPreferences, maskForceTerms, maskRedactTerms, setPreferences } from '../base/preferences'
import { addMaskTerm, removeMaskTerm } from './maskTermLists'

test('a word joins what the file holds, and comes only once', () => {
  addMaskTerm('maskForceTerms', '星海项目')
  expect(addMaskTerm('maskForceTerms', ' 青屿建材 ').maskForceTerms).toEqual(['星海项目', '青屿建材'])
  expect(addMaskTerm('maskForceTerms', '星海项目').maskForceTerms).toEqual(['星海项目', '青屿建材'])
  expect(removeMaskTerm('maskForceTerms', '星海项目').maskForceTerms).toEqual(['青屿建材'])
  expect(maskRedactTerms()).toEqual([])
})

test('several words typed at once are several, also where an older list has them as one', () => {
  setPreferences({ maskRedactTerms: ['底价1280万；Smith, Jones Ltd'] })
  const words = ['底价1280万', 'Smith, Jones Ltd', '北极星', 'A-7']
  expect(addMaskTerm('maskRedactTerms', '北极星、A-7，底价1280万').maskRedactTerms).toEqual(words)
  expect(() => addMaskTerm('maskRedactTerms', '启明星、甲')).toThrow('词条至少两个字')
  expect(maskRedactTerms()).toEqual(words)
  setPreferences({ maskRedactTerms: [] })
})

test('a word that would not take part is refused, with the reason', () => {
  expect(() => addMaskTerm('maskForceTerms', ' 甲 ')).toThrow('词条至少两个字')
  expect(() => addMaskTerm('maskForceTerms', '甲'.repeat(41))).toThrow('词条最多 40 个字')
  setPreferences({ maskForceTerms: Array.from({ length: 100 }, (_, index) => `代号${index}`) })
  expect(() => addMaskTerm('maskForceTerms', '星海项目')).toThrow('已有 100 条，「星海项目」没有加入')
  expect(maskForceTerms()).toHaveLength(100)
  expect(addMaskTerm('maskRedactTerms', '甲'.repeat(40)).maskRedactTerms).toEqual(['甲'.repeat(40)])
  expect(getPreferences().maskForceTerms).toHaveLength(100)
})
