// The court forms that ship with the program, as data. They are the program's own, no court has published them. A
// complaint holds what article 124 of the Civil Procedure Law asks for, a defence what article 128 and an appeal what
// article 172 does.
//
// The form compiler reads the words of a form, so they decide what each field becomes:
// - One label a line, or several short ones parted by "|". A sum needs the line for itself.
// - One set of boxes a row, with the question as its group.
// - One group for a party, be it a person or a company: the names in both groups would be required.
// - 金额 数额 本金 利息 费用 价款 租金 make a sum; 日期 时间 a date; 证据 情况 情形 经过 内容 a field of several lines;
//   姓名 名称 理由 诉讼请求 a required field; 案号 a case number that a case folder fills in.
// - No label begins with 是 有 无 否.
// - What a field asks for, and so what an older document fills into it, follows from the labels too: askedFields.ts.

export type FormRow =
  | { heading: string }
  /** Without a group the row spans the table. In a group's name "|" begins a new line. */
  | { group?: string; lines: string[]; isSignature?: boolean }

export type OwnForm = {
  name: string
  title: string
  category: string
  rows: FormRow[]
  /** Labels of fields that the law demands beside those whose words tell it. */
  required?: string[]
}

const heading = (text: string): FormRow => ({ heading: text })
const row = (group: string, ...lines: string[]): FormRow => ({ group, lines })
const wide = (...lines: string[]): FormRow => ({ lines })

/** `isFiling`: the law wants to know more of who files the document. */
function party(role: string, { isFiling = false } = {}): FormRow {
  return row(
    role,
    '姓名（名称）：',
    ...(isFiling ? ['性别：|民族：', '出生日期：|职业：'] : ['性别：|出生日期：']),
    '工作单位：',
    '身份证号：',
    '其他证件及号码：',
    '统一社会信用代码：',
    '法定代表人（主要负责人）及职务：',
    '住所地：',
    '经常居住地：',
    '联系电话：',
  )
}

const others = (group: string) => row(group, '身份和住所情况：')

const agentAndService = [
  row('委托诉讼代理人', '姓名：|职务：', '单位：', '联系电话：'),
  row('代理权限', '一般授权□　特别授权□'),
  row('送达信息', '送达地址：', '收件人及电话：'),
  row('电子送达', '接受□　不接受□', '电子送达号码或者邮箱：'),
]

const evidence = row('证据', '证据和证据来源：', '证人及住所：')
const mediation = row('先行调解', '愿意□　不愿意□')

function closing(signer: string, court = '受诉人民法院', day = '具状日期'): FormRow[] {
  return [wide(`${court}：`), { group: `${signer}|（签名、盖章）`, lines: [''], isSignature: true }, wide(`${day}：`)]
}

type Complaint = { cause: string; category: string; claims?: FormRow[]; facts?: FormRow[] }

function complaint({ cause, category, claims = [], facts = [] }: Complaint): OwnForm {
  return {
    name: `民事起诉状（${cause}）`,
    title: '民事起诉状',
    category,
    rows: [
      heading('当事人'),
      party('原告', { isFiling: true }),
      others('其他原告'),
      ...agentAndService,
      party('被告'),
      others('其他被告'),
      others('第三人'),
      heading('请求和费用'),
      wide('诉讼请求：'),
      ...claims,
      row('标的和费用', '标的金额：', '诉讼费负担：'),
      heading('管辖和保全'),
      row('管辖约定', '有□　无□', '约定内容：'),
      row('诉前保全', '已经申请□　没有申请□', '保全法院和裁定文号：'),
      heading('事实、依据和证据'),
      wide('事实与理由：'),
      ...facts,
      row('依据', '合同约定的内容：', '法律规定的内容：'),
      evidence,
      mediation,
      ...closing('具状人'),
      wide('附起诉状副本份数：'),
    ],
  }
}

export const OWN_FORMS: OwnForm[] = [
  complaint({ cause: '通用', category: '一审' }),
  complaint({
    cause: '民间借贷纠纷',
    category: '合同纠纷',
    claims: [
      row('本金', '尚欠本金：', '计算截止日期：'),
      row('利息', '尚欠利息：', '利率和起算日：'),
      row('利息付至实际清偿之日', '请求□　不请求□'),
      row('实现债权的开支', '律师费、保全费等明细：'),
      row('担保权利', '主张□　不主张□', '担保权利的内容：'),
    ],
    facts: [
      row('借款合同', '签订情况：', '出借人：|借款人：'),
      row('借款的交付', '约定借款金额：', '实际交付金额：', '交付日期：'),
      row('交付方式', '现金□　转账□　其他□'),
      row('借款期限', '借款起始日期：', '约定还款日期：'),
      row('利率', '约定利率：'),
      row('还款', '已还本金：', '已还利息：', '逾期情况：'),
      row('担保', '担保人：', '担保物及登记情况：'),
      row('保证方式', '一般保证□　连带责任保证□'),
    ],
  }),
  complaint({
    cause: '买卖合同纠纷',
    category: '合同纠纷',
    claims: [
      row('货款', '欠付货款金额：'),
      row('违约金', '违约金数额：', '计算标准和起止日：'),
      row('解除合同', '请求□　不请求□'),
      row('其他请求', '退货、更换、修理或者赔偿的内容：'),
    ],
    facts: [
      row('合同', '签订情况：', '出卖人：|买受人：'),
      row('标的物', '货物、规格和数量：', '合同总价款：'),
      row('交付', '约定交付日期：', '实际交付日期：', '交付地点和方式：'),
      row('付款', '约定付款方式：', '已付价款：'),
      row('质量', '质量争议和检验情况：'),
    ],
  }),
  complaint({
    cause: '离婚纠纷',
    category: '婚姻家庭纠纷',
    claims: [
      row('子女抚养', '子女由谁抚养：', '抚养费数额：', '探望方式：'),
      row('财产和债务', '夫妻共同财产的情况和分割：', '共同债务的情况和承担：'),
      row('损害赔偿或者补偿', '请求金额：'),
    ],
    facts: [
      row('婚姻', '登记结婚日期：', '登记机关：', '曾经起诉离婚的情况：'),
      row('子女', '子女出生和生活情况：'),
      row('感情破裂', '分居开始日期：', '具体情形：'),
    ],
  }),
  complaint({
    cause: '劳动争议',
    category: '劳动争议',
    claims: [
      row('工资', '拖欠工资数额：', '拖欠期间：'),
      row('加班费', '加班费数额：'),
      row('解除或者终止', '经济补偿或者赔偿金数额：'),
      row('其他请求', '双倍工资、年休假、社会保险等内容：'),
    ],
    facts: [
      row('劳动关系', '入职日期：|离职日期：', '岗位和工作地点：'),
      row('书面劳动合同', '签订□　没有签订□', '合同期限：'),
      row('工资标准', '月工资数额：'),
      row('解除', '解除的原因和经过：'),
      // A case folder's number is a court's, never that of the arbitration.
      row('仲裁', '仲裁委员会：', '裁决书编号：', '收到裁决日期：'),
    ],
  }),
  complaint({
    cause: '机动车交通事故责任纠纷',
    category: '侵权责任纠纷',
    claims: [
      row(
        '赔偿项目',
        '医疗费用：',
        '误工损失数额：',
        '护理费用：',
        '交通费用：',
        '残疾赔偿金数额：',
        '精神抚慰金数额：',
        '车辆和其他财产损失数额：',
      ),
      row('保险人先行赔付', '请求□　不请求□'),
    ],
    facts: [
      row('事故', '事故发生日期：', '事故地点：', '责任认定情况：'),
      row('车辆', '肇事车辆号牌：', '车辆所有人和驾驶人：'),
      row('保险', '保险公司：', '交强险和商业险投保情况：'),
      row('治疗和鉴定', '治疗经过：', '鉴定情况：'),
      row('垫付', '已垫付金额：'),
    ],
  }),
  complaint({
    cause: '房屋租赁合同纠纷',
    category: '合同纠纷',
    claims: [
      row('租金', '欠付租金：', '欠付期间：'),
      row('违约金', '违约金数额：'),
      row('解除合同并腾退', '请求□　不请求□'),
      row('押金和其他', '押金数额：', '水电、物业等开支：'),
    ],
    facts: [
      row('合同', '签订情况：', '出租人：|承租人：'),
      row('房屋', '房屋坐落：', '用途和面积：'),
      row('租期', '租期起始日期：', '租期届满日期：'),
      row('租金标准', '每月租金：', '支付方式：'),
      row('违约', '违约经过和催告情况：'),
    ],
  }),
  complaint({
    cause: '物业服务合同纠纷',
    category: '合同纠纷',
    claims: [row('物业费', '欠付物业费数额：', '欠付期间：'), row('违约金', '违约金数额：')],
    facts: [
      row('合同', '签订情况：', '物业服务人：|业主：'),
      row('房屋', '房屋坐落：', '建筑面积：'),
      row('收费标准', '约定的收费标准：'),
      row('催交', '催交日期：', '催交方式：'),
    ],
  }),
  complaint({
    cause: '建设工程施工合同纠纷',
    category: '合同纠纷',
    claims: [
      row('工程款', '欠付工程价款：', '利率和起算日：'),
      row('优先受偿权', '主张□　不主张□'),
      row('其他请求', '停工、窝工损失和质量保证金的内容：'),
    ],
    facts: [
      row('合同', '签订情况：', '发包人：|承包人：'),
      row('工程', '工程坐落和内容：', '承包方式：'),
      row('工期', '开工日期：|竣工日期：'),
      row('结算', '合同价款：', '结算金额：', '已付工程价款：'),
      row('质量和验收', '验收情况：'),
    ],
  }),
  {
    name: '民事答辩状',
    title: '民事答辩状',
    category: '一审、二审',
    rows: [
      heading('当事人'),
      party('答辩人', { isFiling: true }),
      others('其他答辩人'),
      ...agentAndService,
      others('对方当事人'),
      row('案件', '案号：', '案由：'),
      heading('答辩'),
      wide('答辩意见：'),
      row('管辖异议', '有□　无□', '异议的内容和根据：'),
      row('对各项请求的意见', '认可的内容：', '不认可的内容：'),
      row('诉讼时效抗辩', '提出□　不提出□'),
      evidence,
      mediation,
      ...closing('答辩人', '受诉人民法院', '答辩日期'),
    ],
  },
  {
    name: '民事上诉状',
    title: '民事上诉状',
    category: '二审',
    required: ['原审·原审人民法院', '原审·原审案号', '原审·案由'],
    rows: [
      heading('当事人'),
      party('上诉人', { isFiling: true }),
      others('其他上诉人'),
      ...agentAndService,
      party('被上诉人'),
      others('其他被上诉人'),
      others('原审其他当事人'),
      heading('原审裁判'),
      row('原审', '原审人民法院：', '原审案号：', '案由：', '收到裁判文书日期：'),
      heading('上诉请求和理由'),
      wide('上诉请求事项：'),
      wide('上诉理由：'),
      row('新证据', '新证据和证据来源：'),
      ...closing('上诉人', '二审人民法院', '上诉日期'),
      wide('附上诉状副本份数：'),
    ],
  },
  {
    name: '强制执行申请书',
    title: '强制执行申请书',
    category: '执行',
    rows: [
      heading('当事人'),
      party('申请执行人', { isFiling: true }),
      others('其他申请执行人'),
      ...agentAndService,
      party('被执行人'),
      others('其他被执行人'),
      heading('执行依据'),
      row('生效法律文书', '作出机关：', '执行依据案号：', '生效日期：', '履行期限届满日期：'),
      heading('申请执行的内容'),
      wide('请求事项：'),
      row('金额', '申请执行金额：', '迟延履行利息数额：'),
      heading('财产线索和收款账户'),
      row('财产线索', '存款、房产、车辆、股权等情况：'),
      row('收款账户', '开户名：', '银行账号：', '开户行：'),
      ...closing('申请执行人', '执行法院', '申请日期'),
    ],
  },
]
