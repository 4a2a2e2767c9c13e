// What follows from the numbers of a text: a total, a difference, interest for so many months, the day on which a term ends.

import { isValidIsoDate, localDateString } from '../../shared/base/dates'
import type { Fact } from '../../shared/documents/facts'
import type { KnownTexts } from './knownTexts'

const DAY_MS = 86_400_000
/** Of many sums some two give any number. */
const MAX_GIVEN = 12
/** A long contract names hundreds of dates and terms. Those of the text itself come first. */
const MAX_FACTORS = 40
/** A term that ends on a weekend goes on to the next working day. */
const MAX_HOLIDAYS = 2

export class Arithmetic {
  /** Of the material. */
  readonly #given: number[]
  /** By which a sum may be multiplied or divided. */
  readonly #factors: number[]
  readonly #sums: number[] = []
  readonly #spans: string[]
  readonly #days: string[]

  constructor(own: readonly Fact[], known: readonly KnownTexts[]) {
    const factors = [...own, ...known.flatMap((texts) => texts.factors)]
    const values = (...kinds: string[]) => {
      const found = factors.flatMap(({ kind, value }) => (kinds.includes(kind) ? value : []))
      return [...new Set(found)].slice(0, MAX_FACTORS)
    }
    const spans = values('span')
    this.#spans = spans.filter((span) => !IS_RATE.test(span))
    const times = ['1年', ...this.#spans].flatMap(readTimes)
    const rates = [...values('share', 'interestRate'), ...spans.filter((span) => IS_RATE.test(span))].map(readRate)
    this.#factors = [...new Set([...times, ...rates, ...rates.flatMap((rate) => times.map((time) => rate * time))])]
    this.#given = known.flatMap(({ sums }) => [...sums])
    const days = known.flatMap(({ keys }) => [...keys].filter(isValidIsoDate))
    this.#days = [localDateString(Date.now()), ...days.slice(0, MAX_FACTORS)]
  }

  /** From here on others may follow from this one. */
  learn(fact: Fact): void {
    if (isSum(fact)) this.#sums.push(Number(fact.value))
    if (fact.kind === 'date') this.#days.push(fact.value)
  }

  /** `isRounded`: it is said to be about as much. */
  explains(fact: Fact, isRounded: boolean): boolean {
    if (fact.kind === 'date' || fact.kind === 'day') return this.#endsTerm(fact.value)
    if (!isSum(fact)) return false
    const sum = Number(fact.value)
    const all = [...new Set([...this.#sums, ...this.#given])]
    const first = this.#given.length > MAX_GIVEN ? this.#sums : all
    const isIt = (value: number) => Math.abs(value - sum) < 0.51
    const totals = this.#sums.map((_, index) => this.#sums.slice(index).reduce((total, one) => total + one))
    return (
      (isRounded && all.some((one) => Math.abs(one - sum) < sum / 20)) ||
      first.some((one) => all.some((other) => isIt(one + other) || isIt(one - other) || isIt(other - one))) ||
      first.some((one) =>
        this.#factors.some((factor) => [factor, 1 / factor, 1 + factor].some((by) => isIt(one * by))),
      ) ||
      totals.some(isIt)
    )
  }

  /** The year may be missing: then no term of years counts, which would end on any day like the first. */
  #endsTerm(date: string): boolean {
    const spans = this.#spans.filter((span) => date.length > 5 || !span.endsWith('年'))
    return this.#days.some((from) =>
      spans.some((span) => {
        const end = addSpan(from, span)
        if (Number.isNaN(end)) return false
        const year = new Date(end).getUTCFullYear()
        const late = (Date.parse(date.length > 5 ? date : `${year}-${date}`) - end) / DAY_MS
        return late >= -1 && late <= MAX_HOLIDAYS
      }),
    )
  }
}

function isSum({ kind, value }: Fact): boolean {
  return kind === 'amount' || (kind === 'quantity' && Number(value) >= 100)
}

/** 月息2分 */
const IS_RATE = /[分厘]$/

/** 12% and 1分5厘 */
function readRate(rate: string): number {
  const parts = [...rate.matchAll(/([\d.]+)([%％分厘])/g)]
  return parts.reduce((sum, [, number, unit]) => sum + Number(number) / (unit === '厘' ? 1000 : 100), 0)
}

/** A rate may count by the year, the month or the day. */
function readTimes(span: string): number[] {
  const count = Number.parseFloat(span)
  if (span.endsWith('年')) return [count, count * 12]
  if (span.endsWith('月')) return [count, count / 12]
  return span.endsWith('日') ? [count, count / 365, count / 360, count / 30] : [count]
}

/** NaN for what is no time. */
function addSpan(from: string, span: string): number {
  const count = Number.parseFloat(span)
  const day = new Date(from)
  if (span.endsWith('日')) return day.getTime() + count * DAY_MS
  return /年$|月$/.test(span) ? day.setUTCMonth(day.getUTCMonth() + count * (span.endsWith('年') ? 12 : 1)) : Number.NaN
}
