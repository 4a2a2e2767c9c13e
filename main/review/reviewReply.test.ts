import { expect, test } from 'vitest'
import { maskTermsForNames } from '../privacy/masking'
import { listPartyForms } from './quotations'
import { normalizeFindings, parseReviewResponse } from './reviewReply'

const replies: [reply: string, findings: number | undefined][] = [
  ['```json\n{"findings":[{"title":"a"},null,"b"]}\n```', 1],
  ['审查如下：{"findings":[]}。以上。', 0],
  ['{}', undefined],
  ['{"findings":"无"}', undefined],
  ['{"findings":[{"title":"a"', undefined],
  ['没有问题', undefined],
  ['}{', undefined],
]

test.each(replies)('the reply %j holds %j findings', (reply, count) => {
  expect(parseReviewResponse(reply)?.length).toBe(count)
})

const clauses = [
  { index: 0, heading: '合同头部', text: '' },
  { index: 1, heading: '第一条', text: '' },
]

test('a finding gets its shape, whatever the model has written', () => {
  const raws = [
    { clauseIndex: 1, severity: 'critical', title: ' ', analysis: ' 说明 ', originalText: 7 },
    { clauseIndex: 99, severity: 'low', title: '甲', lawRefs: '民法典' },
    { clauseIndex: '1' },
  ]
  expect(normalizeFindings(raws, clauses)).toMatchObject([
    {
      clauseIndex: 1,
      clauseHeading: '第一条',
      severity: 'medium',
      title: '审查意见',
      analysis: '说明',
      originalText: '',
    },
    { clauseIndex: null, clauseHeading: '整体/缺失', severity: 'low', lawRefs: [] },
    { clauseIndex: null },
  ])
})

test('a quotation with a full name is found where the contract has the short one', () => {
  const text = '鼎川机电应于验收后10日内付款，鼎川机电逾期的，青禾科技可以解除合同。'
  const forms = listPartyForms(maskTermsForNames(['北京鼎川机电有限公司', '北京青禾科技有限公司']), text)
  const quote = (originalText: string) => {
    return normalizeFindings([{ clauseIndex: 0, originalText }], [{ index: 0, heading: '', text }], forms)[0]
      ?.originalText
  }
  expect(quote('北京鼎川机电有限公司逾期的，北京青禾科技有限公司可以解除合同')).toBe(
    '鼎川机电逾期的，青禾科技可以解除合同',
  )
  expect(quote('北京鼎川机电有限公司应当道歉')).toBe('')
  expect(quote('逾期的，')).toBe('逾期的，')
})

const contract = [
  { index: 0, heading: '第一条 付款', text: '第一条 付款\n买方应在验收后 30 日内付款（“账期”）。逾期每日按1%计息。' },
  { index: 1, heading: '第二条 验收', text: '第二条 验收\n买方应在到货后10日内验收。' },
  { index: 2, heading: '第三条 质保', text: '第三条 质保\n卖方应在10日内修复。' },
]
const quotations = [
  { why: 'words of another clause', clauseIndex: 2, quoted: '到货后10日内验收', place: 1, words: '到货后10日内验收' },
  {
    why: 'a clause that there isn’t',
    clauseIndex: 9,
    quoted: '卖方应在10日内修复',
    place: 2,
    words: '卖方应在10日内修复',
  },
  {
    why: 'other blanks and signs',
    clauseIndex: 1,
    quoted: '30日内付款("账期")',
    place: 0,
    words: '30 日内付款（“账期”）',
  },
  { why: 'words of two other clauses', clauseIndex: 0, quoted: '10日内', place: 0, words: '10日内' },
  {
    why: 'a matter of the whole contract',
    clauseIndex: null,
    quoted: '到货后10日内验收',
    place: null,
    words: '到货后10日内验收',
  },
]

test.each(quotations)('a quotation finds its clause: $why', ({ clauseIndex, quoted, place, words }) => {
  const [finding] = normalizeFindings([{ clauseIndex, originalText: quoted }], contract)
  expect(finding).toMatchObject({ clauseIndex: place, originalText: words })
})

const claimed: [why: string, quotation: string, isKept: boolean][] = [
  ['with something left out', '买方应在验收后……逾期每日按1%计息', true],
  ['with a hidden word', '买方应在【已隐去1】后10日内验收', true],
  ['across two clauses', '逾期每日按1%计息。第二条 验收', true],
  ['with another sign at its end', '买方应在到货后10日内验收；', true],
  ['invented', '买方逾期付款的，卖方有权解除合同', false],
  ['invented behind true words', '买方应在到货后……卖方有权解除合同', false],
  ['with another number', '买方应在到货后15日内验收', false],
]

test.each(claimed)('only the contract’s words are shown as such: a quotation %s', (_why, originalText, isKept) => {
  for (const clauseIndex of [1, 9, null]) {
    const [finding] = normalizeFindings([{ clauseIndex, analysis: '不利', originalText }], contract)
    expect(Boolean(finding?.originalText)).toBe(isKept)
    expect(finding?.analysis === '不利').toBe(isKept)
  }
})

test('a suggestion is only what is to go into the contract', () => {
  const suggest = (suggestedText: string, originalText = '') =>
    normalizeFindings([{ suggestedText, originalText }], contract)[0]?.suggestedText
  expect(suggest('建议修改为：“买方应在十日内付款。”')).toBe('买方应在十日内付款。')
  expect(suggest('修改为“买方应在十日内付款。”')).toBe('买方应在十日内付款。')
  expect(suggest('修改后：“买方应在十日内付款。”')).toBe('买方应在十日内付款。')
  expect(suggest('修改为：“买方应在“账期”内付款。”')).toBe('买方应在“账期”内付款。')
  expect(suggest('修改为："买方应在10日内付款(即12,000元),逾期付息."', '付款')).toBe(
    '买方应在10日内付款（即12,000元），逾期付息。',
  )
  for (const label of [
    '修改建议：',
    '建议条款：',
    '参考表述：',
    '修改后的条款：',
    '可替换为以下内容：',
    '原文修改如下：',
  ]) {
    expect(suggest(`${label}**买方应在十日内付款。**`), label).toBe('买方应在十日内付款。')
  }
  expect(suggest('价格调整：每年一次。')).toBe('价格调整：每年一次。')
  expect(suggest('“账期”改为：10日')).toBe('“账期”改为：10日')
  expect(suggest('到货后10日内验收', '到货后10日内验收')).toBe('')
})

test('a quotation may stand in quotation marks, or behind the number of its clause', () => {
  const text = '第三条 付款\n甲方应在30日内付款。'
  const quote = (originalText: string) =>
    normalizeFindings([{ clauseIndex: 0, originalText }], [{ index: 0, heading: '', text }])[0]
  for (const written of ['“甲方应在30日内付款。”', '第三条 甲方应在30日内付款。', '第三条：甲方应在30日内付款。']) {
    expect(quote(written)?.originalText, written).toBe('甲方应在30日内付款。')
  }
  expect(quote('10日内付款')).toMatchObject({ originalText: '', analysis: expect.stringContaining('合同里没有') })
})

test('who quotes two items without their numbers has invented nothing', () => {
  const clause = { index: 0, heading: '', text: '五、纪律\n1、迟到一次罚款50元；\n2、旷工一天扣发三天工资。' }
  const quote = (originalText: string) =>
    normalizeFindings([{ clauseIndex: 0, originalText }], [clause])[0]?.originalText
  expect(quote('迟到一次罚款50元；旷工一天扣发三天工资。')).toBe('迟到一次罚款50元；旷工一天扣发三天工资。')
  expect(quote('迟到一次罚款50元；旷工一天扣发五天工资。')).toBe('')
})

test('signs that the contract has itself stay', () => {
  const clause = { index: 0, heading: '', text: '(a) 12,000元以内的费用' }
  const raw = { clauseIndex: 0, originalText: clause.text, suggestedText: '(a) 15,000元以内的费用,据实结算' }
  expect(normalizeFindings([raw], [clause])[0]?.suggestedText).toBe('(a) 15,000元以内的费用，据实结算')
})

test('an item with a later number is to be added, and replaces none', () => {
  const text = '第二条 交货\n2.1 卖方应在15日内交货。\n2.2 运费由卖方承担。'
  const suggest = (suggestedText: string, originalText: string) =>
    normalizeFindings([{ clauseIndex: 0, suggestedText, originalText }], [{ index: 0, heading: '', text }])[0]
      ?.suggestedText
  const notice = '2.3 卖方应提前两日通知。'
  expect(suggest(notice, '2.2 运费由卖方承担。')).toBe(`增加：${notice}`)
  expect(suggest(notice, '运费由卖方承担。')).toBe(`增加：${notice}`)
  expect(suggest('第三条 运费\n由买方承担。', text)).toBe('增加：第三条 运费\n由买方承担。')
  expect(suggest('2.2 运费由买方承担。', '运费由卖方承担')).toBe('2.2 运费由买方承担。')
  expect(suggest('二、交货\n2.1 运费由买方承担。', '运费由卖方承担')).not.toContain('增加')
  for (const wording of [`2.2 运费由买方承担。\n${notice}`, '1. 运费由买方承担。\n2. 另行结算。', '10 日内付清。']) {
    expect(suggest(wording, '2.2 运费由卖方承担。')).toBe(wording)
  }
})
