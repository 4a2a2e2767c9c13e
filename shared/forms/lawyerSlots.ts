// Which places of a court form belong to the lawyer, by their labels: 委托诉讼代理人·姓名. What a form's groups call other
// agents stays empty, and a receiving account is only offered: in a form it is the party's.

import { type FormSlot, type FormValues, isEmptyValue } from './formTypes'
import { EMPTY_LAWYER_PROFILE, LAWYER_PROFILE_FIELDS, type LawyerProfile } from './lawyerProfile'

export type LawyerSlotMatch = {
  field: keyof LawyerProfile
  /** `auto` is filled without asking, `suggest` by the user's click. */
  mode: 'auto' | 'suggest'
}

/** Beginnings of the group's name. A defender is a criminal case's agent. */
const AGENT_GROUPS = ['委托诉讼代理人', '委托代理人', '辩护人']
const NOT_THE_LAWYER = ['其他', '实习', '公司员工']

const AGENT_FIELDS = new Map<string, keyof LawyerProfile>([
  ['姓名', 'name'],
  ['单位', 'firm'],
  ['工作单位', 'firm'],
  ['职务', 'title'],
  ['联系电话', 'phone'],
  ['联系方式', 'phone'],
])
const PAYEE_FIELDS = new Map<string, keyof LawyerProfile>([
  ['开户名', 'payeeName'],
  ['银行账号', 'payeeAccount'],
  ['开户行', 'payeeBank'],
])

/** Null for a place that isn't the lawyer's. */
export function matchLawyerSlot(label: string): LawyerSlotMatch | null {
  const [, group, field] = /^([^·]*)·([\s\S]*)$/.exec(label.replace(/\s/g, '')) ?? []
  if (group === undefined || field === undefined) return null
  const name = field.replace(/[:：]/g, '')
  const payeeField = PAYEE_FIELDS.get(name)
  if (payeeField) return { field: payeeField, mode: 'suggest' }
  const agentField = AGENT_FIELDS.get(name)
  const isLawyer =
    AGENT_GROUPS.some((beginning) => group.startsWith(beginning)) &&
    !NOT_THE_LAWYER.some((word) => group.includes(word))
  return agentField && isLawyer ? { field: agentField, mode: 'auto' } : null
}

/** Any agent's group, the lawyer's or not: no party's data belongs there. */
export function isAgentGroup(group: string): boolean {
  return /代理人|辩护人/.test(group)
}

/** Fills the lawyer's empty places, and names them. */
export function applyLawyerProfile(
  slots: FormSlot[],
  values: FormValues,
  profile: LawyerProfile,
): { values: FormValues; labels: string[] } {
  const filled = slots.flatMap(({ key, label }) => {
    const match = matchLawyerSlot(label)
    const text = match?.mode === 'auto' && !values[key]?.length ? profile[match.field] : ''
    return text ? [{ key, label, text }] : []
  })
  return {
    values: { ...values, ...Object.fromEntries(filled.map(({ key, text }) => [key, text])) },
    labels: filled.map(({ label }) => label),
  }
}

/** What a form tells of the lawyer that the profile lacks. Of two agents it is the first, and what stands
 *  behind a colleague's name is his. */
export function captureLawyerProfile(
  slots: FormSlot[],
  values: FormValues,
  profile: LawyerProfile = EMPTY_LAWYER_PROFILE,
): Partial<LawyerProfile> {
  const found: Partial<LawyerProfile> = {}
  let isColleague = false
  for (const { key, label } of slots) {
    const match = matchLawyerSlot(label)
    const value = values[key]
    if (match?.mode !== 'auto' || typeof value !== 'string' || isEmptyValue(value)) continue
    const { field } = match
    const text = value.trim()
    if (field === 'name') isColleague = text !== (profile.name || found.name || text)
    if (isColleague || profile[field] || found[field] || SAYS_NONE.test(text) || text.length > maxLength(field))
      continue
    found[field] = text
  }
  return found
}

/** A party without an agent: 无, or a stroke through the field. */
const SAYS_NONE = /^(?:无|没有|暂无|[-－—–_/／\\]+)$/

function maxLength(field: keyof LawyerProfile): number {
  return LAWYER_PROFILE_FIELDS.find(({ key }) => key === field)?.maxLength ?? 60
}
