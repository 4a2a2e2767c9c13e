// The texts against which a model's words are held, with all that they tell of dates, numbers and sums. People write these in
// many ways, and a true word must find its place: so they are read as generously as can be.

import { blankChatStamps } from '../../shared/base/chatStamps'
import { NUMBER, readNumber } from '../../shared/base/numbers'
import { readEnglish } from '../../shared/documents/englishFacts'
import { type Fact, type FactKind, findFacts } from '../../shared/documents/facts'
import { toSimplified } from '../privacy/simplified'
import { findOpenDays, type LooseDays, readLooseDays } from './followingDays'

/** Read as they come: a contract may be long, and each question asks again. */
export class KnownTexts {
  /** Of what the program itself has computed: no other day follows from its days and periods. A deadline that is wrong by a day
   *  would, and the periods of many laws together give any. */
  areDaysFinal = false
  readonly keys = new Set<string>()
  /** Of the moments at which a chat was written: they tell nothing of the case. */
  readonly stampKeys = new Set<string>()
  /** Whatever they count, from which others may follow. */
  readonly numbers = new Set<number>()
  /** By which a sum may be multiplied: so many months, such a share, and a rate. */
  readonly factors: Fact[] = []
  readonly looseDays: LooseDays[] = []
  readonly #dates: { date: string; around: string[] }[] = []
  readonly #squeezed: string[] = []
  readonly #headings = new Set<number>()
  readonly #places: Place[] = []

  constructor(...texts: string[]) {
    for (const text of texts) this.add(text)
  }

  add(given: string): void {
    const text = toSimplified(given)
    const withoutStamps = blankChatStamps(text)
    const told = readEnglish(withoutStamps)
    const facts = findFacts(told)
    for (const number of listNumbers(told, facts)) this.numbers.add(number)
    for (const fact of facts) {
      this.#places.push(readPlace(told, fact))
      for (const key of listKnownKeys(fact)) this.keys.add(key)
      if (['span', 'share', 'interestRate'].includes(fact.kind)) this.factors.push(fact)
    }
    for (const { day, ...place } of listDays(told, facts)) {
      this.#dates.push({ date: day, around: readAround(told, place) })
    }
    for (const [, hour = ''] of told.matchAll(FULL_HOUR)) this.keys.add(`${readNumber(hour) % 12}:0`)
    this.looseDays.push(readLooseDays(told))
    for (const [, number = ''] of told.matchAll(HEADING)) this.#headings.add(readNumber(number))
    if (withoutStamps !== text)
      for (const fact of findFacts(text)) for (const key of listKnownKeys(fact)) this.stampKeys.add(key)
    this.#squeezed.push(squeeze(text))
  }

  /** For each place of the date its clause, its sentence, and this with the one before. A day "MM-DD" is one that stands without its
   *  year, and "DD" is one as 18号. */
  findPlaces(date: string): string[][] {
    return this.#dates.filter((place) => place.date === date).map(({ around }) => around)
  }

  /** In each text that holds the words, the one of these names that stands last before them. */
  findLastBefore(words: string, names: string[]): string[] {
    const wanted = squeeze(words)
    return this.#squeezed.flatMap((text) => {
      const at = text.indexOf(wanted)
      const places = names.map((name) => ({ name, at: at < 0 ? -1 : text.lastIndexOf(squeeze(name), at - 1) }))
      return places.filter((place) => place.at >= 0).sort((one, other) => other.at - one.at)[0]?.name ?? []
    })
  }

  /** Whether these very words stand here, whatever the marks between them. */
  quotes(words: string): boolean {
    return this.#squeezed.some((text) => withoutMarks(text).includes(withoutMarks(squeeze(words))))
  }

  /** Whether a good part of the words stands here. */
  resembles(words: string): boolean {
    const wanted = withoutMarks(squeeze(words))
    const length = Math.max(MIN_SAME_RUN, Math.ceil(wanted.length * SAME_SHARE))
    const runs = Array.from({ length: Math.max(0, wanted.length - length + 1) }, (_, at) =>
      wanted.slice(at, at + length),
    )
    return this.#squeezed.some((text) => runs.some((run) => withoutMarks(text).includes(run)))
  }

  /** Whether a text has another number at the very place: 判处有期徒刑三年 for 判处有期徒刑一年六个月. */
  tellsOtherwise(written: string, fact: Fact): boolean {
    const place = readPlace(written, fact)
    return this.#places.some(({ kind, before, after }) => {
      if (kind !== place.kind) return false
      const left = countSame([...before].reverse(), [...place.before].reverse())
      const right = countSame([...after], [...place.after])
      return Math.max(left, right) >= MIN_SAME || Math.min(left, right) > 1
    })
  }

  /** Whether a part of the text has this number: 十、, 10.1 and 第十条 are all clause 10 of a contract. */
  hasHeading(number: number): boolean {
    return this.#headings.has(number)
  }

  /** Not as a part of a longer number: 科苑路15 is no part of 科苑路150号. */
  holds(words: string): boolean {
    const wanted = squeeze(words)
    return this.#squeezed.some((text) => {
      for (let at = text.indexOf(wanted); at >= 0; at = text.indexOf(wanted, at + 1)) {
        const end = at + wanted.length
        const edges = [text.slice(Math.max(at - 1, 0), at + 1), text.slice(end - 1, end + 1)]
        if (!edges.some((pair) => /^[\dA-Z]{2}$/.test(pair))) return true
      }
      return false
    })
  }
}

/** Also 12.18, and 18号 or 18日签收 as "18". */
function listDays(text: string, facts: readonly Fact[]): { day: string; start: number; end: number }[] {
  const days = facts.flatMap(({ kind, value, start, end }) => {
    if (kind === 'date' || kind === 'day') return { day: value, start, end }
    const isBare = kind === 'span' && /^(?:号|日(?=[送收签领拿]|开庭|[上下]午))/.test(text.slice(end - 1, end + 2))
    return isBare ? { day: value.slice(0, -1).padStart(2, '0'), start, end } : []
  })
  // Such as the 1.5 of 1.5万, and the 12月18 of 12月18日.
  const isPart = (day: { start: number; end: number }) =>
    facts.some(({ start, end }) => start < day.end && end > day.start && (start < day.start || end > day.end))
  return [...days, ...findOpenDays(text).filter((day) => !isPart(day))]
}

/** What must be known where a text says this. */
export function listKeys({ kind, value }: Fact): string[] {
  if (kind === 'paragraph') return []
  if (kind === 'sumRange') return value.split('-')
  // Without a word for it 0512-65123456 is any number.
  if (kind === 'landline') return [value.replace(/\D/g, '')]
  return [kind === 'interestRate' ? value.replace(/^\D+/, '') : value]
}

/** What a fact counts; undefined for dates, identifiers and rates. */
export function readCount({ kind, value }: Fact): number | undefined {
  const isCount = ['amount', 'quantity', 'span'].includes(kind) || (kind === 'code' && /^[1-9]\d{0,7}$/.test(value))
  return isCount ? Number.parseFloat(value) : undefined
}

/** Whatever the text counts, also the seven of 七张照片 and the 5万 of 5万一笔. */
export function listNumbers(text: string, facts: readonly Fact[]): number[] {
  let rest = ''
  for (const { start, end } of facts) rest += `${text.slice(rest.length, start)}${' '.repeat(end - start)}`
  rest += text.slice(rest.length)
  const counts = [
    ...facts.flatMap((fact) => readCount(fact) ?? []),
    ...readAll(rest, NUMBER),
    ...facts.flatMap(({ kind, start, end }) => (kind === 'code' ? readRow(text.slice(start, end)) : [])),
    ...readAll(text, ROUND_NUMBER),
  ]
  return counts.filter((count) => count > 0)
}

/** 打车 46 31 52 could be one long number too. */
function readRow(code: string): number[] {
  return /^[\d ]+ [\d ]+$/.test(code) ? code.split(' ').map(Number) : []
}

const ROUND_NUMBER = '\\d+(?:\\.\\d+)?[千万亿]'

function readAll(text: string, pattern: string): number[] {
  return Array.from(text.matchAll(new RegExp(pattern, 'g')), ([number]) => readNumber(number))
}

/** With what a fact tells besides: a full date also names its month, and 月息1分 is 1%. */
function listKnownKeys(fact: Fact): string[] {
  return listKeys(fact).flatMap((key) => {
    const [, year, month = '', day = ''] = /^(\d{4})-(\d\d)(?:-(\d\d))?$/.exec(key) ?? []
    if (year) return [key, `${year}-${month}`, `${year}年`, ...(day ? [dayKey(key), `${Number(day)}日`] : [])]
    const [, number, unit] = /^([\d.]+)([%年岁倍分厘日]|个月|个工作日)$/.exec(key) ?? []
    if (!number) return [key]
    // 21年夏天
    const others = [...(unit === '分' ? [`${number}%`] : []), ...(unit === '年' ? [`20${number}年`] : [])]
    return [key, number, ...others]
  })
}

/** Of a date "YYYY-MM-DD": the key of the same day written without its year. */
export function dayKey(date: string): string {
  return date.slice(5)
}

/** 下午培训3点 */
const FULL_HOUR = /(\d{1,2}|[一二三四五六七八九十]{1,2})[点时]/g

/** Of a clause, at the beginning of a line or sentence, or named in the text. */
const HEADING = new RegExp(`(?:第\\s*|(?:^|[\\n。；;：:])[\\s（(]*)(${NUMBER})(?=\\s*条|[\\s）)]*[、.．\\s])`, 'g')

/** Of a quotation. */
const SAME_SHARE = 0.4
const MIN_SAME_RUN = 5

type Place = { kind: FactKind; before: string; after: string }

/** In characters beside the number. */
const MIN_SAME = 5
const MAX_PLACE_CHARS = 12

/** The words right beside a fact, up to the next mark. */
function readPlace(text: string, { kind, start, end }: Fact): Place {
  // A rate comes with its name.
  const number = kind === 'interestRate' ? start + text.slice(start, end).search(/\d/) : start
  const before = text.slice(Math.max(0, number - MAX_PLACE_CHARS), number)
  const after = text.slice(end, end + MAX_PLACE_CHARS)
  return { kind, before: /[\p{L}]*$/u.exec(before)?.[0] ?? '', after: /^\p{L}*/u.exec(after)?.[0] ?? '' }
}

function countSame(one: string[], other: string[]): number {
  const end = one.findIndex((character, index) => character !== other[index])
  return end < 0 ? one.length : end
}

const MAX_SENTENCE_CHARS = 400

function readAround(text: string, { start, end }: Pick<Fact, 'start' | 'end'>): string[] {
  const before = text.slice(Math.max(0, start - MAX_SENTENCE_CHARS), start).split(/[\n。；;]/)
  const [behind = ''] = text.slice(end, end + MAX_SENTENCE_CHARS).split(/[\n。；;]/, 1)
  const [previous = '', own = ''] = [before.at(-2), before.at(-1)]
  const day = text.slice(start, end)
  const sentence = own + day + behind
  const both = previous ? `${previous}。${sentence}` : sentence
  return [`${own.split(/[，,]/).at(-1)}${day}${behind.split(/[，,]/, 1)}`, sentence, both]
}

function withoutMarks(text: string): string {
  return text.replace(/[^\p{L}\p{N}]/gu, '')
}

/** 科苑路十五号 is 科苑路15号, but 李四 stays. */
const HOUSE_NUMBER = new RegExp(`${NUMBER}(?=[号弄栋幢座单层楼室])`, 'g')

/** People part long numbers by blanks, and write brackets in two ways. */
function squeeze(text: string): string {
  return toSimplified(text)
    .replace(HOUSE_NUMBER, (number) => (/\d/.test(number) ? number : String(readNumber(number))))
    .replace(/[\s-]/g, '')
    .replaceAll('(', '（')
    .replaceAll(')', '）')
    .toUpperCase()
}
