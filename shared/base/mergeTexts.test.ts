/*
 * Checks three-way merging: a table of short edits to one shared base sentence, where null stands
 * for a conflict, then one long text edited in three places.
 */
import { expect, test } from 'vitest'
import { mergeTexts } from './mergeTexts'

/**
 * In 'two other sums', 五万 is one sign, so 六万 and 五万三千 both replace characters 4 to 5 and clash.
 * Typed side by side, 3 and 5 would read as 35, hence null.
 */
const cases = [
  { why: 'two ends', one: '被告欠款五万元。甲', other: '被告欠款五万元。乙', merged: '被告欠款五万元。甲乙' },
  { why: 'two places', one: '原告称被告欠款五万元。', other: '被告欠款六万元。', merged: '原告称被告欠款六万元。' },
  { why: 'a change that only one has made', one: '被告欠款五万元。', other: '被告付清。', merged: '被告付清。' },
  { why: 'the same change', one: '被告欠款六万元。', other: '被告欠款六万元。', merged: '被告欠款六万元。' },
  {
    why: 'the same addition beside another',
    one: '甲被告欠款五万元。乙',
    other: '甲被告欠款五万元。',
    merged: '甲被告欠款五万元。乙',
  },
  { why: 'two versions of one sentence', one: '被告借款六万元。', other: '被告欠付货款五千元。', merged: null },
  { why: 'two other sums', one: '被告欠款六万元。', other: '被告欠款五万三千元。', merged: null },
  { why: 'figures side by side', one: '被告欠款五万元。3', other: '被告欠款五万元。5', merged: null },
  { why: 'words in what the other has deleted', one: '', other: '被告一直欠款五万元。', merged: null },
]
test.each(cases)('$why', ({ one, other, merged }) => {
  expect(mergeTexts('被告欠款五万元。', one, other)).toBe(merged)
})

test('in a long text one may change both ends and the other the middle', () => {
  const write = (start: string, middle: string, end: string) => {
    const goods = Array.from({ length: 300 }, (_, index) => `第${index}批货物已经送达。`)
    return start + goods.with(150, middle).join('') + end
  }
  // Sorted by start, the middle change falls between the two at the ends, and none overlap.
  const [base, one, other] = [
    write('甲', '已验收。', '乙'),
    write('原告', '已验收。', '被告'),
    write('甲', '没有验收。', '乙'),
  ]
  expect(mergeTexts(base, one, other)).toBe(write('原告', '没有验收。', '被告'))
})
