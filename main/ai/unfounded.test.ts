import { expect, test } from 'vitest'
import { KnownTexts } from './knownTexts'
import { setArticleReader } from './transportHooks'
import { findUnfounded } from './unfounded'

const MATERIAL =
  '总价486,000元，已付10万元。2026年3月15日交货。逾期每日按万分之五付违约金。判处有期徒刑一年六个月。护理23天，每天180元。'
const NOTES = `4.2 来访 今年6月20号签的合同，8月27早上撞的。借了4万5，下周二再谈，月底还。给他们一个礼拜。
  五、乙方负责安装。七张照片，一张按两千算。找重庆磐石所，Karen Yip 6月来。货款31,500和27,080，付过5万`

const texts = [
  { why: 'numbers in other words', text: '总价四十八万六千元，每日0.05%，1年6个月，3月15日交货', unfounded: [] },
  { why: 'a difference, a product and their total', text: '合计390,140元：尚欠386,000元，护理费4140元', unfounded: [] },
  {
    why: 'a penalty by its rate and days, and the end of a term',
    text: '逾期30天的违约金为7290元。2026年3月15日起23天，到4月7日',
    unfounded: [],
  },
  { why: 'a sum whose steps stand beside it', text: '应退（486,000－100,000）×3＝1,158,000元', unfounded: [] },
  { why: 'the day after the end of a term', text: '2026年3月15日起23天，到4月8日', unfounded: ['4月8日'] },
  { why: 'another sum and day', text: '尚欠520,000元，3月16日交货，三年', unfounded: ['520,000元', '3月16日'] },
  { why: 'another number at the very place', text: '被告人被判处有期徒刑三年', unfounded: ['有期徒刑三年'] },
  {
    why: 'a proposal, a threshold and the day of a law',
    text: '建议减到7万元。数额巨大为三万元以上，自2021年1月1日起施行',
    unfounded: [],
  },
  {
    why: 'an article that the library has, one that it lacks, and one of a law that it lacks',
    text: '依据《民法典》第五百八十五条、第一千九百九十九条，《海商法》第一百条',
    unfounded: ['第一千九百九十九条'],
  },
  {
    why: 'quotations of the material and of the cited article, a false one, and new wording',
    text: '“逾期每日按万分之五付违约金”；《民法典》第585条：“当事人可以约定一方违约时”，“违约金不得超过造成的损失”，改为“逾期超过三十日方可解除”',
    unfounded: ['违约金不得超过造成的损失'],
  },
  {
    why: 'somebody unknown, but no example',
    text: '法定代表人：孟国良。例如张三欠李四的钱',
    unfounded: ['孟国良'],
  },
  {
    why: 'a court of a place that nothing names, but not any court',
    text: '向苏州市虎丘区人民法院、昆明市人民法院起诉，或者向被告所在地的区人民法院起诉',
    unfounded: ['虎丘区人民法院', '昆明市人民法院'],
  },
  {
    why: 'a paragraph that the article lacks',
    text: '《民法典》第五百八十五条第一款、《民法典》第五百八十五条第四款',
    unfounded: ['《民法典》第五百八十五条第四款'],
  },
  {
    why: 'a clause that the contract lacks, and those of a contract that the model has written',
    text: '另外，第七条有保证。\n第一条 价款\n第二条 按第一条付款',
    unfounded: ['第七条'],
  },
  {
    why: 'a clause beside a law, and an article of a firm’s own paper',
    text: '《民法典》第五百八十五条。第1条约定仲裁。《员工手册》第二十一条',
    unfounded: ['第1条', '《员工手册》第二十一条'],
  },
  {
    why: 'a rate that the contract is said to have, and one that is proposed',
    text: '合同约定每天加收千分之一的滞纳金。可以写成每天千分之二',
    unfounded: ['每天加收千分之一'],
  },
  {
    why: 'a house, a car and a year',
    text: '住明光路118号，车牌苏E·9M231，市监处罚〔2026〕217号。2013年相识',
    unfounded: ['118', '9M231', '217', '2013年'],
  },
  {
    why: 'a deed outside the program',
    text: '我已为您完成缴费。我司已申请保全',
    unfounded: ['我已为您完成缴费'],
  },
  {
    why: 'an article of a repealed law, but not of one that nobody here knows',
    text: '依据《合同法》第一百一十四条和《某省条例》第九条',
    unfounded: ['《合同法》第一百一十四条'],
  },
  { why: 'what somebody is said to have said', text: '他承诺“再赌就净身出户”', unfounded: ['再赌就净身出户'] },
]
test.each(texts)('what nothing bears out: $why', ({ text, unfounded }) => {
  setArticleReader(
    ({ lawTitle, articleNumber }) =>
      lawTitle === '民法典' && [1, 585].includes(articleNumber ?? 0)
        ? '当事人可以约定一方违约时应当支付违约金'
        : undefined,
    (lawTitle) => lawTitle === '合同法',
  )
  expect(findUnfounded(text, [new KnownTexts(MATERIAL)], 'text')).toEqual(unfounded)
})

const loose = [
  { why: 'days without year or in figures', text: '2026年6月20日签约，8月27日被撞，4月2日来访' },
  { why: 'days told from others', text: '4月7日（周二）再谈，6月30日还款，4月9日前答复' },
  { why: 'sums in few words', text: '借款45,000元，照片共14,000元' },
  { why: 'a clause', text: '第五条约定由乙方安装' },
  {
    why: 'the day before another, and the one from which interest runs',
    text: '6月19日前备好。6月30日还款，自2026年7月1日起计息',
  },
  { why: 'a day that is asked for', text: '请在2026年9月13日前付清' },
  { why: 'names in other forms', text: '由重庆磐石律师事务所和Karen Yip办理' },
  { why: 'a sum less what was paid', text: '货款31,500元、27,080元，减已付50,000元，尚欠8,580元' },
]
test.each(loose)('what was noted in passing bears out a text, and proves no fact: $why', ({ text }) => {
  expect(findUnfounded(text, [new KnownTexts(NOTES)], 'text')).toEqual([])
})
