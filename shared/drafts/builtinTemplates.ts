// The documents that can be drafted out of the box. Their type ids are stored in drafts and in the user's own templates.

import {
  DRAFT_CATEGORIES,
  type DraftCategory,
  type DraftLawRef,
  type DraftSlot,
  type DraftTemplate,
} from './draftTemplate'

export const MINSU = '中华人民共和国民事诉讼法'
export const MINSU_JIESHI = '最高人民法院关于适用〈中华人民共和国民事诉讼法〉的解释'
export const ZHONGCAI = '中华人民共和国仲裁法'

/** What the law asks of each document. */
const COMPLAINT_CONTENTS: DraftLawRef = { lawTitle: MINSU, displayNumber: '第一百二十四条', mentions: '起诉状' }
const DEFENSE_CONTENTS: DraftLawRef = { lawTitle: MINSU, displayNumber: '第一百二十八条', mentions: '答辩状' }
const APPEAL_CONTENTS: DraftLawRef = { lawTitle: MINSU, displayNumber: '第一百七十二条', mentions: '上诉状' }
const RETRIAL_COURT: DraftLawRef = { lawTitle: MINSU, displayNumber: '第二百一十条', mentions: '申请再审' }
const RETRIAL_GROUNDS: DraftLawRef = { lawTitle: MINSU, displayNumber: '第二百一十一条', mentions: '应当再审' }
const RETRIAL_CONTENTS: DraftLawRef = {
  lawTitle: MINSU_JIESHI,
  displayNumber: '第三百七十六条',
  mentions: '再审申请书',
}
const ARBITRATION_CONTENTS: DraftLawRef = { lawTitle: ZHONGCAI, displayNumber: '第三十四条', mentions: '仲裁申请书' }

type BlankFields = { prefix: string; hint?: string; lawRef?: DraftLawRef }
const fixed = (text: string): DraftSlot => ({ kind: 'fixed', text })
const blank = (id: string, label: string, fields: BlankFields): DraftSlot => ({ kind: 'blank', id, label, ...fields })
const section = (id: string, title: string, brief: string, lawRef?: DraftLawRef): DraftSlot => ({
  kind: 'ai',
  id,
  title,
  brief,
  ...(lawRef && { lawRef }),
})

/** Of the documents that a lawyer signs. */
const SIGNOFF_LAWYER: DraftSlot[] = [
  blank('sign-lawyer', '姓名', { prefix: '律师：' }),
  blank('sign-firm', '名称', { prefix: '律师事务所：' }),
  blank('sign-date', '年 月 日', { prefix: '日期：' }),
]

const COMPLAINT: DraftTemplate = {
  title: '民事起诉状',
  category: 'litigation',
  lawRef: COMPLAINT_CONTENTS,
  slots: [
    fixed('# 民事起诉状'),
    blank('plaintiff', '原告信息', {
      prefix: '原告：',
      hint: '姓名、性别、年龄、民族、职业、工作单位、住所、联系方式；法人或其他组织则为名称、住所、法定代表人或主要负责人的姓名、职务、联系方式',
      lawRef: COMPLAINT_CONTENTS,
    }),
    blank('defendant', '被告信息', {
      prefix: '被告：',
      hint: '姓名、性别、工作单位、住所等信息；法人或其他组织则为名称、住所等信息',
      lawRef: COMPLAINT_CONTENTS,
    }),
    fixed('## 一、诉讼请求'),
    section(
      'claims',
      '诉讼请求',
      '分项列明，用 1. 2. 3. 编号（节标题已由本地排好，不要再写「一、二、」）；金额能从材料算出的写明计算方式，算不出的写【待补充：金额】。',
    ),
    fixed('## 二、事实与理由'),
    section('facts', '事实与理由', '时间线叙述事实，法律依据逐条引用，写全法名加条号。'),
    fixed('## 三、证据与证据来源'),
    section(
      'evidence',
      '证据与证据来源',
      '只列材料中出现的证据，逐项注明来源；有证人的写明证人姓名和住所，没有就不写。',
      COMPLAINT_CONTENTS,
    ),
    blank('court', '受诉法院', { prefix: '此致：', hint: '写全称，如「北京市朝阳区人民法院」' }),
    blank('signer', '签名', { prefix: '具状人：', hint: '原告本人签名或盖章；委托代理人代为签署的，注明代理关系' }),
    blank('sign-date', '年 月 日', { prefix: '日期：' }),
  ],
}

const DEFENSE: DraftTemplate = {
  title: '民事答辩状',
  category: 'litigation',
  lawRef: DEFENSE_CONTENTS,
  slots: [
    fixed('# 民事答辩状'),
    blank('respondent', '答辩人信息', {
      prefix: '答辩人：',
      hint: '姓名、性别、年龄、民族、职业、工作单位、住所、联系方式；法人或其他组织则为名称、住所、法定代表人或主要负责人的姓名、职务、联系方式',
      lawRef: DEFENSE_CONTENTS,
    }),
    blank('claimant', '被答辩人信息', { prefix: '被答辩人：', hint: '原告的姓名或名称、住所' }),
    blank('cause', '案由与案号', { prefix: '答辩人因', hint: '如「买卖合同纠纷一案（2026）京0105民初123号」' }),
    fixed('现提出答辩如下：'),
    fixed('## 一、答辩意见'),
    section(
      'position',
      '答辩意见',
      '针对对方每一项诉讼请求逐项表态（认可／部分认可／不认可），用 1. 2. 3. 编号，先给结论。',
    ),
    fixed('## 二、事实与理由'),
    section(
      'reasons',
      '事实与理由',
      '逐项展开答辩依据：材料载明的事实 + 法律依据（写全法名加条号）。不编造材料没有的事实。',
    ),
    fixed('## 三、证据与证据来源'),
    section('evidence', '证据与证据来源', '只列材料中出现的证据，逐项注明来源；有证人的写明证人姓名和住所。'),
    blank('court', '受诉法院', { prefix: '此致：', hint: '写全称' }),
    blank('signer', '签名', { prefix: '答辩人：' }),
    blank('sign-date', '年 月 日', { prefix: '日期：' }),
  ],
}

const APPEAL: DraftTemplate = {
  title: '民事上诉状',
  category: 'appeal',
  lawRef: APPEAL_CONTENTS,
  slots: [
    fixed('# 民事上诉状'),
    blank('appellant', '上诉人信息', {
      prefix: '上诉人：',
      hint: '姓名；法人或其他组织则为名称及法定代表人或主要负责人的姓名',
      lawRef: APPEAL_CONTENTS,
    }),
    blank('appellee', '被上诉人信息', { prefix: '被上诉人：', hint: '姓名；法人则为名称及法定代表人姓名' }),
    blank('original', '原审信息', {
      prefix: '原审：',
      hint: '原审人民法院名称、案件编号、案由——第一百七十二条明文要求，漏填会被要求补正',
      lawRef: APPEAL_CONTENTS,
    }),
    fixed('## 一、上诉请求'),
    section(
      'requests',
      '上诉请求',
      '分项列明，用 1. 2. 3. 编号；明确请求撤销／改判／发回重审的具体内容。',
      APPEAL_CONTENTS,
    ),
    fixed('## 二、事实与理由'),
    section(
      'grounds',
      '上诉理由',
      '按「原判认定事实错误」「原判适用法律错误」「程序违法」分别展开，逐条指出原判决的问题并给出法律依据（写全法名加条号）。',
      APPEAL_CONTENTS,
    ),
    blank('court', '二审法院', { prefix: '此致：', hint: '通过原审法院递交，此处写二审法院全称' }),
    blank('signer', '签名', { prefix: '上诉人：' }),
    blank('sign-date', '年 月 日', { prefix: '日期：' }),
  ],
}

const RETRIAL: DraftTemplate = {
  title: '民事再审申请书',
  category: 'appeal',
  lawRef: RETRIAL_CONTENTS,
  slots: [
    fixed('# 民事再审申请书'),
    blank('applicant', '再审申请人信息', {
      prefix: '再审申请人：',
      hint: '姓名、住所、联系方式；法人则为名称、住所、法定代表人姓名职务',
      lawRef: RETRIAL_CONTENTS,
    }),
    blank('respondent', '被申请人信息', {
      prefix: '被申请人：',
      hint: '姓名或名称、住所',
      lawRef: RETRIAL_CONTENTS,
    }),
    blank('other-parties', '原审其他当事人信息', {
      prefix: '原审其他当事人：',
      hint: '原审中的其他原告、被告与第三人，写明姓名或名称、住所和原审地位；没有的写「无」',
      lawRef: RETRIAL_CONTENTS,
    }),
    blank('original', '原生效裁判', {
      prefix: '原审：',
      hint: '作出裁判的法院名称、案号、裁判文书名称及生效日期',
      lawRef: RETRIAL_CONTENTS,
    }),
    blank('statutory-ground', '法定再审事由', {
      prefix: '再审事由：',
      hint: '指明符合第二百一十一条第几项。十三项为：（一）有新的证据足以推翻原判；（二）认定基本事实缺乏证据证明；（三）认定事实的主要证据是伪造的；（四）认定事实的主要证据未经质证；（五）书面申请法院调查收集主要证据而未调查收集；（六）适用法律确有错误；（七）审判组织组成不合法或应回避的审判人员未回避；（八）无诉讼行为能力人未经法定代理人代为诉讼等；（九）违法剥夺辩论权利；（十）未经传票传唤缺席判决；（十一）遗漏或超出诉讼请求；（十二）据以裁判的法律文书被撤销或变更；（十三）审判人员有贪污受贿、徇私舞弊、枉法裁判行为',
      lawRef: RETRIAL_GROUNDS,
    }),
    fixed('## 一、再审请求'),
    section('requests', '再审请求', '分项列明，用 1. 2. 3. 编号。'),
    fixed('## 二、事实与理由'),
    section(
      'grounds',
      '事实与理由',
      '紧扣上面指明的法定再审事由展开论证：先说明本案落在哪一项，再用材料载明的事实逐一对应该项的构成。引用法条写全法名加条号；材料不足以支撑某项事由时如实说明，不要硬凑。',
      RETRIAL_GROUNDS,
    ),
    blank('court', '受理法院', {
      prefix: '此致：',
      hint: '向原审法院的上一级人民法院申请；当事人一方人数众多或者当事人双方为公民的，也可以向原审法院申请；小额诉讼案件向原审法院申请（民事诉讼法解释第四百二十四条）',
      lawRef: RETRIAL_COURT,
    }),
    blank('signer', '签名', { prefix: '再审申请人：' }),
    blank('sign-date', '年 月 日', { prefix: '日期：' }),
  ],
}

const ARBITRATION: DraftTemplate = {
  title: '仲裁申请书',
  category: 'arbitration',
  lawRef: ARBITRATION_CONTENTS,
  slots: [
    fixed('# 仲裁申请书'),
    blank('applicant', '申请人信息', {
      prefix: '申请人：',
      hint: '姓名、性别、年龄、职业、工作单位、住所、联系方式；法人或非法人组织则为名称、住所、法定代表人或主要负责人的姓名、职务、联系方式',
      lawRef: ARBITRATION_CONTENTS,
    }),
    blank('respondent', '被申请人信息', {
      prefix: '被申请人：',
      hint: '姓名或名称、住所、联系方式',
      lawRef: ARBITRATION_CONTENTS,
    }),
    blank('agreement', '仲裁协议出处', {
      prefix: '仲裁协议：',
      hint: '写明仲裁条款在哪份合同的第几条，或另行签订的仲裁协议名称与日期（第三十四条未列此项，但受理时必须提交）；劳动争议仲裁不需要，写「无」',
    }),
    fixed('## 一、仲裁请求'),
    section(
      'requests',
      '仲裁请求',
      '分项列明，用 1. 2. 3. 编号；金额能从材料算出的写明计算方式，算不出的写【待补充：金额】。',
      ARBITRATION_CONTENTS,
    ),
    fixed('## 二、事实与理由'),
    section('facts', '事实与理由', '时间线叙述事实，法律依据逐条引用，写全法名加条号。', ARBITRATION_CONTENTS),
    fixed('## 三、证据与证据来源'),
    section(
      'evidence',
      '证据与证据来源',
      '只列材料中出现的证据，逐项注明来源；有证人的写明证人姓名和住所。',
      ARBITRATION_CONTENTS,
    ),
    blank('commission', '仲裁委员会名称', { prefix: '此致：', hint: '写仲裁协议约定的仲裁机构全称' }),
    blank('signer', '签名', { prefix: '申请人：' }),
    blank('sign-date', '年 月 日', { prefix: '日期：' }),
  ],
}

const LETTER: DraftTemplate = {
  title: '律师函',
  category: 'advisory',
  slots: [
    fixed('# 律师函'),
    blank('addressee', '受函方名称', { prefix: '致：' }),
    fixed('## 一、委托与事由'),
    section('mandate', '委托与事由', '受何人委托、就何事发函。委托人名称材料没有就写【待补充：委托人名称】。'),
    fixed('## 二、事实陈述'),
    section('facts', '事实陈述', '只写材料载明的事实，按时间顺序。'),
    fixed('## 三、法律依据'),
    section('law', '法律依据', '逐条引用，写全法名加条号。'),
    fixed('## 四、要求事项'),
    section('demand', '要求事项', '明确的行为要求与期限，分项列明。'),
    fixed('## 五、法律后果提示'),
    section('consequence', '法律后果提示', '不履行将面临的法律后果。'),
    ...SIGNOFF_LAWYER,
  ],
}

const OPINION: DraftTemplate = {
  title: '法律意见书',
  category: 'advisory',
  slots: [
    fixed('# 法律意见书'),
    fixed('## 一、委托背景与审查范围'),
    section('scope', '委托背景与审查范围', '交代受托事项与本意见覆盖的范围。'),
    fixed('## 二、事实概述'),
    section('facts', '事实概述', '只写材料载明的事实，注明信息来源。'),
    fixed('## 三、法律分析'),
    section('analysis', '法律分析', '逐项争点：适用法条→分析→小结；引用写全法名加条号。'),
    fixed('## 四、结论与建议'),
    section('conclusion', '结论与建议', '明确、可执行。'),
    fixed('## 五、声明'),
    fixed('本意见基于出具之日前所获得的材料作出。若材料发生变化或出现新的事实，本意见的结论可能需要相应调整。'),
    ...SIGNOFF_LAWYER,
  ],
}

export const DRAFT_TEMPLATES = {
  complaint: COMPLAINT,
  defense: DEFENSE,
  appeal: APPEAL,
  retrial: RETRIAL,
  arbitration: ARBITRATION,
  letter: LETTER,
  opinion: OPINION,
}
export type DraftDocType = keyof typeof DRAFT_TEMPLATES

/** Undefined for an id from a file that names no type of this version. */
export function builtinTemplate(docType: string): DraftTemplate | undefined {
  return Object.hasOwn(DRAFT_TEMPLATES, docType) ? DRAFT_TEMPLATES[docType as DraftDocType] : undefined
}

export const DRAFT_DOC_TYPES = Object.entries(DRAFT_TEMPLATES).map(([id, { title, category }]) => ({
  id: id as DraftDocType,
  label: title,
  category,
}))

type DraftTypeGroup = { category: DraftCategory; label: string; items: { id: DraftDocType; label: string }[] }

/** For the choice of a type. */
export function draftTypesByCategory(): DraftTypeGroup[] {
  return DRAFT_CATEGORIES.map((category) => ({
    category,
    label: DRAFT_CATEGORY_LABELS[category],
    items: DRAFT_DOC_TYPES.filter((type) => type.category === category).map(({ id, label }) => ({ id, label })),
  })).filter(({ items }) => items.length > 0)
}

export const DRAFT_CATEGORY_LABELS: Record<DraftCategory, string> = {
  litigation: '一审',
  appeal: '二审与再审',
  arbitration: '仲裁',
  advisory: '非诉',
}
