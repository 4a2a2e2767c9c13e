// Days as people write them today: 昨天, 去年12月28日, 12.18. Who reads them later must know that day.

import { findChatStamps } from '../base/chatStamps'
import { isValidIsoDate } from '../base/dates'
import { addDays, addMonths, daysUntil } from '../folders/deadlines'
import { findFacts } from './facts'

/** With the dates of 今天, 昨天 and 今年 in their places. */
export function nameDays(text: string, today: string): string {
  const year = Number(today.slice(0, 4))
  return text
    .replace(/今天|今日(?!头条)/g, today) // 今日头条 is often sued.
    .replace(/昨[天日]/g, addDays(today, -1))
    .replace(/(?<!大)前天/g, addDays(today, -2))
    .replace(/([去今明])年/g, (_, which: string) => `${year + '去今明'.indexOf(which) - 1}年`)
}

/** Besides 明天, 后天, 上周五, 下周三 and 下个月20号, which only a talk leaves unwritten. */
export function nameSpokenDays(text: string, today: string): string {
  const monday = addDays(today, -((new Date(`${today}T00:00:00Z`).getUTCDay() + 6) % 7))
  return nameDays(text, today)
    .replace(/明[天日]/g, addDays(today, 1))
    .replace(/(?<!大)后天/g, addDays(today, 2))
    .replace(/([上这本下])个?月(?=\s*\d{1,2}\s*[日号])/g, (_, which: string) => {
      const month = addMonths(`${today.slice(0, 7)}-01`, STEPS.get(which) ?? 0)
      return `${month.slice(0, 4)}年${month.slice(5, 7)}月`
    })
    .replace(/(上上|下下|[上这本下])个?(?:周|星期|礼拜)([一二三四五六日天])/g, (_, week: string, day: string) =>
      addDays(monday, (STEPS.get(week) ?? 0) * 7 + '一二三四五六日'.indexOf(day.replace('天', '日'))),
    )
}

/** In a pasted chat each message has its own 昨天. What stands below the last one may be of the user, who writes today: there nobody
 *  knows. */
export function nameTalkDays(text: string, today: string): string {
  const stamps = findChatStamps(text)
  const [first] = stamps
  if (!first) return nameSpokenDays(text, today)
  let day: string | undefined
  const messages = stamps.map(({ start, end, moment }, index) => {
    // A time alone is of the same day.
    day = readDay(moment, today) ?? (/周|星期/.test(moment) ? undefined : day)
    const next = stamps[index + 1]?.start
    const [message = ''] = next === undefined ? (/^\s*.*/.exec(text.slice(end)) ?? []) : [text.slice(end, next)]
    const named = day ? nameSpokenDays(message, day) : message
    return text.slice(start, end) + named + text.slice(end + message.length, next)
  })
  return text.slice(0, first.start) + messages.join('')
}

/** From the present one. */
const STEPS = new Map([
  ['上上', -2],
  ['上', -1],
  ['下', 1],
  ['下下', 2],
])

/** The first day that a short text names; without a year, the one nearest to today. Undefined where it names none. */
export function readDay(text: string, today: string): string | undefined {
  const written = nameDays(text, today)
    .replace(/^\s*(\d{4})(\d\d)(\d\d)(?!\d)/, '$1-$2-$3')
    .replace(/^\s*(\d{1,2})[\s./-]+(\d{1,2})(?![\d./-])/, '$1月$2日')
  const [day] = findFacts(written, ['date', 'day'])
  if (day?.kind !== 'day') return day?.value
  const year = Number(today.slice(0, 4))
  return [year - 1, year, year + 1]
    .map((near) => `${near}-${day.value}`)
    .filter(isValidIsoDate)
    .sort((a, b) => Math.abs(daysUntil(a, today)) - Math.abs(daysUntil(b, today)))[0]
}
