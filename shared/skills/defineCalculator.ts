// How the program's own calculators are written: `mul('principal', 0.01)` stands for a tree of three nodes.

import type { BracketTier, Comparison, FormulaCond, FormulaNode } from './formula'
import {
  type CalculatorInput,
  type CalculatorLet,
  type CalculatorOutputSpec,
  type CalculatorSkill,
  SKILL_SCHEMA_VERSION,
} from './skills'

/** A number, the name of a variable, or a further formula. */
type Operand = number | string | FormulaNode

type Definition = Pick<CalculatorSkill, 'id' | 'name' | 'summary' | 'scene' | 'lawRefs' | 'body'>

/** What all calculators of the program have in common stands here. */
export function defineCalculator({ id, name, summary, scene, lawRefs, body }: Definition): CalculatorSkill {
  return {
    schemaVersion: SKILL_SCHEMA_VERSION,
    id,
    name,
    kind: 'calculator',
    summary,
    scene,
    lawRefs,
    body,
    version: '1.0.0',
    author: 'official',
    license: 'CC-BY-4.0',
  }
}

export function moneyInput(name: string, label: string, more: Partial<CalculatorInput> = {}): CalculatorInput {
  return { name, label, type: 'money', unit: '元', required: true, ...more }
}

export function intermediate(name: string, label: string, formula: Operand): CalculatorLet {
  return { name, label, formula: { kind: 'expr', ast: toNode(formula) } }
}

export function output(
  name: string,
  label: string,
  unit: string,
  formula: Operand,
  explain: string,
): CalculatorOutputSpec {
  return { name, label, unit, formula: { kind: 'expr', ast: toNode(formula) }, explain }
}

export function add(left: Operand, right: Operand): FormulaNode {
  return { op: 'add', left: toNode(left), right: toNode(right) }
}

export function sub(left: Operand, right: Operand): FormulaNode {
  return { op: 'sub', left: toNode(left), right: toNode(right) }
}

export function mul(left: Operand, right: Operand): FormulaNode {
  return { op: 'mul', left: toNode(left), right: toNode(right) }
}

export function div(left: Operand, right: Operand): FormulaNode {
  return { op: 'div', left: toNode(left), right: toNode(right) }
}

export function smaller(left: Operand, right: Operand): FormulaNode {
  return { op: 'min', args: [toNode(left), toNode(right)] }
}

export function larger(left: Operand, right: Operand): FormulaNode {
  return { op: 'max', args: [toNode(left), toNode(right)] }
}

export function bracket(value: Operand, base: number, tiers: readonly BracketTier[]): FormulaNode {
  return { op: 'bracket', value: toNode(value), base, tiers }
}

/** Without a fallback a key that the values lack is an error. */
export function table(key: string, values: Readonly<Record<string, number>>, fallback?: number): FormulaNode {
  const entries = Object.entries(values).map(([match, value]) => ({ match, value }))
  return { op: 'table', key: toNode(key), entries, ...(fallback !== undefined && { fallback }) }
}

export function choose(cond: FormulaCond, whenTrue: Operand, otherwise: Operand): FormulaNode {
  // biome-ignore lint/suspicious/noThenProperty: the name is part of the file format, and nobody awaits a formula.
  return { op: 'if', cond, then: toNode(whenTrue), else: toNode(otherwise) }
}

/** Compares texts: the choice that the user made. */
export function is(name: string, value: string): FormulaCond {
  return { match: { name, value } }
}

export function compare(left: Operand, cmp: Comparison, right: Operand): FormulaCond {
  return { cmp, left: toNode(left), right: toNode(right) }
}

function toNode(operand: Operand): FormulaNode {
  if (typeof operand === 'number') return { op: 'num', value: operand }
  return typeof operand === 'string' ? { op: 'var', name: operand } : operand
}
