// Weekdays that a model puts beside its dates. It reckons them badly, and people remember a hearing by them.

import { isValidIsoDate, weekdayOf } from '../../shared/base/dates'
import type { Fact } from '../../shared/documents/facts'
import { hasYear } from './followingDays'
import type { KnownTexts } from './knownTexts'

const WEEKDAY = '(?:周|星期|礼拜)([一二三四五六日天])'
/** But 最迟12月18日，周二再谈 tells two days. */
const BEHIND = new RegExp(`^\\s*(?:[（(]${WEEKDAY}[）)]|${WEEKDAY}|[，,]${WEEKDAY}(?=[，,。；\\s]|$))`)
const BEFORE = new RegExp(`${WEEKDAY}[（(]$`)
const BESIDE_CHARS = 8

/** 1月13日（周二）, which is a Wednesday, as it is written. What a text says itself may stand. */
export function findWrongWeekdays(written: string, facts: readonly Fact[], known: readonly KnownTexts[]): string[] {
  return facts.flatMap(({ kind, value, start, end }) => {
    if (kind !== 'date' && kind !== 'day') return []
    const before = BEFORE.exec(written.slice(Math.max(0, start - BESIDE_CHARS), start))
    const behind = before ? null : BEHIND.exec(written.slice(end, end + BESIDE_CHARS))
    const weekday = [...(before ?? behind ?? [])].slice(1).find(Boolean)
    if (!weekday || listWeekdays(value, known).includes(`周${weekday.replace('天', '日')}`)) return []
    const words = written.slice(start - (before?.[0].length ?? 0), end + (behind?.[0].length ?? 0)).trim()
    return known.some((texts) => texts.quotes(words)) ? [] : words
  })
}

/** Without its year a day is one that the texts tell, else it is of these years. */
function listWeekdays(day: string, known: readonly KnownTexts[]): string[] {
  if (hasYear(day)) return [weekdayOf(day)]
  const told = known.flatMap(({ keys }) => [...keys].filter((key) => isValidIsoDate(key) && key.endsWith(day)))
  const year = new Date().getFullYear()
  const near = [year - 1, year, year + 1].map((near) => `${near}-${day}`).filter(isValidIsoDate)
  return (told.length > 0 ? told : near).map(weekdayOf)
}
