// A rule that cries wolf in every contract is soon ignored, and a missed slip costs a client money.

import { expect, test } from 'vitest'
import type { ContractClause } from '../../shared/review/contract'
import { measureCpu } from '../base/testCpu'
import { measureText } from '../documents/pdfWords'
import { findLabelledNames } from '../privacy/labelledNames'
import { isDuplicateOfRule, runContractRules } from './contractRules'
import { parseContractParagraphs } from './parseContract'
import { SAMPLE_CONTRACT_PARAGRAPHS } from './sampleContract'
import { TEST_CONTRACTS } from './testContracts'

function check(text: string, hasParagraphs = true): string[] {
  const { clauses } = parseContractParagraphs(text.trim().split('\n'), { hasParagraphs })
  return runContractRules(clauses).map(({ title }) => title)
}

test.each(Object.entries(TEST_CONTRACTS))('the rules keep silent on a faultless contract: %s', (_name, text) => {
  expect(check(text)).toEqual([])
  expect(check(text, false)).toEqual([])
  // As a scan or a text file has it.
  for (const width of [26, 30, 36, 42]) {
    const lines = text.trim().split('\n')
    expect(check(lines.map((line) => wrapLine(`　　${line}`, width)).join('\n'), false)).toEqual([])
  }
})

/** Ends the line at its width, also within a number or a name. Columns have room for themselves. */
function wrapLine(text: string, width: number): string {
  if (text.includes('\t')) return text
  return Array.from(text).reduce((wrapped, char) => {
    const isFull = measureText(wrapped.slice(wrapped.lastIndexOf('\n') + 1) + char) > width
    return wrapped + (isFull ? '\n' : '') + char
  }, '')
}

test('a name that is broken where it signs is the same', () => {
  const [whole, broken] = ['乙方（盖章）：苏城博瑞', '乙方（盖章）：苏\n城博瑞']
  expect(check(TEST_CONTRACTS.设备采购合同.replace(whole, broken), false)).toEqual([])
})

const slips: [contract: keyof typeof TEST_CONTRACTS, from: string, to: string, title: string][] = [
  ['设备采购合同', '¥1,325,000.00元', '¥1,352,000.00元', '大小写金额不一致'],
  ['设备采购合同', '397,500元', '379,500元', '大小写金额不一致'],
  ['劳动合同', '22000元', '20000元', '大小写金额不一致'],
  ['借款合同', '¥560,000', '￥56,000', '大小写金额不一致'],
  ['技术开发合同', '68万元', '86万元', '大小写金额不一致'],
  ['装修施工合同', '壹拾捌万陆仟元', '壹拾陆万捌仟元', '大小写金额不一致'],
  ['委托代理合同', '80,000元', '8,000元', '大小写金额不一致'],
  ['股权转让协议', '1050万元', '1500万元', '大小写金额不一致'],
  ['房屋租赁合同', '小写：4800元', '小写：8400元', '大小写金额不一致'],
  ['二手车买卖合同', '￥75000元', '￥57000元', '大小写金额不一致'],
  ['仓储合同', '人民币叁元（3元）', '人民币叁拾元（3元）', '大小写金额不一致'],
  ['食堂承包合同', '60000.00元', '600000.00元', '大小写金额不一致'],
  ['商标许可合同', '100,000元', '10,000元', '大小写金额不一致'],

  ['设备采购合同', '2025年9月30日前', '2025年9月31日前', '日期不存在'],
  ['房屋租赁合同', '2027年2月28日', '2027年2月29日', '日期不存在'],
  ['货物运输合同', '2025/12/31', '2025/11/31', '日期不存在'],
  ['广告发布合同', '2025年9月20日', '2025年19月20日', '日期不存在'],
  ['房屋租赁合同', '2027年2月28日', '2024年2月28日', '起止日期颠倒'],
  ['劳动合同', '至2025年9月30日', '至2025年6月30日', '起止日期颠倒'],
  ['借款合同', '2026年4月9日止', '2025年4月9日止', '起止日期颠倒'],
  ['装修施工合同', '2025年10月29日', '2024年10月29日', '起止日期颠倒'],
  ['货物运输合同', '2025/12/31', '2024/12/31', '起止日期颠倒'],
  ['广告发布合同', '2025年12月31日，共', '2024年12月31日，共', '起止日期颠倒'],
  ['食堂承包合同', '2027年8月31日', '2025年8月31日', '起止日期颠倒'],

  ['设备采购合同', '两台', '____台', '存在未填写的占位内容'],
  ['房屋租赁合同', '89.6', '＿＿＿＿', '存在未填写的占位内容'],
  ['物业服务合同', '126,400', 'XXXX', '存在未填写的占位内容'],
  ['委托代理合同', '异地办案的差旅费由甲方据实承担', '差旅费标准待定', '存在未填写的占位内容'],
  ['股权转让协议', '35%的股权，对应', '___%的股权，对应', '存在未填写的占位内容'],
  ['商标许可合同', '签约地点：沪申市', '签约地点：________', '存在未填写的占位内容'],

  ['设备采购合同', '（盖章）：宁州远信精密机械', '（盖章）：宁州远信精工机械', '甲方名称前后不一致'],
  ['房屋租赁合同', '＿＿＿＿＿＿\t乙方（签字）：＿＿＿＿＿＿', '王秀兰 乙方（签字）：林晓文', '承租方名称前后不一致'],
  ['技术开发合同', '澄澈物联网技术有限公司（盖章）', '澄澈科技有限公司（盖章）', '受托方名称前后不一致'],
  ['装修施工合同', '甲方（签字）：赵婉清', '甲方（签字）：赵婉青', '发包人名称前后不一致'],
  ['物业服务合同', '乙方（盖章）：海东安居物业服务集团', '乙方（盖章）：海东安居物业管理', '乙方名称前后不一致'],
  ['二手车买卖合同', '卖方（签字）：董海洋', '卖方（签字）：董海阳', '卖方名称前后不一致'],
  // Here the party that the head names last signs first.
  ['装修施工合同', '甲方（签字）：赵婉清', '乙方（盖章）：江城匠和装饰有限公司', '承包人名称前后不一致'],

  ['保密协议', '6、违约责任：接收方违反本协议的，应当赔偿', '6、接收方泄露保密信息的，应当补偿', '缺少违约责任约定'],
  ['保密协议', '7、争议解决：提交湖城仲裁委员会仲裁。\n8、', '7、', '缺少争议解决约定'],
  ['广告发布合同', '九、本合同自', '八、本合同自', '条款编号重复'],
  ['广告发布合同', '六、乙方漏播、错播的，按照漏一补二的原则补播。\n', '', '条款编号跳号'],
  ['装修施工合同', '６．材料\n', '', '条款编号跳号'],
]

test.each(slips)('%s, with %j written as %j: %s', (contract, from, to, title) => {
  const text = TEST_CONTRACTS[contract]
  expect(text).toContain(from)
  expect(check(text.replace(from, to))).toEqual([title])
})

test('the sample has six slips, in the order of the rules', () => {
  const { clauses } = parseContractParagraphs(SAMPLE_CONTRACT_PARAGRAPHS)
  const results = runContractRules(clauses)
  expect(results.map(({ title, severity, clauseIndex }) => `${title} ${severity} ${clauseIndex}`)).toEqual([
    '日期不存在 high 1',
    '大小写金额不一致 high 2',
    '存在未填写的占位内容 medium 2',
    '甲方名称前后不一致 medium null',
    '缺少签署与生效约定 medium null',
    '条款编号跳号 low 4',
  ])
  expect(results[0]?.originalText).toBe(clauses[1]?.text)
  expect(results[1]).toMatchObject({
    originalText: '人民币壹万元整（¥50,000）',
    analysis: expect.stringContaining('中文大写金额为 10,000 元，紧随其后的数字金额为 50,000 元'),
  })
  expect(results[3]?.analysis).toContain('「北京青禾科技有限公司」、「上海远帆咨询有限公司不为乙方缴纳社会保险」')
})

/** Complete but for what the case is about. */
const SIGNED = '违约方应赔偿。争议由法院管辖。双方签字后生效。'

const passages: [why: string, text: string, titles: string[]][] = [
  [
    'words and figures agree in every usual unit',
    '壹拾万零伍佰元整（100,500元）、拾万元（10万元）、壹亿元（1.0亿元）',
    [],
  ],
  ['one character is no amount in words', '伍元（5元）', []],
  ['what follows is a time limit', '伍万陆仟元，3日内付清；伍仟元（3日内付清）；壹万元3日内付清', []],
  ['what follows is a price', '叁佰元（30元/天）', []],
  ['two dates that are no period', '甲方收到2025年7月1日的租金后，补交2025年4月1日的欠款', []],
  [
    'every period counts, not the first alone',
    '2025年1月1日至2025年3月1日，2025年9月1日—2025年8月1日',
    ['起止日期颠倒'],
  ],
  ['a leap day', '2024年2月29日、2025年2月29日、2025-02-30', ['日期不存在', '日期不存在']],
  ['numbers that look like dates', '合同编号 HT-2025-13-45，〔2025〕第2025-13-2号', []],
  ['several blanks of a clause are one finding', '____ ____ ____ 待定', ['存在未填写的占位内容']],
  ['a duty is no name', '甲方：青屿建材有限公司。甲方：负责场地。甲方：按时到场。甲方应提供：营业执照', []],
  ['what stands on the next line is no sum', '（1）支付人民币伍万元\n（2）余款', []],
  ['figures come first', '￥50,000元（大写：伍拾万元整）；30000元，大写叁万元整', ['大小写金额不一致']],
  ['正 stands for 整', '叁万元正（￥30,000元正），叁万元正（￥3,000）', ['大小写金额不一致']],
  [
    'years, days and case numbers are no sums',
    '壹万元（2024）；截至2024-12-31，人民币（大写）壹万元整；确认壹万元（2024）浙0106民初1号',
    [],
  ],
  ['a comma before the figures', '叁拾陆万元整，¥36,000元；壹佰元，200元以内', ['大小写金额不一致']],
  [
    'the same sum with a remark',
    '陆拾捌万元整（86万元，含税）；陆拾捌万元整（860000元，含税）；陆拾捌万元（含税86万元）；86万元（大写陆拾捌万元整；含6%增值税）',
    Array(4).fill('大小写金额不一致'),
  ],
  ['a footnote', '4260万元2（大写：肆仟贰佰陆拾万元整）', []],
  ['a sum with its tax', '不含税价陆拾捌万元（768,400元，含税）；不含税价陆拾捌万元（含税768,400元）', []],
  ['what a remark says of another sum', '叁佰元（30元，按天计）；壹万元（其中5000元，签约时付）', []],
  ['cents, and blanks between thousands', '壹拾伍元玖角整（15.90元），伍拾万元整（小写：¥ 500 000.00）', []],
  [
    'a filled form',
    '月薪__12,000__元（大写：__壹万元整__），自__2025__年__2__月__30__日',
    ['大小写金额不一致', '日期不存在'],
  ],
  ['a number with its label is no date', '合同编号：2025-15-02；交货日期：2025-09-31', ['日期不存在']],
  ['without a year, or in words', '每年9月31日前，签于二〇二五年二月三十日', ['日期不存在', '日期不存在']],
  ['clock times', '自2025年10月1日上午9时起至2025年9月7日18:00止', ['起止日期颠倒']],
  ['the stated length', '期限三年，自2025年1月1日起至2026年12月31日止', ['起止日期与期限不符']],
  [
    'the length of another period behind',
    '免租期自2025年1月1日至2025年3月31日，租期五年；宽限期三天，自2025年4月1日至2025年4月3日，租期五年',
    [],
  ],
  ['a length that fits', '自2025年3月10日至2025年6月7日，共90天；租期12个月，自2025年1月1日至2026年1月1日', []],
  ['sizes, masked numbers and longer words', 'XL、XXXL，账号3103 xxxx 0021，待定作方确认', []],
  ['an empty bracket', '账号【　】', ['存在未填写的占位内容']],
  ['an open word in brackets', '价款为【待定】元', ['存在未填写的占位内容']],
  ['who signs fills in the rest', '\n甲方（签字）：____\n身份证号：____\n签订日期：____年__月__日\n', []],
  [
    'a blank between filled lines',
    '\n甲方（盖章）：青屿建材有限公司\n电话：1\n账号：____\n电话：2\n',
    ['存在未填写的占位内容'],
  ],
  [
    'clerks, departments and addresses',
    '甲方：青屿建材有限公司。乙方：陈默。甲方（联系人）：王强。甲方：王强。甲方：工程部。甲方：青屿市二环路2306室',
    [],
  ],
  ['contacts of two persons', '甲方：王秀兰。乙方：林晓雯\n联系人：甲方：王强，乙方：刘芳\n', []],
  [
    'a couple, and two guarantors',
    '甲方：赵国强、孙玉梅。保证人：罗建平\n保证人：林小红\n乙方：陈默。甲方：孙玉梅',
    [],
  ],
  ['any role', '托运方：青屿建材有限公司。承运方：陈默。托运方：青峪物流有限公司', ['托运方名称前后不一致']],
  ['another character', '甲方：青屿建材有限公司。乙方：陈默。户名：青峪建材有限公司', ['甲方名称前后不一致']],
  ['two companies of like names', '甲方：青屿建材有限公司。乙方：青峪建材有限公司。户名：青屿建材有限公司', []],
  ['nobody is 丙方', '甲方：青屿建材有限公司。乙方：陈默。由丙方担保', ['没有写明丙方是谁']],
  ['instalments', '总价10,000元，先付40%，即4,000元，再付60%，即5,000元', ['比例与金额不符']],
  ['half of one instalment', '先付20%，即1,000元，再付50%，即5,000元，余下30%，即3,000元', ['比例与金额不符']],
  ['shares of several things', '总价10,000元，先付40%，即4,000元；逾期的另付5%，即200元', []],
  ['a price and its tax', '总价106元，其中不含税价款100元，增值税（税率6%）16元', ['税额与总额不符']],
  [
    'valid ones in groups, in wide characters and before another number',
    '身份证号：110105 19491231 002x，身份证号１１０１０５１９４９１２３１００２Ｘ，身份证号440524188001010014 2024年',
    [],
  ],
  ['an identity number', '身份证号：310104196203158424，身份证号码：31010419620315842', ['身份证号有误']],
  [
    'who signs in a table',
    '甲方：青屿建材有限公司。乙方：陈默。\n甲方\n乙方\n青屿实业有限公司\n陈默\n',
    ['甲方名称前后不一致'],
  ],
  ['a note behind the name', '甲方：青屿建材有限公司。甲方（盖章）：青屿建材有限公司（公章）', []],
]

test('a party may sign without a word for it, but has a name at the head', () => {
  const blanks = '甲方：____\n乙方：____\n身份证号：____\n____年__月__日'
  expect(check(`${SIGNED}\n${blanks}`)).toEqual([])
  expect(check(`${blanks}\n${SIGNED}`)).toEqual(['存在未填写的占位内容'])
})

test('the blanks of those who sign are none of the contract', () => {
  const blank = '法定代表人或委托代理人：\n______\n2024年3月22日'
  const signatures = `甲方：（公章）\n青屿建材有限公司\n${blank}\n乙方：（公章）\n陈默建材有限公司\n${blank}`
  expect(check(`${SIGNED}\n${signatures}\n附件：清单\n甲方应于三日内交付。`)).toEqual([])
  expect(check(`${SIGNED}\n签署人：______\n姓名：\n签署人：______\n姓名：陈默\n附件。`)).toEqual([])
})

test('a partner who signs as another is noticed, and somebody who signs for him isn’t', () => {
  const partners = `合伙人：丁国梁\n合伙人：马思源\n${SIGNED}\n合伙人签字：\n`
  expect(check(`${partners}丁国梁：____ 马思远：____`)).toEqual(['签字人名称前后不一致'])
  expect(check(`${partners}丁国梁 代理人：马思远`)).toEqual([])
  expect(check(`${partners}丁国梁 马思源 见证：马思远`)).toEqual([])
})

test.each(passages)('%s', (_why, text, titles) => {
  const clause: ContractClause = { index: 0, heading: '合同全文', text: `${text}。${SIGNED}` }
  expect(runContractRules([clause]).map(({ title }) => title)).toEqual(titles)
})

const numberings: [headings: string[], titles: string[]][] = [
  [
    ['1. 甲', '2. 乙', '2. 丙', '5. 丁'],
    ['条款编号重复', '条款编号跳号'],
  ],
  [['第一条', '第五条'], []],
  [['3、', '2、', '3、'], []],
  [['第九十九条', '第一百条', '第一百零一条', '第102条'], []],
]

test.each(numberings)('the numbers of the clauses: %j', (headings, titles) => {
  const clauses = headings.map((heading, index) => ({ index, heading, text: SIGNED }))
  expect(runContractRules(clauses).map(({ title }) => title)).toEqual(titles)
})

const references: [text: string, titles: string[]][] = [
  ['按第五条、第3.2款和第二条第（二）项', []],
  ['按第六条第2款', ['引用的条款不存在']],
  ['违反第3.4条的', ['引用的条款不存在']],
  ['违反第二条第（三）项的', ['引用的条款不存在']],
  ['依照《民法典》第五百七十七条、第五百七十八条和该法第九条', []],
  ['主合同第八条及本合同第八条', ['引用的条款不存在']],
  ['本协议终止后，第三条及第十一条继续有效', ['引用的条款不存在']],
  ['按民法典的规定，第五百七十七条适用', []],
  ['依照民法典第五百七十七条和仲裁规则第五十八条', []],
  ['依《劳动合同法》第四十条解除的，按第四十七条补偿', []],
  ['依劳动合同法第四十条解除的，按第四十七条和本合同第八条补偿', ['引用的条款不存在']],
  ['依《劳动合同法》第四十条解除的，应当补偿；违反第八条的除外', ['引用的条款不存在']],
  ['原合同按第九条修改如下：“第十二条 甲”', []],
]

test.each(references)('a reference must lead somewhere: %s', (text, titles) => {
  const lines = [
    '第一条 甲',
    text,
    '第二条 乙',
    '（一）丙；',
    '（二）丁。',
    '第三条 戊',
    '3.1 己',
    '3.2 庚',
    '第四条 辛',
    '第五条 壬',
    SIGNED,
  ]
  expect(check(lines.join('\n'))).toEqual(titles)
})

test('a contract may say in other words that it is signed, and what follows a delay', () => {
  const sign = ['甲方签名：', '甲方（签章）：', '借款人：陈刚（捺印）', '本协议壹式贰份。']
  const delay = '逾期还款的，按月息1%计。争议提交人民法院。'
  for (const words of sign) expect(check(`借条\n${delay}\n${words}`)).toEqual([])
  expect(check(`借条\n${delay}`)).toEqual(['缺少签署与生效约定'])
})

test('no contract is advised to agree on what the law forbids', () => {
  const advise = (title: string, contractType?: string) =>
    runContractRules([{ index: 0, heading: '合同全文', text: `${title}\n双方签字后生效` }], contractType).map(
      ({ title: found, analysis }) => `${found} ${analysis}`,
    )
  for (const title of ['劳动合同书', '竞业限制协议']) expect(advise(title)).toEqual([])
  expect(advise('合同书', 'labor')).toEqual([])
  expect(advise('租赁合同补充协议')).toEqual([])
  for (const lease of [advise('商铺租赁合同'), advise('合同书', 'lease'), advise('建设工程施工合同')]) {
    expect(lease).toEqual([expect.stringContaining('缺少违约责任'), expect.stringContaining('专属管辖，不能另选法院')])
  }
  for (const title of ['离婚协议书', '遗赠扶养协议', '婚内财产约定', '子女抚养协议', '遗产分割协议']) {
    expect(advise(title), title).toEqual([expect.stringContaining('缺少违约责任')])
  }
  expect(advise('劳务派遣协议\n根据《中华人民共和国劳动合同法》')).toHaveLength(2)
})

test('a model repeats a rule only when it tells the same of the same clause', () => {
  const amounts = runContractRules([{ index: 2, heading: '第二条', text: `壹万元（¥50,000）。${SIGNED}` }])
  const repeats = (clauseIndex: number | null, title: string) => isDuplicateOfRule({ clauseIndex, title }, amounts)
  expect(repeats(2, '付款金额大小写不一致')).toBe(true)
  expect(repeats(3, '付款金额大小写不一致')).toBe(false)
  expect(repeats(2, '违约金金额过高')).toBe(false)

  const text = `第一条 甲\n第二条 乙\n第三条 按第九条于2025年9月31日交付，余下的另行通知。${SIGNED}`
  const delivery = runContractRules(parseContractParagraphs(text.split('\n'), { hasParagraphs: true }).clauses)
  const isRepeat = (title: string) => isDuplicateOfRule({ clauseIndex: 2, title }, delivery)
  expect(['交付日期不存在', '日期错误', '引用的第九条不存在'].map(isRepeat)).toEqual([true, true, true])
  expect(['余下的交付日期由乙方决定', '引用了已废止的合同法'].map(isRepeat)).toEqual([false, false])

  const { clauses } = parseContractParagraphs(SAMPLE_CONTRACT_PARAGRAPHS)
  const sample = runContractRules(clauses)
  expect(isDuplicateOfRule({ clauseIndex: null, title: '甲方主体前后不一致' }, sample)).toBe(true)
  expect(isDuplicateOfRule({ clauseIndex: null, title: '缺少当事人送达地址' }, sample)).toBe(false)
  expect(isDuplicateOfRule({ clauseIndex: null, title: '缺少争议解决条款' }, sample)).toBe(false)
})

test('a text made to freeze the program is read at once', () => {
  const runs = [
    '一',
    '壹',
    '甲方（',
    '甲方：',
    '甲方',
    '_',
    '2025年',
    '1,',
    '万',
    ' ',
    '元（',
    '（甲方',
    '1 ',
    '5% ',
    '第9条、',
  ]
  const time = measureCpu(() => {
    for (const run of runs) {
      const text = run.repeat(40_000 / run.length)
      runContractRules(parseContractParagraphs([text, `第一条 ${text}`, `第二条 ${text}元`]).clauses)
      findLabelledNames(text)
    }
  })
  // Time that grew with the square would be minutes.
  expect(time).toBeLessThan(20_000)
}, 300_000)
