/*
 * Holds three functions to which line ends and blanks go inside names and numbers of Chinese text,
 * and which stay. The table of cases runs through joinBrokenNames, with known names or with none;
 * the two tests below it give joinSpacedNames blanks, and joinAcrossPages a heading that splits a
 * name. Texts that must come back untouched stand beside those that are joined, so a looser rule
 * fails here as well as a stricter one.
 */
import { expect, test } from 'vitest'
import { joinAcrossPages, joinBrokenNames, joinSpacedNames } from './brokenNames'

/**
 * With 24 characters it exceeds MIN_FULL_LINE (20), so a line that begins with it can count as
 * full width. Were it shorter than 20, found names and most numbers would no longer be joined
 * behind it, and cases that expect null could pass without testing their rule.
 */
const LONG = '双方经协商一致就设备采购事宜签订本合同并共同遵守'
const cases = [
  { why: 'a known name on any line', text: '甲方：王海\n涛', names: ['王海涛'], joined: '甲方：王海涛' },
  {
    why: 'never from who writes to what he writes',
    text: '2024-03-03 11:32 售后-葛俊\n池女士您好\n永贵 19:34\n妈那张农行的',
    names: ['葛俊池', '贵妈'],
    joined: '2024-03-03 11:32 售后-葛俊\n池女士您好\n永贵 19:34\n妈那张农行的',
  },
  {
    why: 'a company in running text',
    text: `${LONG}，受北京青禾科技有\n限公司委托`,
    joined: `${LONG}，受北京青禾科技有限公司委托`,
  },
  {
    why: 'an identity number, a card in groups and a telephone number',
    text: `${LONG}1101051949\n1231002X\n${LONG}账号6222 0210 0111\r\n6245 702\n${LONG}电话1380013\n8000`,
    joined: `${LONG}11010519491231002X\n${LONG}账号6222 0210 01116245 702\n${LONG}电话13800138000`.replace(
      '1949 1231',
      '19491231',
    ),
  },
  {
    why: 'above the indented rest, a blank or a new page',
    text: '由潘晓 \n琳签字，昆山泓泰物\n　　流有限公司\n\n　　原告：潘晓\n\n第 3 页 共 12 页\n\n琳',
    names: ['潘晓琳', '昆山泓泰物流有限公司'],
    joined: '由潘晓琳签字，昆山泓泰物流有限公司\n\n　　原告：潘晓琳',
  },
  {
    why: 'an address, and a number that its last figure proves',
    text: '住址：昆山市前进中路\n    333号5室\n身份证号：11010519491231\n\n002X',
    joined: '住址：昆山市前进中路333号5室\n身份证号：11010519491231002X',
  },
  { why: 'a telephone number behind its word', text: '手机186164\n31370', joined: '手机18616431370' },
  { why: 'lists stay lists', text: '原告：张三\n李四\n13800138000\n13900139000', joined: null },
  { why: 'whole numbers stay apart', text: `${LONG}13800138000\n13900139000`, joined: null },
  { why: 'amounts and years', text: `${LONG}支付2025\n2026年的租金`, joined: null },
  {
    why: 'a party in its line',
    text: `抵押人（乙方）：石家庄市华兴纺织有限公司\n鉴于甲方与石家庄华纺贸易有限公司（以下简称债务人）签订了借款合同`,
    joined: null,
  },
  {
    why: 'a name, and the next field of a form',
    text: `${LONG}委托代理人：汤小虎\n开户银行：中国农业银行宜昌夷陵支行`,
    joined: null,
  },
  {
    why: 'whoever signs above his firm',
    text: '以上情况属实，如有不实愿承担法律责任，证明人沈国平\n东方（苏州）检测技术有限公司',
    joined: null,
  },
  { why: 'a sum, and a year below it', text: `${LONG}共计1500000\n2021年9月1日到期`, joined: null },
  { why: 'a telephone number, and a date below it', text: `${LONG}0571-88253417\n2024年3月5日`, joined: null },
  { why: 'in a narrow cell', text: '名称：北京青禾科技有\n限公司', joined: '名称：北京青禾科技有限公司' },
  {
    why: 'a file name, and a sentence that begins with who is called by his given name',
    text: '项目黄了，押金没退。姬向阳-沈梦琪-对账单\n向阳跟梦琪吵了一架。皇甫主任出差了。',
    joined: null,
  },
  { why: 'paragraphs', text: `${LONG}。\n${LONG}\n\n${LONG}`, joined: null },
]
// Without `names` nothing is known beforehand: a join then rests on names discovered in the text,
// a split 有限公司, a number or an address.
for (const { why, text, names = [], joined } of cases) {
  test(`a line end within a name or number goes: ${why}`, () => {
    // A null in `joined` means that the text comes back unchanged.
    expect(joinBrokenNames(text, names)).toBe(joined ?? text)
  })
}

test('blanks within a known name go, and those between two columns stay', () => {
  const names = ['昆山泓泰物流有限公司', '潘晓琳', '王伟']
  // 王 伟 keeps its blank although 王伟 is listed, since known names count here only from three
  // characters on.
  expect(joinSpacedNames('昆 山 泓 泰 物 流 有 限 公 司，昆山泓 泰物流有限公司，潘晓 琳  王 伟大 张三', names)).toBe(
    '昆山泓泰物流有限公司，昆山泓泰物流有限公司，潘晓琳  王 伟大 张三',
  )
})

test('a name goes on above the head of the next page, and one in a list stays', () => {
  const text = '被告王海\n昆山市人民法院民事判决书\n涛未到庭\n张三\n昆山市前进中路\n李四'
  // 涛 moves up: 王海涛 covers the edge between 王海 and 涛 and reaches one character past it. 张三 and 李四
  // also stand around a line shaped like a heading, but each ends or begins at the edge, so
  // nothing moves.
  expect(joinAcrossPages(text, ['王海涛', '张三', '李四'])).toBe(
    '被告王海涛\n昆山市人民法院民事判决书\n未到庭\n张三\n昆山市前进中路\n李四',
  )
})
