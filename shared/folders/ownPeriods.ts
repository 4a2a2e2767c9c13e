// Periods that the lawyer enters: a court has set them, or a contract, or a law that the tables don't hold. He tells how long they
// are, and the engine counts.

import { findFacts } from '../documents/facts'
import {
  type DeadlineAnchor,
  type DeadlineRule,
  OWN_PERIOD,
  type Period,
  type PeriodUnit,
  UNIT_LABEL,
} from './deadlineTypes'

/** As a key date keeps it. Of no length is a period whose last day the paper names. */
export function writePeriod({ amount, unit }: Period): string {
  return `${amount}-${unit}`
}

export function readPeriod(kind = ''): Period | undefined {
  const [, amount, unit] = /^(\d{1,3})-(day|workday|month|year)$/.exec(kind) ?? []
  return unit ? { amount: Number(amount), unit: unit as PeriodUnit } : undefined
}

/** The rule of a key date that has no other. */
export function ownRule({ title = '' }: Omit<DeadlineAnchor, 'date'>, period: Period): DeadlineRule {
  return {
    ...period,
    id: OWN_PERIOD,
    label: title,
    anchor: OWN_PERIOD,
    anchorLabel: '填写的日期',
    lawRef: { lawTitle: '', displayNumber: '', articleId: '' },
    lawQuote: '',
    extraNotes: [],
  }
}

/** 举证期限七日, where the paper says so: the law knows only the least that a court gives, which may be longer. */
export function readSetPeriod({ type, basis = '' }: Pick<DeadlineAnchor, 'type' | 'basis'>): Period | undefined {
  if (type !== 'evidence_period_start') return undefined
  const span = findFacts(basis, ['date', 'day', 'span']).find(
    ({ kind, start, end }) =>
      kind === 'span' &&
      (/举证[期时][限间]?(?:[^，。；日天止内申]{0,12}(?=[为是：]))?[确指]?定?[为是：]?(?:[^，。；]{0,15}(?:起|(?<!最|届满)后))?$/.test(
        basis.slice(0, start),
      ) ||
        (!/前\s*$/.test(basis.slice(0, start)) && TIME_TO_PROVE.test(basis.slice(end))) ||
        (/(?:给|限)[^，。；\d]{0,6}$/.test(basis.slice(0, start)) &&
          /^[^，。；申延对的质鉴]{0,8}证/.test(basis.slice(end)))),
  )
  return readSpan(span?.value)
}

/** 6个月, as `findFacts` gives it. */
export function readSpan(span = ''): Period | undefined {
  const [, amount, written] = /^(\d{1,3})(.+)$/.exec(span) ?? []
  const [unit] = Object.entries(UNIT_LABEL).find(([, label]) => label === written) ?? []
  return unit ? { amount: Number(amount), unit: unit as PeriodUnit } : undefined
}

/** 七日内向本院提交证据, but neither 申请延长举证 nor what is to be said to the other side's evidence. */
const TIME_TO_PROVE =
  /^内?的?举证[期时]|^内[^，。；申延对的]{0,10}?(?:举证(?!期)|(?:提[交供]|递交|补[充交])[^，。；对的]{0,6}证据)/

/** A rule that gives only the shortest period, with the one that the court has set: that holds in every procedure. */
export function setPeriod(rule: DeadlineRule, period: Period | undefined): DeadlineRule {
  if (!rule.courtDetermined || !period) return rule
  return { ...rule, ...period, label: '举证期限', extraNotes: [], courtDetermined: false }
}
