// Which field of a form a day belongs to. What happened stands right beside the day: 于2021年7月1日入职. The first and the last
// day of a time are told by 自 and 至.

import type { AskedDay } from '../../shared/forms/asked'
import type { FactContext } from './factContext'

/** Whether the field asks for this day. */
export function isDayOf(asks: AskedDay, context: FactContext): boolean {
  const { events, span, end, isAgreed = false } = asks
  const { before, behind } = context
  const isFirst = /[自从]\s*$/.test(before) || /^\s*(?:起|开始|[-—~～至到])/.test(behind)
  const isLast = /(?:[至到止]|[-—~～])\s*$/.test(before) || /^\s*(?:止|届满|到期)/.test(behind)
  if (isFirst || isLast) {
    return (
      span !== undefined && isFirst === (end === 'first') && isLast === (end === 'last') && tellsSpan(span, context)
    )
  }
  return (
    events !== undefined && readMood(context) === (isAgreed ? 'agreed' : 'done') && tellsEvent(asks, events, context)
  )
}

/** Whether something was to happen on the day, or did. */
function readMood({ before, behind, isContract }: FactContext): 'agreed' | 'done' | 'unsure' {
  const near = before.split(/\d+[日号]/).at(-1) ?? ''
  if (/要求|请求|催|通知|承诺|拟/.test(near)) return 'unsure'
  if (/约定|计划|应当?[于在]|最迟/.test(near) || /^\s*(?:之?前|以前|内)/.test(behind)) return 'agreed'
  if (isContract) return /[已今]/.test(near) ? 'unsure' : 'agreed'
  // 约定1日交付一批，2日交付一批
  return /约定|应当?[于在]/.test(before) && !near.includes('实际') ? 'unsure' : 'done'
}

/** 租赁期限为两年，自2022年7月1日起至… */
function tellsSpan(names: string[], { before, behind }: FactContext): boolean {
  const name = `(?:${names.join('|')})`
  // 利息…暂计至2024年3月1日
  if (names.includes('利息')) return new RegExp(name).test(before + behind) && /(?:计算?|截)[至到止]\s*$/.test(before)
  const days = '(?:[自从至到起止\\s—~～-]|\\d+\\s*[年月日./-])*'
  const isAhead = new RegExp(`${name}[^，。；]{0,8}，?${days}$`).test(before)
  return isAhead || new RegExp(`^起?(?:开始)?[一-龥]{0,3}${name}`).test(behind)
}

/** Between the day and the act stands who did it and where, and nothing that puts it off or denies it. */
const IS_OTHER = /[要请未不拒拟催若应]|通知|约定|承诺|同意|作出|出具|认定|\d[年月]/
const MONEY = /款|元|转账|汇/
const DOCUMENTS = { judgment: /判决|裁定|裁决|调解书/, award: /裁决/ }

function tellsEvent({ object }: AskedDay, events: string[], { before, behind }: FactContext): boolean {
  const isDocument = object === 'judgment' || object === 'award'
  if (isDocument && !DOCUMENTS[object].test(before + behind)) return false
  const event = `(?:${events.join('|')})(?!申请|手续|证明|通知书|协议|认定|责任)`
  // 交货期为…, 交货：…, 事故发生时间：…
  if (new RegExp(`${event}(?:(?:日期|时间|期|日)\\s*[为是：:]?|[：:])\\s*$`).test(before)) return true
  // Of an accident even the hour is told: 3月1日8时许，被告驾驶…相撞.
  const isAccident = events.includes('发生事故')
  if (isAccident && /^\s*\d+(?:[时点]|[:：]\d).*[撞碾刮]/.test(behind)) return true
  if (isAccident && /事[故发](?:日期|时间)[：:\s]*$/.test(before)) return true
  // 2023年1月10日，原告向被告交付…
  const [first = '', second = ''] = behind.split(/[，,；（(）)]/)
  const clause = first.trim() === '' ? second : first
  const place = clause.search(new RegExp(event))
  // Goods are delivered, and so is a loan.
  const isRight = isDocument || object === undefined || (object === 'money') === MONEY.test(clause)
  return place >= 0 && isRight && !IS_OTHER.test(clause.slice(0, place))
}
