// The values of a form as they are written into it, and how much of it is filled.

import { isValidIsoDate, splitDate } from '../base/dates'
import { parseAmount } from '../base/numbers'
import { amountToChineseCapital } from '../documents/capitalAmounts'
import { isValidIdCard, normalizeIdCard } from '../privacy/identifiers'
import { type FormSchema, type FormSlot, type FormValue, type FormValues, isEmptyValue, SLOT_MARKER } from './formTypes'

/** A sum in figures and nothing beside it; NaN for any other text. 12万 must not become 12 yuan. */
export function readFormAmount(value: string): number {
  // While a Chinese keyboard writes them, figures may be full-width.
  const [, figures] = AMOUNT.exec(value.normalize('NFKC').trim()) ?? []
  const amount = figures === undefined ? Number.NaN : parseAmount(figures)
  // Beyond that a number loses its cents.
  return Number.isSafeInteger(Math.round(amount * 100)) ? amount : Number.NaN
}

const AMOUNT = /^(?:人民币)?\s*[¥￥]?\s*((?:\d{1,3}(?:,\d{3})+|\d+)(?:\.\d{1,2})?)\s*元?整?$/

/** As it stands in the form: a place without a value keeps what the sheet has there. */
export function renderSlot(slot: FormSlot, value: FormValue | undefined): string {
  return renderSlotValue(slot, typeof value === 'string' ? value : '') || (slot.blank ?? '')
}

/** What can't be read stays as it was typed: the gate has refused it for an export. */
export function renderSlotValue({ type }: FormSlot, value: string): string {
  const text = value.trim()
  if (type === 'amount') return renderAmount(text)
  if (type === 'date' && isValidIsoDate(text)) {
    const [year, month, day] = splitDate(text)
    return `${year}年${month}月${day}日`
  }
  if (type === 'idCard' && isValidIdCard(normalizeIdCard(text))) return normalizeIdCard(text)
  return text
}

function renderAmount(text: string): string {
  const amount = readFormAmount(text)
  if (Number.isNaN(amount)) return text
  const figures = amount.toLocaleString('en-US', { minimumFractionDigits: 2, maximumFractionDigits: 2 })
  return `${figures}元（${amountToChineseCapital(amount)}）`
}

/** The text of each block. Tables and unknown markers leave nothing. */
export function renderBlocks({ slots, blocks }: FormSchema, values: FormValues): string[] {
  const slotOf = new Map(slots.map((slot) => [slot.key, slot]))
  return blocks.map(({ text }) =>
    text.replace(SLOT_MARKER, (_marker, key) => {
      const slot = slotOf.get(key)
      return slot ? renderSlot(slot, values[key]) : ''
    }),
  )
}

export function previewFormText(schema: FormSchema, values: FormValues): string {
  return renderBlocks(schema, values).filter(Boolean).join('\n\n')
}

export function filledRatio({ slots }: FormSchema, values: FormValues): { filled: number; total: number } {
  return { filled: slots.filter(({ key }) => !isEmptyValue(values[key])).length, total: slots.length }
}

/** Required ones first. */
export function missingSlots({ slots }: FormSchema, values: FormValues): FormSlot[] {
  const missing = slots.filter(({ key }) => isEmptyValue(values[key]))
  return [...missing.filter(({ required }) => required), ...missing.filter(({ required }) => !required)]
}
