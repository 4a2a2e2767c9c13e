// The words of the deadline engine: kinds of key dates, rules, results, and when to remind.

/** Days before a deadline on which the lawyer is reminded, in the program and in the exported calendar. */
export const DEADLINE_REMINDER_DAYS: readonly number[] = [7, 3, 1, 0]

/** In the order of the drop-down on the page. A hearing starts no period. */
export const ANCHOR_LABELS = {
  hearing: '开庭',
  complaint_served: '收到起诉状副本',
  judgment_served: '判决书送达',
  ruling_served: '裁定书送达',
  jurisdiction_ruling_served: '管辖权异议裁定送达',
  evidence_period_start: '法院确定举证期限',
  judgment_effective: '判决、裁定生效',
  performance_deadline: '法律文书履行期间最后一日',
  labor_right_known: '知道劳动权利被侵害',
  admin_act_known: '知道行政行为',
  claim_known: '知道权利受损及义务人',
} as const

export type AnchorType = keyof typeof ANCHOR_LABELS

/** Beside them a key date may start a period that no rule knows, since a paper or a contract gives it. */
export const OWN_PERIOD = 'own_period'

/** What happened on which day. The type may come from a model or a stored row: the engine skips one that it doesn't know. */
export type DeadlineAnchor = {
  type: string
  date: string
  /** Where the date comes from, such as a service receipt. */
  basis?: string
  /** The exception that the lawyer chose, the word for none, or a period that he entered ("30-day"). Without it basis and matter
   *  tell. */
  kind?: string
  /** What the lawyer calls a period of his own. */
  title?: string
  /** The case's numbers and name. */
  matter?: string
  interruptions?: Interruption[]
}

/** An event that lets a limitation period start anew. */
export type Interruption = { date: string; reason?: string }

export type LawReference = {
  lawTitle: string
  displayNumber: string
  articleId: string
  paragraph?: number
}

export type PeriodUnit = 'day' | 'workday' | 'month' | 'year'
export const UNIT_LABEL: Record<PeriodUnit, string> = { day: '日', workday: '个工作日', month: '个月', year: '年' }
export type Period = { amount: number; unit: PeriodUnit }

export type DeadlineRule = Period & {
  id: string
  label: string
  anchor: AnchorType | typeof OWN_PERIOD
  anchorLabel: string
  lawRef: LawReference
  lawQuote: string
  extraNotes: readonly string[]
  /** The court sets the real period; the rule gives the shortest that the law allows. */
  courtDetermined?: boolean
  /** What a court holds is free once it ends, and whoever wants it held longer must say so some days before. The court counts the
   *  first day too, days off don't prolong it, and the ruling may name an earlier day. */
  lapses?: boolean
  allowsInterruption?: boolean
  /** Where the law says so itself, what an interruption rests on: else the civil code. */
  interruptionBasis?: string
}

export type Confidence = 'high' | 'medium' | 'low'

export type ComputedDeadline = {
  rule: string
  ruleLabel: string
  anchorType: string
  anchorDate: string
  basis: string
  due: string
  /** Before rest days moved it. */
  rawDue: string
  rolled: boolean
  lawRef: LawReference
  lawQuote: string
  confidence: Confidence
  explain: string[]
  notes: string[]
}

/** A deadline as the assistant's tools hand it on. */
export type ContractDeadline = {
  rule: string
  due: string
  lawRef: string
  confidence: number
  explain: string
}

export type DeadlineTone = 'danger' | 'warning' | 'normal'
