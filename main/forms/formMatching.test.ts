// What an older document may put into a form. A wrong party or sum would be filed, so most cases are about what stays out.

import { describe, expect, test } from 'vitest'
import { type ExtractedValue, extractByRules } from '../../shared/documents/extraction'
import { previewFormText } from '../../shared/forms/formFill'
import type { FormSchema, FormSlot, FormValues, SlotType } from '../../shared/forms/formTypes'
import { measureText } from '../documents/pdfWords'
import { joinBrokenLines } from './brokenLines'
import { getFormSchema } from './formCatalogue'
import { llmLeakIntoDeterministicSlots, mapExtractionToSlots } from './formMatching'
import { compileTestForm, makeTable } from './testForms'

const FIRST = '11010519491231002X'
const SECOND = '110105198705063212'
const LOAN = '民事起诉状（民间借贷纠纷）'

/** What the text gives the form, by label. `names` stand in the form already, in the order of its parties. */
function read(formId: string, text: string, names: string[] = [], types?: SlotType[]): FormValues {
  const schema = getFormSchema(formId) as FormSchema
  const parties = schema.slots.filter(({ carryFrom }) => carryFrom === '当事人')
  const known = Object.fromEntries(names.map((name, index) => [parties[index]?.key, name]))
  const { values } = mapExtractionToSlots(schema, text, extractByRules(text), { known })
  const wanted = schema.slots.filter(({ key, type }) => values[key] && (!types || types.includes(type)))
  return Object.fromEntries(wanted.map(({ key, label }) => [label, values[key] ?? '']))
}

describe('a number belongs to whom the text lists it for', () => {
  const defendant = { 被告·身份证号: SECOND, 被告·联系电话: '13900139000' }
  test.each<[why: string, text: string, values: FormValues]>([
    ['in a line', `被告：李四，男，汉族，教师，住上海市，身份证号${SECOND}，联系电话：13900139000。`, defendant],
    ['without a colon', `被告李四，身份证号${SECOND}，联系电话13900139000。`, defendant],
    ['in lines of their own', `原告：张三\n被告：李四\n身份证号：${SECOND}\n电话：13900139000`, defendant],
    ['in brackets', `原告张三与被告李四（身份证号${SECOND}，电话13900139000）签订合同。`, defendant],
    ['in cells', `被告\n姓名（名称）：李　四\n职业：教师\n身份证号\n${SECOND}\n联系电话\n13900139000`, defendant],
    ['with a second role', `答辩人（被告）：李四，身份证号${SECOND}，联系电话：13900139000。`, defendant],
    ['with it before the name', `被告：（借款人）李四，身份证号${SECOND}，联系电话：13900139000。`, defendant],
    ['of the second defendant', `被告一：李四\n被告二：王五，身份证号${SECOND}`, {}],
    ['of a witness', `原告：张三\n证人：赵六，电话13700137000`, {}],
    ['of a lawyer', `原告：张三\n委托诉讼代理人：王律，海堤律所律师，电话13700137000`, {}],
    ['of a party’s lawyer', '委托诉讼代理人（原告）：王律，电话13700137000', {}],
    ['of who signs for a party', '原告（委托代理人）：王律，电话13700137000', {}],
    ['of a lawyer in the same line', '原告：张三，男，律师王律电话13700137000', {}],
    ['of a relative', `原告：张三，男，其妻周敏，电话13700137000，身份证号${SECOND}`, {}],
    ['of the people of a company', '原告：远景公司，住所地北京市，财务，电话13700137000', {}],
    ['of somebody behind it', '原告：张三，联系电话13700137000（刘经理）', {}],
    ['before the name', '原告：张三\n13800138000 李四\n13900139000 王五', {}],
    [
      'in columns',
      `原告：张三　被告：李四\n电话：13800138000　电话：13900139000`,
      { 原告·联系电话: '13800138000', 被告·联系电话: '13900139000' },
    ],
    ['in one of two columns', `原告：张三　被告：李四\n电话：13800138000`, {}],
    ['in a chat', `张三：对方身份证号${SECOND}\n李四：13900139000`, {}],
    ['in a story', '原告用13800138000联系被告。', {}],
    ['and nobody is named', `${FIRST}，${SECOND}`, { 原告·身份证号: FIRST, 被告·身份证号: SECOND }],
  ])('%s', (_why, text, values) => {
    expect(read(LOAN, text, [], ['idCard', 'phone'])).toEqual(values)
  })
})

test('names that stand in the form tell who is who, whatever the document calls them', () => {
  const text = `原告：张三，男，1949年12月31日出生，身份证号${FIRST}。\n被告：李四，身份证号${SECOND}。\n诉讼请求：判令被告偿还借款本金1000元。`
  const [answering, opposed] = [
    { 答辩人·性别: '男', 答辩人·出生日期: '1987-05-06', 答辩人·身份证号: SECOND },
    { 对方当事人·身份和住所情况: `张三，男，1949年12月31日出生，公民身份号码${FIRST}` },
  ]
  expect(read('民事答辩状', text)).toEqual({ '答辩人·姓名（名称）': '李四', ...answering, ...opposed })
  expect(read('民事答辩状', text, ['李四'])).toEqual({ ...answering, ...opposed })
  expect(read('民事答辩状', text.replace('被告：李四', '被告：王五\n被告：李四'))).toEqual(opposed)
  // Of the client's other case only what is his.
  expect(read(LOAN, text, ['张三', '王五'])).toEqual({
    原告·性别: '男',
    原告·出生日期: '1949-12-31',
    原告·身份证号: FIRST,
  })
})

test.each([
  ['个体工商户', { 原告·职业: '个体工商户' }],
  ['司机', { 原告·职业: '司机' }],
  ['网店店主', { 原告·职业: '网店店主' }],
  ['在读学生', { 原告·职业: '在读学生' }],
  ['在湖城第三中学任教师', { 原告·工作单位: '湖城第三中学', 原告·职业: '教师' }],
  ['任职于湖城教育局', { 原告·工作单位: '湖城教育局' }],
  ['江苏苏南精密机械有限公司职员', { 原告·工作单位: '江苏苏南精密机械有限公司', 原告·职业: '职员' }],
])('what a man does, %s, ends no list of what is his', (work, values) => {
  const text = `原告：沈国梁，男，汉族，${work}，身份证号${FIRST}，住上海市徐汇区天平路1号，电话13800138000`
  const others = { 原告·身份证号: FIRST, 原告·住所地: '上海市徐汇区天平路1号', 原告·联系电话: '13800138000' }
  expect(read(LOAN, text)).toMatchObject({ ...values, ...others })
  // The other one is somebody.
  expect(read(LOAN, text.replace(work, '会计周敏'))).not.toHaveProperty('原告·身份证号')
})

test.each([
  ['住在', '住所地'],
  ['家住', '住所地'],
  ['家庭住址：', '住所地'],
  ['户籍在', '住所地'],
  ['现在住', '经常居住地'],
  ['现居', '经常居住地'],
  ['暂住于', '经常居住地'],
])('an address begins behind %s', (words, field) => {
  const text = `原告：沈国梁，男，${words}上海市徐汇区天平路1号，电话13800138000`
  expect(read(LOAN, text, [], ['address'])).toEqual({ [`原告·${field}`]: '上海市徐汇区天平路1号' })
})

test.each([
  ['海堤电子（苏州）有限公司'],
  ['海堤电子(苏州)有限公司', '海堤电子（苏州）有限公司'],
  ['Sea Wall (Asia) Limited'],
  ['John Michael Carter'],
  ['张　三', '张三'],
])('%s has in the form the name that the court knows', (written, name = written) => {
  const text = `原告：${written}，电话13800138000。`
  expect(read(LOAN, text)).toEqual({ '原告·姓名（名称）': name, 原告·联系电话: '13800138000' })
  expect(read(LOAN, text, [name.replace(/[（）]/g, '')])).toEqual({ 原告·联系电话: '13800138000' })
})

test('each further party of an appeal stands once, also whoever only was sued before', () => {
  const text = `民事上诉状
上诉人（原审原告）：张三，男。
被上诉人（原审被告）：李四，男。
被上诉人（原审第三人）：王五，男。
原审被告：赵六，男。
一审第三人：陈七，男。
上诉理由：原审原告张三（男）没有收到传票。`
  expect(read('民事上诉状', text)).toMatchObject({
    其他被上诉人·身份和住所情况: '王五，男',
    原审其他当事人·身份和住所情况: '赵六，男；陈七，男',
  })
})

test('further parties of whom nothing is told aren’t left out', () => {
  const head = '原告：张三\n被告：李四\n被告二：海堤（苏州）有限公司\n被告\n王五\n第三人：赵六（下落不明）\n第三人：无'
  const text = `${head}\n诉讼请求：还款。\n事实与理由：被告：陈七可以作证。`
  expect(read(LOAN, `民事起诉状\n${text}`)).toMatchObject({
    其他被告·身份和住所情况: '海堤（苏州）有限公司；王五',
    第三人·身份和住所情况: '赵六',
  })
  // In the record of a hearing others are spoken of.
  expect(read(LOAN, `庭审笔录\n${text}`)).not.toHaveProperty('其他被告·身份和住所情况')
})

test.each([
  ['behind one another', '被告：李四、王五（夫妻）', '王五'],
  ['with what is told of each', '被告：李四，男；王五，女', '王五，女'],
  ['in a numbered list', '被告：\n1.李四，男\n2.王五，女', '王五，女'],
  ['with the number first', '第一被告：李四，男\n第二被告：王五，女', '王五，女'],
  ['with spread words', '被 告 一：李四，男\n被 告 二：王五，女', '王五，女'],
  ['without a colon', '被告一 李四，男\n被告二 王五，女', '王五，女'],
  ['with letters', '被告A：李四，男\n被告B：王五，女', '王五，女'],
  ['with a letter right before the name', '被告A李四，男\n被告B王五，女', '王五，女'],
  ['with numbers in circles', '被告①：李四，男\n被告②：王五，女', '王五，女'],
  ['behind ten others', '被告一：李四，男\n被告十一：王五，女', '王五，女'],
  ['joined later', '被告：李四，男\n追加被告：王五，女', '王五，女'],
])('two defendants %s are two', (_how, defendants, other) => {
  const text = `民事起诉状\n原告：张三\n${defendants}\n诉讼请求：还款。\n事实与理由：\n1.借款。\n2.赵六可以作证。`
  expect(read(LOAN, text)).toMatchObject({ '被告·姓名（名称）': '李四', 其他被告·身份和住所情况: other })
})

test('a party who is something else besides isn’t left out', () => {
  const text = `民事起诉状
原告：陆晓晨，男
原告兼法定代理人：陆建平，男
被告一：海堤有限公司
被告二（兼被告一法定代表人）：李四，男
被告三暨保证人：王五，女`
  expect(read(LOAN, text)).toMatchObject({
    '原告·姓名（名称）': '陆晓晨（法定代理人：陆建平）',
    其他原告·身份和住所情况: '陆建平，男',
    其他被告·身份和住所情况: '李四，男；王五，女',
  })
})

test('whoever runs a shop stands beside it', () => {
  const owner = `龚志勇，男，1980年10月2日出生，身份证号${FIRST}`
  const text = `民事起诉状\n原告：成都市武侯区老麻匠火锅店，经营场所成都市武侯区玉洁东街12号\n经营者：${owner}\n被告：李四`
  expect(read('民事起诉状（通用）', text)).toEqual({
    '原告·姓名（名称）': '成都市武侯区老麻匠火锅店',
    '原告·法定代表人（主要负责人）及职务': '龚志勇，经营者',
    原告·住所地: '成都市武侯区玉洁东街12号',
    '被告·姓名（名称）': '李四',
  })
})

test('a public body is a party like any other', () => {
  const text = `民事起诉状
原告：张三
被告：青溪村村民委员会，住所地青溪县青溪镇青溪村1号，负责人：王五，主任
第三人：青溪县水利局
诉讼请求：支付青苗补偿费。`
  expect(read('民事起诉状（通用）', text)).toMatchObject({
    '被告·姓名（名称）': '青溪村村民委员会',
    '被告·法定代表人（主要负责人）及职务': '王五，主任',
    被告·住所地: '青溪县青溪镇青溪村1号',
    第三人·身份和住所情况: '青溪县水利局',
  })
  // 江苏 could be somebody, and a note is no part of the name.
  const office = '江苏徐州市七里沟街道办事处'
  for (const written of [
    `${office}，住所地徐州市解放南路200号`,
    `${office}（出租人），负责人：王五`,
    `${office}（出租人）`,
  ]) {
    expect(read('民事起诉状（通用）', `民事起诉状\n原告：${written}\n被告：张三`)).toMatchObject({
      '原告·姓名（名称）': office,
    })
  }
})

test('an appeal is answered by whoever it is against, not by whoever was sued', () => {
  const answer = (appellee: string, ...others: string[]) => {
    const against = [appellee, ...others].map((party) => `被上诉人${party}`).join('\n')
    return read('民事答辩状', `民事上诉状\n上诉人（原审被告）：张三，男\n${against}`)
  }
  const opposed = { 对方当事人·身份和住所情况: '张三，男' }
  expect(answer('（原审原告）：李四，男')).toEqual({ '答辩人·姓名（名称）': '李四', 答辩人·性别: '男', ...opposed })
  // Either may be the client.
  expect(answer('（原审原告）：李四，男', '（原审第三人）：王五，男')).toEqual(opposed)
})

test.each([
  '上诉人因与被上诉人买卖合同纠纷一案',
  '上诉人张三因买卖合同纠纷一案',
  '上诉人与被上诉人之间买卖合同纠纷一案',
])('an appeal names the matter without the words before it: %s', (matter) => {
  const text = `民事上诉状\n上诉人：张三\n被上诉人：李四\n${matter}，不服原判。`
  expect(read('民事上诉状', text)).toMatchObject({ 原审·案由: '买卖合同纠纷' })
})

test('a scanned complaint tells the same, wherever its lines end', () => {
  const text = `民事起诉状
原告：张三，男，1949年12月31日出生，汉族，教师，住江苏省无锡市新吴区旺庄街道春潮园二区118号402室，公民身份号码${FIRST}，联系电话：13800138000。
被告：海堤精密电子有限公司，住所地无锡市新吴区锡梅路58号
法定代表人：李四，总经理。
诉讼请求：
1.判令被告偿还借款本金人民币350,000元及利息12,600元；
2.判令被告承担诉讼费。
事实与理由：
2024年3月1日，被告向原告借款400,000元，约定于2024年12月31日前归还，已归还借款本金50,000元，其余至今未还。
此致
无锡市新吴区人民法院`
  const whole = read(LOAN, text)
  expect(whole).toMatchObject({ 本金·尚欠本金: '人民币350,000元', 原告·身份证号: FIRST })
  expect(joinBrokenLines(text)).toBe(text)
  for (let width = 24; width <= 42; width++) {
    const scan = text.split('\n').map((line) => wrapLine(`　　${line}`, width))
    expect(read(LOAN, joinBrokenLines(scan.join('\n').replaceAll('　', ''))), `${width}`).toEqual(whole)
  }
})

/** Ends the line at its width, also within a number. */
function wrapLine(text: string, width: number): string {
  return Array.from(text).reduce((wrapped, char) => {
    const isFull = measureText(wrapped.slice(wrapped.lastIndexOf('\n') + 1) + char) > width
    return wrapped + (isFull ? '\n' : '') + char
  }, '')
}

test('where the client lives and how he is reached, the other side may only propose', () => {
  const schema = getFormSchema('民事答辩状') as FormSchema
  const text = `民事起诉状\n原告：张三\n被告：李四，男，住杭州市西湖区古荡街道1号，电话13900139000`
  const { values, opposing } = mapExtractionToSlots(schema, text, extractByRules(text))
  const read = (found: FormValues) => schema.slots.flatMap(({ key, label }) => (found[key] ? [label] : []))
  expect(read(values)).toEqual(['答辩人·姓名（名称）', '答辩人·性别', '对方当事人·身份和住所情况'])
  expect(read(opposing)).toEqual(['答辩人·住所地', '答辩人·联系电话'])
})

test.each([
  ['民事答辩状', '答辩人（被告）', '被答辩人（原告）', '答辩意见'],
  ['民事答辩状', '被告（答辩人）', '原告（被答辩人）', '答辩意见'],
  ['民事上诉状', '上诉人（原审被告）', '被上诉人（原审原告）', '上诉请求事项'],
])('%s: what %s has written himself is taken whole, though he was sued', (formId, own, other, section) => {
  const text = `${formId}\n${own}：李四，电话13900139000\n${other}：张三\n${section}：\n不同意。`
  for (const names of [[], ['李四']]) {
    const values = read(formId, text, names)
    expect([values[section], values[`${section.slice(0, 2)}人·联系电话`]]).toEqual(['不同意。', '13900139000'])
  }
})

test('headings may be spread over the line, or be others', () => {
  const text = '民 事 起 诉 状\n诉 讼 请 求\n还款。\n事　实　和　理　由：\n至今未还。\n此　致'
  expect(read('民事起诉状（通用）', text)).toMatchObject({ 诉讼请求: '还款。', 事实与理由: '至今未还。' })
  const other = text.replace('起 诉', '诉').replace('诉 讼 请 求', '请求事项：')
  expect(read('民事起诉状（通用）', other)).toMatchObject({ 诉讼请求: '还款。', 事实与理由: '至今未还。' })
})

test('an address ends where the next label begins', () => {
  const text = '民事起诉状\n送达地址：杭州市西湖区古荡街道1号，收件人：王律，电话：13800138000'
  expect(read('民事起诉状（通用）', text)).toMatchObject({ 送达信息·送达地址: '杭州市西湖区古荡街道1号' })
})

test('in a letter 我 is whoever signs it', () => {
  const letter = (signed: string) => `聂律师：\n我的电话是 １３９００１３９０００，不要打座机。\n\n${signed}  3月19日`
  expect(read('民事答辩状', letter('李四'), ['李四'])).toEqual({ 答辩人·联系电话: '13900139000' })
  expect(read('民事答辩状', letter('周敏'), ['李四'])).toEqual({})
})

describe('a guardian stands beside the one for whom he acts', () => {
  const girl = '原告：周小雨，女，2015年3月1日出生，住杭州市西湖区古荡街道1号。'
  const sister = '原告：周小雪，女，2017年3月1日出生，住址同上。'
  const boy = '被告：王小明，男，2010年5月1日出生。'
  const father = '（法定代理人：周建国，系其父）'
  const isFirst = { '原告·姓名（名称）': `周小雨${father}` }
  const areBoth = { ...isFirst, 其他原告·身份和住所情况: expect.stringMatching(`^周小雪${father}，女，.*古荡街道1号$`) }
  const isNone = { '原告·姓名（名称）': '周小雨' }
  test.each<[why: string, lines: string[], values: object]>([
    ['before him', [girl, '法定代理人：周建国，男，电话13700137000，系周小雨之父。', boy], isFirst],
    ['in brackets', [girl.replace('，', '（法定代理人：周建国，系其父，电话13700137000），'), boy], isFirst],
    [
      'each with his own line',
      [girl, '法定代理人：周建国，系其父。', sister, '法定代理人：周建国，系其父。', boy],
      areBoth,
    ],
    ['both by name', [girl, sister, '法定代理人：周建国，系周小雨、周小雪之父。', boy], areBoth],
    ['both by number', [girl, sister, '二原告共同法定代理人：周建国，系二原告之父。', boy], areBoth],
    [
      'the other side’s',
      [girl, boy, '法定代理人：刘芳，女，1985年1月1日出生，系王小明母亲。'],
      { ...isNone, '被告·姓名（名称）': '王小明（法定代理人：刘芳，系其母亲）' },
    ],
    ['below the other side', [girl, boy, '原告法定代理人：周建国（父）'], isFirst],
    [
      'again where he signs',
      [girl, '监护人：周建国', boy, '具状人：周小雨', '法定代理人：周建国'],
      {
        '原告·姓名（名称）': '周小雨（监护人：周建国）',
        '被告·姓名（名称）': '王小明',
      },
    ],
    [
      'in a story',
      [
        girl,
        boy,
        '事实与理由：王小明的监护人刘芳到场，监护人应当承担责任。事故后，监护人周建国，赶到现场。',
        '监护人周建国报警。2024年3月1日，监护人：周建国',
      ],
      { ...isNone, '被告·姓名（名称）': '王小明' },
    ],
    [
      'of a company, whom the form asks for',
      ['原告：青屿建材有限公司', '法定代表人：周蕾，执行董事'],
      {
        '原告·姓名（名称）': '青屿建材有限公司',
        '原告·法定代表人（主要负责人）及职务': '周蕾，执行董事',
      },
    ],
  ])('%s', (_why, lines, values) => {
    const found = read('民事起诉状（通用）', lines.join('\n'))
    expect(found).toMatchObject(values)
    expect(Object.values(found)).not.toContain('13700137000')
  })

  test('also where the name stands in the form already, and the sheet gives him back', () => {
    const schema = getFormSchema('民事起诉状（通用）') as FormSchema
    const fill = (text: string, known: FormValues) =>
      mapExtractionToSlots(schema, text, extractByRules(text), { known }).values
    const paper = [girl, sister, '法定代理人：周建国，系周小雨、周小雪之父，电话13700137000。', boy].join('\n')
    const values = fill(paper, { text_0: '周小雪' })
    expect(values).toMatchObject({ text_0: `周小雪${father}`, date_3: '2017-03-01' })
    expect(fill(paper, { text_0: '周小雪（法定代理人：刘芳）' })).toMatchObject({ date_3: '2017-03-01' })
    expect(fill(paper, { text_0: '周小雪（法定代理人：刘芳）' })).not.toHaveProperty('text_0')
    expect(fill(previewFormText(schema, values), {})).toEqual(values)
  })
})

test('a court’s form has one group for persons and one for companies', () => {
  const kinds = ['自然人', '法人、非法人组织']
  const { schema } = compileTestForm(makeTable(kinds.map((kind) => [`原告（${kind}）`, '名称：联系电话：'])))
  const place = (text: string): unknown[] => {
    const { values } = mapExtractionToSlots(schema, text, extractByRules(text))
    return schema.slots.flatMap(({ key, label }): unknown[] =>
      [values[key] ?? (label.includes('名称') ? [] : null)].flat(),
    )
  }
  expect(place('原告：青屿建材有限公司，电话13800138000')).toEqual([null, '青屿建材有限公司', '13800138000'])
  expect(place('原告：张三，电话13800138000')).toEqual(['张三', '13800138000', null])
})

test('a company’s particulars need no colon, and what somebody did is no occupation', () => {
  const code = '91330802MA29U7G11K'
  const text = `被告：青屿建材有限公司\n信用代码 ${code}\n法人周蕾，执行董事，注册资本300万\n电话 0570-2910738`
  expect(read(LOAN, text)).toEqual({
    '被告·姓名（名称）': '青屿建材有限公司',
    被告·统一社会信用代码: code,
    '被告·法定代表人（主要负责人）及职务': '周蕾，执行董事',
    被告·联系电话: '0570-2910738',
  })
  const told = '被告：李四，男，汉族，教师，住杭州市西湖区古荡街道1号，骑电动自行车。'
  expect(read(LOAN, told)).not.toHaveProperty('被告·工作单位')
  expect(read(LOAN, told.replace(/被告/, '原告'))).toMatchObject({ 原告·职业: '教师' })
})

test.each([
  '美利坚合众国公民，护照号码C01X00T47',
  '加拿大国籍',
  '台湾地区居民，台湾居民来往大陆通行证号码：01234567',
  '初中文化，城镇户口',
  '现羁押于杭州市看守所',
  '驾驶浙A12345号小型轿车',
  '送达地址：杭州市余杭区良渚街道2号',
])('%s is no work, and the list of what is told of him goes on', (told) => {
  const text = `原告：李四，男，1987年5月6日出生，${told}，身份证地址：杭州市西湖区古荡街道1号，电话13900139000`
  expect(read(LOAN, text)).toEqual({
    '原告·姓名（名称）': '李四',
    原告·性别: '男',
    原告·出生日期: '1987-05-06',
    原告·住所地: '杭州市西湖区古荡街道1号',
    原告·联系电话: '13900139000',
  })
})

test.each([
  ['李四（死者李大山之女）', '退休工人'],
  ['李四（女方）', '杭州市人民医院大夫'],
  ['李四', '经纪人'],
])('neither a note behind the name nor the work ends the list: %s，…，%s', (name, work) => {
  const text = `原告：${name}，女，汉族，${work}，住杭州市西湖区古荡街道1号，身份证号${FIRST}，电话13900139000`
  expect(read(LOAN, text)).toMatchObject({
    '原告·姓名（名称）': '李四',
    原告·住所地: '杭州市西湖区古荡街道1号',
    原告·身份证号: FIRST,
    原告·联系电话: '13900139000',
  })
})

test.each(['局长', '园长', '理事', '董事长'])('nor does the post of a head: %s', (post) => {
  expect(read(LOAN, `被告：杭州市公路养护中心，法定代表人：周蕾，${post}，电话0571-88006699`)).toMatchObject({
    '被告·法定代表人（主要负责人）及职务': `周蕾，${post}`,
    被告·联系电话: '0571-88006699',
  })
})

test('contracts and notes tell of people in their own ways', () => {
  const contract = `购销合同
卖方：青屿建材有限公司（以下称甲方）
买方：远景贸易有限公司（以下称乙方）
甲方：地址 杭州市西湖区古荡街道1号  法定代表人 周蕾  电话0571-88126630
乙方：地址 宁波市鄞州区姜山镇2号  公司总机0574-88091255`
  expect(
    read('民事起诉状（买卖合同纠纷）', contract, ['青屿建材有限公司', '远景贸易有限公司'], ['address', 'phone']),
  ).toEqual({
    原告·住所地: '杭州市西湖区古荡街道1号',
    原告·联系电话: '0571-88126630',
    被告·住所地: '宁波市鄞州区姜山镇2号',
    被告·联系电话: '0574-88091255',
  })
  const loan = '借款合同\n出借人：张三\n借款人：李四、王五（夫妻）\n担保人：赵六\n担保人：陈七\n借款人（签字）：李四'
  expect(read(LOAN, loan)).toEqual({ 借款合同·出借人: '张三', 借款合同·借款人: '李四、王五' })
  expect(read(LOAN, '原审法院：杭州市西湖区人民法院\n【法院】合肥市中级人民法院')).toEqual({
    受诉人民法院: '合肥市中级人民法院',
  })
  const note = `【原告】张三，男，汉族，身份证${FIRST}，合肥市蜀山区梅山路12号，电话 13800138000`
  expect(read(LOAN, note, [], ['address', 'phone'])).toEqual({
    原告·住所地: '合肥市蜀山区梅山路12号',
    原告·联系电话: '13800138000',
  })
  expect(read(LOAN, '本人张三，电话 13800138000，委托王律起诉。\n张三', ['张三'])).toEqual({
    原告·联系电话: '13800138000',
  })
})

describe('a sum stands where the words right beside it say', () => {
  test.each<[form: string, text: string, values: FormValues]>([
    ['买卖合同', '被告尚欠货款1,000元，已付200元。', { 货款·欠付货款金额: '1,000元', 付款·已付价款: '200元' }],
    [
      '买卖合同',
      '请求判令被告支付货款1000元和违约金50元。货款1000元早已到期。',
      { 货款·欠付货款金额: '1000元', 违约金·违约金数额: '50元' },
    ],
    // Neither claimed nor owed, given back, of two things at once, or what another sum is reckoned from.
    ['买卖合同', '货款1000元。', {}],
    [
      '买卖合同',
      '判令被告支付货款本金1000元及逾期付款损失（以1000元为基数，暂计至2025年8月31日为56元）。',
      { 货款·欠付货款金额: '1000元' },
    ],
    [
      '民间借贷',
      '判令被告偿还借款1000元，并支付按年利率12%计算的利息（截至2025年9月5日利息为36元）。',
      { 本金·尚欠本金: '1000元', 利息·尚欠利息: '36元', 本金·计算截止日期: '2025-09-05' },
    ],
    // Perhaps paid since.
    ['买卖合同', '对账单\n截至2024年10月31日，贵公司尚欠货款1000元。', {}],
    ['买卖合同', '判令被告退还货款1000元。', {}],
    ['买卖合同', '判令被告支付货款、违约金1000元。', {}],
    ['买卖合同', '判令被告支付违约金（以350000元为基数，按日万分之五计算）。', {}],
    ['买卖合同', '驳回原告要求判令被告支付货款1000元的请求。', {}],
    ['劳动争议', '请求支付双倍工资差额132000元、2024年3月工资8000元。', { 工资·拖欠工资数额: '8000元' }],
    ['房屋租赁合同', '判令被告支付租金60000元（每月10000元）。', { 租金·欠付租金: '60000元' }],
    // Part of what is claimed is no claim.
    ['劳动争议', '判令被告支付平时加班费5000元，法定节假日加班费3000元。', {}],
    ['劳动争议', '判令被告支付2024年3月工资6000元、4月工资6000元。', { 工资·拖欠工资数额: '12000元' }],
    [
      '劳动争议',
      '判令被告支付2024年3月工资6000元、4月工资5000.5元，共计工资11000.5元。',
      { 工资·拖欠工资数额: '11000.5元', 标的和费用·标的金额: '11000.5元' },
    ],
    ['房屋租赁合同', '判令被告支付1月租金3000元、2月租金6000元、3月租金9000元。', { 租金·欠付租金: '18000元' }],
    ['房屋租赁合同', '判令被告支付1月租金共3000元、2月租金共3000元。', {}],
    ['买卖合同', '2024年3月1日被告已付货款200元。4月1日被告又已付货款200元。', {}],
    ['劳动争议', '判令被告支付工资6000元，其中3月工资2000元。', {}],
    // One share of it.
    ['民间借贷', '判令二被告各偿还借款本金50000元、利息600元。', {}],
    ['机动车交通事故责任', '判令被告赔偿二原告每人精神抚慰金10000元。', {}],
    ['民间借贷', '判令被告偿还借款本金50,000元（伍万元整）。', { 本金·尚欠本金: '50,000元' }],
    // Two sums that are told alike: which one is the form's?
    ['民间借贷', '判令李四偿还借款本金1000元；判令王五偿还借款本金500元。', {}],
    [
      '民间借贷',
      '判令被告支付逾期利息（以100000元为基数，自2023年7月1日起计算至实际清偿之日止，暂计至2024年3月1日为2300元）；',
      { 利息·尚欠利息: '2300元', 本金·计算截止日期: '2024-03-01' },
    ],
  ])('%s: %s', (form, text, values) => {
    expect(read(`民事起诉状（${form}纠纷）`.replace('劳动争议纠纷', '劳动争议'), text)).toEqual(values)
  })
  test('and what it was reckoned from adds nothing to it', () => {
    const claims = '1.支付2025年1月至3月工资45000元（18000元×2.5个月）；2.支付加班费12413元（150%×18000元÷21.75天）。'
    expect(read('民事起诉状（劳动争议）', `诉讼请求：${claims}`, [], ['amount'])).toEqual({
      工资·拖欠工资数额: '45000元',
      加班费·加班费数额: '12413元',
    })
  })

  test('that is the whole claim, where its parts add up to it', () => {
    const claim = (total: string, more = '') =>
      read(
        '民事起诉状（通用）',
        `诉讼请求：
1.判令被告赔偿医疗费38,264.51元、护理费480元、丧葬费46,920元，合计${total}元；
2.判令被告保险公司在保险限额50,000元内直接支付；${more}
事实与理由：原告已付押金40000元。`,
      ).标的和费用·标的金额
    expect(claim('85,664.51')).toBe('85,664.51元')
    expect(claim('85,664.50')).toBeUndefined()
    expect(claim('85,664.51', '\n3.判令被告支付律师费8000元。')).toBeUndefined()
    expect(claim('85,664.51', '\n3.判令被告支付利息至付清之日。')).toBeUndefined()
  })
  test('that is enforced', () => {
    expect(read('强制执行申请书', '申请执行利息5000元及迟延履行利息。')).toEqual({})
    expect(read('强制执行申请书', '请求事项：支付迟延履行期间的债务利息5000元。')).toEqual({
      金额·迟延履行利息数额: '5000元',
    })
  })
})

test('what a worker claims is claimed by no employer who sues against the award, nor by a buyer who was sued', () => {
  const [worker, employer] = ['龚秋燕', '泰铼电子有限公司']
  const award = `仲裁裁决书
申请人：${worker}
被申请人：${employer}
申请人请求：1.支付加班费18600元；2.支付赔偿金76000元。
裁决如下：被申请人支付赔偿金76000元。月平均工资7600元。`
  const wage = { 工资标准·月工资数额: '7600元' }
  const claims = { 加班费·加班费数额: '18600元', 解除或者终止·经济补偿或者赔偿金数额: '76000元' }
  expect(read('民事起诉状（劳动争议）', award, [worker], ['amount'])).toEqual({ ...wage, ...claims })
  expect(read('民事起诉状（劳动争议）', award, [employer], ['amount'])).toEqual(wage)
  // Either may sue.
  expect(read('民事起诉状（劳动争议）', award, [], ['amount'])).toEqual(wage)
  const complaint =
    '民事起诉状\n原告：张三\n被告：李四\n诉讼请求：判令被告支付货款5000元。\n事实与理由：被告已付货款3000元。'
  const paid = { 付款·已付价款: '3000元' }
  expect(read('民事起诉状（买卖合同纠纷）', complaint, [], ['amount'])).toEqual({
    货款·欠付货款金额: '5000元',
    ...paid,
  })
  expect(read('民事起诉状（买卖合同纠纷）', complaint, ['李四'], ['amount'])).toEqual(paid)
})

describe('a day stands where the words right beside it say', () => {
  test.each<[form: string, text: string, values: FormValues]>([
    [
      '民事起诉状（房屋租赁合同纠纷）',
      '2022年7月1日，双方签订合同，约定租期自2022年7月2日至2024年6月30日。',
      { 租期·租期起始日期: '2022-07-02', 租期·租期届满日期: '2024-06-30' },
    ],
    [
      '民事起诉状（买卖合同纠纷）',
      '原告应于2023年4月1日交付，实际于2023年4月20日交付。',
      { 交付·约定交付日期: '2023-04-01', 交付·实际交付日期: '2023-04-20' },
    ],
    ['民事起诉状（买卖合同纠纷）', '2023年4月1日，原告催告被告交付货物。', {}],
    ['民事起诉状（劳动争议）', '证人赵六2019年3月1日入职。', {}],
    ['民事答辩状', '答辩人于2022年7月1日向被答辩人借款。', {}],
    [
      '民事起诉状（机动车交通事故责任纠纷）',
      '事故时间：2024年5月21日\n2024年6月1日，原告因事故住院。',
      { 事故·事故发生日期: '2024-05-21' },
    ],
    ['民事上诉状', '上诉人不服法院于2024年5月6日作出的判决。', {}],
    ['民事上诉状', '上诉人于2024年5月10日收到判决书。', { 原审·收到裁判文书日期: '2024-05-10' }],
  ])('%s: %s', (form, text, values) => {
    expect(read(form, text)).toEqual(values)
  })
})

test('a case number is the document’s own, or that of the one judgment of which it speaks', () => {
  const number = '（2023）京0105民初1234号'
  const judgment = `民事判决书\n${number}\n另案（2022）京0105民初1号民事判决`
  expect(read('民事上诉状', judgment)).toEqual({ 原审·原审案号: number })
  expect(read('民事答辩状', judgment)).toEqual({})
  expect(read('民事答辩状', `应诉通知书\n${number}\n李四：`)).toEqual({ 案件·案号: number })
  expect(read('民事答辩状', `传票昨天收到了，案号是${number}。`)).toEqual({ 案件·案号: number })
  expect(read('民事答辩状', `他以前也告过我，那次另案的案号是${number}。`)).toEqual({})
  expect(read('强制执行申请书', `依据${number}民事判决申请执行。`)).toEqual({ 生效法律文书·执行依据案号: number })
  expect(read('强制执行申请书', `上诉人不服${number}民事判决。`)).toEqual({})
})

test('whoever answers, appeals or enforces takes nothing from the judgment of others', () => {
  const text = `青州市海堤区人民法院
民事判决书
（2023）京0105民初1234号
原告：张三
被告：李四
原告张三与被告李四买卖合同纠纷一案，本院现已审理终结。
如不服本判决，可以上诉于青州市中级人民法院。`
  for (const formId of ['民事答辩状', '民事上诉状', '强制执行申请书']) {
    expect(read(formId, text, ['王五', '赵六'])).toEqual({})
  }
  // A claim may have been assigned since.
  expect(read('强制执行申请书', text, ['王五', '李四'])).toMatchObject({
    生效法律文书·执行依据案号: '（2023）京0105民初1234号',
  })
})

test('a model’s number is named when the form takes numbers only from rules', () => {
  const slot = (label: string, type: FormSlot['type']) => ({ key: label, label, type }) as FormSlot
  const makeForm = (...slots: FormSlot[]) => ({ slots }) as FormSchema
  const [rule] = extractByRules(FIRST)
  const guess = { ...rule, method: 'llm' } as ExtractedValue
  const found = [rule as ExtractedValue, guess, { ...guess, field: 'name' }]
  expect(llmLeakIntoDeterministicSlots(makeForm(slot('原告·身份证号', 'idCard')), found)).toEqual([guess])
  expect(llmLeakIntoDeterministicSlots(makeForm(slot('原告·姓名', 'text')), found)).toEqual([])
})
