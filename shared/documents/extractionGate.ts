// The last look at found values before they are written into a document. It reports and never changes a value.

import { isValidIsoDate } from '../base/dates'
import { formatNumber, NUMBER, readNumber } from '../base/numbers'
import { isPlausibleMobile, isValidIdCard, isValidUscc } from '../privacy/identifiers'
import { parseChineseCapitalAmount } from './capitalAmounts'
import type { ExtractedValue } from './extraction'
import { isDeterministicField } from './extractionFields'

export type ExtractionIssue = {
  field: string
  message: string
  /** No document is written while an error remains; a warning only asks the user to look. */
  severity: 'error' | 'warning'
  sourceOffset: number
}

/** `roster` holds the names of the case's parties, `sourceText` the text that the values were found in. */
export type ExtractionContext = { roster?: string[]; sourceText?: string }

export function validateExtraction(values: ExtractedValue[], context: ExtractionContext = {}): ExtractionIssue[] {
  const { roster = [], sourceText = '' } = context
  return [
    ...envelopeViolations(values).map(reportViolation),
    ...values.filter(({ method }) => method === 'rule').flatMap(checkValue),
    ...(roster.length > 0 ? values.flatMap((value) => checkName(value, roster)) : []),
    ...checkAmountConsistency(sourceText),
  ]
}

/** Compares each sum in capital words with the figures that follow it in the same sentence. */
export function checkAmountConsistency(text: string): ExtractionIssue[] {
  return [...text.matchAll(CAPITAL_AND_FIGURES)].flatMap(({ index, groups: { capital = '', figures = '' } = {} }) => {
    const issue = { field: 'amount', sourceOffset: index }
    const capitalValue = parseChineseCapitalAmount(capital)
    // A third decimal doesn't count.
    const digitValue = Math.floor(readNumber(figures) * 100 + 0.001) / 100
    if (Number.isNaN(capitalValue)) {
      const message = `大写金额「${capital}」读不出数，无法与小写对账。请人工核对这一处。`
      return { ...issue, severity: 'warning', message }
    }
    if (Math.abs(digitValue - capitalValue) <= 0.005) return []
    const message = `大小写金额对不上：大写「${capital}」是 ${formatNumber(capitalValue)}，小写是 ${formatNumber(digitValue)}。必须核对后改一致。`
    return { ...issue, severity: 'error', message }
  })
}

/** The values that only a rule may give, yet a model gave. */
export function envelopeViolations(values: ExtractedValue[]): ExtractedValue[] {
  return values.filter(({ field, method }) => method !== 'rule' && isDeterministicField(field))
}

export function assertEnvelopeDiscipline(values: ExtractedValue[]): void {
  const violations = envelopeViolations(values).map(({ field, value }) => `${field}=${value}`)
  if (violations.length > 0) throw new Error(`确定性字段不许由模型产出：${violations.join('、')}`)
}

/** What to say of a name that is no party's; null for a party's. A short form of a name passes, and so does one with other
 *  brackets, dots or blanks. */
export function describeStranger(name: string, roster: string[]): string | null {
  const written = withPlainMarks(name)
  if (roster.map(withPlainMarks).some((party) => party.includes(written) || written.includes(party))) return null
  return `「${name}」不在这个案件夹的当事人名册里，可能是沿用了别的案子的材料。核对后可把它加入名册。`
}

function withPlainMarks(name: string): string {
  return name
    .normalize('NFKC')
    .replace(/\s/g, '')
    .replace(/[•・.]/g, '·')
}

const CAPITAL_AND_FIGURES = new RegExp(
  '(?<capital>[零壹贰叁肆伍陆柒捌玖拾佰仟万亿]{2,20}元(?:整|[零壹贰叁肆伍陆柒捌玖]角?(?:[零壹贰叁肆伍陆柒捌玖]分)?)?)' +
    `[^\\d。；;\\n]{0,24}(?:(?:[¥￥]|人民币)[^\\S\\n]*)?(?=\\d)(?<figures>${NUMBER})`,
  'g',
)

type Check = {
  isValid: (value: string) => boolean
  severity: ExtractionIssue['severity']
  message: (value: string) => string
}

const CHECKS = new Map<string, Check>([
  [
    'idCard',
    {
      isValid: isValidIdCard,
      severity: 'error',
      message: (value) => `身份证号 ${value} 校验位不对，整份文书的当事人信息都会跟着错。请对照原件更正。`,
    },
  ],
  [
    'uscc',
    {
      isValid: isValidUscc,
      severity: 'error',
      message: (value) => `统一社会信用代码 ${value} 校验位不对，主体身份无法核对。请对照营业执照更正。`,
    },
  ],
  [
    'date',
    {
      isValid: isValidIsoDate,
      severity: 'error',
      message: (value) => `日期 ${value} 不是一个存在的日期，按它算出的期限也会错。请核对原文。`,
    },
  ],
  [
    'phone',
    {
      isValid: isPlausibleMobile,
      severity: 'warning',
      message: (value) => `手机号 ${value} 不符合号段规则，法院可能联系不上当事人。请核对。`,
    },
  ],
])

function reportViolation({ field, value, sourceOffset }: ExtractedValue): ExtractionIssue {
  const message = `「${field}」是可校验字段，这次却是模型给的值（${value}）。这类值不会被写进文书。请手工填写或重新抽取。`
  return { field, message, severity: 'error', sourceOffset }
}

function checkValue({ field, value, sourceOffset }: ExtractedValue): ExtractionIssue[] {
  const check = CHECKS.get(field)
  if (!check || check.isValid(value)) return []
  return [{ field, message: check.message(value), severity: check.severity, sourceOffset }]
}

function checkName({ field, value, sourceOffset }: ExtractedValue, roster: string[]): ExtractionIssue[] {
  const message = field === 'name' ? describeStranger(value, roster) : null
  return message ? [{ field, message, severity: 'warning', sourceOffset }] : []
}
