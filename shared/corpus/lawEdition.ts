// What a text of a law is: of which day, in force or not yet, whole or a part, or no law at all. Every way into the library
// asks here before a text takes the place of another, since an old text under a law's name is worse than none.

import type { ProcessedLaw } from '../library/laws'

type Numbered = Pick<ProcessedLaw['articles'][number], 'articleNumber' | 'displayNumber' | 'text'>
/** Of a date the year may be all that is known. */
type Dated = Pick<ProcessedLaw, 'promulgationDate' | 'effectiveDate'>
export type Edition = Dated & { issuingAuthority: string; articles: readonly Numbered[] }
export type StoredEdition = Dated & { articleCount: number }

/** How a text stands to the one that the library holds. Only a newer one may take its place. */
export type Standing =
  'newer' | 'same' | 'earlier' | 'undated' | 'pending' | 'unclear start' | 'several laws' | 'excerpt'

/** Whether a text may take the place of an official one, and leaves nothing of it in force. Of a newer one the user may know
 *  that it already holds. */
export function mayReplace(standing: Standing): boolean {
  return standing === 'newer' || standing === 'unclear start'
}

export function compareEditions(text: Edition, stored: StoredEdition, today: string): Standing {
  const { from, to } = promulgationSpan(text)
  if (to && stored.promulgationDate && to < stored.promulgationDate) return 'earlier'
  if (!from || !stored.promulgationDate) return 'undated'
  if (from <= stored.promulgationDate) return to ? 'same' : 'undated'
  if (isPending(text, today)) return 'pending'
  const numbers = text.articles.map(({ articleNumber }) => articleNumber)
  if (new Set(numbers).size < numbers.length) return 'several laws'
  if (!isWhole(text.articles, stored.articleCount)) return 'excerpt'
  // A text that was amended still names the day on which its first one came into force.
  const isStarted = text.effectiveDate || addYears(from, LONGEST_WAIT_YEARS) <= today
  return isStarted ? 'newer' : 'unclear start'
}

export function isPending({ effectiveDate }: Pick<Dated, 'effectiveDate'>, today: string): boolean {
  return effectiveDate > today
}

/** A law waits no longer for its day. */
const LONGEST_WAIT_YEARS = 1

/** The first and the last day on which a text can have been promulgated; empty where nothing tells. */
function promulgationSpan({ promulgationDate: date, effectiveDate, issuingAuthority }: Edition) {
  if (/^\d{4}$/.test(date)) return { from: `${date}-01-01`, to: `${date}-12-31` }
  // Courts and the State Council publish weeks or months after the day on which they passed a text.
  const isPublishedLater = !issuingAuthority.includes('人民代表大会')
  const latest = effectiveDate > date ? effectiveDate : addYears(date, LONGEST_WAIT_YEARS)
  if (date) return { from: date, to: isPublishedLater ? latest : date }
  return { from: effectiveDate && addYears(effectiveDate, -LONGEST_WAIT_YEARS), to: '' }
}

function addYears(date: string, count: number): string {
  return `${Number(date.slice(0, 4)) + count}${date.slice(4)}`
}

/** The numbers run on from the first, up to an article that closes the law or as far as in the text before. */
function isWhole(articles: readonly Numbered[], formerCount: number): boolean {
  const inserted = /之/
  const plain = articles.filter(({ displayNumber }) => !inserted.test(displayNumber))
  const numbers = new Set(plain.map(({ articleNumber }) => articleNumber))
  // An amendment may have deleted one and left its number.
  const isGapless = numbers.has(1) && numbers.size >= Math.max(...numbers) * 0.98
  return isGapless && (articles.length >= formerCount || CLOSING.test(articles.at(-1)?.text ?? ''))
}

const CLOSING = /施行|实施|执行|生效|废止|为准/

/** What the text is if it is no law: a draft, a commentary, or two languages at once. */
export function findOtherKind(heading: string, articles: readonly Numbered[]): string | undefined {
  const [named] = OTHER_KINDS.flatMap((kind) => kind.exec(heading)?.[1] ?? [])
  return named ?? (isCommentary(articles) ? '释义' : isBilingual(articles) ? '中英对照' : undefined)
}

/** The first that is found names the text. Any 稿 is one on its way to a law, be it 征求意见稿, 二次审议稿 or 学者建议稿. */
const OTHER_KINDS = [
  /[（(]([^（）()]*(?:草案|稿|释义|解读)[^（）()]*)[）)]/,
  /((?:修[订正改])?草案|释义|解读|讲义|评注|理解与适用)/,
  /(?<=法典|法(?!典)|条例|规定|[细规]则|解释)([一-龥]{1,8}稿)(?![一-龥])/,
  /(?<![一-龥])([一-龥]{1,8}稿)(?![一-龥])/,
]

/** Each article is followed by the same word, as in 【解读】. The names of crimes in editions of the criminal law differ. */
function isCommentary(articles: readonly Numbered[]): boolean {
  const counts = new Map<string, number>()
  for (const { text } of articles) {
    const leads = text.matchAll(/(?<!^)【([^】\n]{1,12})】|\n([一-龥]{2,8})[:：]/g)
    for (const lead of new Set(Array.from(leads, ([, marked, plain]) => marked ?? plain ?? ''))) {
      counts.set(lead, (counts.get(lead) ?? 0) + 1)
    }
  }
  return Math.max(0, ...counts.values()) >= Math.max(3, articles.length / 5)
}

function isBilingual(articles: readonly Numbered[]): boolean {
  const text = articles.map((article) => article.text).join('')
  return (text.match(/[a-z]/gi)?.length ?? 0) > 0.3 * (text.match(/[一-龥]/g)?.length ?? 0)
}
