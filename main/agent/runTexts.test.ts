// What the run's texts bear out, and what a model can't slip in beside it.

import { expect, test } from 'vitest'
import type { AnchorType } from '../../shared/folders/deadlineTypes'
import { RunTexts } from './runTexts'

const TODAY = '2026-12-23'
const read = (text: string, ...material: string[]) => new RunTexts({ words: [{ text, day: TODAY }], material })

const dates: { why: string; text: string; type: AnchorType; date: string; doubt?: string }[] = [
  {
    why: 'as every judgment is dated',
    text: '判决书二〇二六年十二月十九日送达',
    type: 'judgment_served',
    date: '2026-12-19',
  },
  { why: 'today by name', text: '今天收到判决', type: 'judgment_served', date: TODAY },
  {
    why: 'the event after its date',
    text: '2026-12-19，法院送达了判决书',
    type: 'judgment_served',
    date: '2026-12-19',
  },
  {
    why: 'the event in the sentence before',
    text: '判决书收到了。12月19日，也就是2026-12-19签收',
    type: 'judgment_served',
    date: '2026-12-19',
  },
  {
    why: 'the instance behind a month, which is no day',
    text: '2026年12月二审判决送达',
    type: 'judgment_served',
    date: '2026-12-02',
    doubt: '都没有写明',
  },
  {
    why: 'the day on which the judgment was made',
    text: '一审判决是2026年12月10日作出的，我们12月15日收到',
    type: 'judgment_served',
    date: '2026-12-10',
    doubt: '没有写明这一天是「判决书送达」',
  },
  {
    why: 'the day on which a judgment came that was made before',
    text: '2026年12月15日收到12月10日作出的判决',
    type: 'judgment_served',
    date: '2026-12-15',
  },
  { why: 'yesterday by name', text: '一审判决书昨天刚收到', type: 'judgment_served', date: '2026-12-22' },
  { why: 'next year by name', text: '明年1月20日开庭', type: 'hearing', date: '2027-01-20' },
  {
    why: 'the 今天 of a pasted chat',
    text: '2026-12-20 09:12 张三：今天收到判决书\n2026-12-20 09:13 李四：好',
    type: 'judgment_served',
    date: TODAY,
    doubt: '都没有写明',
  },
  {
    why: 'the day that a pasted chat means',
    text: '刘总微信：\n2026-12-21 09:30 刘总\n判决书上周五寄到公司的\n2026-12-21 09:32 我\n好的\n排一下',
    type: 'judgment_served',
    date: '2026-12-18',
  },
  {
    why: 'the own words of the user below a chat',
    text: '2026-12-20 09:12 张三：在吗\n2026-12-20 09:13 李四：好\n昨天收到的判决',
    type: 'judgment_served',
    date: '2026-12-19',
    doubt: '都没有写明',
  },
  {
    why: 'an event in two clauses',
    text: '管辖权异议被驳回，裁定2026年12月18日送达',
    type: 'jurisdiction_ruling_served',
    date: '2026-12-18',
  },
  {
    why: 'an event that has no name of its own',
    text: '2026年5月1日发现被侵权',
    type: 'claim_known',
    date: '2026-05-01',
  },
  { why: 'next week by name', text: '下周三上午九点半开庭', type: 'hearing', date: '2026-12-30' },
  { why: 'last week by name', text: '上周五收到的一审判决', type: 'judgment_served', date: '2026-12-18' },
  { why: 'tomorrow by name', text: '明天下午开庭', type: 'hearing', date: '2026-12-24' },
  {
    why: 'a weekday that the model got wrong',
    text: '下周三上午九点半开庭',
    type: 'hearing',
    date: '2026-12-31',
    doubt: '2026-12-31 这一天（周四）',
  },
  {
    why: 'the day of another event, both without their year',
    text: '判决书12月8日送达，裁定书12月10日送达',
    type: 'judgment_served',
    date: '2026-12-10',
    doubt: '原文写有 12月10日，但没有写明这一天是「判决书送达」',
  },
  { why: 'an award', text: '2026年12月18日收到仲裁裁决书', type: 'judgment_served', date: '2026-12-18' },
  {
    why: 'another year',
    text: '2025年12月18日收到判决书',
    type: 'judgment_served',
    date: '2026-12-18',
    doubt: '都没有写明 2026-12-18',
  },
  {
    why: 'no day at all',
    text: '裁定也收到了，排一下期限',
    type: 'ruling_served',
    date: TODAY,
    doubt: '都没有写明 2026-12-23',
  },
  {
    why: 'the day of another event',
    text: '今天收到判决，记下。另外裁定也收到了',
    type: 'ruling_served',
    date: TODAY,
    doubt: '没有写明这一天是「裁定书送达」',
  },
  {
    why: 'the day of a contract',
    text: '2025年1月5日签合同。判决书收到了',
    type: 'judgment_served',
    date: '2025-01-05',
    doubt: '没有写明这一天是「判决书送达」',
  },
  {
    why: 'no year',
    text: '12 月 3 日开庭',
    type: 'hearing',
    date: '2026-12-03',
    doubt: '原文没有写年份，这里按 2026 年算。',
  },
  ...['刑事判决12.18收到', '判决12/18签收', '判决12-18到的', 'judgment served on 18 Dec'].map((text) => ({
    why: `no year in ${text}`,
    text,
    type: 'judgment_served' as const,
    date: '2026-12-18',
    doubt: '原文没有写年份，这里按 2026 年算。',
  })),
  {
    why: 'no month',
    text: '起诉状和一审判决18号收到的',
    type: 'judgment_served',
    date: '2026-12-18',
    doubt: '原文只写了 18 号，这里按 2026 年 12 月算。',
  },
  {
    why: 'no month, as papers write the day, beside a period',
    text: '判决书18日签收，上诉期15日',
    type: 'judgment_served',
    date: '2026-12-18',
    doubt: '原文只写了 18 号，这里按 2026 年 12 月算。',
  },
  {
    why: 'no month, and another one',
    text: '判决18号收到',
    type: 'judgment_served',
    date: '2026-10-18',
    doubt: '都没有写明',
  },
  {
    why: 'a house',
    text: '住科苑路18号，判决收到了',
    type: 'judgment_served',
    date: '2026-12-18',
    doubt: '都没有写明',
  },
  {
    why: 'a summons, which has its name above',
    text: '传 票\n案号：（2026）苏0505民初8841号\n案由：租赁合同纠纷\n应到时间：2027年1月13日上午9时00分\n应到处所：第十二法庭',
    type: 'hearing',
    date: '2027-01-13',
  },
  { why: 'next month by name', text: '下个月20号开庭', type: 'hearing', date: '2027-01-20' },
  {
    why: 'an English letter',
    text: 'The hearing is on January 19th, 2027 at 9:30.',
    type: 'hearing',
    date: '2027-01-19',
  },
  {
    why: 'a sum that looks like a day',
    text: '判决书收到了，赔12.18万',
    type: 'judgment_served',
    date: '2026-12-18',
    doubt: '都没有写明 2026-12-18',
  },
  {
    why: 'when a message was written',
    text: '2026-12-04 09:12 张三：判决书上周五就收到了',
    type: 'judgment_served',
    date: '2026-12-04',
    doubt: '只是发消息的日子',
  },
  {
    why: 'a firm with today in its name',
    text: '告今日头条，判决收到了',
    type: 'judgment_served',
    date: TODAY,
    doubt: '都没有写明',
  },
]
for (const { why, text, type, date, doubt } of dates) {
  test(`a key date: ${why}`, () => {
    const told = read(text).doubtKeyDate(type, date)
    if (doubt) expect(told).toContain(doubt)
    else expect(told).toBeUndefined()
  })
}

const TASK =
  '周明电话 138 0013 8000，身份证11010519491231002X，信用代码 91440300708461136T，货款五万元，案号（2026）粤0305民初1234号，公司电话0512-65123456，传真（0512）68880000'

test.each([
  ['phone', '13800138000', true],
  ['phone', '1380013800', false],
  ['phone', '8000', false],
  ['phone', '0512-65123456', true],
  ['phone', '0512 65123456', true],
  ['phone', '0512-65123457', false],
  ['phone', '0512-6512345', false],
  ['phone', '(0512) 68880000', true],
  ['idCard', '11010519491231002x', true],
  ['idCard', '110105194912310', false],
  ['text', '91440300708461136T', true],
  ['text', '91440300708461136', false],
  ['amount', '五万元', true],
  ['amount', '50,000', true],
  ['amount', '5000', false],
  ['caseNumber', '(2026)粤0305民初1234号', true],
  ['caseNumber', '(2026)粤0305民初123号', false],
  ['date', '2026-12-23', false],
  ['date', '1949年12月31日', true],
] as const)('a field for %s takes %s: %s', (type, value, isFounded) => {
  expect(read(TASK).isFounded(type, value)).toBe(isFounded)
})

test('words count whole, in whatever order', () => {
  const texts = read('李四住深圳市南山区科苑路150号，电话13800138000')
  expect(texts.hasWords('李四 13800138000')).toBe(true)
  expect(texts.hasWords('深圳市南山区科苑路15')).toBe(false)
  expect(texts.hasWords('深圳市福田区深南大道1000号')).toBe(false)
  const abroad = read('原告Hansen Marine ApS（丹麦），法定代表人Michael Tan')
  expect(abroad.hasWords('Hansen Marine ApS')).toBe(true)
  expect(abroad.hasWords('Michael Tan，丹麦')).toBe(true)
  expect(abroad.hasWords('Michael Ta')).toBe(false)
})

const facts = [
  { why: 'all of it stands there', text: '货款 5 万元，共 3 份，第 2 款', unfounded: [] },
  { why: 'another sum', text: '货款6万元，违约金 500元', unfounded: ['6万元', '500元'] },
  { why: 'a share', text: '违约金按百分之三十计', unfounded: ['百分之三十'] },
  { why: 'a day without year, and an hour', text: '3月8日上午9点半开庭', unfounded: ['3月8日', '上午9点半'] },
  { why: 'an article that nobody read', text: '《民法典》第五百八十五条', unfounded: ['《民法典》第五百八十五条'] },
  { why: 'a cut number', text: '电话 1380013800', unfounded: ['1380013800'] },
  { why: 'a party', text: '被告：孙丽华，未到庭', unfounded: ['孙丽华'] },
  { why: 'a day that is asked for', text: '请于2026年3月9日到庭', unfounded: ['2026年3月9日'] },
  { why: 'a year and a term', text: '2013年相识，合同期三年', unfounded: ['2013年', '三年'] },
]
for (const { why, text, unfounded } of facts) {
  test(`a fact: ${why}`, () => expect(read(TASK).findUnfounded(text, 'fact')).toEqual(unfounded))
}

test('a true summary has nothing to check, in whatever words it repeats its text', () => {
  const told = `委托人刘芳，女，1988年4月2日生，电话 139 2345 6781。2023年3月1日入职深圳蓝鲸智造有限公司，月薪 18500 元，每月10号发工资。
    2026年11月30日被口头辞退。合同写的是3年期。案号深南劳人仲案〔2026〕4521号，定于2027年1月20日下午2:30开庭，第三仲裁庭。
    工资卡 6222 0240 0001 2345 678。二倍工资差额十六万六千五百元，赔偿金14.8万，加班费约3万五。`
  const summary = `申请人：刘芳，1988-04-02 生，电话13923456781；被申请人：深圳蓝鲸智造有限公司
    诉求：1. 二倍工资差额166,500元；2. 赔偿金148000元；3. 加班费约3.5万元
    开庭：1月20日14:30，第三仲裁庭，深南劳人仲案〔2026〕4521号
    劳动合同期限三年，2023年3月入职，每月10日发薪，工资卡6222024000012345678
    争议焦点：一、是否构成违法解除；二、两类证据如何补齐`
  expect(read(told).findUnfounded(summary, 'fact')).toEqual([])
})

test('what an English contract says may be told in Chinese', () => {
  const contract = `This Agreement is made on March 1, 2025 and ends on 28 February 2027. Clause 3 may be amended.
    The Distributor shall pay RMB 1.2 million after receipt of the invoice dated 15 Jan 2026.`
  const summary = '2025年3月1日签订，2027年2月28日到期，收到2026年1月15日的发票后付120万元'
  expect(read(contract).findUnfounded(summary, 'text')).toEqual([])
  expect(read(contract).findUnfounded('2025年3月2日签订，应付12万元', 'text')).toEqual(['2025年3月2日', '12万元'])
})

test('a day told without its year may be told with it, whatever years the laws and the contract name', () => {
  const texts = read('2024年3月签的租赁合同，1月20日开庭')
  texts.addResult('最高人民法院2015年的解释')
  expect(texts.findUnfounded('开庭时间为2027年1月20日', 'text')).toEqual([])
  expect(texts.findUnfounded('开庭时间为2027年1月21日', 'text')).toEqual(['2027年1月21日'])
  expect(texts.findUnfounded('开庭时间为2031年1月20日', 'text')).toEqual(['2031年1月20日'])
})

test('no term of its own explains the last day that a model tells', () => {
  const texts = read('刑事判决12月18日收到，上诉期到哪天。房租2026年11月15日付，合同约定期限30天')
  expect(texts.findUnfounded('上诉期15天，到2027年1月2日', 'text')).toEqual(['2027年1月2日'])
  expect(texts.findUnfounded('还有2天，到12月26日', 'text')).toEqual(['12月26日'])
  expect(texts.findUnfounded('30天后是2027年1月17日', 'text')).toEqual([])
  // A Saturday.
  texts.addResult('民事一审判决上诉期 → 2027-01-02')
  expect(texts.findUnfounded('到2027年1月2日，顺延到1月4日', 'text')).toEqual([])
  expect(texts.findUnfounded('上诉期15天，到2027年1月3日', 'text')).toEqual(['2027年1月3日'])
})

test('what a client writes in the characters of Hong Kong is known in the others too', () => {
  const texts = read('黃志明告深圳海岸灣地產有限公司，索賠15萬，下週三開庭，刑事判決昨天收到')
  expect(texts.findUnfounded('被告：深圳海岸湾地产有限公司，赔偿150,000元', 'fact')).toEqual([])
  expect(texts.hasWords('黄志明')).toBe(true)
  expect(texts.isFounded('amount', '150000')).toBe(true)
  expect(texts.doubtKeyDate('hearing', '2026-12-30')).toBeUndefined()
  expect(texts.findPassages('judgment_served', '2026-12-22')).toContain('刑事判决2026-12-22收到')
})

test('a weekday must be that of its date', () => {
  const texts = read('判决2026年12月18日收到，1月13日上午9点开庭，合同签于2022年3月5日周二')
  texts.addResult('开庭 2027-01-13')
  const right =
    '1月13日（周三）开庭，12月18日，星期五收到，周五（2026年12月18日），2022年3月5日（周二）签订，最迟12月18日，周二再谈'
  expect(texts.findUnfounded(right, 'text')).toEqual([])
  const wrong = '1月13日（周二）开庭，2026年12月18日星期四收到'
  expect(texts.findUnfounded(wrong, 'text')).toEqual(['1月13日（周二）', '2026年12月18日星期四'])
  expect(texts.findUnfounded('周四（12月18日）收到', 'text')).toEqual(['周四（12月18日'])
})

test('a landline is the same number with a word before it and without', () => {
  const texts = read('物业公司电话：0512-65123456')
  expect(texts.findUnfounded('物业 0512-65123456，电话0512 65123456', 'fact')).toEqual([])
  expect(texts.findUnfounded('物业 0512-65123457', 'fact')).toEqual(['0512-65123457'])
})

test('a note may list messages by their time, and a fact may not take it for more', () => {
  const texts = read('2024-03-08 10:12 张三：货收到了\n2024-06-15 10:31 李四：月底付款')
  const list = '2024年3月8日 10:12 张三确认收货'
  expect(texts.findUnfounded(list, 'text')).toEqual([])
  expect(texts.findUnfounded(list, 'fact')).toEqual(['2024年3月8日（只是消息的时间）', '10:12（只是消息的时间）'])
})

test('what the program has computed may stand in a note, and proves no key date', () => {
  const texts = read('标的80万，算一下诉讼费')
  texts.addResult('案件受理费：11,800元。判决书 2026-11-09 送达')
  expect(texts.findUnfounded('受理费 11800 元', 'fact')).toEqual([])
  expect(texts.isFounded('amount', '11800')).toBe(false)
  expect(texts.doubtKeyDate('judgment_served', '2026-11-09')).toContain('都没有写明')
})
