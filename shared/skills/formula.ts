// The arithmetic of calculators: a tree of the kinds of nodes below, evaluated over named values. Skills come from files
// and from the network too, so a tree can do nothing but compute, and a name without a value is an error, never 0.

import { isRecord } from '../base/asRecord'
/** Only what was put into it: a variable may be called `constructor`. */
export type FormulaScope = Map<string, number | string>

export type FormulaNode =
  | { op: 'num'; value: number }
  | { op: 'var'; name: string }
  | { op: 'add' | 'sub' | 'mul' | 'div'; left: FormulaNode; right: FormulaNode }
  | { op: 'min' | 'max'; args: FormulaNode[] }
  | { op: 'round' | 'ceil' | 'floor' | 'abs'; arg: FormulaNode }
  | { op: 'if'; cond: FormulaCond; then: FormulaNode; else: FormulaNode }
  | { op: 'bracket'; value: FormulaNode; base: number; tiers?: readonly BracketTier[] }
  | { op: 'table'; key: FormulaNode; entries?: readonly TableEntry[]; fallback?: number }

/** A condition with a `match` compares a variable's text, one with `logic` joins others, any other compares two numbers. */
export type FormulaCond =
  | { match: { name: string; value: string } }
  | { logic: 'not'; item: FormulaCond }
  | { logic: 'and' | 'or'; items: FormulaCond[] }
  | { cmp: Comparison; left: FormulaNode; right: FormulaNode }

export type Comparison = 'gt' | 'gte' | 'lt' | 'lte' | 'eq' | 'ne'

/** `rate` is charged on the part of the value between the previous tier's bound and this one; null is no bound. */
export type BracketTier = { upTo: number | null; rate: number }

export type TableEntry = { match: string; value: number }

/** The root is level 0. */
export const MAX_DEPTH = 24

/** Its message is a sentence for the user. */
export class FormulaError extends Error {}

/** Throws a FormulaError for what the user or the formula's author can mend. */
export function evaluate(node: FormulaNode, scope: FormulaScope, depth = 0): number {
  if (depth > MAX_DEPTH) throw new FormulaError('公式嵌套过深')
  if (!isRecord(node) || typeof node.op !== 'string') throw new FormulaError('公式节点不合法')
  const compute = (part: FormulaNode) => evaluate(part, scope, depth + 1)
  switch (node.op) {
    case 'num':
      if (!Number.isFinite(node.value)) throw new FormulaError('数字节点的值必须是有限数字')
      return node.value
    case 'var':
      return readNumber(node.name, scope)
    case 'add':
      return compute(node.left) + compute(node.right)
    case 'sub':
      return compute(node.left) - compute(node.right)
    case 'mul':
      return compute(node.left) * compute(node.right)
    case 'div':
      return divide(() => compute(node.left), compute(node.right))
    case 'min':
      return computeAll(node.args, compute).reduce((least, value) => Math.min(least, value))
    case 'max':
      return computeAll(node.args, compute).reduce((most, value) => Math.max(most, value))
    case 'round':
      return Math.round(compute(node.arg))
    case 'ceil':
      return Math.ceil(compute(node.arg))
    case 'floor':
      return Math.floor(compute(node.arg))
    case 'abs':
      return Math.abs(compute(node.arg))
    case 'if':
      return compute(evalCond(node.cond, scope, depth + 1) ? node.then : node.else)
    case 'bracket':
      return accumulateBrackets(compute(node.value), node.base, node.tiers ?? [])
    case 'table':
      return lookUp(keyText(node.key, scope, depth + 1), node.entries ?? [], node.fallback)
    default:
      throw new FormulaError(`不认识的公式节点 ${(node as { op: string }).op}`)
  }
}

/** What a progressive scale such as that of court fees gives: `base`, and each part of the value at its tier's rate. */
export function accumulateBrackets(value: number, base: number, tiers: readonly BracketTier[]): number {
  const bounds = tiers.map(({ upTo }) => (upTo === null ? Number.POSITIVE_INFINITY : requireNumber(upTo)))
  if (bounds.some((bound, index) => !(bound > (bounds[index - 1] ?? 0)))) {
    throw new FormulaError('分段档位必须按上限升序排列')
  }
  let total = requireNumber(base)
  let lower = 0
  for (const [index, { rate }] of tiers.entries()) {
    if (value <= lower) break
    const upper = bounds[index] ?? lower
    total += (Math.min(value, upper) - lower) * requireNumber(rate)
    lower = upper
  }
  return total
}

/** Every variable that some run could read, in the order first met. Parts that are no nodes have none. */
export function collectVars(node: unknown, into = new Set<string>()): Set<string> {
  if (!isRecord(node)) return into
  switch (node.op) {
    case 'var':
      if (typeof node.name === 'string') into.add(node.name)
      break
    case 'add':
    case 'sub':
    case 'mul':
    case 'div':
      collectVars(node.left, into)
      collectVars(node.right, into)
      break
    case 'min':
    case 'max':
      for (const argument of listOf(node.args)) collectVars(argument, into)
      break
    case 'round':
    case 'ceil':
    case 'floor':
    case 'abs':
      collectVars(node.arg, into)
      break
    case 'if':
      collectCondVars(node.cond, into)
      collectVars(node.then, into)
      collectVars(node.else, into)
      break
    case 'bracket':
      collectVars(node.value, into)
      break
    case 'table':
      collectVars(node.key, into)
  }
  return into
}

/** The number that a text of ASCII digits names; undefined for everything else that `Number` takes, such as "0x10". */
export function parseDecimal(text: string): number | undefined {
  if (!/^[+-]?(\d+(\.\d*)?|\.\d+)(e[+-]?\d+)?$/i.test(text)) return undefined
  const value = Number(text)
  return Number.isFinite(value) ? value : undefined
}

function evalCond(cond: FormulaCond, scope: FormulaScope, depth: number): boolean {
  if (depth > MAX_DEPTH) throw new FormulaError('公式嵌套过深')
  if ('match' in cond) return String(requireValue(cond.match.name, scope)) === cond.match.value
  if ('logic' in cond) {
    const holds = (item: FormulaCond) => evalCond(item, scope, depth + 1)
    if (cond.logic === 'not') return !holds(cond.item)
    if (!Array.isArray(cond.items) || cond.items.length === 0) throw new FormulaError('and/or 至少要有一个条件')
    return cond.logic === 'and' ? cond.items.every(holds) : cond.items.some(holds)
  }
  return compare(cond.cmp, evaluate(cond.left, scope, depth + 1), evaluate(cond.right, scope, depth + 1))
}

function compare(comparison: Comparison, left: number, right: number): boolean {
  switch (comparison) {
    case 'gt':
      return left > right
    case 'gte':
      return left >= right
    case 'lt':
      return left < right
    case 'lte':
      return left <= right
    case 'eq':
      return left === right
    case 'ne':
      return left !== right
    default:
      throw new FormulaError(`不认识的比较符 ${comparison}`)
  }
}

/** The divisor comes first: with 0 the dividend isn't looked at. */
function divide(readDividend: () => number, divisor: number): number {
  if (divisor === 0) throw new FormulaError('公式出现除以 0')
  return readDividend() / divisor
}

/** A choice "1" stays the text "1"; anything but a variable is computed and written out. */
function keyText(key: FormulaNode, scope: FormulaScope, depth: number): string {
  if (isRecord(key) && key.op === 'var') return String(requireValue(key.name, scope))
  return String(evaluate(key, scope, depth))
}

function lookUp(key: string, entries: readonly TableEntry[], fallback: number | undefined): number {
  const entry = entries.find(({ match }) => match === key)
  if (entry) return requireNumber(entry.value)
  if (typeof fallback === 'number') return fallback
  throw new FormulaError(`查表没有「${key}」这一项：可选值为 ${entries.map(({ match }) => match).join('、')}`)
}

/** A blank text, as of a choice left open, counts as 0. */
function readNumber(name: string, scope: FormulaScope): number {
  const value = requireValue(name, scope)
  const number = typeof value === 'number' ? value : parseDecimal(value.trim() || '0')
  if (number === undefined || !Number.isFinite(number)) throw new FormulaError(`变量 ${name} 不是有效数字：${value}`)
  return number
}

function requireValue(name: string, scope: FormulaScope): number | string {
  const value = scope.get(name)
  if (value === undefined) throw new FormulaError(`公式用到了未声明的变量 ${name}`)
  return value
}

function computeAll(args: FormulaNode[], compute: (part: FormulaNode) => number): number[] {
  if (!Array.isArray(args) || args.length === 0) throw new FormulaError('min/max 至少要有一个参数')
  return args.map(compute)
}

/** A stored package may hold anything here, and "5" + 1 would be "51". */
function requireNumber(value: unknown): number {
  if (typeof value !== 'number') throw new TypeError(`Not a number in a formula: ${JSON.stringify(value)}`)
  return value
}

function collectCondVars(cond: unknown, into: Set<string>): void {
  if (!isRecord(cond)) return
  if ('match' in cond) {
    if (isRecord(cond.match) && typeof cond.match.name === 'string') into.add(cond.match.name)
  } else if ('logic' in cond) {
    for (const item of cond.logic === 'not' ? [cond.item] : listOf(cond.items)) collectCondVars(item, into)
  } else {
    collectVars(cond.left, into)
    collectVars(cond.right, into)
  }
}

function listOf(value: unknown): unknown[] {
  return Array.isArray(value) ? value : []
}
