// What a field of a court form asks for: whose it is, of what kind, and in which sense. It is written into the schema when the
// form is made, so that nobody has to guess it from a label. A field without it is the lawyer's to fill.

import type { SubjectKind } from '../folders/folders'

export type Asked =
  | AskedOfParty
  /** The names and addresses of all further parties in one of these roles: 其他被告, 第三人. */
  | { of: 'others'; roles: string[] }
  /** The lawyer or whoever else represents the party that files the form. */
  | { of: 'agent'; fact: 'name' | 'firm' | 'title' | 'phone' | 'powers' }
  /** The name of whoever a contract calls so: 出借人, 承包人. */
  | { of: 'contract'; roles: string[] }
  /** `which`: the case in which the form is filed, the decision that is appealed or enforced, the court above, or the
   *  award after which the case begins. */
  | { of: 'case'; fact: 'number' | 'cause' | 'court'; which: 'own' | 'appealed' | 'enforced' | 'above' | 'arbitrated' }
  /** What the party's own document says under one of these headings. */
  | { of: 'section'; names: string[] }
  | AskedSum
  | AskedDay

export type PartyFact =
  | 'name'
  | 'gender'
  | 'ethnicGroup'
  | 'birthday'
  | 'occupation'
  | 'employer'
  | 'idCard'
  | 'uscc'
  /** Who acts for a company by law, with his post. */
  | 'head'
  /** Who acts for a child, with his word: 法定代理人：陆建平，系其父. He stands beside the name. */
  | 'guardian'
  | 'address'
  | 'residence'
  | 'phone'

/** `role` is the party's in this form. Sheets of the courts have one group for persons and one for companies: `kind`. */
export type AskedOfParty = { of: 'party'; role: string; kind?: SubjectKind; fact: PartyFact }

export type AskedSum = {
  of: 'sum'
  /** By which a text calls what the sum is the sum of. */
  names: string[]
  /** What must be said of it. `told` and `claimed`: that it is so, or that it is asked for. `any`: only how much it is. */
  state: 'claimed' | 'owed' | 'paid' | 'advanced' | 'agreed' | 'told' | 'any'
  /** It is due each month. */
  isMonthly?: boolean
}

export type AskedDay = {
  of: 'day'
  /** What happened on it, by its names. */
  events?: string[]
  /** It was to happen then. */
  isAgreed?: boolean
  /** What the event concerns, where the same is said of other things. */
  object?: 'judgment' | 'award' | 'money' | 'goods'
  /** The time that begins or ends with it, by its names. */
  span?: string[]
  end?: 'first' | 'last'
}
