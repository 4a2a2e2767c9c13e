// Formulas that a tree of nodes can't express. They are code of the program, so only its own packages may name them.

import { isValidIsoDate, weekdayOf } from '../base/dates'
import { addDays, addMonths, resolveDueDate } from '../folders/deadlines'
import { restDayNote } from '../folders/dueState'
import { FormulaError, type FormulaScope, parseDecimal } from './formula'

/** `explain` follows the package's own explanation and tells how this value came about. */
export type BuiltinResult = { value: string; explain: string }

const BUILTIN_FORMULAS = new Map([['deadline_add', addPeriod]])

export function hasBuiltinFormula(fn: string): boolean {
  return BUILTIN_FORMULAS.has(fn)
}

export function runBuiltinFormula(fn: string, scope: FormulaScope): BuiltinResult {
  const formula = BUILTIN_FORMULAS.get(fn)
  if (!formula) throw new FormulaError(`内置公式 ${fn} 不存在`)
  return formula(scope)
}

/** A procedural period by the rules of the deadline engine: `length` times `unit` from `startDate` on. */
function addPeriod(scope: FormulaScope): BuiltinResult {
  const start = readText(scope, 'startDate')
  if (!isValidIsoDate(start)) throw new FormulaError('起算日要填成 2026-11-09 这样的日期')
  const length = parseDecimal(readText(scope, 'length'))
  if (length === undefined || length <= 0 || !Number.isInteger(length)) {
    throw new FormulaError('期间长度要填一个正整数')
  }
  const unit = PERIOD_UNITS.get(scope.has('unit') ? readText(scope, 'unit') : 'day')
  if (!unit) throw new FormulaError('期间单位只能是日、月、年')
  const end = length > DAYS_OF_CALENDAR ? '' : unit.add(start, length)
  if (!isValidIsoDate(end)) throw new FormulaError('期间太长，届满日超出了 9999 年')
  const { due, steps, notes } = resolveDueDate(end)
  const period = `起算日 ${start} 不计入，往后 ${length} ${unit.label}，届满日 ${end}（${weekdayOf(end)}）`
  const restDay = restDayNote({ kind: 'deadline', date: due })
  return { value: due, explain: `${[period, ...steps].join('；')}。${restDay}${notes.join('')}` }
}

const PERIOD_UNITS = new Map([
  ['day', { label: '日', add: addDays }],
  ['month', { label: '个月', add: addMonths }],
  ['year', { label: '年', add: (start: string, years: number) => addMonths(start, years * 12) }],
])

/** Texts "YYYY-MM-DD" end with the year 9999, and a date far beyond can't even be computed. */
const DAYS_OF_CALENDAR = 10_000 * 366

function readText(scope: FormulaScope, name: string): string {
  return String(scope.get(name) ?? '').trim()
}
