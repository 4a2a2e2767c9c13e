// Which field of a form a day belongs to. What happened stands right beside the day: 于2021年7月1日入职. The first and the last
// day of a time are told by 自 and 至.

import { type FormSlot, splitSlotLabel } from '../../shared/forms/formTypes'
import { type FactContext, plainLabel } from './factContext'

/** Whether the field asks for this day. */
export function isDayOf({ label }: FormSlot, context: FactContext): boolean {
  const place = splitSlotLabel(label)
  const [group, field] = [plainLabel(place.group), plainLabel(place.field)]
  const name = field.replace(/日期|时间/, '') || group
  // The day of signing is no fact of the text.
  if (group === '') return false
  const { before, behind } = context
  const isFirst = /[自从]\s*$/.test(before) || /^\s*(?:起|开始|[-—~～至到])/.test(behind)
  const isLast = /(?:[至到止]|[-—~～])\s*$/.test(before) || /^\s*(?:止|届满|到期)/.test(behind)
  if (/^(?:计算截止|截[止至])$/.test(name)) {
    return isLast && /(?:计算?|截)[至到止]\s*$/.test(before) && /本金|借款|利息/.test(before + behind)
  }
  const [, span] = /^(.*)(?:起始|开始|届满|截止)$/.exec(name) ?? []
  const isTerm = group.endsWith('期限')
  if (span !== undefined || (isTerm && isLast)) {
    const isWanted = /起始|开始/.test(name) ? isFirst && !isLast : isLast && !isFirst
    return isWanted && tellsSpan(isTerm ? group : span || group, context)
  }
  if (isFirst || isLast) return false
  const wanted = name.startsWith('约定') ? 'agreed' : 'done'
  return readMood(context) === wanted && tellsEvent(name.replace(/^(?:约定|实际)/, ''), group, context)
}

/** Whether something was to happen on the day, or did. */
function readMood({ before, behind }: FactContext): 'agreed' | 'done' | 'unsure' {
  const near = before.split(/\d+[日号]/).at(-1) ?? ''
  if (/要求|请求|催|通知|承诺|拟/.test(near)) return 'unsure'
  if (/约定|计划|应当?[于在]|最迟/.test(near) || /^\s*(?:之?前|以前|内)/.test(behind)) return 'agreed'
  // 约定1日交付一批，2日交付一批
  return /约定|应当?[于在]/.test(before) && !near.includes('实际') ? 'unsure' : 'done'
}

/** 租赁期限为两年，自2022年7月1日起至… */
function tellsSpan(span: string, { before, behind }: FactContext): boolean {
  const name = [...span.replace(/限$/, '')].join('.{0,2}')
  const days = '(?:[自从至到起止\\s—~～-]|\\d+[年月日./-])*'
  const isAhead = new RegExp(`${name}[限间]?[^，。；]{0,8}，?${days}$`).test(before)
  return isAhead || new RegExp(`^起?(?:开始)?[一-龥]{0,3}${name}`).test(behind)
}

/** An act has more than one name. */
const ACTS = new Map([
  ['事故发生', /事故发生|发生[^，]{0,6}事故/],
  ['还款', /还款|归还|还清|偿还/],
  ['交付', /交付|交货|送货/],
  ['生效', /生效|发生法律效力/],
  ['收到', /收到|签收|送达/],
  ['竣工', /竣工|完工/],
  ['催交', /催[交缴]/],
])
/** Between the day and the act stands who did it and where, and nothing that puts it off or denies it. */
const IS_OTHER = /[要请未不拒拟催若应]|通知|约定|承诺|同意|作出|出具|认定|\d[年月]/
const DOCUMENTS = new Map([
  ['裁判文书', /判决|裁定/],
  ['裁决', /裁决/],
])
const JUDGMENT = /判决|裁定|裁决|调解书/

function tellsEvent(name: string, group: string, { before, behind }: FactContext): boolean {
  // 收到裁判文书 is 收到 of a judgment.
  const [, act = name, document = ''] = /^(.*?)(裁判文书|裁决)$/.exec(name) ?? []
  const judgment = DOCUMENTS.get(document) ?? (group.includes('文书') ? JUDGMENT : undefined)
  if (judgment && !judgment.test(before + behind)) return false
  const { source } = ACTS.get(act) ?? new RegExp(act)
  // 交货期为…, 事故时间：…
  if (new RegExp(`(?:${source}|(?:^|[\\s，；])${group})(?:日期|时间|期|日)\\s*[为是：:]?\\s*$`).test(before))
    return true
  // Of an accident even the hour is told: 3月1日8时许，被告驾驶…相撞.
  if (act === '事故发生' && /^\s*\d+(?:[时点]|[:：]\d).*[撞碾刮]/.test(behind)) return true
  // 2023年1月10日，原告向被告交付…
  const [first = '', second = ''] = behind.split(/[，,；（(）)]/)
  const clause = first.trim() === '' ? second : first
  const place = clause.search(new RegExp(source))
  // Goods are delivered, and so is a loan.
  const isRight = act !== '交付' || group.includes('款') === /款|元|转账|汇/.test(clause)
  return place >= 0 && isRight && !IS_OTHER.test(clause.slice(0, place))
}
