/*
 * Merges two edited versions of one base note and compares the result as Markdown. Each case is
 * written as Markdown, turned into documents for mergeNoteDocs, and turned back for the
 * comparison. A null in a case means that the merge must refuse.
 */
import { expect, test } from 'vitest'
import { mergeNoteDocs } from './mergeNoteDocs'
import { markdownToNoteDoc } from './noteDocument'
import { noteDocToMarkdown } from './noteMarkdown'

const base = '被告欠款五万元。\n- 借条\n![](kestrane-att://a1)'
/**
 * Additions at the same place are joined, those of the first version in front: 甲 and 乙 give 甲乙.
 * Figures are the exception, since 3 and 5 would become 35, a number that neither version holds.
 */
const cases = [
  {
    why: 'the same paragraph',
    one: base.replace('。', '。甲'),
    other: base.replace('。', '。乙'),
    merged: base.replace('。', '。甲乙'),
  },
  {
    why: 'formats and words',
    one: base.replace('欠款', '**欠款**'),
    other: `${base}\n证人王某`,
    merged: `${base.replace('欠款', '**欠款**')}\n证人王某`,
  },
  {
    why: 'a new line and a new item',
    one: base.replace('。', '。\n至今未还。'),
    other: base.replace('条', '条\n- 收条'),
    merged: '被告欠款五万元。\n至今未还。\n- 借条\n- 收条\n![](kestrane-att://a1)',
  },
  {
    why: 'a deleted picture',
    one: base.split('\n![')[0] ?? '',
    other: `律师：${base}`,
    merged: '律师：被告欠款五万元。\n- 借条',
  },
  { why: 'two other sums', one: base.replace('五万', '六万'), other: base.replace('五万', '五万三千'), merged: null },
  { why: 'figures side by side', one: base.replace('。', '。3'), other: base.replace('。', '。5'), merged: null },
  { why: 'the same words, rewritten twice', one: '被告借了钱', other: '原告要求付清货款', merged: null },
]
test.each(cases)('$why', ({ one, other, merged }) => {
  const [from, first, second] = [base, one, other].map(markdownToNoteDoc)
  const doc = from && first && second && mergeNoteDocs(from, first, second)
  expect(doc && noteDocToMarkdown(doc)).toBe(merged)
})
