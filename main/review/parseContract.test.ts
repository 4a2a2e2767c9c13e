import { expect, test } from 'vitest'
import { parseContractParagraphs } from './parseContract'
import { SAMPLE_CONTRACT_PARAGRAPHS } from './sampleContract'

const headings = (paragraphs: string[]) => parseContractParagraphs(paragraphs).clauses.map(({ heading }) => heading)
const text = (paragraphs: string[]) =>
  parseContractParagraphs(paragraphs)
    .clauses.map((clause) => clause.text)
    .join('\n')
const parties = (...paragraphs: string[]) =>
  parseContractParagraphs(paragraphs).parties.map(({ role, name }) => `${role} ${name}`)

test('the sample has a head, six clauses and two parties', () => {
  const parsed = parseContractParagraphs(SAMPLE_CONTRACT_PARAGRAPHS)
  expect(parsed.clauses).toHaveLength(7)
  expect(parsed.clauses[0]).toEqual({
    index: 0,
    heading: '合同头部',
    text: '劳动合同书\n甲方：北京青禾科技有限公司\n乙方：张三',
  })
  expect(parsed.clauses[1]?.heading).toBe('第一条 本合同期限为两年，自2025年2月30日…')
  expect(parsed.warnings).toEqual([])
  expect(parsed.parties).toEqual([
    { role: '甲方', name: '北京青禾科技有限公司' },
    { role: '乙方', name: '张三' },
  ])
})

test('a contract is split where its outermost numbering runs, not at the items of a clause', () => {
  const items = ['1、甲', '2、乙', '3、丙', '4、丁']
  expect(headings(['第一条 价款', ...items, '第二条 交付', '第八条 争议解决。双方协商', ...items])).toEqual([
    '第一条 价款',
    '第二条 交付',
    '第八条 争议解决',
  ])
  expect(headings(['１．付款', '1.1 定金', '２．交付', '３．验收'])).toEqual(['１．付款', '２．交付', '３．验收'])
})

test('a contract with hardly any clauses comes with a word of warning', () => {
  const few = ['识别出的条款较少，请核对文档是否为完整合同']
  const none = ['未识别到条款编号结构，将整体作为单一条款审查']
  expect(parseContractParagraphs(['合同', '第一条 甲', '第二条 乙']).warnings).toEqual([])
  expect(parseContractParagraphs(['第一条 甲', '第二条 乙']).warnings).toEqual(few)
  expect(parseContractParagraphs(['合同', '第一条 甲']).warnings).toEqual(none)
  expect(parseContractParagraphs([])).toEqual({
    clauses: [{ index: 0, heading: '合同全文', text: '' }],
    warnings: none,
    parties: [],
  })
})

const joined: [why: string, lines: string[], text: string][] = [
  [
    'a sentence goes on across the end of a page',
    ['甲方应于合同签订之日起十五日内向乙方支付', '第 3 页', '-- 3 of 12 --', '首期款项。'],
    '甲方应于合同签订之日起十五日内向乙方支付首期款项。',
  ],
  [
    'a line that ends early is whole, but for the room that a sum needs',
    [
      '1.1 工程地点：青屿市城南区中山路288号',
      '1.2 施工面积以双方现场测量并签字确认的为准，总价人民币壹拾陆万捌仟元整',
      '（¥168,000.00）。',
      '鉴于承包人具有相应资质，双方约定如下',
    ],
    '1.1 工程地点：青屿市城南区中山路288号\n1.2 施工面积以双方现场测量并签字确认的为准，总价人民币壹拾陆万捌仟元整（¥168,000.00）。\n鉴于承包人具有相应资质，双方约定如下',
  ],
  ['a title stays alone', ['劳动合同书', '甲方：某公司'], '劳动合同书\n甲方：某公司'],
  [
    'labels and items begin a line',
    ['甲方：宁州远信精密机械设备有限公司', '地址：宁州市高新区聚贤路一百八十八号', '法定代表人：周凯', '双方约定如下'],
    '甲方：宁州远信精密机械设备有限公司\n地址：宁州市高新区聚贤路一百八十八号\n法定代表人：周凯\n双方约定如下',
  ],
]

test.each(joined)('lines of a page: %s', (_why, lines, expected) => {
  expect(text(lines)).toBe(expected)
})

test('the paragraphs of a Word file are never joined', () => {
  const lines = ['本合同未尽事宜由双方另行协商并签订补充协议', '补充协议与本合同具有同等效力']
  const { clauses } = parseContractParagraphs(lines, { hasParagraphs: true })
  expect(clauses[0]?.text).toBe(lines.join('\n'))
})

test('a party has the name that stands behind its label', () => {
  expect(parties('甲方（盖章）：', '甲方：青屿建材有限公司（以下简称甲方）', '甲乙双方：协商一致')).toEqual([
    '甲方 青屿建材有限公司',
  ])
  // Two columns, and a label that gives one party two roles.
  expect(parties('出租方（甲方）：王秀兰 身份证号：310104', '甲方（签字）：王秀兰 乙方（签字）：')).toEqual([
    '出租方 王秀兰',
    '乙方 ',
  ])
  // The row of a table in a PDF.
  expect(parties('买方（甲方） 湖城晨曦有限公司 卖方（乙方） 王秀兰', '乙方（签字）：王秀蓝')).toEqual([
    '甲方 湖城晨曦有限公司',
    '乙方 王秀兰',
  ])
  // Its cells in a Word file.
  expect(parties('出卖人：', '湖城晨曦有限公司', '买受人：', '王秀兰', '买受人（签字）：', '2026年3月1日')).toEqual([
    '出卖人 湖城晨曦有限公司',
    '买受人 王秀兰',
  ])
  expect(parties('甲方：晨曦（湖城）有限公司（以下简称晨曦公司）')).toEqual(['甲方 晨曦（湖城）有限公司'])
  expect(parties('发包单位：第三纺织厂（以下简称“甲方”）', '甲方（盖章）：第三纺织厂')).toEqual(['甲方 第三纺织厂'])
  expect(parties('出卖人：沈国梁（下称乙方）', '乙方（签字）：')).toEqual(['出卖人 沈国梁'])
  expect(parties('买方（以下简称“甲方”）：第三纺织厂', '甲方（盖章）：')).toEqual(['甲方 第三纺织厂'])
  expect(parties('委托方（甲方）名称：云州水文中心', '乙方：张　三', '丙方：北京青禾有限公司法定代表人：周凯')).toEqual(
    ['甲方 云州水文中心', '乙方 张三', '丙方 北京青禾有限公司'],
  )
})

test('a contract may call its parties as it likes', () => {
  const clauses = ['第一条 保管', '第二条 费用', '付款人：青屿银行']
  const storage = ['存货人：大连渔歌食品有限公司', '保管人：王秀兰', '收货人：张三', '监理人：青屿监理有限公司']
  expect(parties(...storage, ...clauses)).toEqual(['存货人 大连渔歌食品有限公司', '保管人 王秀兰'])
  expect(parties('合伙人：丁国梁，男', '合伙人：沈巧云，女', ...clauses, '合伙人：沈巧芸')).toEqual([
    '合伙人 丁国梁',
    '合伙人 沈巧云',
  ])
  expect(parties('特许人', '青屿餐饮有限公司', '加盟商', '陈默', ...clauses)).toEqual([
    '特许人 青屿餐饮有限公司',
    '加盟商 陈默',
  ])
  expect(parties('甲方', '乙方', '名称：青屿餐饮有限公司', '地址：青屿市', '名称：第三纺织厂')).toEqual([
    '甲方 青屿餐饮有限公司',
    '乙方 第三纺织厂',
  ])
  expect(
    parties('甲方（用人单位）', '名称', '青屿餐饮有限公司', '乙方（劳动者）', '姓名', '陈默', '电话', '1'),
  ).toEqual(['甲方 青屿餐饮有限公司', '乙方 陈默'])
  expect(parties('（1）李明远，身份证号：330（“转让方”）；', '（2）青屿餐饮有限公司（“受让方”）。')).toEqual([
    '转让方 李明远',
    '受让方 青屿餐饮有限公司',
  ])
  expect(parties('青屿餐饮有限公司（以下简称“甲方”）', '陈默（以下简称“乙方”）')).toEqual([
    '甲方 青屿餐饮有限公司',
    '乙方 陈默',
  ])
})

test('neither a table of contents nor a cell of a table begins a clause', () => {
  const { clauses } = parseContractParagraphs(
    ['第一条 定义 2', '第二条 价款……3', '第三条 其他 3', '第一条 定义', '第二条 价款', '第三条 其他'],
    { hasParagraphs: true },
  )
  expect(clauses.map(({ heading }) => heading)).toEqual(['合同头部', '第一条 定义', '第二条 价款', '第三条 其他'])
  const lines = ['1 仓储物', '2 费用', '35 元/吨', '4 其他', '5 争议', '附件', '1 冷库', '2 叉车', '1 套', '12 个月']
  const numbered = parseContractParagraphs(lines, { hasParagraphs: true })
  expect(numbered.clauses.map(({ heading }) => heading)).toEqual(lines.filter((line) => !/元|附|套|月/.test(line)))
})

test('a couple is one party, and so is whoever is quoted as one', () => {
  expect(parties('甲  方：赵国强、孙玉梅（夫妻）', '乙方：周婷，女，汉族')).toEqual([
    '甲方 赵国强、孙玉梅',
    '乙方 周婷',
  ])
  const quoted = ['转让方：李明远（“甲方”）', '受让方：北京鼎晟有限公司（“乙方”）', '甲方：李明远', '乙方（盖章）：']
  expect(parties(...quoted)).toEqual(['转让方 李明远', '受让方 北京鼎晟有限公司'])
})

test('who signs as 买方 is the 甲方 of the head, and an employee, a founder or a builder is a party', () => {
  const head = ['买方（甲方）：张三', '卖方（乙方）：青屿建材有限公司']
  expect(parties(...head, '第一条 标的', '买方（签字）：张三', '卖方（公章）：青屿建材有限公司')).toEqual([
    '甲方 张三',
    '乙方 青屿建材有限公司',
  ])
  expect(parties('雇主：青屿建材有限公司', '雇员：张三')).toEqual(['雇主 青屿建材有限公司', '雇员 张三'])
  expect(parties('投资方：青屿投资有限公司', '创始股东：张三', '创始股东：李四', '第一条 投资')).toEqual([
    '投资方 青屿投资有限公司',
    '创始股东 张三',
    '创始股东 李四',
  ])
  expect(parties('建设单位：青屿建材有限公司', '施工单位：第三建筑公司', '乙方：张三', '工作单位：第三纺织厂')).toEqual(
    ['建设单位 青屿建材有限公司', '施工单位 第三建筑公司', '乙方 张三'],
  )
})

test('a party from abroad has a name too', () => {
  expect(parties('卖方（Seller）：Acme Trading Co., Ltd.（下称卖方）', '买方：青屿建材有限公司')).toEqual([
    '卖方 Acme Trading Co., Ltd.',
    '买方 青屿建材有限公司',
  ])
  expect(parties('甲方：John Smith护照号：E12345678', '乙方：Authorized Signature ____', '丙方：XXX')).toEqual([
    '甲方 John Smith',
    '乙方 ',
    '丙方 ',
  ])
  const named = ['买方 Nordwind Handels GmbH', '卖方 宁波华信进出口有限公司']
  expect(parties('The Buyer 买方: Nordwind Handels GmbH', 'The Seller 卖方: 宁波华信进出口有限公司')).toEqual(named)
  expect(parties('买方/Buyer: Nordwind Handels GmbH', 'Seller（卖方）：宁波华信进出口有限公司')).toEqual(named)
})

test('what is no name is none', () => {
  const lines = [
    '甲方：________',
    '乙方应提供下列资料：身份证复印件',
    '甲方向丙方保证如下：标的权属清楚',
    '丁方（签字）：日期：',
    '丁方：1.提供场地',
  ]
  expect(parties(...lines, `戊方：${'长'.repeat(31)}`)).toEqual(['甲方 ', '丁方 ', '戊方 '])
  const roles = ['甲方', '乙方', '丙方', '丁方', '戊方', '供方', '需方']
  expect(parties(...roles.map((role) => `${role}：某${role.charAt(0)}公司`))).toHaveLength(6)
})
