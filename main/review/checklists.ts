// The points that a review examines for each type of contract. Ids and titles are fixed: an import of a user's own points
// compares titles, and the skills publish the four lists.

import type { ChecklistItem } from '../../shared/review/report'

type Item = [id: string, title: string, description: string]

const GENERIC_ITEMS: Item[] = [
  [
    'g-parties',
    '主体信息完整性',
    '各方名称、登记号或证件号码、住所、联系方式是否完整且前后一致，签约主体与实际履行主体是否为同一人。',
  ],
  ['g-object', '标的与内容明确性', '标的、数量、质量标准和履行内容是否明确，有无歧义。'],
  ['g-price', '价款与支付', '大写金额与小写金额是否一致，付款方式、期限和开票义务是否明确，是否约定了逾期付款的责任。'],
  ['g-performance', '履行期限地点方式', '履行的时间、地点和方式是否明确，交付与验收标准是否可以操作。'],
  ['g-breach', '违约责任', '是否列明违约情形，违约金或赔偿的计算标准是否清楚，双方的责任是否对等。'],
  ['g-termination', '解除与终止', '约定解除的事由、解除的程序以及终止后的结算与返还是否完整。'],
  ['g-force-majeure', '不可抗力', '是否约定不可抗力的范围、通知义务和后果的分担。'],
  ['g-dispute', '争议解决', '诉讼与仲裁的选择是否明确有效（仲裁机构名称须准确），约定的管辖地是否有利于委托人的立场。'],
  ['g-notice', '通知与送达', '是否约定送达地址、电子送达的效力以及地址变更的通知义务。'],
  ['g-effective', '生效与签署', '生效条件、签署方式（签字、盖章、骑缝章）、合同份数以及以哪份文本为准是否明确。'],
]

const LABOR_ITEMS: Item[] = [
  [
    'l-term',
    '合同期限与类型',
    '固定期限、无固定期限或以完成一定任务为期限的选择是否明确，连续订立是否已触发订立无固定期限合同的义务。',
  ],
  [
    'l-probation',
    '试用期合法性',
    '试用期是否超过劳动合同法第十九条的上限，试用期工资是否不低于约定工资的80%且不低于当地最低工资标准。',
  ],
  ['l-content', '工作内容与地点', '岗位、职责和工作地点是否明确，调岗调薪条款是否有合理的边界。'],
  ['l-hours', '工时与加班', '标准工时、综合计算工时或不定时工作制是否合法并经审批，加班费的计算基数是否明确。'],
  ['l-pay', '劳动报酬', '工资标准、构成和发放日是否明确，是否可能低于最低工资标准。'],
  ['l-social', '社会保险与公积金', '是否依法缴纳；劳动者放弃社会保险的条款无效，并有被行政处罚的风险。'],
  [
    'l-noncompete',
    '竞业限制',
    '范围、地域和期限是否合理，期限是否超过两年；是否约定经济补偿，未约定的劳动者仍可要求支付；违约金是否过高。',
  ],
  ['l-secret', '保密与培训服务期', '服务期违约金是否以实际培训费用为限，保密范围是否明确。'],
  [
    'l-termination',
    '解除条款',
    '用人单位单方解除的事由是否超出劳动合同法第三十九至四十一条，提示违法解除的赔偿金风险。',
  ],
  [
    'l-penalty',
    '对劳动者违约金限制',
    '除服务期和竞业限制外，约定由劳动者承担违约金的条款无效（劳动合同法第二十五条）。',
  ],
]

const SALES_ITEMS: Item[] = [
  ['s-spec', '标的物规格', '名称、型号、规格、数量和质量标准（国家标准、行业标准或样品）是否明确。'],
  ['s-delivery', '交付与风险转移', '交付的时间、地点、方式和运费承担是否明确，风险何时转移（民法典第六百零四条起）。'],
  ['s-inspection', '检验与异议期', '验收标准和程序、质量异议期是否明确合理，提示逾期未提异议即视为合格的条款风险。'],
  ['s-payment', '价款与结算', '单价或总价、税率、结算节点和发票条款是否明确，是否约定逾期付款的利息或违约金。'],
  ['s-title', '所有权保留', '是否需要以所有权保留条款保护卖方，或该条款对买方有何限制。'],
  ['s-warranty', '质量保证与售后', '质保期、修理和更换义务以及法定的售后保障是否明确。'],
  ['s-ip', '知识产权', '定制或贴牌生产中知识产权的归属和侵权责任的分担。'],
]

const LEASE_ITEMS: Item[] = [
  ['r-premise', '房屋权属与用途', '出租人是否有权出租（所有权或转租同意），约定用途与计划用途是否相符。'],
  ['r-term', '租期', '租期是否超过二十年（超过部分无效，民法典第七百零五条），续租和优先承租权的约定。'],
  ['r-rent', '租金与调整', '租金标准、支付周期和逾期责任，免租期和租金调整是否明确。'],
  ['r-deposit', '押金', '押金数额、可以抵扣的情形以及退还的条件和期限。'],
  ['r-repair', '维修与装修', '维修义务的分担，装修的审批、添附物的处理和期满恢复原状的义务。'],
  ['r-sublease', '转租', '是否允许转租及其条件，擅自转租时的解除权。'],
  ['r-sale', '买卖不破租赁与优先购买权', '房屋出售时对承租人的保护，以及优先购买权的通知程序。'],
  ['r-termination', '提前解约', '提前解约的事由、通知期限和补偿对双方是否对等合理。'],
]

/** What the general points must say of employment: its statute leaves the parties little to agree on. */
const GENERIC_FOR_LABOR: Item[] = [
  [
    'g-breach',
    '违约责任',
    '用人单位的责任是否清楚。除服务期和竞业限制外，不得约定由劳动者承担违约金（劳动合同法第二十五条）：不要建议补充这类条款。',
  ],
  [
    'g-termination',
    '解除与终止',
    '解除与终止的事由是否都在法定情形之内（不得另行约定终止条件，劳动合同法实施条例第十三条），离职手续与工资结算是否完整。',
  ],
  [
    'g-dispute',
    '争议解决',
    '劳动争议须先向劳动合同履行地或用人单位所在地的劳动争议仲裁委员会申请仲裁（劳动争议调解仲裁法第五条、第二十一条）：另选法院或商事仲裁机构的约定无效，不要建议补充。',
  ],
]

const GENERIC_FOR_LEASE: Item[] = [
  [
    'g-dispute',
    '争议解决',
    '诉讼由房屋所在地法院专属管辖（民事诉讼法第三十四条及其司法解释第二十八条）：另选法院的约定无效，不要建议另选。选择仲裁的，仲裁机构名称须准确。',
  ],
]

/** Points about a clause of their own that contracts often lack, the gravest first. Those of employment are what its statute
 *  demands. For disputes and signatures a fixed rule looks. */
export const MISSED_CLAUSES = [
  ...['l-term', 'l-content', 'l-hours', 'l-pay', 'l-social'],
  ...['s-inspection', 's-warranty', 's-delivery'],
  ...['r-repair', 'r-deposit', 'r-termination'],
  ...['g-termination', 'g-notice', 'g-force-majeure', 'g-breach'],
]

const PLAYBOOKS = new Map<string, { label: string; items: Item[] }>([
  ['labor', { label: '劳动合同', items: [...LABOR_ITEMS, ...adaptGenericItems(GENERIC_FOR_LABOR)] }],
  ['sales', { label: '买卖合同', items: [...SALES_ITEMS, ...GENERIC_ITEMS] }],
  ['lease', { label: '房屋租赁合同', items: [...LEASE_ITEMS, ...adaptGenericItems(GENERIC_FOR_LEASE)] }],
])
const GENERIC_PLAYBOOK = { label: '通用合同', items: GENERIC_ITEMS }

function adaptGenericItems(adapted: Item[]): Item[] {
  return GENERIC_ITEMS.map((item) => adapted.find(([id]) => id === item[0]) ?? item)
}

/** The built-in points. Without the user's own, which the database holds. */
export function getChecklist(contractType: string): ChecklistItem[] {
  return getPlaybook(contractType).items.map(([id, title, description]) => ({ id, title, description }))
}

export function getPlaybookLabel(contractType: string): string {
  return getPlaybook(contractType).label
}

function getPlaybook(contractType: string) {
  return PLAYBOOKS.get(contractType) ?? GENERIC_PLAYBOOK
}
