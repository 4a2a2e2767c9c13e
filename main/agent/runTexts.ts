// What a model says of dates, numbers, sums and parties counts only where the run's own texts bear it out: the task, the
// material of the page, the case as it was when the run began, recognised images. A wrong digit in a court form, or a date from
// a model's memory, is worse than a gap.

import { describeDoubts } from '../../shared/ai/doubts'
import { weekdayOf } from '../../shared/base/dates'
import { type ExtractedValue, extractByRules, normalizeChineseDate } from '../../shared/documents/extraction'
import { findFacts } from '../../shared/documents/facts'
import { nameTalkDays } from '../../shared/documents/writtenDays'
import { daysUntil } from '../../shared/folders/deadlines'
import { ANCHOR_LABELS, type AnchorType } from '../../shared/folders/deadlineTypes'
import { tellsOnlyMaking } from '../../shared/folders/keyDates'
import { isDeterministicSlot, type SlotType } from '../../shared/forms/formTypes'
import { dayKey, KnownTexts, listKeys } from '../ai/knownTexts'
import { findUnfounded, type Reading } from '../ai/unfounded'
import { toSimplified } from '../privacy/simplified'

type RunTextsOptions = {
  /** What the user wrote in this talk, each with the day on which he did. */
  words: { text: string; day: string }[]
  /** What the page handed over, and the case. */
  material?: string[]
  /** Of earlier tasks in this talk. Those of this one are added to them. */
  results?: string[]
}

export class RunTexts {
  /** As they were given, recognised images too. */
  readonly given: string[] = []
  /** What the user himself has said and shown in this talk. */
  spoken: string
  readonly #given = new KnownTexts()
  /** What the program itself has found or computed. */
  readonly #found = new KnownTexts()
  readonly #results: string[]
  /** On which the user wrote. */
  readonly #days: string[]

  constructor({ words, material = [], results = [] }: RunTextsOptions) {
    this.#days = words.flatMap(({ day }) => day || [])
    // Who writes 刑事判決 has the period of 刑事判决.
    this.spoken = toSimplified(words.map(({ text }) => text).join('\n'))
    const dated = words.map(({ text, day }) => (day === '' ? text : nameTalkDays(toSimplified(text), day)))
    for (const text of new Set([...words.map(({ text }) => text), ...dated, ...material])) this.#keep(text)
    // 1月20日 is near the day on which it was said, whatever years a contract names.
    for (const day of this.#days) this.#given.add(`${day.slice(0, 4)}年`)
    this.#found.areDaysFinal = true
    for (const text of results) this.#found.add(text)
    this.#results = results
  }

  /** A recognised image is as good as what the user says. */
  add(text: string): void {
    this.spoken += `\n${toSimplified(text)}`
    this.#keep(text)
  }

  #keep(text: string): void {
    this.given.push(toSimplified(text))
    this.#given.add(text)
  }

  /** What the program has found or computed may stand in longer texts. It proves no key date and fills no field. */
  addResult(text: string): void {
    if (this.#results.includes(text)) return
    this.#results.push(text)
    this.#found.add(text)
  }

  /** Why the user had better look at a key date; undefined where a text says that this happened on this day. */
  doubtKeyDate(type: AnchorType, date: string): string | undefined {
    const places = this.#given.findPlaces(date)
    const told = this.#listTold(type, date)
    if (places.some((rings) => told.includes(rings))) return undefined
    if (told.length > 0) {
      const [year, month, day] = date.split('-').map(Number)
      if (this.lacksYear(date)) return `原文没有写年份，这里按 ${year} 年算。`
      return `原文只写了 ${day} 号，这里按 ${year} 年 ${month} 月算。`
    }
    if (places.length > 0 || this.lacksYear(date)) {
      const written = places.length > 0 ? date : date.replace(/^\d+-0?(\d+)-0?(\d+)$/, '$1月$2日')
      return `原文写有 ${written}，但没有写明这一天是「${ANCHOR_LABELS[type]}」，请先核对。`
    }
    if (this.#given.stampKeys.has(date)) {
      return `原文里 ${date} 只是发消息的日子，没有写明这一天是「${ANCHOR_LABELS[type]}」，请先核对。`
    }
    return `任务、材料和本案记录里都没有写明 ${date} 这一天（${weekdayOf(date)}），请先核对。`
  }

  /** Whether a text says that this happened on this day, be it without the year. */
  tellsKeyDate(type: AnchorType, date: string): boolean {
    return this.#listTold(type, date).length > 0
  }

  #listTold(type: AnchorType, date: string): string[][] {
    return this.#findTold(type, date).filter(([clause = '']) => !tellsOnlyMaking(type, clause))
  }

  /** Where the texts say that this happened on this day: the clause, and its sentence up to there unless this tells other days too;
   *  with the sentence before where only that names what happened. Of a notice that asks for evidence, the last day may follow. */
  findPassages(type: AnchorType, date: string): string[] {
    return this.#findTold(type, date)
      .flatMap((rings) => {
        const [clause = '', ...wider] = rings.slice(0, Math.max(2, findNaming(rings) + 1))
        if (type === 'evidence_period_start') return [clause, ...wider]
        const beginnings = wider.map((ring) => ring.slice(0, ring.lastIndexOf(clause) + clause.length))
        return [clause, ...beginnings.filter((words) => findFacts(words, ['date', 'day']).length <= 1)]
      })
      .map((passage) => passage.trim())
  }

  /** The sentences of a notice that the user has pasted or shown: the period that it gives for evidence holds, wherever he tells the
   *  day on which it came. */
  findNotices(type: AnchorType): string[] {
    if (type !== 'evidence_period_start') return []
    const sentences = this.spoken.split(/[\n。；;]/).map((sentence) => sentence.trim())
    return sentences.filter((sentence) => namesEvent(type, [sentence]))
  }

  /** What stands around the day where its event is named too. */
  #findTold(type: AnchorType, date: string): string[][] {
    const places = [date, dayKey(date)].flatMap((day) => this.#given.findPlaces(day))
    // 判决书18号收到 is of these weeks. Beside it 18号 may be a house.
    const isNear = this.#days.some((day) => Math.abs(daysUntil(date, day)) < DAYS_OF_MONTH)
    const bare = isNear ? this.#given.findPlaces(date.slice(-2)).map(([clause = '']) => [clause]) : []
    return [...places, ...bare].filter((rings) => namesEvent(type, rings))
  }

  /** Whether the texts tell only the month and the day of a date "YYYY-MM-DD". */
  lacksYear(date: string): boolean {
    return !this.#given.keys.has(date) && this.#given.findPlaces(dayKey(date)).length > 0
  }

  /** Whether the numbers, sums and dates of a field are founded. In a text only the long ones count: `hasWords` tells the rest. */
  isFounded(type: SlotType, value: string): boolean {
    const { keys } = this.#given
    if (type === 'date') {
      const date = normalizeChineseDate(value)
      return keys.has(date) || listBirthdays(keys).includes(date)
    }
    // （0512）65123456 and 400-820-8820 look like several numbers.
    if (type === 'phone' && this.#given.holds(value)) return true
    const wanted = findFacts(value).flatMap(listKeys)
    return wanted.every((key) => keys.has(key) || !(isDeterministicSlot(type) || LONG_NUMBER.test(key)))
  }

  /** Whether the texts hold all numbers of what a calculator was given. */
  hasNumbers(value: string): boolean {
    return findFacts(value)
      .flatMap(listKeys)
      .every((key) => this.#given.keys.has(key))
  }

  /** Whether the texts hold the words of a short value, in whatever order. */
  hasWords(value: string): boolean {
    const isHeld = (words: string) => this.#given.holds(words)
    // Michael is a part of Michael Tan.
    return value.split(/[，,、；;（）()]+/).every((part) => isHeld(part) || part.split(/\s+/).every(isHeld))
  }

  /** Whose name or role stands last before the value, where these texts hold it. */
  findOwners(value: string, names: string[]): string[] {
    return this.#given.findLastBefore(value, names)
  }

  findUnfounded(written: string, reading: Reading): string[] {
    return findUnfounded(written, [this.#given, this.#found], reading)
  }

  /** What the lawyer had better check in an answer; undefined when there is nothing. */
  doubtAnswer(answer: string): string | undefined {
    return describeDoubts(this.findUnfounded(answer, 'text'))
  }

  /** Of the facts that rules find in `written`, those that the rules also find in the texts. */
  keepFounded(written: string): ExtractedValue[] {
    return extractByRules(written).filter(({ value }) => this.hasNumbers(value))
  }
}

/** An identity number tells the day of birth. */
function listBirthdays(keys: ReadonlySet<string>): string[] {
  return [...keys].flatMap((key) => {
    const [, year, month, day] = /^\d{6}(\d{4})(\d\d)(\d\d)\d{3}[\dX]$/.exec(key) ?? []
    return year ? [`${year}-${month}-${day}`] : []
  })
}

const LONG_NUMBER = /^[\dA-Z]{5,}$/
const DAYS_OF_MONTH = 31

/** What a text calls the events that start a period. The others have no name of their own. */
const EVENT_NAMES: Partial<Record<AnchorType, RegExp>> = {
  hearing: /开庭|庭审|出庭|传票|应到时间|第.{1,3}(?:法|审判|仲裁)庭|hearing/i,
  // All of these are one to the deadline engine.
  judgment_served: /[判裁]决|调解书|支付令|judgment|award/i,
  ruling_served: /裁定|(?:罚款|拘留)决定|ruling/i,
  jurisdiction_ruling_served: /管辖/,
  evidence_period_start: /举证|[交供充]证据/,
  judgment_effective: /生效/,
  performance_deadline: /履行|付清|还清|给付/,
}

/** The nearest words that name any event must name this one: beside 3月8日收到判决 there may stand 裁定也收到了. */
function namesEvent(type: AnchorType, rings: string[]): boolean {
  const name = EVENT_NAMES[type]
  // 管辖权异议被驳回，裁定3月8日送达 has its two words in two clauses.
  const around = type === 'jurisdiction_ruling_served' ? rings.slice(1) : rings
  return name === undefined || name.test(around[findNaming(around)] ?? '')
}

/** Of the nearest words that name any event; -1 without. */
function findNaming(rings: string[]): number {
  return rings.findIndex((words) => Object.values(EVENT_NAMES).some((event) => event.test(words)))
}
