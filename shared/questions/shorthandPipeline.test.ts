// What a model says of quick notes is taken only where the notes bear it out. A wrong date moves a deadline.

import { expect, test } from 'vitest'
import { buildShorthandDraft } from './shorthandPipeline'
import { parseShorthandExtraction } from './shorthandPrompts'

const SERVED = '3月12日收到判决书'
const CHAT = `2026-03-10 09:12 张三：判决书上周五就收到了
2026-03-11 10:00 律师：好的，判决书2026年3月6日送达，对吗`

type Case = {
  why: string
  text: string
  date: string
  quote?: string
  /** Where it isn't the whole text. */
  basis?: string
  type?: string
  refused?: string
}
const dates: Case[] = [
  {
    why: 'the notes write it out',
    text: '判决书2024年3月5日送达。',
    date: '2024年3月5日',
    quote: '判决书2024年3月5日送达',
  },
  { why: 'without a quote', text: '判决书2024年3月5日送达。', date: '2024-03-05', basis: '速记记录' },
  {
    why: 'blanks and marks don’t count',
    text: '（判决书）\n2024-3-5，送达',
    date: '2024-03-05',
    quote: '判决书 2024-3-5送达',
  },
  {
    why: 'the date stands in the same sentence',
    text: '2024年3月5日，他收到判决书。',
    date: '2024-03-05',
    quote: '收到判决书',
  },
  { why: 'the notes have no year', text: SERVED, date: '2026-03-12', quote: SERVED, refused: '找不到对应的完整日期' },
  { why: 'there is no such day', text: '2024年2月30日送达', date: '2024-02-30', refused: '并不存在' },
  {
    why: 'no such event starts a period',
    text: '2024年3月5日立案',
    date: '2024-03-05',
    type: 'filing',
    refused: '认不出',
  },
  {
    why: 'the words are made up',
    text: '2024年3月5日送达',
    date: '2024-03-05',
    quote: '已经送达',
    refused: '原文依据在材料里找不到',
  },
  {
    why: 'a chat’s time stamp tells when it was written',
    text: CHAT,
    date: '2026-03-10',
    refused: '找不到对应的完整日期',
  },
  {
    why: 'the quote may hold the time stamp',
    text: `${CHAT}\n2026年3月10日开庭`,
    date: '2026-03-10',
    quote: '2026-03-10 09:12 张三：判决书上周五就收到了',
    refused: '找不到对应的完整日期',
  },
  {
    why: 'the chat itself names the day',
    text: CHAT,
    date: '2026-03-06',
    quote: '判决书2026年3月6日送达',
    basis: '好的，判决书2026年3月6日送达，对吗',
  },
  {
    why: 'the judgment was made then, and came later',
    text: '判决书2026年3月10日收到，书上写的是2026年3月1日',
    date: '2026-03-01',
    quote: '书上写的是2026年3月1日',
    refused: '从收到那天起算',
  },
  {
    why: 'the quote names another day',
    text: '判决书2026年3月1日作出，3月10日才送达',
    date: '2026-03-01',
    quote: '3月10日才送达',
    refused: '另一天',
  },
  {
    why: 'the quote names the same day of another year',
    text: '合同2025年3月10日签订。2026年3月10日开庭。',
    date: '2026-03-10',
    quote: '合同2025年3月10日签订',
    refused: '另一天',
  },
  {
    why: 'the quote leaves out the month',
    text: '判决书2026年3月1日作出，10号才送达',
    date: '2026-03-01',
    quote: '10号才送达',
    refused: '另一天',
  },
  {
    why: 'a period is no day',
    text: '2026年3月1日送达，15日内上诉',
    date: '2026-03-01',
    quote: '送达，15日内上诉',
  },
  {
    why: 'the quote names a day that has to be worked out',
    text: '判决书2026年3月1日作出，上周五才送达',
    date: '2026-03-01',
    quote: '上周五才送达',
    refused: '找不到对应的完整日期',
  },
  ...['前几天才收到', '周五才送达', '三天后签收', '今日收到', '月底才拿到', '3.10签收'].map((quote) => ({
    why: `${quote} is another day than that of the judgment`,
    text: `判决书落款2026年3月1日，${quote}`,
    date: '2026-03-01',
    quote,
    refused: '找不到对应的完整日期',
  })),
  ...['当天就签收了', '周一鸣签收', '下午3点15分签收'].map((quote) => ({
    why: `${quote} names no other day`,
    text: `判决书2026年3月1日送达，${quote}`,
    date: '2026-03-01',
    quote,
  })),
]
for (const { why, text, date, quote, basis = text, type = 'judgment_served', refused } of dates) {
  test(`a key date is ${refused ? 'refused' : 'taken'}: ${why}`, () => {
    const extraction = { narrative: {}, anchors: [{ type, date, quote }] }
    const { anchors, rejected } = buildShorthandDraft({ template: 'intake', text, extraction })
    if (refused) expect(rejected).toMatchObject([{ reason: expect.stringContaining(refused) }])
    else expect(anchors).toMatchObject([{ anchorType: type, title: '判决书送达', basis: basis.replace(/\s/g, ' ') }])
  })
}

test('a quote may have the full name of a party where the notes have a short one', () => {
  const [full, short] = ['北京鼎川机电有限公司', '鼎川机电']
  const text = `${short}2026年3月6日收到判决书`
  const extraction = {
    narrative: {},
    anchors: [{ type: 'judgment_served', date: '2026-03-06', quote: `${full}2026年3月6日收到判决书` }],
  }
  const draft = (names: string[][]) => buildShorthandDraft({ template: 'intake', text, extraction, names })
  expect(draft([[full, short]]).anchors).toHaveLength(1)
  expect(draft([]).rejected).toHaveLength(1)
})

test('what can be checked comes from rules alone, each value once, and the rest from the fields of the template', () => {
  const text = '张三 13800138000，欠款20万元。电话13800138000'
  const narrative = { 涉案金额: '20万元', phone: '13800138000', 争议焦点: '是否还款', 开庭情况: '未开庭' }
  const draft = buildShorthandDraft({ template: 'intake', text, extraction: { narrative, anchors: [] } })
  expect(draft.ruleFacts.map(({ field, value }) => [field, value])).toEqual([
    ['联系电话', '13800138000'],
    ['涉案金额', '200000元'],
  ])
  expect(draft.narrativeFacts).toMatchObject([{ field: '争议焦点', source: '由速记整理' }])
  expect(draft.rejected.map(({ reason }) => reason.slice(0, 12))).toEqual([
    '这是可校验字段，只接受本',
    '这是可校验字段，只接受本',
    '不是「接待记录」模板里的',
  ])
  const chat = buildShorthandDraft({ template: 'intake', text: CHAT, extraction: null })
  expect(chat.ruleFacts.map(({ value }) => value)).toEqual(['2026-03-06'])
})

test('a reply is read out of its fence, and an empty one is none', () => {
  const reply =
    '如下：\n```json\n{"narrative":{"案由":" 借贷 ","诉求":""},"anchors":[{"type":"hearing"},null]}\n```\n{}'
  expect(parseShorthandExtraction(reply)).toEqual({ narrative: { 案由: '借贷' }, anchors: [] })
  expect(parseShorthandExtraction('{"narrative":{},"anchors":[]}')).toBeNull()
  expect(parseShorthandExtraction('没有内容')).toBeNull()
})

test.each([
  ['本院指定举证期限七日，自2026年3月6日起算。', '7-day'],
  ['2026年3月6日收到举证通知书，举证期限为自收到通知书次日起30天。', '30-day'],
  ['2026年3月6日，法官给双方一个月的举证期限。', '1-month'],
  ['2026年3月6日收到举证通知书和传票。被告是外地的。举证期限7天。', '7-day'],
  ['2026年3月6日通知举证，举证期限届满前7日可以申请调查取证。', undefined],
  ['2026年3月6日确定举证期限至2026年3月20日，延长申请须在5日内提出。', undefined],
])('the court’s own period to bring evidence goes before the least of the law: %s', (text, kind) => {
  const anchors = [{ type: 'evidence_period_start', date: '2026-03-06', quote: text.split('。')[0] ?? '' }]
  const {
    anchors: [anchor],
  } = buildShorthandDraft({ template: 'hearing', text, extraction: { narrative: {}, anchors } })
  expect(anchor).toBeDefined()
  expect(anchor?.kind).toBe(kind)
})

test('a number that was typed wrong is told, not dropped', () => {
  const { ruleFacts, rejected } = buildShorthandDraft({
    template: 'intake',
    text: '对方身份证11010519491231002Y，电话13800138000',
    extraction: null,
  })
  expect(ruleFacts).toMatchObject([{ field: '联系电话' }])
  expect(rejected).toMatchObject([{ what: '身份证号：11010519491231002Y' }])
})

test('how long a freeze lasts may stand below its ruling', () => {
  const [served, told] = ['2026年3月6日收到保全裁定', '冻结期限六个月']
  const anchors = [{ type: 'ruling_served', date: '2026-03-06', quote: served }]
  const draft = buildShorthandDraft({
    template: 'intake',
    text: `${served}\n借款2026年5月1日到期\n${told}`,
    extraction: { narrative: {}, anchors },
  })
  expect(draft.anchors[0]?.basis).toBe(`${served}；${told}`)
})

test.each([
  { type: 'ruling_served', next: '裁定冻结我方账户。', isAdded: true, why: 'five days, not ten' },
  { type: 'judgment_served', next: '被告人王某犯诈骗罪，判三年。', isAdded: true, why: 'ten days, not fifteen' },
  {
    type: 'judgment_served',
    next: '适用小额诉讼程序审理。',
    isAdded: false,
    why: 'a guess takes no time to appeal away',
  },
  { type: 'judgment_served', next: '2026年3月9日另案刑事判决。', isAdded: false, why: 'another day is another paper' },
])('which paper it is may stand in the next sentence: $next $why', ({ type, next, isAdded }) => {
  const quote = '2026年3月6日收到文书。'
  const anchors = [{ type, date: '2026-03-06', quote }]
  const text = `${quote}\n${next}`
  const draft = buildShorthandDraft({ template: 'intake', text, extraction: { narrative: {}, anchors } })
  expect(draft.anchors[0]?.basis.includes(next)).toBe(isAdded)
})

test('a period in the quote is no other day', () => {
  const anchors = [{ type: 'evidence_period_start', date: '2026-03-06', quote: '举证期限七日' }]
  const text = '2026年3月6日收到举证通知书，举证期限七日。'
  const draft = buildShorthandDraft({ template: 'intake', text, extraction: { narrative: {}, anchors } })
  expect(draft.anchors).toMatchObject([{ date: '2026-03-06', kind: '7-day' }])
})
