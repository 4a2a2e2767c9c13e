// Computes a calculator on what the user or the assistant filled in. It answers with every value, how it was computed and
// the steps between, or with a sentence that says what to change. Never with a part of the result.

import { isValidIsoDate } from '../base/dates'
import { runBuiltinFormula } from './builtinFormulas'
import { evaluate, FormulaError, type FormulaScope, parseDecimal } from './formula'
import type { CalculatorBody, CalculatorInput, SkillFormula, SkillPackage } from './skills'

export type SkillRunResult = { ok: true; outputs: CalculatorOutput[]; steps: string[] } | { ok: false; message: string }

export type CalculatorOutput = {
  name: string
  label: string
  /** For the reader: 2,300. */
  value: string
  /** The number behind `value`, if it is one. */
  raw?: number
  unit?: string
  explain: string
}

/** `raw` holds what was given for each input, as text or number. Names that no input has are ignored. */
export function runCalculator(skill: SkillPackage, raw: Record<string, unknown>): SkillRunResult {
  if (skill.kind !== 'calculator') return { ok: false, message: `技能「${skill.name}」不是计算器，没法直接算。` }
  const inputs = normalizeInputs(skill.body.inputs, raw)
  if ('error' in inputs) return { ok: false, message: inputs.error }
  try {
    return { ok: true, ...compute(skill.body, inputs) }
  } catch (error) {
    const reason = error instanceof FormulaError ? error.message : '这个计算器的公式有问题'
    const advice = '这次没有算出结果，法规与笔记不受影响。改一下输入再试，或到技能页重新安装这个计算器。'
    return { ok: false, message: `${reason}：${advice}` }
  }
}

/** Each value goes into the scope, where the formulas after it find it. */
function compute({ lets = [], outputs }: CalculatorBody, { scope, blanks }: Inputs) {
  const steps = lets.map(({ name, label, formula }) => {
    const result = runFormula(formula, scope)
    scope.set(name, result.value)
    return result.kind === 'number'
      ? `${label}：${formatNumber(result.value, 2)}`
      : `${label}：${result.value}（${result.explain}）`
  })
  const values = outputs.map(({ name, label, unit, formula, explain, precision = 2 }): CalculatorOutput => {
    scope.read.clear()
    const result = runFormula(formula, scope)
    scope.set(name, result.value)
    // Zero times something unknown is no result.
    const missing = result.value === 0 ? blanks.find((blank) => scope.read.has(blank.name)) : undefined
    if (missing) return { name, label, value: '没有算', explain: `填上「${missing.label}」才能算。` }
    const shown = { name, label, ...(unit !== undefined && { unit }) }
    if (result.kind === 'number') {
      return { ...shown, value: formatNumber(result.value, precision), raw: result.value, explain }
    }
    return { ...shown, value: result.value, explain: `${explain.replace(/。?$/, '。')}${result.explain}` }
  })
  return { outputs: values, steps }
}

/** Remembers which values a formula has read. */
class ReadScope extends Map<string, number | string> {
  readonly read = new Set<string>()

  override get(name: string): number | string | undefined {
    this.read.add(name)
    return super.get(name)
  }
}

/** `blanks` are the numbers that may be left out, and were. */
type Inputs = { scope: ReadScope; blanks: CalculatorInput[] }

type FormulaResult = { kind: 'number'; value: number } | { kind: 'text'; value: string; explain: string }

function runFormula(formula: SkillFormula, scope: FormulaScope): FormulaResult {
  if (formula.kind === 'builtin') return { kind: 'text', ...runBuiltinFormula(formula.fn, scope) }
  return { kind: 'number', value: evaluate(formula.ast, scope) }
}

/** Stops at the first input that can't be used. */
function normalizeInputs(fields: readonly CalculatorInput[], raw: Record<string, unknown>): Inputs | { error: string } {
  const scope = new ReadScope()
  const blanks: CalculatorInput[] = []
  for (const field of fields) {
    // An input may be called `__proto__`, which every object has.
    const text = textOf(Object.hasOwn(raw, field.name) ? raw[field.name] : undefined)
    const isBlank = text.trim() === ''
    const input = isBlank ? readBlank(field) : readInput(field, text)
    if ('error' in input) return input
    if (isBlank && field.default === undefined && input.value === 0) blanks.push(field)
    scope.set(field.name, input.value)
  }
  return { scope, blanks }
}

type InputValue = { value: number | string } | { error: string }

function readBlank({ label, type, required, default: preset }: CalculatorInput): InputValue {
  if (preset !== undefined) return { value: preset }
  if (required) return { error: `还缺「${label}」：填上它才能算，其它已填的不会丢。` }
  return { value: type === 'enum' || type === 'date' ? '' : 0 }
}

function readInput({ label, type, options = [] }: CalculatorInput, text: string): InputValue {
  if (type === 'enum') {
    if (options.some(({ value }) => value === text)) return { value: text }
    const labels = options.map((option) => option.label).join('、')
    return { error: `「${label}」只能选 ${labels}：这次没有计算，重选一项即可。` }
  }
  if (type === 'date') {
    const date = text.trim()
    if (isValidIsoDate(date)) return { value: date }
    return { error: `「${label}」要填成 2026-11-09 这样的日期：这次没有计算，改好再算一次。` }
  }
  // Also as a Chinese keyboard writes it: １，０００.
  const value = parseDecimal(text.normalize('NFKC').replace(/[,\s]/g, ''))
  if (value === undefined) return { error: `「${label}」要填数字：这次没有计算，去掉单位或多余符号再算一次。` }
  if (value < 0) return { error: `「${label}」不能是负数：这次没有计算，改好再算一次。` }
  if (type === 'integer' && !Number.isInteger(value)) {
    return { error: `「${label}」要填整数：这次没有计算，改好再算一次。` }
  }
  return { value }
}

/** The assistant may hand in anything. `String` would run an object's own `toString`. */
function textOf(value: unknown): string {
  if (value === undefined || value === null) return ''
  return typeof value === 'string' ? value : (JSON.stringify(value) ?? '')
}

/** Half a unit goes away from zero, and decimals that say nothing are dropped: 2,300 and 12.4. */
function formatNumber(value: number, precision: number): string {
  // From here on `toFixed` answers with an exponent.
  if (!(Math.abs(value) < 1e21)) throw new FormulaError('算出来的数太大，写不出来')
  const rounded = value.toFixed(precision)
  const short = precision > 0 ? rounded.replace(/\.?0+$/, '') : rounded
  const [whole = '', decimals] = (short === '-0' ? '0' : short).split('.')
  const grouped = whole.replace(/\B(?=(\d{3})+$)/g, ',')
  return decimals === undefined ? grouped : `${grouped}.${decimals}`
}
