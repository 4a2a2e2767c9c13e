// What a clause reads like with a suggestion in it. Models seldom quote just the words that their wording is to replace.

import { expect, test } from 'vitest'
import { placeFindings, splitAtFindings } from './placeFindings'
import { makeFinding } from './testReviews'

const DEPOSIT = '2.1 押金一万元，期满后由甲方酌情退还。不得抵扣租金。'
const TEXT = `第二条 押金\n${DEPOSIT}\n2.2 提前退租的，押金不退\n10.5元/天`

const cases: [why: string, originalText: string, suggestedText: string, from: string, to: string][] = [
  ['the sentence around a word', '酌情', '押金一万元，期满后由甲方七日内退还。', '酌情', '七日内'],
  ['the title and number before the words', '押金不退', '2.2 提前退租的，押金退还一半', '不退', '退还一半'],
  ['the title in one line with its clause', DEPOSIT, '第二条 押金：2.1 不收押金。', DEPOSIT, '2.1 不收押金。'],
  ['a sign at the end that stands there already', '期满后由甲方酌情退还', '期满后七日内退还。', '由甲方酌情', '七日内'],
  ['no sign at the end of a sentence', '期满后由甲方酌情退还。', '期满后七日内退还', '由甲方酌情', '七日内'],
  ['no number', '2.2 提前退租的，押金不退', '提前退租的，押金退还一半', '不退', '退还一半'],
  ['no title', `第二条 押金\n${DEPOSIT}`, '不收押金。', DEPOSIT, '2.1 不收押金。'],
  [
    'a longer title',
    `第二条 押金\n${DEPOSIT}`,
    '第二条 押金与保证金\n不收押金。',
    `第二条 押金\n${DEPOSIT}`,
    '第二条 押金与保证金\n2.1 不收押金。',
  ],
  ['a longer title that is not quoted', DEPOSIT, '第二条 押金与保证金\n不收押金。', DEPOSIT, '2.1 不收押金。'],
  ['another title', '第二条 押金', '第二条 保证金', '第二条 押金', '第二条 保证金'],
  ['nothing but what stands before the words', '，押金不退', '提前退租的', '，押金不退', ''],
  ['another price', '10.5元/天', '每天9元', '10.5元/天', '每天9元'],
  ['that a price is to go', '10.5元/天', '删除', '10.5元/天', '（删除）'],
  ['that a numbered item is to go', '2.2 提前退租的，押金不退', '删除', '提前退租的，押金不退', '（删除）'],
]

test.each(cases)('a suggestion that holds %s', (_why, originalText, suggestedText, from, to) => {
  const clause = { index: 1, heading: '第二条 押金', text: TEXT }
  const pieces = splitAtFindings(clause, placeFindings(clause, [makeFinding({ originalText, suggestedText })]))
  const changed = pieces.map((piece) => (typeof piece === 'string' ? piece : piece.wording)).join('')
  expect(changed).toBe(TEXT.replace(from, to))
})
