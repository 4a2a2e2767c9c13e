// Where the sums and the days of a paper belong: to the one field that asks for just this.

import { formatNumber, parseAmount } from '../../shared/base/numbers'
import type { ExtractedValue } from '../../shared/documents/extraction'
import type { FormSlot } from '../../shared/forms/formTypes'
import type { Paper } from './casePlaces'
import { isDayOf } from './dayPlaces'
import { type FactContext, isLabelled, makeContextReader } from './factContext'
import type { PlacedFact } from './formMatching'
import { rateSum } from './sumPlaces'

/** More than any words of a sentence can tell. */
const LABELLED = 3

export function placeMatterFacts(slots: FormSlot[], { text, extracted, paperKind }: Paper): PlacedFact[] {
  const readContext = makeContextReader(text, paperKind.kind === 'contract')
  const told = extracted.flatMap((fact, order) => {
    const isTold = ['amount', 'date'].includes(fact.field) && !isRestated(text, fact, extracted[order - 1])
    const context = isTold ? readContext(fact) : null
    return context ? [{ fact, context }] : []
  })
  const wholeClaim = findTotal(text, told)
  const matches = told.flatMap(({ fact, context }) => {
    const places = slots.flatMap((slot) => {
      const rate = slot.type === fact.field ? rateFact(slot, context) : 0
      return rate > 0 ? [{ slot, fact, rate, isClaim: context.isClaim }] : []
    })
    const labelled = places.filter(({ rate }) => rate === LABELLED)
    // Two fields that fit equally well: neither.
    return labelled.length > 0 ? labelled : places.length === 1 ? places : []
  })
  return slots.flatMap((slot) => {
    const found = matches.filter((match) => match.slot === slot)
    const best = found.filter(({ rate }) => rate === Math.max(...found.map((other) => other.rate)))
    const [first] = best
    const isTotal = slot.asks?.of === 'sum' && slot.asks.names.includes('标的')
    if (!first) return isTotal && wholeClaim ? [{ slot, value: wholeClaim.value, offset: wholeClaim.sourceOffset }] : []
    const { value, sourceOffset: offset } = first.fact
    // Claims don't repeat a sum: two equal ones are those of two months.
    const claims = slot.type === 'amount' ? best.flatMap(({ isClaim, fact }) => (isClaim ? [fact] : [])) : []
    if (claims.length > 1) {
      const total = claims.length === best.length ? addClaims(text, claims) : null
      return total === null ? [] : [{ slot, value: `${formatNumber(total)}元`, offset }]
    }
    // Equal payments may be two, or one that is told twice.
    const isPaid = slot.asks?.of === 'sum' && (slot.asks.state === 'paid' || slot.asks.state === 'advanced')
    const isSure = isPaid ? best.length === 1 : best.every(({ fact }) => isSame(fact, first.fact))
    return isSure ? [{ slot, value, offset }] : []
  })
}

/** 医疗费…、护理费…，合计1000元: all that is claimed, where it is the sum of the others. */
function findTotal(text: string, told: { fact: ExtractedValue; context: FactContext }[]): ExtractedValue | undefined {
  const claims = told.filter(
    ({ fact, context }) => fact.field === 'amount' && context.isClaim && !IS_LIMIT.test(context.behind),
  )
  const last = claims.at(-1)
  const sum = claims.reduce((cents, { fact }) => cents + Math.round(parseAmount(fact.value) * 100), 0)
  const isWhole = claims.length > 2 && sum === Math.round(parseAmount(last?.fact.value ?? '') * 200)
  if (!last || !isWhole || !IS_WHOLE.test(last.context.before)) return undefined
  const [section = ''] = text.slice(claims[0]?.fact.sourceOffset).split(/事实[与和及、]|此\s*致/, 1)
  return IS_RECKONED.test(section) ? undefined : last.fact
}

/** What still grows is no part of any sum. */
const IS_RECKONED = /利息|违约金|滞纳金|按[日月年照]/
/** 在保险限额500000元内 claims nothing more. */
const IS_LIMIT = /^\s*(?:的?(?:范围|限额|额度))?[以之]?内/

/** What is claimed in parts counts as a whole; null where one sum may hold another, or is somebody else's to pay. */
function addClaims(text: string, claims: ExtractedValue[]): number | null {
  const cents = claims.map(({ value }) => Math.round(parseAmount(value) * 100))
  const total = cents.reduce((sum, value) => sum + value, 0)
  // 3月工资6000元、4月工资5000元，共计工资11000元
  const whole = claims.findIndex(({ sourceOffset }) => IS_WHOLE.test(text.slice(0, sourceOffset).slice(-16)))
  if (whole >= 0) return claims.length > 2 && (cents[whole] ?? 0) * 2 === total ? total / 200 : null
  const [first, last] = [claims[0]?.sourceOffset ?? 0, claims.at(-1)?.sourceOffset ?? 0]
  const sentence = text.slice(Math.max(text.lastIndexOf('。', first), text.lastIndexOf('\n', first)) + 1, last)
  const debtors = new Set(Array.from(sentence.matchAll(DEBTOR), ([, debtor]) => debtor))
  return debtors.size > 1 || IS_PART.test(text.slice(first, last)) ? null : total / 100
}

const IS_WHOLE = /[合共总累][^，,；;。\n\d]*$/
const DEBTOR = /(?:判令|判决|裁决|要求|由)(.{1,16}?)(?:向|连带|支付|给付|偿还|归还|返还|赔偿|清偿)/g
const IS_PART = /其中|包括|含|连带|范围内|或者/

function rateFact({ asks, label }: FormSlot, context: FactContext): number {
  if (asks?.of !== 'sum' && asks?.of !== 'day') return 0
  if (isLabelled(label, context.before)) return LABELLED
  return asks.of === 'sum' ? rateSum(asks, context) : Number(isDayOf(asks, context))
}

/** 50000元（伍万元整） is one sum. */
function isRestated(text: string, fact: ExtractedValue, last?: ExtractedValue): boolean {
  if (!last || !isSame(last, fact)) return false
  const joint = text.slice(last.sourceOffset + (last.sourceText?.length ?? 0), fact.sourceOffset)
  return /^[整正]?\s*[（(][^（()）]{0,8}$/.test(joint)
}

function isSame(left: ExtractedValue, right: ExtractedValue): boolean {
  return left.value === right.value || (left.field === 'amount' && parseAmount(left.value) === parseAmount(right.value))
}
