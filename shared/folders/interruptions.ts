// What lets a limitation period start anew, as a key date keeps it: a line such as 2025年5月6日发函催收；2026-03-01 对方承诺还款.

import { findFacts } from '../documents/facts'
import type { Interruption } from './deadlineTypes'

/** Of each clause its date, and whatever else it says as the reason. A clause without a full date is none. */
export function readInterruptions(text: string): Interruption[] {
  return text.split(/[，,；;。、\n]/).flatMap((clause) => {
    const [day] = findFacts(clause, ['date'])
    if (!day) return []
    return { date: day.value, reason: (clause.slice(0, day.start) + clause.slice(day.end)).trim() }
  })
}

export function writeInterruptions(interruptions: readonly Interruption[] = []): string {
  return interruptions
    .map(({ date, reason }) => `${date} ${String(reason ?? '').replace(/[，,；;。、\n]+/g, ' ')}`.trim())
    .join('；')
}

/** With those of the second text that the first lacks. */
export function addInterruptions(known: string, told = ''): string {
  const dates = readInterruptions(known).map(({ date }) => date)
  const news = readInterruptions(told).filter(({ date }) => !dates.includes(date))
  return [known, writeInterruptions(news)].filter(Boolean).join('；')
}

/** What is wrong with such a line; undefined when nothing is. */
export function doubtInterruptions(text: string, today: string): string | undefined {
  const interruptions = readInterruptions(text)
  if (text.trim() && interruptions.length === 0) return '请写明时效哪天中断，带上年份，比如「2025年5月6日发函催收」。'
  const ahead = interruptions.find(({ date }) => date > today)
  return ahead && `${ahead.date} 还没有到，时效不会在这一天中断过。请核对年份。`
}
