// The one gate in front of every export of a court form. It lists all problems at once and never changes a value.

import { isValidIsoDate } from '../base/dates'
import { describeStranger } from '../documents/extractionGate'
import { isPlausibleLandline, isPlausibleMobile, isValidIdCard, normalizeIdCard } from '../privacy/identifiers'
import { readFormAmount } from './formFill'
import {
  type FormIssue,
  type FormSchema,
  type FormSlot,
  type FormValues,
  isEmptyValue,
  type SlotType,
  slotsInText,
  splitSlotLabel,
} from './formTypes'
import { withoutGuardian } from './furtherParties'

/** `roster` holds the names of the case's parties. */
export function validateFormValues(
  schema: FormSchema,
  values: FormValues,
  { roster = [] }: { roster?: string[] } = {},
): FormIssue[] {
  return [
    ...schema.slots.flatMap((slot) => checkSlot(slot, schema, values)),
    ...(roster.length > 0 ? schema.slots.flatMap((slot) => checkName(slot, values, roster)) : []),
    ...findUndeclaredMarkers(schema),
  ]
}

export function canExport(issues: FormIssue[]): boolean {
  return issues.every(({ severity }) => severity !== 'error')
}

function checkSlot(slot: FormSlot, schema: FormSchema, values: FormValues): FormIssue[] {
  const { key, label, type, required } = slot
  const value = values[key]
  const report = (message: string, severity: FormIssue['severity'] = 'error') => [
    { slotKey: key, label, message: `「${label}」${message}`, severity },
  ]
  if (value === undefined || isEmptyValue(value)) {
    return required ? report('是必填要素，空着这份文书可能被法院退回。补上它再导出。') : []
  }
  if (type === 'table') {
    return typeof value === 'string' ? report('是表格，收到的却不是表格数据，这一段不会被写进文书。重新填一次。') : []
  }
  if (typeof value !== 'string') return report('应当是一行文字，收到的是表格数据，这一项不会被写进文书。重新填一次。')
  const text = value.trim()
  const check = CHECKS[type]
  if (!check || check.isValid(text, slot)) return []
  if (type === 'idCard' && isOtherCertificate(slot, schema, values)) return []
  return report(check.message(text, slot), check.severity)
}

type Check = {
  isValid: (value: string, slot: FormSlot) => boolean
  severity: FormIssue['severity']
  message: (value: string, slot: FormSlot) => string
}

const CHECKS: { [Type in SlotType]?: Check } = {
  idCard: {
    isValid: (value) => isValidIdCard(normalizeIdCard(value)),
    severity: 'error',
    message: (value) => `${value} 不是有效的身份证号：位数、出生日期或者校验码不对。对照原件更正后再导出。`,
  },
  phone: {
    isValid: arePhones,
    severity: 'warning',
    message: (value) => `${value} 不像手机号，也不像座机号，法院可能联系不上当事人。核对一下。`,
  },
  date: {
    // A year typed with two digits is one of antiquity: 0024.
    isValid: (value) => isValidIsoDate(value) && value >= '1900',
    severity: 'error',
    message: (value) => `不是一个存在的日期（${value}）。按 YYYY-MM-DD 填，并确认这一天真的存在。`,
  },
  amount: {
    isValid: (value) => !Number.isNaN(readFormAmount(value)),
    severity: 'error',
    message: (value) => `读不出金额（${value}）。只填数字与小数点，大写金额由Kestrane生成。`,
  },
  caseNumber: {
    // Awards have one too, and may be enforced: 杭劳人仲案〔2026〕12号.
    isValid: (value) => /^\D*[（(〔[]\d{4}[）)〕\]]/.test(value),
    severity: 'warning',
    message: (value) => `不像一个案号（${value}）。官方写法是「（2024）京0105民初1234号」。`,
  },
  enum: {
    isValid: (value, { options }) => !options || options.includes(value),
    severity: 'error',
    message: (value, { options = [] }) => `只能是${options.join('、')}之一，当前是「${value}」。改成其中一个。`,
  },
}

/** There may be several, in groups and each with a remark: 138 0013 8000（微信同号）、0571-88006699. */
function arePhones(value: string): boolean {
  const numbers = value.split(/[、，,；;/\n]|或/).filter((part) => /\d/.test(part))
  return numbers.length > 0 && numbers.every(isPhone)
}

function isPhone(written: string): boolean {
  const number = written.replace(/^[^\d（(+]+|\D+$|\s/g, '')
  const digits = number.replaceAll('-', '').replace(/^(?:\+|00)?86(?=1)/, '')
  return isPlausibleMobile(digits) || isPlausibleLandline(number) || /^[48]00\d{7}$/.test(digits)
}

/**
 * Passports and travel permits have no check character. The kind stands beside the number, as a text or as a choice. A form that
 * asks for an identity card alone takes them too: they begin with a letter, or with what they are.
 */
function isOtherCertificate({ key, label }: FormSlot, { slots }: FormSchema, values: FormValues): boolean {
  const { group } = splitSlotLabel(label)
  const kinds = slots.flatMap((slot) => {
    const place = splitSlotLabel(slot.label)
    const tellsKind = place.field === '证件类型' || slot.options?.some((option) => option.includes('身份证'))
    return place.group === group && tellsKind ? [String(values[slot.key] ?? '').trim()] : []
  })
  if (kinds.length === 0) return OTHER_CERTIFICATE.test(String(values[key] ?? '').trim())
  return kinds.some((kind) => kind !== '' && !kind.includes('身份证'))
}

/** E12345678, 护照 E12345678, 港澳居民来往内地通行证 H12345678 */
const OTHER_CERTIFICATE = /^(?:[A-Za-z]{1,3}|\D*(?:护照|通行证|居住证|居留证)\D{0,6})\d{5,}/

function checkName({ key, label, carryFrom }: FormSlot, values: FormValues, roster: string[]): FormIssue[] {
  const value = values[key]
  const holdsName = carryFrom === '当事人' || /当事人|原告|被告|申请人/.test(splitSlotLabel(label).field)
  if (!holdsName || typeof value !== 'string' || isEmptyValue(value)) return []
  const message = describeStranger(withoutGuardian(value.trim()), roster)
  return message ? [{ slotKey: key, label, message, severity: 'warning' }] : []
}

/** A template whose schema lacks a slot would leave braces in the document. */
function findUndeclaredMarkers({ slots, blocks }: FormSchema): FormIssue[] {
  const declared = new Set(slots.map(({ key }) => key))
  return blocks.flatMap(({ index, text }) =>
    slotsInText(text)
      .filter((key) => !declared.has(key))
      .map((key) => ({
        slotKey: key,
        label: key,
        message: `模板第 ${index + 1} 段有一个未声明的标记「${key}」，导出的文书里会留下花括号。这份模板需要重新编译。`,
        severity: 'error' as const,
      })),
  )
}
