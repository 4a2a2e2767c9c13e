// What in a text can be checked: numbers of persons, firms and cases, dates, sums, articles, shares and spans of time. Whoever
// needs facts takes them from here, so that a form, a doubt and a mask agree on what a text says.

import { isValidIsoDate } from '../base/dates'
import { COUNTED, DIGIT_WORD, formatNumber, NUMBER, readNumber } from '../base/numbers'
import { holdsBirthday, isPlausibleMobile, isValidIdCard, isValidUscc, readsAsIdCard } from '../privacy/identifiers'

export type Fact = {
  kind: FactKind
  /** The same however it is written: 50000 for 五万元 and for 50,000元, 2026-03-05 for 26年3月5日. */
  value: string
  start: number
  end: number
}

/** In the order of the text. No stretch of it is read twice: it is of the first kind in the table that knows it. */
export function findFacts(text: string, wanted: readonly FactKind[] = ORDER): Fact[] {
  const facts: Fact[] = []
  const last = Math.max(...wanted.map((kind) => ORDER.indexOf(kind)))
  let rest = text.replace(/[０-９Ｘｘ]/g, (character) => String.fromCharCode(character.charCodeAt(0) - 0xfee0))
  for (const kind of ORDER.slice(0, last + 1)) {
    const { written, read, isValid }: Kind = FACTS[kind]
    rest = rest.replace(new RegExp(written, 'g'), (match: string, ...groups) => {
      const start = Number(groups.findLast((group) => typeof group === 'number'))
      const end = start + match.length
      const value = read(
        [match, ...groups],
        rest.slice(end, end + BESIDE_CHARS),
        rest.slice(Math.max(0, start - BESIDE_CHARS), start),
      )
      if (value === undefined || isValid?.(value) === false) return match
      if (wanted.includes(kind)) facts.push({ kind, value, start, end })
      return READ.repeat(match.length)
    })
  }
  return facts.sort((one, other) => one.start - other.start)
}

/** Stands in place of what was read. */
const READ = '\0'
const BESIDE_CHARS = 10

type Kind = {
  /** What may stand before it to tell its kind. */
  label?: string
  written: string
  /** The normal form; undefined for what looks like one and is none. `behind` and `before` are the characters beside it. */
  read: (match: string[], behind: string, before: string) => string | undefined
  isValid?: (value: string) => boolean
}

/** People write long numbers in groups. */
const GAP = '[ \\u00a0-]?'
/** Blanks before a match belong to it. Taken from the first one on, so that a long run of them is read only once. */
const LEADING_BLANKS = '(?<!\\s)\\s+'
const YEAR = '(\\d{4}|[〇零○一二三四五六七八九]{4}|(?<!\\d)\\d\\d(?=\\s*年))'
const SMALL = '(\\d{1,2}|[一二三四五六七八九十]{1,3})'
/** The 5 of 1分5 and the 5厘 of 1分5厘, but neither the 3 of 2分3个月 nor that of 2分3月起. */
const REST_OF_RATE = '\\d(?:厘|(?![\\d.,，]*\\s*[\\d年月日天个期次号元万%％]))'
/** Without 元 a long number is a sum where such a word stands beside it: 借了他15万, 15万本金, but not 行驶里程12万. */
const MONEY_BEFORE = new RegExp(
  '(?:[借欠贷赔偿酬款金费价钱账薪]|(?<!名)额|还(?!是)|(?<!交)付|[工投出融]资|[利本]息|彩礼|损失|[给汇转花卖]了|[给转][我你他她])' +
    '(?:[了过给我你他她为是约近：:\\s]|[合共总]计|(?<=给)[一-龥]{2,3}){0,4}$',
)
const MONEY_BEHIND = /^(?:块|人民币|的?(?:[本押定现]金|[借货欠余尾]款|[年月利]息|彩礼|工资|首付))/
export const FOREIGN_MONEY = '美[元金]|[港澳加台新]币|[港欧日韩澳加]元|英镑|(?:USD|HKD|EUR|JPY|GBP)|[$€£]'
/** 付15万美元 and 赔付3万人, but not 借了20万百分之五的利息. */
const OTHER_UNIT = new RegExp(
  `^(?!百分之|万一|千万[别不要]|\\d{4}\\s?[年./-])[多余来几]?\\s?(?:[百千万亿名户册台辆套吨斤亩件瓦%％‰+]|\\d{3}|人(?!民币)|${FOREIGN_MONEY})`,
)
/** Without 日 the number behind 月 may belong to what follows: 2024年6月一审判决, 2024年8月1.5万元, but not 3月8上午. */
export function isNoDay(written: string, behind: string): boolean {
  const [, day = ''] = /月\s*([^月日]+)$/.exec(written) ?? []
  if (/^[一二三四五六七八九十]$/.test(day) && /^(?![日号])[一-龥]/.test(behind)) return true
  return day !== '' && COUNTED_BEHIND.test(behind)
}
const COUNTED_BEHIND = new RegExp(`^(?![\\s日号]|周[一二三四五六日天])(?:\\.\\d|[百千万亿元块多余来]|${COUNTED})`)
const CODE = '(?<![\\dA-Za-z])[A-Za-z]*\\d[\\dA-Za-z]*'
/** A mobile number has so many digits: what is as long stands for itself. */
const SHORT_CODE = `(?=[\\dA-Za-z]{1,10}(?![\\dA-Za-z]))${CODE}`

/** In the order in which they are looked for. */
export const FACTS = {
  idCard: {
    label: '(?:(?:公民|居民)?身份(?:证件?)?(?:号码?|编号)|(?:居民)?身份证件?|证件号码?)',
    written: `(?<![\\dXx])\\d(?:${GAP}\\d){16}${GAP}[\\dXx](?![\\dXx])`,
    read: ([match = '']) => (readsAsIdCard(match) ? joinGroups(match) : undefined),
    isValid: isValidIdCard,
  },
  uscc: {
    label: '(?:统一社会)?信用代码',
    written: '(?<![\\dA-Z])[\\dA-HJ-NPQRTUWXY]{18}(?![\\dA-Z])',
    // One in thirty mistyped identity numbers passes for a credit code.
    read: ([match = '']) => (holdsBirthday(match) ? undefined : match),
    isValid: isValidUscc,
  },
  phone: {
    label: '(?:(?:联系|移动|手机)?(?:电话|手机)|联系方式)(?:号码?)?',
    written: `(?<!\\d)(?:(?:\\+|00)?86${GAP})?1[3-9]\\d(?:\\d{8}|[ \\u00a0-]\\d{4}${GAP}\\d{4}|\\d[ \\u00a0-]\\d{4}[ \\u00a0-]\\d{3})(?!\\d)`,
    read: ([match = '']) => joinGroups(match).slice(-11),
    isValid: isPlausibleMobile,
  },
  /** Only behind a word for it: many other numbers look alike. */
  landline: {
    written: '(?<=(?:电话|座机|联系方式)(?:号码?)?[ ：:是为]{0,2})0\\d{2,3}[ -]?[2-8]\\d{6,7}(?!\\d)',
    read: ([match]) => match,
  },
  caseNumber: {
    // Courts of Shanghai once wrote （2009）虹民三（民）初字第912号.
    written:
      '[（(]\\d{4}[）)]\\s*(?:[一-龥]{1,8}\\s*\\d{0,6}|\\d{2,6})\\s*[一-龥]{1,4}(?:[（(][一-龥][）)][一-龥]{1,4})?\\s*\\d{1,7}\\s*号',
    read: ([match = '']) => withoutBlanks(match).replaceAll('(', '（').replaceAll(')', '）'),
  },
  date: {
    label: '(?:出生(?:日期|年月日?|时间)?|生日|生于)',
    written: `${YEAR}\\s*[年./-]\\s*${SMALL}\\s*[月./-]\\s*${SMALL}(?!\\d)(?:\\s*日)?`,
    read([match = '', year, month, day], behind) {
      return isNoDay(match, behind) ? undefined : `${readYear(year)}-${twoDigits(month)}-${twoDigits(day)}`
    },
    isValid: isValidIsoDate,
  },
  interestRate: {
    written:
      `(?:[年月日]\\s*|${LEADING_BLANKS})?(?:逾期利率|利率|利息|违约金)` +
      `\\s*(?:[为按是]\\s*)?(?:[:：]\\s*)?\\d+(?:\\.\\d+)?\\s*(?:分${REST_OF_RATE}|[%％分厘])`,
    read: ([match = '']) => withoutBlanks(match),
  },
  /** 3-5万元 is neither 3 nor 50,000. */
  sumRange: {
    written: `(${NUMBER})\\s?[-—~～至到]\\s?(${NUMBER})(\\s*元)?`,
    read([, from = '', to = '', yuan]) {
      const [unit = ''] = /[千万亿]+$/.exec(to) ?? []
      if (!unit && !yuan) return undefined
      return [from + (/[千万亿]/.test(from) ? '' : unit), to].map((sum) => formatNumber(readNumber(sum))).join('-')
    },
  },
  amount: {
    written: `(?:(人民币|[¥￥])\\s*|${LEADING_BLANKS})?((?<=[¥￥] ?)\\d{1,3}(?: \\d{3})+(?:\\.\\d+)?(?!\\d)|${NUMBER})(?:(\\s*[元圆])(?:零?(${DIGIT_WORD})角)?(?:零?(${DIGIT_WORD})分)?)?`,
    read([, currency, number = '', yuan, jiao = '零', fen = '零'], behind, before) {
      const isMoney =
        currency || (/[千万亿仟]/.test(number) && (MONEY_BEFORE.test(before) || MONEY_BEHIND.test(behind)))
      // 三元 is a district.
      const isSum = yuan ? /\d|../.test(number) : isMoney && !OTHER_UNIT.test(behind)
      if (!isSum) return undefined
      const cents = readNumber(number) * 100 + readNumber(jiao) * 10 + readNumber(fen)
      return Math.abs(cents - Math.round(cents)) < 1e-4 ? formatNumber(Math.round(cents) / 100) : undefined
    },
  },
  article: {
    written: `(?:《[^《》\\n]{2,40}》|[一-龥]{1,12}(?:法典?|条例|规定|解释))?第\\s*(${NUMBER})\\s*条(?:之([一二三四五六七八九]))?`,
    read: ([, number = '', part]) => `第${readNumber(number)}条${part ? `之${part}` : ''}`,
  },
  paragraph: {
    written: `第\\s*(${NUMBER})\\s*[款项]`,
    read: ([, number = '']) => `第${readNumber(number)}款`,
  },
  month: {
    written: `${YEAR}\\s*年\\s*${SMALL}\\s*月`,
    read: ([, year, month]) => `${readYear(year)}-${twoDigits(month)}`,
  },
  /** Without its year. */
  day: {
    written: `(?<!\\d)${SMALL}\\s*月\\s*${SMALL}\\s*[日号]`,
    read: ([, month, day]) => `${twoDigits(month)}-${twoDigits(day)}`,
  },
  hour: {
    written: `(?:([上下中]午|早上|晚上)\\s*)?(?<!\\d)${SMALL}\\s*(?:[:：]\\s*(?=\\d\\d)|时(?![间候效限])|点)\\s*(\\d{1,2}(?!\\d)|[一二三四五六七八九十]{1,3}(?=分)|[半整钟])?分?`,
    read([match = '', period, hour = '', minutes]) {
      // 3点 alone may count arguments.
      if (!period && !minutes && match.includes('点')) return undefined
      return `${readNumber(hour) % 12}:${minutes === '半' ? 30 : readNumber(minutes ?? '') || 0}`
    },
  },
  court: {
    written: `第\\s*(${NUMBER})[^\\d\\s，。；]{0,4}?庭`,
    read: ([, number = '']) => `${readNumber(number)}庭`,
  },
  /** 指导案例24号 */
  exampleCase: {
    written: '案例\\s*第?\\s*(\\d+)\\s*号',
    read: ([, number]) => number,
  },
  share: {
    written: `([百千万])分之\\s*(${NUMBER}(?:点${DIGIT_WORD}+)?)|(${NUMBER})\\s*([%％‰‱])`,
    read([, whole = '', part = '', number = part, sign = '']) {
      const parts = ['‰千', '‱万'].findIndex((signs) => signs.includes(sign || whole)) + 1
      return `${Number((readNumber(number) / 10 ** parts).toPrecision(15))}%`
    },
  },
  span: {
    written: `(${NUMBER})\\s*(个月|个?(?:工作|自然)日|周岁|[年天岁倍级分厘日号])`,
    read([match, number = '', unit = '']) {
      // 4521号 is no day of the month.
      if ((unit === '号' && readNumber(number) > 31) || match === '十分' || match === '一天') return undefined
      return readNumber(number) + (SAME_UNITS.get(unit) ?? unit)
    },
  },
  quantity: {
    written: NUMBER,
    read([number = '']) {
      const isPlain = /^\d+$/.test(number) || (number.length < 3 && !/\d/.test(number))
      return isPlain ? undefined : formatNumber(readNumber(number))
    },
    isValid: (value) => value !== 'NaN',
  },
  code: {
    written: `${SHORT_CODE}(?:[ \\u00a0-]${SHORT_CODE})*|${CODE}`,
    read: ([match = '']) => joinGroups(match),
  },
} satisfies Record<string, Kind>

const SAME_UNITS = new Map([
  ['号', '日'],
  ['天', '日'],
  ['自然日', '日'],
  ['个自然日', '日'],
  ['工作日', '个工作日'],
  ['周岁', '岁'],
])

export type FactKind = keyof typeof FACTS
const ORDER = Object.keys(FACTS) as FactKind[]

/** 26年 is 2026, and 98年 is 1998. */
function readYear(written = ''): number {
  const year = readNumber(written)
  return written.length === 2 ? year + (year < 50 ? 2000 : 1900) : year
}

function twoDigits(written = ''): string {
  return String(readNumber(written)).padStart(2, '0')
}

function withoutBlanks(text: string): string {
  return text.replace(/\s/g, '')
}

function joinGroups(text: string): string {
  return text.replace(/[ \u00a0-]/g, '').toUpperCase()
}
