/*
 * Follows a rewrite from request to placement: the prompt is built, the model's reply is cleaned
 * and parted from its hints, and the passage goes back into the section's Markdown. The placement
 * tests start from text as the page shows it and compare the resulting source, so they cover both
 * finding the passage and repairing marks, numbers and punctuation around it. Tables of cases
 * supply the inputs, and `source` is shared by the comparison test and the selection cases.
 */
import { expect, test } from 'vitest'
import { comparableText, placeRewrite, placeShownRewrite } from './draftRewrite'
import {
  buildRewriteMessages,
  cleanRewriteOutput,
  isRewritableSelection,
  type RewriteRequest,
  splitRewriteHints,
} from './rewritePrompts'

test('the order to rewrite stands last', () => {
  const request: RewriteRequest = {
    docTitle: '民事起诉状',
    sectionTitle: '诉讼请求',
    sectionText: '甲'.repeat(1500),
    selection: '还款',
    action: 'custom',
    instruction: ' 写明利率 ',
  }
  const lines = String(buildRewriteMessages(request)[1]?.content).split('\n')
  expect(lines[1]).toBe(`${'甲'.repeat(1200)}…`)
  expect(lines.slice(-2)).toEqual(['修改要求：写明利率', '只输出修改后的这一段文字。'])
  const plain = String(buildRewriteMessages({ ...request, instruction: ' ' })[1]?.content)
  expect(plain).toContain('修改要求：按下述要求修改。')
  // Lengths count after trimming and in Unicode characters: 4 to 2,000 pass. By UTF-16 units,
  // three of these signs would already measure 6 and get through.
  expect([3, 4, 2000, 2001].map((length) => isRewritableSelection(` ${'𠮷'.repeat(length)} `))).toEqual([
    false,
    true,
    true,
    false,
  ])
})

/**
 * The risk here is removing too much: an introduction, a fence or an outer pair of quotation marks
 * may go, but words that belong to the document must stay.
 */
const replies = [
  { why: 'a known first line goes', raw: '好的，修改如下：\n甲', clean: '甲' },
  { why: 'with either colon', raw: '修改后:\n甲', clean: '甲' },
  { why: 'but not when nothing else is there', raw: '修改如下：', clean: '修改如下：' },
  { why: 'nor a real first sentence', raw: `好的，${'甲'.repeat(18)}\n乙`, clean: `好的，${'甲'.repeat(18)}\n乙` },
  { why: 'a code fence goes', raw: '```text\n甲\n```', clean: '甲' },
  { why: 'quotation marks around the whole go', raw: '“甲称“乙”。”', clean: '甲称“乙”。' },
  { why: 'two quotations at the ends stay', raw: '“甲”致“乙”', clean: '“甲”致“乙”' },
  { why: 'also with straight marks', raw: '"甲"致"乙"', clean: '"甲"致"乙"' },
]
for (const { why, raw, clean } of replies) {
  test(`reply: ${why}`, () => expect(cleanRewriteOutput(raw)).toBe(clean))
}

test('what the model tells the lawyer is no part of the document', () => {
  expect(splitRewriteHints('甲。\n// 提示：第五百条存疑')).toEqual({ text: '甲。', hints: ['提示：第五百条存疑'] })
})

test('of several places the nearest is taken, else the earlier', () => {
  // The passage stands at 0, 2 and 4. Hint 1 is equally far from 0 and 2, so the earlier is
  // replaced.
  const place = (hint?: number) => placeRewrite('甲乙甲乙甲', '甲', '丙', hint)
  expect(place(4)).toEqual({ nextText: '甲乙甲乙丙', mode: 'nearest' })
  expect(place(1)).toEqual({ nextText: '丙乙甲乙甲', mode: 'nearest' })
  expect(placeRewrite('甲乙', '乙', '丙')).toEqual({ nextText: '甲丙', mode: 'unique' })
  expect(placeRewrite('甲乙', '丁', '丙')).toEqual({ nextText: '丙', mode: 'whole' })
})

const source =
  '1. 判令**被告**还款 50 万元；\n2. 判令被告承担*诉讼*费。\n\n另，**违约金过高**的主张不成立，138****1234。'
test('a comparison shows no marks, but every asterisk of a masked number', () => {
  expect(comparableText(source)).toBe(
    '1. 判令被告还款 50 万元；\n2. 判令被告承担诉讼费。\n\n另，违约金过高的主张不成立，138****1234。',
  )
})

/**
 * `before` is shown text too, and its bare length is the hint. For the second of two equal
 * passages it measures 11, exactly where the second one begins once marks, numbers and spaces are
 * gone; without it the first would be replaced.
 */
const selections = [
  { why: 'a bold word within', text: '判令被告还款', before: '', next: source.replace('判令**被告**还款', '〇') },
  {
    why: 'two items, without their numbers',
    text: '还款 50 万元；\n\n判令被告承担',
    before: '判令被告',
    next: source.replace('还款 50 万元；\n2. 判令被告承担', '〇'),
  },
  {
    why: 'half of a bold word takes its marks along',
    text: '过高的主张',
    before: '判令被告还款 50 万元；判令被告承担诉讼费。另，违约金',
    next: source.replace('**违约金过高**的主张', '违约金〇'),
  },
  {
    why: 'the second of two equal passages',
    text: '判令被告',
    before: '判令被告还款 50 万元；',
    next: source.replace('2. 判令被告', '2. 〇'),
  },
  { why: 'a masked number', text: '138****1234', before: '', next: source.replace('138****1234', '〇') },
]
const claims = '1. 还款；\n2. 付息；\n3. 承担诉讼费；\n4. 承担保全费。'
/**
 * The selection covers items 1 and 2 but starts behind the first number, which stays in the
 * source. Items behind it shift by the change in count: rewritten as one, old 3 and 4 become 2 and
 * 3; as three, they become 4 and 5.
 */
const rewrites = [
  {
    why: 'without numbers, as the model saw them',
    text: '还款；\n付息；',
    reply: '偿还；\n付利息；',
    items: ['偿还；', '付利息；'],
  },
  {
    why: 'with its own numbers',
    text: '还款；\n付息；',
    reply: '1. 偿还；\n2. 付利息；',
    items: ['偿还；', '付利息；'],
  },
  { why: 'as one', text: '还款；\n付息；', reply: '还本付息；', items: ['还本付息；'] },
  {
    why: 'as more',
    text: '还款；\n付息；',
    reply: '还款；\n\n付息；\n\n付违约金；',
    items: ['还款；', '付息；', '付违约金；'],
  },
]
test.each(rewrites)('rewritten claims are numbered, and so are those behind them: $why', ({ text, reply, items }) => {
  const { nextText } = placeShownRewrite(claims, { text, before: '' }, reply)
  const expected = [...items, '承担诉讼费；', '承担保全费。'].map((item, index) => `${index + 1}. ${item}`)
  // Splitting on runs of line breaks ignores the blank lines that a reply may put between its
  // items.
  expect(nextText.split(/\n+/)).toEqual(expected)
})

test('a selection goes over the tag for a line break', () => {
  expect(placeShownRewrite('甲方交货<br>乙方付款', { text: '货 乙方', before: '甲方交' }, '〇').nextText).toBe(
    '甲方交〇付款',
  )
})
test('a sentence that keeps its own full stop gets no second one', () => {
  // If the stop lies outside the selection, the reply's own is dropped; if it was selected,
  // nothing follows and the reply keeps it.
  const place = (text: string) =>
    placeShownRewrite('甲方交货。乙方付款。', { text, before: '' }, '乙方已付款。').nextText
  expect(place('乙方付款')).toBe('甲方交货。乙方已付款。')
  expect(place('乙方付款。')).toBe('甲方交货。乙方已付款。')
})

for (const { why, text, before, next } of selections) {
  test(`a selection finds its source: ${why}`, () => {
    // The replacement sign doesn't occur in `source`, so the result shows exactly which stretch
    // was taken out.
    expect(placeShownRewrite(source, { text, before }, '〇').nextText).toBe(next)
  })
}
