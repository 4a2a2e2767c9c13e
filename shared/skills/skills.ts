// A skill is a package of data: a calculator, a review checklist, a template, a prompt or a routine, with the articles on
// which it rests. The same object ships with the program, lies in a skill file and comes from the skills catalogue.

import type { FormulaNode } from './formula'

export const SKILL_SCHEMA_VERSION = 1

export const SKILL_KINDS = ['calculator', 'playbook', 'template', 'prompt', 'routine'] as const
export type SkillKind = (typeof SKILL_KINDS)[number]

/** With the program, from a file that the user chose, or from the skills catalogue. */
export type SkillSource = 'builtin' | 'import' | 'catalog'

/** A package from outside may have further members, which are kept. */
export type SkillPackage = SkillHead &
  (
    | { kind: 'calculator'; body: CalculatorBody }
    | { kind: 'playbook'; body: PlaybookBody }
    | { kind: 'template'; body: TemplateBody }
    | { kind: 'prompt'; body: PromptBody }
    | { kind: 'routine'; body: RoutineBody }
  )

export type CalculatorSkill = Extract<SkillPackage, { kind: 'calculator' }>

type SkillHead = {
  schemaVersion: typeof SKILL_SCHEMA_VERSION
  id: string
  name: string
  summary: string
  /** The fields of practice in which the skill is recommended. */
  scene: readonly string[]
  /** Each like 诉讼费用交纳办法-0013. */
  lawRefs: readonly string[]
  /** Three numbers, such as 1.0.0. */
  version: string
  author: string
  license: string
}

export type CalculatorBody = {
  /** What the calculator covers, and what it doesn't. */
  explain?: string
  inputs: readonly CalculatorInput[]
  /** Computed in this order; each may read the inputs and the ones before it. */
  lets?: readonly CalculatorLet[]
  outputs: readonly CalculatorOutputSpec[]
}

export type CalculatorInput = {
  name: string
  label: string
  /** "money", "number", "integer", "percent", "date" or "enum". Any other counts as a number. */
  type: string
  unit?: string
  required?: boolean
  default?: number | string
  /** What an "enum" offers: the formulas see `value`, the user `label`. */
  options?: readonly { value: string; label: string }[]
  hint?: string
}

export type CalculatorLet = { name: string; label: string; formula: SkillFormula }

export type CalculatorOutputSpec = {
  name: string
  label: string
  unit?: string
  formula: SkillFormula
  /** How the value is computed. */
  explain: string
  /** Decimals, 2 when absent. */
  precision?: number
}

/** Only packages that ship with the program may name code of the program. */
export type SkillFormula = { kind: 'expr'; ast: FormulaNode } | { kind: 'builtin'; fn: string }

export type PlaybookBody = {
  /** The key of the review checklist from which the items come. */
  contractType?: string
  items: readonly PlaybookItem[]
}

export type PlaybookItem = { title: string; description?: string }

// What the bodies below lack is shown as missing: nothing computes with them.

export type TemplateBody = { formType?: string; slots?: readonly { label?: string; required?: boolean }[] }

export type PromptBody = { system?: string; user?: string }

export type RoutineBody = {
  /** Sunday is weekday 0. */
  schedule?: { weekday?: number; hour?: number; minute?: number }
  prompt?: string
}

/** A skill as the lists show it. */
export type SkillListEntry = {
  skill: SkillPackage
  source: SkillSource
  enabled: boolean
  /** Empty for a skill that ships with the program. */
  installedAt: string
}
