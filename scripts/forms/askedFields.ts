// Tells by the words of a form's labels what each field asks for. The running program takes it from the schema: what no rule
// here knows stays with the lawyer.

import { isGroupFor, readPartyRole } from '../../main/forms/partyRoles'
import type { Asked, AskedDay, AskedSum, PartyFact } from '../../shared/forms/asked'
import { type FormSlot, splitSlotLabel } from '../../shared/forms/formTypes'
import { isAgentGroup } from '../../shared/forms/lawyerSlots'

/** What is asked for before the facts is claimed. */
export function tellAsked(slots: FormSlot[]): FormSlot[] {
  const firstFact = slots.findIndex(({ label }) => /^事实[与和]/.test(label))
  return slots.map((slot, index) => {
    const asks = readAsked(slot, index < firstFact)
    return asks ? { ...slot, asks } : slot
  })
}

function readAsked({ label, type }: FormSlot, isClaimed: boolean): Asked | undefined {
  const { group, field } = splitSlotLabel(label.replace(/\s/g, ''))
  if (isAgentGroup(group)) return find(AGENT_FIELDS, field)
  if (group === '代理权限' && type === 'enum') return { of: 'agent', fact: 'powers' }
  const { role } = readPartyRole(group)
  if (/^身份和住所/.test(field)) return { of: 'others', roles: OTHERS.get(group) ?? [role.replace(/^其他/, '')] }
  if (PARTIES.includes(role)) {
    const fact = find(PARTY_FIELDS, field)
    const kind = isGroupFor(group, 'person') ? (isGroupFor(group, 'company') ? undefined : 'person') : 'company'
    return fact && { of: 'party', role, ...(kind && { kind }), fact }
  }
  if (type === 'amount') return readSum(group, field, isClaimed)
  if (type === 'date') return readDay(group, field)
  const roles = CONTRACT_PARTIES.find(([first]) => first === field)
  if (roles) return { of: 'contract', roles }
  const names = SECTIONS.find(([first]) => first === field)
  return names ? { of: 'section', names } : find(CASE_FIELDS, field)
}

function find<Value>(rules: [words: RegExp, value: Value][], label: string): Value | undefined {
  return rules.find(([words]) => words.test(label))?.[1]
}

const AGENT_FIELDS: [RegExp, Asked][] = [
  [/^姓名/, { of: 'agent', fact: 'name' }],
  [/^职务/, { of: 'agent', fact: 'title' }],
  [/单位/, { of: 'agent', fact: 'firm' }],
  [/联系(?:电话|方式)/, { of: 'agent', fact: 'phone' }],
]

const PARTIES = '原告 被告 第三人 答辩人 上诉人 被上诉人 申请人 被申请人 再审申请人 申请执行人 被执行人'.split(' ')
const PARTY_FIELDS: [RegExp, PartyFact][] = [
  [/^(?:姓名|名称)/, 'name'],
  [/^性别/, 'gender'],
  [/^民族/, 'ethnicGroup'],
  [/^出生/, 'birthday'],
  [/^职业/, 'occupation'],
  [/^工作单位/, 'employer'],
  [/^(?:公民)?身份证|^证件号码/, 'idCard'],
  [/统一社会信用代码/, 'uscc'],
  [/^法定代表人/, 'head'],
  [/^经常居住地/, 'residence'],
  [/^(?:住所|住址)/, 'address'],
  [/^联系(?:电话|方式)/, 'phone'],
]
const OTHERS = new Map([
  ['原审其他当事人', ['原审第三人', '第三人']],
  ['对方当事人', ['被答辩人', '原告', '上诉人']],
])

const CASE_FIELDS: [RegExp, Asked][] = [
  [/^原审.*案号/, { of: 'case', fact: 'number', which: 'appealed' }],
  [/依据.*案号/, { of: 'case', fact: 'number', which: 'enforced' }],
  [/案号/, { of: 'case', fact: 'number', which: 'own' }],
  [/^案由$/, { of: 'case', fact: 'cause', which: 'own' }],
  [/^原审(?:人民)?法院/, { of: 'case', fact: 'court', which: 'appealed' }],
  [/^作出机关/, { of: 'case', fact: 'court', which: 'enforced' }],
  [/^受诉(?:人民)?法院/, { of: 'case', fact: 'court', which: 'own' }],
  [/^仲裁委员会/, { of: 'case', fact: 'court', which: 'arbitrated' }],
  [/^裁决书编号/, { of: 'case', fact: 'number', which: 'arbitrated' }],
  [/^二审(?:人民)?法院/, { of: 'case', fact: 'court', which: 'above' }],
]

/** By the names that contracts give them. The first one is the form's. */
const CONTRACT_PARTIES = [
  '出借人 出借方 贷款人',
  '借款人 借款方',
  '担保人 担保方 保证人',
  '出卖人 出卖方 卖方 供方 供货方',
  '买受人 买受方 买方 需方 采购方',
  '出租人 出租方',
  '承租人 承租方',
  '发包人 发包方',
  '承包人 承包方',
  '物业服务人 物业服务企业',
  '业主',
].map((names) => names.split(' '))

/** By the headings under which a document tells the same. */
const SECTIONS = [
  '诉讼请求 请求事项',
  '事实与理由 事实和理由 事实及理由 事实、理由',
  '答辩意见 答辩理由 事实与理由 事实和理由 事实及理由',
  '上诉请求事项 上诉请求',
  '上诉理由 事实与理由 事实和理由 事实及理由',
  '请求事项 申请事项 执行请求 申请执行事项',
  '证据和证据来源 证据与证据来源 证据及证据来源',
  '新证据和证据来源 证据和证据来源 证据与证据来源 证据及证据来源',
].map((names) => names.split(' '))

/** By which people call the same sum. A form names it by one of them. */
const SUMS = [
  '本金 借款本金 借款',
  '借款',
  '货款 价款 款',
  '价款 货款 款',
  '合同总价款 总价款 总价 合同总价 合同价款 合同款 总货款',
  '合同价款 合同价 合同总价 合同总价款 合同总额',
  '工程价款 工程款',
  '交付 交付借款',
  '结算 结算价 结算总价 结算价款',
  '工资',
  '加班费 加班工资',
  '经济补偿 经济补偿金',
  '医疗费用 医疗费 医药费',
  '误工损失 误工费',
  '护理费用 护理费',
  '交通费用 交通费',
  '精神抚慰金 精神损害抚慰金 精神损失费 精神损害赔偿金',
  '车辆 车辆损失 车损 车辆维修费 车辆修理费',
  '租金 房租',
  '物业费 物业服务费 物业管理费',
  '迟延履行利息 迟延履行期间的利息 迟延履行期间的债务利息 迟延履行期间的加倍利息',
  '标的 诉讼标的 以上 上述 以上各项 上述各项 以上款项 上述款项',
  '申请执行 以上 上述 以上各项 上述各项 以上款项 上述款项',
].map((names) => names.split(' '))

const STATES: [RegExp, AskedSum['state']][] = [
  [/^(?:尚欠|欠付|拖欠|未付)/, 'owed'],
  [/^已垫付/, 'advanced'],
  [/^已[付还]/, 'paid'],
  [/^(?:约定|合同)/, 'agreed'],
  [/^实际/, 'told'],
  [/^押金/, 'any'],
]

function readSum(group: string, field: string, isClaimed: boolean): AskedSum {
  const words = field.replace(/[（(].*/, '').replace(/(?:数额|金额|总额|标准|额)$/, '')
  const [state = isClaimed ? 'claimed' : 'told'] = [find(STATES, words)]
  const [, month, thing = ''] =
    /^(每?月)?(.*)$/.exec(words.replace(/^(?:尚欠|欠付|拖欠|未付|已垫付|已.|约定|实际)/, '')) ?? []
  // 请求金额 says nothing without its group.
  const things = (thing === '请求' ? group : thing).split(/或者|[、和]/).filter(Boolean)
  const names = things.flatMap((name) => SUMS.find((known) => known[0] === name) ?? [name])
  return { of: 'sum', names, state, ...(month && { isMonthly: true }) }
}

/** By which people call what happened. */
const EVENTS = [
  '事故发生 发生事故 发生交通事故 发生道路交通事故 发生碰撞 交通事故',
  '还款 归还 还清 偿还',
  '交付 交货 送货',
  '生效 发生法律效力',
  '收到 签收 送达',
  '竣工 完工',
  '催交 催缴',
  '登记结婚 结婚登记 办理结婚登记',
].map((names) => names.split(' '))
const SPANS = ['借款 借款期限 借期 借款期间', '租期 租赁期限 租赁期 租赁期间', '履行期限 履行期'].map((names) =>
  names.split(' '),
)
const OBJECTS: [RegExp, AskedDay['object']][] = [
  [/裁判文书|法律文书/, 'judgment'],
  [/裁决/, 'award'],
  [/款/, 'money'],
]

function readDay(group: string, field: string): AskedDay | undefined {
  const name = field.replace(/日期|时间/, '') || group
  // The day of signing is no fact of a text, nor is a birthday outside a party's group.
  if (group === '' || /出生/.test(name)) return undefined
  if (/^(?:计算截止|截[止至])$/.test(name)) return { of: 'day', span: ['利息', '本金'], end: 'last' }
  const listOf = (known: string[][], word: string) => known.find((names) => names.includes(word)) ?? [word]
  const [, span, end] = /^(.*?)(起始|开始|届满|截止)$/.exec(name) ?? []
  const term = group.endsWith('期限') ? listOf(SPANS, group) : undefined
  if (span !== undefined && end) {
    return { of: 'day', span: term ?? listOf(SPANS, span || group), end: /始/.test(end) ? 'first' : 'last' }
  }
  const event = name.replace(/^(?:约定|实际)/, '').replace(/(?:裁判文书|裁决)$/, '')
  const object = find(OBJECTS, group + name) ?? (event === '交付' ? 'goods' : undefined)
  return {
    of: 'day',
    events: listOf(EVENTS, event),
    ...(name.startsWith('约定') && { isAgreed: true }),
    ...(object && term === undefined && { object }),
    ...(term && { span: term, end: 'last' }),
  }
}
