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
  [
    'a longer title that is not quoted',
    DEPOSIT,
    '第二条 押金与保证金\n不收押金。',
    `第二条 押金\n${DEPOSIT}`,
    '第二条 押金与保证金\n2.1 不收押金。',
  ],
  [
    'the whole clause around a word',
    '酌情',
    '第二条 押金\n2.1 押金一万元，期满后由甲方七日内退还。不得抵扣租金。\n2.2 提前退租的，押金不退',
    '酌情',
    '七日内',
  ],
  [
    'what may be a change of the next words or new, and is left to the lawyer',
    '酌情',
    '押金一万元，期满后由甲方七日内退还。可以抵扣租金。',
    '',
    '',
  ],
  [
    'another change in the next item',
    '不得抵扣租金',
    '2.1 押金一万元，期满后由甲方酌情退还。可以抵扣租金。\n2.2 提前退租的，押金退还一半',
    '不得抵扣租金。\n2.2 提前退租的，押金不退',
    '可以抵扣租金。\n2.2 提前退租的，押金退还一半',
  ],
  ['another title', '第二条 押金', '第二条 保证金', '第二条 押金', '第二条 保证金'],
  ['nothing but what stands before the words', '，押金不退', '提前退租的', '，押金不退', ''],
  ['another price', '10.5元/天', '每天9元', '10.5元/天', '每天9元'],
  ['that a sentence is to go, without its full stop', '不得抵扣租金', '删除', '不得抵扣租金。', ''],
  [
    'that the first sentence of an item is to go',
    '2.1 押金一万元，期满后由甲方酌情退还',
    '删除',
    '押金一万元，期满后由甲方酌情退还。',
    '',
  ],
  ['that a price is to go', '10.5元/天', '删除', '10.5元/天', '（删除）'],
  ['that a numbered item is to go', '2.2 提前退租的，押金不退', '删除', '提前退租的，押金不退', '（删除）'],
]

test.each(cases)('a suggestion that holds %s', (_why, originalText, suggestedText, from, to) => {
  const clause = { index: 1, heading: '第二条 押金', text: TEXT }
  const pieces = splitAtFindings(clause, placeFindings(clause, [makeFinding({ originalText, suggestedText })]))
  const changed = pieces.map((piece) => (typeof piece === 'string' ? piece : (piece.wording ?? piece.words))).join('')
  expect(changed).toBe(TEXT.replace(from, to))
})

test('a sentence that begins with the word of its title keeps it', () => {
  const originalText = '保证人承担连带责任。'
  const clause = { index: 1, heading: '第五条 保证', text: `第五条 保证\n${originalText}` }
  const [place] = placeFindings(clause, [makeFinding({ originalText, suggestedText: '保证人承担一般保证责任。' })])
  expect(place?.wording).toBe('保证人承担一般保证责任。')
})

test('a wording that repeats words of the title takes the place of the clause below it', () => {
  const originalText = '乙方迟延交货的，每日支付千分之五的违约金。'
  const suggestedText = '违约责任由双方对等承担：迟延履行的，每日支付万分之五的违约金。'
  const clause = { index: 1, heading: '第二条 违约责任', text: `第二条 违约责任\n${originalText}` }
  expect(placeFindings(clause, [makeFinding({ originalText, suggestedText })])).toMatchObject([
    { words: originalText, wording: suggestedText },
  ])
})

test.each([
  [
    'the rest of its sentence',
    '签约后10日内支付40%，验收后15日内支付60%。',
    '签约后10日内支付40%',
    '双方另行签订书面协议确定，验收后15日内支付60%。违约方还应当赔偿律师费。',
  ],
  [
    'the rest with another number',
    '签约后10日内支付40%，验收后15日内支付60%。',
    '签约后10日内支付40%',
    '双方另行签订书面协议确定，验收后20日内支付60%。违约方还应当赔偿律师费。',
  ],
  [
    'the bracket that it closes',
    '月租金为肆仟捌佰元整（小写：4800元）。',
    '4800元',
    '月租金为肆仟捌佰元整（小写：4800元并书面确认）。违约方还须赔偿律师费。',
  ],
])('a sentence with another one behind it stands once, with %s', (_what, sentence, originalText, suggestedText) => {
  const clause = { index: 1, heading: '三、价款', text: `三、价款\n${sentence}甲方逾期的，应当付息。` }
  const pieces = splitAtFindings(clause, placeFindings(clause, [makeFinding({ originalText, suggestedText })]))
  const changed = pieces.map((piece) => (typeof piece === 'string' ? piece : piece.wording)).join('')
  expect(changed).toBe(clause.text.replace(sentence, suggestedText))
})

test('of two telephones each stays where it is', () => {
  const text = '联系人：甲方许工，电话13900000000；乙方老魏，电话13800000000。'
  const suggestedText = '乙方魏强，电话13800000000，收到通知后应当回复。'
  const clause = { index: 1, heading: '', text }
  const [place] = placeFindings(clause, [makeFinding({ originalText: '乙方老魏', suggestedText })])
  expect(text.slice(0, place?.start)).toContain('13900000000')
})

test('an item that ends with a colon keeps its number', () => {
  const originalText = '3.1 下列信息不属于保密信息：'
  const clause = { index: 1, heading: '3. 例外', text: `3. 例外\n${originalText}\n(a) 已公开的信息。` }
  const [place] = placeFindings(clause, [makeFinding({ originalText, suggestedText: '下列信息除外：' })])
  expect(place?.wording).toBe('3.1 下列信息除外：')
})
