// Whose names an answer gets back: the client's in his own matter, and nobody's in a case that the model cites or makes up.

import { expect, test } from 'vitest'
import { restoreText } from './restoring'
import { sendRequest, streamAnswer } from './testAnswers'

const REQUEST =
  '我们代理北京鼎川机电有限公司诉宁波海韵贸易有限公司，王海涛担保，李晓梅记账，海韵医院作证，（2024）浙0203民初88号，有没有类似案例？'

/** Each name in braces comes back, as it is or from English: {甲公司}, {甲公司|Company A}. */
const answers = [
  // Cited with its court, its gazette or its list
  '类似案例有甲公司诉乙公司买卖合同纠纷案，江苏省高级人民法院（2021）苏民终12号民事判决书。该案中甲公司胜诉。',
  '甲公司与乙公司买卖合同纠纷案，参见《最高人民法院公报》2020年第3期。该案中乙公司败诉',
  '甲公司诉乙公司买卖合同纠纷案（江苏高院2021年十大典型案例）',
  '原告王某甲诉被告甲公司劳动争议案，见上海二中院（2019）沪02民终1234号判决',
  '甲公司、乙公司买卖合同纠纷二审民事判决书（（2021）苏民终12号）',
  '类似案例包括：甲公司诉乙公司买卖合同纠纷案、乙公司诉甲公司加工合同纠纷案',
  '张某诉丙医院医疗损害责任纠纷案（公报2015年第3期），丙医院败诉',
  '可以看王某甲工伤认定案（指导案例40号），法院支持了王某甲',
  // On lines of their own, in a list and in a table
  '**甲公司诉乙公司买卖合同纠纷案**\n- **法院**：江苏省高级人民法院\n- **案号**：（2021）苏民终12号\n- **裁判要旨**：甲公司逾期验收',
  '## 类案检索结果\n\n1. **甲公司诉乙公司承揽合同纠纷案**\n   甲公司逾期验收。\n2. **乙公司与甲公司买卖合同纠纷案**\n\n因此，{甲公司}可以起诉',
  '| 甲公司诉乙公司 | 江苏高院 | （2021）苏民终12号 | 乙公司付款 |',
  '{"cases":[{"title":"甲公司诉乙公司买卖合同纠纷案","caseNumber":"（2021）苏民终12号"}]}',
  '**指导案例33号：甲公司诉乙公司买卖合同纠纷案**\n\n**基本案情**\n\n2019年，甲公司向乙公司供货。\n\n**裁判理由**\n\n乙公司没有提出异议。\n\n**结论**\n\n{甲公司}应当保留送货单',
  // Told in the next sentence, in the lines below, or in a court's own words
  '浙江高院的一个案例很有参考价值。甲公司和乙公司签了供货合同，王某甲口头担保。',
  '**案例一：（2021）京01民终123号**\n- 案情：甲公司向乙公司供货。\n- 裁判：王某甲承担连带责任。\n\n**结论**\n\n{王某甲}应当还款',
  '（2019）粤03民终2345号案与本案类似：甲公司拖欠货款，法院判决王某甲担责。',
  '（2021）京01民终123号判决认为：“本案中，甲公司未提出异议。”这对{甲公司}有利',
  '某甲公司诉某乙公司买卖合同纠纷案（入库编号2023-08-2-084-012）',
  // What the model concludes from them
  '（2021）京01民终123号案中，甲公司逾期付款，法院判令支付违约金。因此，{王某甲}应当担责',
  '{乙公司}逾期付款（参见（2018）最高法民再12号），{甲公司}可以解除合同',
  '最高法在（2019）最高法民申88号裁定中持此观点。{王某甲}也不能免责',
  '{王某甲}曾在（2021）苏民终12号案中为{乙公司}担保',
  // The client's own case, and what is of use for it
  '{甲公司}诉{乙公司}买卖合同纠纷案，宁波市海曙区人民法院（2024）浙0203民初第88号民事判决书，{甲公司}胜诉',
  '{甲公司}诉{乙公司}买卖合同纠纷一案，（2025）浙0203民初  号，{甲公司}申请保全',
  '{王某甲}报案后，公报案例也支持{甲公司}',
  '{甲公司}诉{乙公司}买卖合同纠纷案，可以参照江苏省高级人民法院（2021）苏民终12号判决',
  '关于{甲公司}诉{乙公司}买卖合同纠纷案的类似案例，检索结果如下：',
  // Examples, and what stands before and behind them
  '{甲公司}可以起诉。例如，甲公司向乙公司购买设备，乙公司不交货。具体到您的情况，{甲公司}已经付款',
  '{乙公司}可以不付款，例如甲公司与乙公司签订买卖合同后甲公司不交货',
  '假设甲公司把厂房租给乙公司，乙公司转租\n\n{甲公司}应当先发函',
  '以甲公司与乙公司签订的合同为例，甲公司不交货，乙公司可以解除',
  '举例如下：\n\n甲公司是出租人，乙公司到期不搬',
  '例如{甲公司}与{乙公司}签订的买卖合同、{乙公司}向{甲公司}出具的对账单',
  '假设{甲公司}起诉{乙公司}，诉讼费约2700元。假如{乙公司}提出反诉，{甲公司}应当答辩',
  '什么是债权转让？比如甲公司欠乙公司钱，乙公司把债权转让给别人。\n\n{甲公司}也可以这样做',
  '举个例子：\n\n- 甲公司欠款；\n- 乙公司担保。\n\n{乙公司}没有担保',
  '示例：“本人{王某甲}自愿为{乙公司}的债务担保。”',
  '{甲公司}和{乙公司}签约后，丁公司可以代为付款',
  '您使用了“甲公司”等代称，请填写{甲公司}的地址',
  // In English
  'We act for {甲公司|Company A}. {乙公司|Company Yi} and Mr. {王某甲|Wang Moujia} owe our client RMB 800,000.',
  '{丙医院|Party C Hospital} and {李某甲|Li Mou Jia} signed. Company Agreement and Li Mouyi are nobody.',
  'For example, Company A sells goods to Company B. Company B fails to pay.\n\nHere {甲公司|Company A} has paid.',
  'Where Company A sells goods to Company D, title passes on delivery.',
]
const name = /\{(?:([^{}"|]+)\|)?([^{}"|]+)\}/g

for (const marked of answers) {
  test(marked, () => {
    const state = begin(REQUEST)
    const answer = marked.replace(name, '$2')
    const restored = marked.replace(name, (_, token, typed) => state.byToken.get(token ?? typed) ?? 'nobody')
    expect(restoreText(answer, state)).toBe(restored)
    expect(streamAnswer(answer, state)).toBe(restored)
  })
}

test('the Company A of a request is no client', () => {
  const state = begin('Translate: "Company A shall pay Company B." 北京鼎川机电有限公司要签这个')
  expect(restoreText('Company A should ask Company Jia.', state)).toBe('Company A should ask 北京鼎川机电有限公司.')
})

function begin(request: string) {
  return sendRequest(request, ['北京鼎川机电有限公司', '宁波海韵贸易有限公司', '海韵医院', '王海涛', '李晓梅'])
}
