// What a model says of numbers, sums and dates counts only where the run's own texts bear it out: the task, the material of the
// page, the case, recognised images. A wrong digit in a court form, or a date from a model's memory, is worse than a gap.

import { blankChatStamps } from '../../shared/base/chatStamps'
import { splitDate } from '../../shared/base/dates'
import { parseSum, SUM } from '../../shared/documents/amounts'
import { type ExtractedValue, extractByRules, normalizeChineseDate } from '../../shared/documents/extraction'
import type { SlotType } from '../../shared/forms/formTypes'
import { datesInText, datesToldIn } from '../../shared/questions/shorthandPipeline'

/** Of the facts that rules find in `written`, those that the rules also find in the run's texts. */
export function keepFounded(written: string, texts: string): ExtractedValue[] {
  const keyOf = ({ field, value }: ExtractedValue) => `${field} ${value}`
  const known = new Set(extractByRules(texts).map(keyOf))
  return extractByRules(written).filter((fact) => known.has(keyOf(fact)))
}

export function findDate(date: string, texts: string): 'whole' | 'without year' | 'nowhere' {
  const told = blankChatStamps(texts)
  if (datesInText(told).has(date)) return 'whole'
  const [, month, day] = splitDate(date)
  return new RegExp(`(?<!\\d)0?${month}\\s*月\\s*0?${day}\\s*[日号]`).test(told) ? 'without year' : 'nowhere'
}

/** Whether the value of a single line may go into a form. */
export function isFounded(type: SlotType, value: string, texts: string): boolean {
  if (type === 'date') return datesToldIn(texts).has(normalizeChineseDate(value))
  if (type === 'amount') return sumsIn(texts).has(parseSum(value))
  const known = squeeze(texts)
  const codes = squeeze(value).match(/[\dA-Za-z]{6,}/g) ?? []
  return type === 'caseNumber' ? known.includes(squeeze(value)) : codes.every((code) => known.includes(code))
}

/** The numbers, sums and dates of a longer text that the run's texts don't hold, as they are written there. */
export function findUnfounded(written: string, texts: string): string[] {
  const facts = extractByRules(written).filter(({ field, value }) => {
    const type = field === 'date' || field === 'amount' || field === 'caseNumber' ? field : 'text'
    return field !== 'interestRate' && !isFounded(type, value, texts)
  })
  return [...new Set(facts.map(({ sourceText = '', value }) => sourceText.trim() || value))]
}

function sumsIn(text: string): Set<number> {
  return new Set(Array.from(text.matchAll(new RegExp(SUM, 'g')), ([sum]) => parseSum(sum)))
}

/** People part long numbers by blanks, and write brackets in two ways. */
function squeeze(text: string): string {
  return text.replace(/[\s-]/g, '').replaceAll('(', '（').replaceAll(')', '）').toUpperCase()
}
