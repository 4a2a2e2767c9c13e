// The lawyer's fixed details for court forms, kept in the preferences. Other people's data never belongs here.

import { asRecord } from '../base/asRecord'
export type LawyerProfile = {
  name: string
  firm: string
  title: string
  phone: string
  payeeName: string
  payeeAccount: string
  payeeBank: string
}

export const EMPTY_LAWYER_PROFILE: Readonly<LawyerProfile> = {
  name: '',
  firm: '',
  title: '',
  phone: '',
  payeeName: '',
  payeeAccount: '',
  payeeBank: '',
}

type LawyerProfileField = {
  key: keyof LawyerProfile
  label: string
  hint: string
  /** A payee's account is never filled into a form by itself: there it is the party's. */
  group: 'self' | 'payee'
  maxLength: number
}

/** In display order. The lengths keep a pasted passage out; they are no format check. */
export const LAWYER_PROFILE_FIELDS: readonly LawyerProfileField[] = [
  { key: 'name', label: '姓名', hint: '填进「委托诉讼代理人·姓名」', group: 'self', maxLength: 20 },
  { key: 'firm', label: '律所', hint: '填进代理人的「单位」', group: 'self', maxLength: 60 },
  { key: 'title', label: '职务', hint: '多数情况是「律师」', group: 'self', maxLength: 20 },
  { key: 'phone', label: '联系电话', hint: '代理人那一栏的电话', group: 'self', maxLength: 20 },
  { key: 'payeeName', label: '开户名', hint: '', group: 'payee', maxLength: 60 },
  { key: 'payeeAccount', label: '银行账号', hint: '', group: 'payee', maxLength: 40 },
  { key: 'payeeBank', label: '开户行', hint: '', group: 'payee', maxLength: 60 },
]

export function hasAnyLawyerProfile(profile: LawyerProfile): boolean {
  return LAWYER_PROFILE_FIELDS.some(({ key }) => profile[key] !== '')
}

/** The seven fields as short texts, whatever a page or a damaged file holds. */
export function sanitizeLawyerProfile(input: unknown): LawyerProfile {
  const given = asRecord(input)
  const profile = { ...EMPTY_LAWYER_PROFILE }
  for (const { key, maxLength } of LAWYER_PROFILE_FIELDS) {
    const value = given[key]
    if (typeof value === 'string') profile[key] = value.trim().slice(0, maxLength)
  }
  return profile
}
