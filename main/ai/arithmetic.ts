// What follows from the numbers of a text: a total, a difference, a price for so many pieces, interest for so many months, and the
// day on which a term ends. Whoever looks long enough finds any sum, so each way is as narrow as true texts allow.

import { isValidIsoDate, localDateString } from '../../shared/base/dates'
import { readNumber } from '../../shared/base/numbers'
import { type Fact, findFacts } from '../../shared/documents/facts'
import { followsFromDays, hasYear, type LooseDays, movePastWeekend, readNearDays } from './followingDays'
import { dayKey, type KnownTexts, listNumbers, readCount } from './knownTexts'

/** A long contract names hundreds of numbers, dates and terms. Those of the text itself come first. */
const MAX_NUMBERS = 60
const MAX_FACTORS = 40
const MAX_DAYS = 40
const MAX_YEARS = 5
/** One looks at a deadline so long before. */
const REMINDERS = ['7日', '15日', '1月']
const MIN_SUM = 10
/** So many pieces at a price. */
const MAX_COUNT = 1000
/** Of many numbers some two or three give any other. */
const MAX_FOR_PAIRS = 6
const MAX_FOR_THREE = 8
const MAX_BESIDE = 8
/** Six months and one more payment are no seven. */
const MIN_ADDED = 100
/** Among whom something is shared: whom a text names, it doesn't always count. */
const SMALL_COUNTS = [2, 3, 4, 5, 6, 7, 8]
const MAX_PRICE = 100

type IsIt = (value: number) => boolean

export class Arithmetic {
  readonly #written: string
  readonly #readsLoosely: boolean
  /** Of the material. */
  readonly #given: number[]
  /** By which a sum may grow. */
  readonly #rates: number[]
  /** By which a sum may be multiplied. */
  readonly #factors: number[]
  readonly #own: Fact[] = []
  readonly #spans: string[]
  /** Those that the material or a cited article tells. */
  readonly #toldSpans: readonly string[]
  readonly #days: string[]
  readonly #finalDays: ReadonlySet<string>
  readonly #looseDays: readonly LooseDays[]
  /** Of the material. */
  readonly #years: number[]

  /** `readsLoosely`: 下周二 tells a day. */
  constructor(written: string, own: readonly Fact[], known: readonly KnownTexts[], readsLoosely: boolean) {
    this.#written = written
    this.#readsLoosely = readsLoosely
    const open = known.filter(({ areDaysFinal }) => !areDaysFinal)
    this.#looseDays = readsLoosely ? open.flatMap(({ looseDays }) => looseDays) : []
    const listValues = (texts: readonly KnownTexts[], ...kinds: string[]) => {
      const factors = [...own, ...texts.flatMap((text) => text.factors)]
      const found = factors.flatMap(({ kind, value }) => (kinds.includes(kind) ? value : []))
      return [...new Set(found)].slice(0, MAX_FACTORS)
    }
    const looseSpans = this.#looseDays.flatMap((days) => days.spans)
    const spans = [...listValues(open, 'span'), ...looseSpans]
    this.#spans = spans.filter((span) => !IS_RATE.test(span))
    const told = new Set([...open.flatMap(({ factors }) => factors.map(({ value }) => value)), ...looseSpans])
    this.#toldSpans = this.#spans.filter((span) => told.has(span))
    const shares = listValues(known, 'share', 'interestRate')
    const rates = [...shares, ...spans.filter((span) => IS_RATE.test(span))].map(readRate)
    const times = ['1年', ...this.#spans].flatMap(readTimes)
    this.#rates = [...rates, ...rates.flatMap((rate) => [...times.map((time) => rate * time), ...compound(rate)])]

    const numbers = known.flatMap((texts) => [...texts.numbers])
    const sums = own.filter(isSum).map(readCount)
    const counts = [...listNumbers(written, own).filter((count) => !sums.includes(count)), ...numbers]
    this.#factors = [
      ...new Set([
        ...(written.includes('半') ? [0.5] : []),
        ...(/[双加]倍/.test(written) ? [2] : []),
        ...(written.includes('季') ? [3, 4] : []),
        ...readDiscounts(written),
        ...times,
        ...this.#rates,
        // 30% and 40% are paid: 70%.
        ...(rates.length > MAX_FOR_PAIRS ? [] : rates.flatMap((one) => rates.map((other) => one + other))),
        ...counts.filter((count) => count < MAX_COUNT),
      ]),
    ]
    this.#given = [...new Set(numbers)].filter((number) => number >= MIN_SUM || !Number.isInteger(number))
    const days = open.flatMap(({ keys, stampKeys }) =>
      [...keys, ...(readsLoosely ? stampKeys : [])].filter(isValidIsoDate),
    )
    const years = open.flatMap(({ keys }) => [...keys].filter((key) => /^(?:19|20)\d\d年?$/.test(key)))
    this.#years = [...new Set(years.map((year) => Number.parseInt(year, 10)))]
    const yearless = this.#looseDays.flatMap((loose) => loose.open)
    this.#days = [localDateString(Date.now()), ...[...days, ...yearless].slice(0, MAX_DAYS)]
    this.#finalDays = new Set(known.flatMap(({ areDaysFinal, keys }) => (areDaysFinal ? [...keys] : [])))
  }

  /** From here on others may follow from this one. */
  learn(fact: Fact): void {
    if (readCount(fact) !== undefined) this.#own.push(fact)
    if (isDay(fact) && !this.#finalDays.has(fact.value)) this.#days.push(fact.value)
  }

  /** 2024年3月5日 where the texts say 3.5, and name no year from which it would be far. */
  isToldWithoutYear({ kind, value }: Fact): boolean {
    const day = kind === 'date' ? dayKey(value) : kind === 'day' ? value : ''
    return this.#looseDays.some(({ open }) => open.includes(day)) && this.#hasLikelyYear(value)
  }

  #hasLikelyYear(day: string): boolean {
    const isClose = (year: number) => Math.abs(year - Number.parseInt(day, 10)) < 2
    const isOpen = this.#years.length === 0 || this.#looseDays.some((loose) => loose.hasOpenYear)
    return !hasYear(day) || isOpen || this.#years.some(isClose)
  }

  /** `precision`: how far off a sum may be. */
  explains(fact: Fact, precision: number): boolean {
    if (isDay(fact)) return this.#explainsDay(fact)
    if (this.#readsLoosely && /^\d{4}年$/.test(fact.value)) return this.#explainsYear(Number.parseInt(fact.value, 10))
    const sum = Number(fact.value)
    const isIt: IsIt = (value) => Math.abs(value - sum) <= precision
    if (!isSum(fact)) return false
    return (
      this.#isTotal(isIt) || this.#isResult(isIt, sum) || this.#isShare(fact, isIt) || this.#isWorkedOut(fact, isIt)
    )
  }

  #explainsDay({ value, start, end }: Fact): boolean {
    const near = this.#looseDays.flatMap((loose) => loose.near)
    // With a term of its own a model explains any day.
    const spans = [...this.#toldSpans]
    if (this.#readsLoosely) {
      const behind = this.#written.slice(end)
      near.push(...readNearDays(readBeside(this.#written.slice(0, start), behind)))
      // Before 12 June one is done on the eleventh, and what isn't paid on the last of May bears interest from 1 June.
      if (/^(?:[之以]?前|起)/.test(behind)) near.push({})
      if (/^[之以]?前/.test(behind)) spans.push(...REMINDERS)
    }
    // A day without a year is of any.
    const others = this.#hasLikelyYear(value) ? this.#days : this.#days.filter(hasYear)
    const isBeginning = /^起/.test(this.#written.slice(end))
    return (
      [...this.#finalDays].some((day) => isValidIsoDate(day) && movePastWeekend(day).endsWith(value)) ||
      followsFromDays(value, others, { spans, near, isBeginning }, this.#years.slice(0, MAX_YEARS))
    )
  }

  /** 去年 and 三年前 */
  #explainsYear(year: number): boolean {
    const counts = this.#spans.flatMap((span) => (/[年岁]$/.test(span) ? Number.parseInt(span, 10) : []))
    const near = this.#looseDays.some(({ hasOpenYear }) => hasOpenYear) ? [1, 2] : []
    const isNear = (known: number) => [0, ...near, ...counts].includes(Math.abs(known - year))
    return this.#years.length === 0 || [...this.#years, new Date().getFullYear()].some(isNear)
  }

  /** Of the sums of the text, of all its numbers, or of those of the material. */
  #isTotal(isIt: IsIt): boolean {
    const own = this.#own.toSorted((one, other) => one.start - other.start)
    const lists = [own, own.filter(isSum)].map((facts) => facts.map((fact) => readCount(fact) ?? 0))
    return [...lists, this.#given].some((numbers) => isTotalOf(numbers, isIt))
  }

  #isResult(isIt: IsIt, sum: number): boolean {
    const all = this.#listAll()
    return (
      all.some(isIt) ||
      findPair(all, all, (one, other) => isIt(one + other) || isIt(one - other)) ||
      findPair(all, [...this.#factors, ...all.filter((price) => price < MAX_PRICE)], (one, factor) =>
        isIt(one * factor),
      ) ||
      findPair(all, this.#rates, (one, rate) => isIt(one * (1 + rate)) || isIt(one * (1 - rate))) ||
      // Cents give a sum away.
      ((all.length <= MAX_FOR_THREE || !Number.isInteger(sum)) &&
        all.some((third, index) => {
          const rest = all.slice(index + 1)
          return (
            findPair(rest, rest, (one, other) => isIt(one + other + third)) ||
            findPair(all, rest, (one, other) => isIt(one - other - third))
          )
        }))
    )
  }

  /** 每份31,650元, 三人各得29万元, 中间值为11.5万元 */
  #isShare({ start }: Fact, isIt: IsIt): boolean {
    const before = this.#written.slice(0, start)
    if (/(?:中间|平均|折中)[^，。；\n]{0,6}$/.test(before)) {
      return findPair(this.#listAll(), this.#listAll(), (one, other) => isIt((one + other) / 2))
    }
    if (!/[每各均][^，。；\n]{0,6}$/.test(before)) return false
    const heads = [...SMALL_COUNTS, ...this.#factors.filter((factor) => Number.isInteger(factor))]
    return findPair(this.#listAll(), heads, (one, count) => isIt(one / count))
  }

  #listAll(): number[] {
    const own = this.#own.flatMap((fact) => readCount(fact) ?? [])
    return [...new Set([...own, ...this.#given])].slice(0, MAX_NUMBERS)
  }

  /** By the numbers beside it: （7,800－2,000）×4＝23,200元. */
  #isWorkedOut({ start, end }: Fact, isIt: IsIt): boolean {
    const before = this.#written.slice(this.#written.lastIndexOf('\n', start) + 1, start)
    const [behind = ''] = this.#written.slice(end).split('\n', 1)
    const beside = [...new Set([before, behind].flatMap(listOperands))].slice(0, MAX_BESIDE)
    const all = [...new Set([...beside, ...this.#given])].slice(0, MAX_NUMBERS)
    const isAdded = /[+＋加]/.test(before + behind)
    return findPair(beside, beside, (one, other) =>
      [isAdded || one + other > MIN_ADDED ? one + other : 0, one - other, one * other, one / other].some(
        (part) =>
          isIt(part) ||
          all.some((third) => {
            const isNew = third !== one && third !== other
            return isNew && [part * third, part / third, part + third, part - third, third - part].some(isIt)
          }),
      ),
    )
  }
}

/** 周二（7月16日） and 7月16日，星期二 */
function readBeside(before: string, behind: string): string {
  const [weekday = ''] = /(?:周|星期).[（(]$/.exec(before) ?? /^[，（(]*(?:周|星期)./.exec(behind) ?? []
  return weekday
}

function isDay({ kind }: Fact): boolean {
  return kind === 'date' || kind === 'day'
}

function isSum({ kind }: Fact): boolean {
  return kind === 'amount'
}

function listOperands(text: string): number[] {
  const facts = findFacts(text)
  return [...listNumbers(text, facts), ...facts.flatMap(({ kind, value }) => (kind === 'share' ? readRate(value) : []))]
}

function findPair(
  ones: readonly number[],
  others: readonly number[],
  fits: (one: number, other: number) => boolean,
): boolean {
  return ones.some((one) => others.some((other) => one !== other && fits(one, other)))
}

/** Of numbers that follow each other, also in a column of a table. */
function isTotalOf(numbers: readonly number[], isIt: IsIt): boolean {
  return [1, 2, 3].some((step) =>
    numbers.some((_, first) => {
      let total = 0
      for (let index = first; index < numbers.length; index += step) {
        const number = numbers[index] ?? 0
        // What was paid stands last.
        if (index > first && (isIt(total + number) || isIt(total - number))) return true
        total += number
      }
      return false
    }),
  )
}

/** 月息2分 */
const IS_RATE = /[分厘]$/

/** 12% and 1分5厘 */
function readRate(rate: string): number {
  const parts = [...rate.matchAll(/([\d.]+)([%％分厘])/g)]
  return parts.reduce((sum, [, number, unit]) => sum + Number(number) / (unit === '厘' ? 1000 : 100), 0)
}

/** 九折, 85折 and 八五折 */
function readDiscounts(text: string): number[] {
  return Array.from(text.matchAll(/([\d.]+|[一二三四五六七八九]{1,2})折/g), ([, written = '']) => {
    const number = readNumber(written)
    return number / (number > 10 ? 100 : 10)
  })
}

/** Of a rent that grows by so much each year. */
function compound(rate: number): number[] {
  return [2, 3, 4, 5].map((years) => (1 + rate) ** years - 1)
}

/** A rate may count by the year, the month or the day. */
function readTimes(span: string): number[] {
  const count = Number.parseFloat(span)
  if (span.endsWith('年')) return [count, count * 12]
  if (span.endsWith('月')) return [count, count / 12]
  return span.endsWith('日') ? [count, count / 365, count / 360, count / 30] : [count]
}
