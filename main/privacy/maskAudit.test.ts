import { expect, test } from 'vitest'
import { findMaskRisks, findSensitiveCategories, listRisks, stripOwnOutput } from './maskAudit'

test('what masking itself has written is no risk', () => {
  expect(stripOwnOutput('【身份证1】与甲公司、李某乙、李某', ['甲公司', '李某', '李某乙'])).toBe(' 与 、 、 ')
})

const managers = [...'张李王赵钱孙周吴郑'].map((surname) => `${surname}经理`)
const cases = [
  { why: 'public bodies', text: '最高人民法院认为', risks: [] },
  { why: 'a surname with a title', text: '对方刘总说可以，请王律看一下', risks: ['刘总', '王律'] },
  {
    why: 'familiar names',
    text: '老陈说小李知道，陆阿姨在场，小时候，老师，小于5万元',
    risks: ['老陈', '小李', '陆阿姨'],
  },
  { why: 'words that look like one', text: '同时总结，经总经理批准，施工方', risks: [] },
  { why: 'a name that recurs and acts', text: '王海涛说要起诉。王海涛签字了。', risks: ['王海涛'] },
  {
    why: 'whoever has lines of his own in a chat, but no label of a form',
    text: '王建军：下周一定。\n车牌号：无\n曾用名：无\n王建军：对。\n车牌号：无\n曾用名：无',
    risks: ['王建军'],
  },
  {
    why: 'words that only begin or end like a name',
    text: '涉案老陈醋四十瓶，下周请会计师事务所进场，股权代持咨询，老房拆迁时，胳膊肿得老高',
    risks: [],
  },
  { why: 'once is not enough', text: '王海涛说要起诉。', risks: [] },
  { why: "a company's short name", text: '原告周某，与明德科技签约', risks: ['明德科技'] },
  { why: 'no short name within a run', text: '原告周某与明德科技签约，本公司科技部', risks: [] },
  {
    why: 'full names with characters that end others',
    text: '后与恒通智能数据有限公司签约，由海能律师事务所代理',
    risks: ['恒通智能数据有限公司', '海能律师事务所'],
  },
  {
    why: 'any company',
    text: '依法设立的有限公司，该律师事务所，物业管理有限公司，委托律师事务所，有限责任公司',
    risks: [],
  },
  {
    why: 'numbers of cards and credit codes',
    text: '123456789012345678，12345678901234567890，91330106MA2B0C4K3X',
    risks: ['123456789012345678', '91330106MA2B0C4K3X'],
  },
  {
    why: 'account names',
    text: `微信号：zhang_san88 qq: Abcde 用户名 ${'a1'.repeat(18)}`,
    risks: ['zhang_san88', 'Abcde', 'a1'.repeat(15)],
  },
  {
    why: "no words of the program's own JSON",
    text: JSON.stringify([
      { field: '收款账号', value: '【账号1】', source: '微信', method: 'manual' },
      { title: '微信', content: JSON.stringify({ source: '微信记录', content: 'QQ: zhang88' }) },
      { 微信: 'li_si77', 用户名: { value: '无' } },
    ]),
    risks: ['zhang88', 'li_si77'],
  },
  { why: 'all of many', text: managers.join('、'), risks: managers },
]
for (const { why, text, risks } of cases) {
  test(`${text}: ${why}`, () => {
    expect(findMaskRisks(text, []).map((risk) => risk.text)).toEqual(risks)
  })
}

test('a right number is not called a mistyped one, with its X', () => {
  const risks = findMaskRisks('11010519491231002X，6222021001116245702，110105194912310021', [])
  expect(risks.map(({ text, reason }) => `${text} ${reason.includes('不符')}`)).toEqual([
    '11010519491231002X false',
    '6222021001116245702 false',
    '110105194912310021 true',
  ])
})

test('nobody is asked about what has left as a label', () => {
  const doubts = ['qin_88', '迟浩'].map((text) => ({ text, reason: '', canAddTerm: true }))
  const risks = listRisks({ doubts, byToken: new Map() }, '微信叫“【微信1】”的是迟浩')
  expect(risks.map(({ text }) => text)).toEqual(['迟浩'])
})

test('words of statutes name nobody', () => {
  expect(findMaskRisks('提供技术咨询', [], (term) => '提供技术咨询服务'.includes(term))).toEqual([])
})

test('the beginning of a name before a pseudonym is told, but no word of the sentence', () => {
  const sent =
    '河北银通甲公司与甲公司签约，户名甲公司，判令甲公司付款，应急局罚甲公司八十万。直播间卖了四万多单甲公司的精华水，蔡某乙代持甲公司的股权。他在辽阳甲公司洗澡，机器在贵安新区甲公司的机房'
  expect(findMaskRisks(sent, ['甲公司']).map((risk) => risk.text)).toEqual(['河北银通'])
})

test('names can be added to a list, numbers and accounts can not', () => {
  const risks = findMaskRisks('刘总，123456789012345678，微信号：zhang_san88', [])
  expect(risks.map(({ canAddTerm }) => canAddTerm)).toEqual([true, false, false])
})

test('the kinds of sensitive information, with the words that tell of them', () => {
  expect(findSensitiveCategories('艾滋病，【病历号1】，未满14周岁')).toEqual([
    { category: '医疗健康', note: '病情与诊疗记录属法定敏感个人信息', samples: ['艾滋病', '病历', '艾滋'] },
    { category: '未成年人', note: '不满十四周岁未成年人的信息属法定敏感个人信息', samples: ['未满14周岁'] },
  ])
  expect(findSensitiveCategories('健康、疾病')).toEqual([])
})
