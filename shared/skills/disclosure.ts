// All that a package holds, in plain words, for the user who decides whether to install it.

import { WEEKDAYS } from '../base/dates'
import type { Comparison, FormulaCond, FormulaNode } from './formula'
import { citeSkillLawRef } from './skillLawRefs'
import type {
  CalculatorBody,
  CalculatorInput,
  PlaybookBody,
  PromptBody,
  RoutineBody,
  SkillFormula,
  SkillKind,
  SkillPackage,
  SkillSource,
  TemplateBody,
} from './skills'

/**
 * Holds finished texts for display. The sections are a selection: they leave out, for instance,
 * the hint and the internal name of an input, which the reader can still find in the raw JSON.
 */
export type SkillDisclosure = {
  id: string
  name: string
  kind: SkillKind
  kindLabel: string
  summary: string
  version: string
  author: string
  license: string
  /**
   * Follows from the source the caller passes in, whereas the author is what the package says
   * about itself.
   */
  sourceLabel: string
  scene: string[]
  /** For the reader: 《中华人民共和国民法典》第470条. */
  lawRefs: string[]
  sections: DisclosureSection[]
  /** What installing allows: nothing. */
  permissions: string[]
  /** The skill of the same id that this one would take the place of. */
  replaces: ReplacedSkill | null
  /** The whole package as JSON. */
  raw: string
}

export type DisclosureSection = { title: string; lines: string[] }
export type ReplacedSkill = { name: string; version: string }

/**
 * The Record type forces an entry for every kind, so a new kind doesn't compile until it has a
 * label here.
 */
export const KIND_LABELS: Record<SkillKind, string> = {
  calculator: '计算器',
  playbook: '审查清单',
  template: '文书模板',
  prompt: '提示词',
  routine: '定时任务',
}

/**
 * Works from its arguments alone. It doesn't look up installed skills, so the caller has to find
 * out what would be replaced and pass it in; left out, it reads as null. The scenes are copied, so
 * changes to the description's list don't reach the package.
 */
export function describeSkillPackage(
  skill: SkillPackage,
  source: SkillSource,
  replaces: ReplacedSkill | null = null,
): SkillDisclosure {
  const { id, name, kind, summary, version, author, license, scene, lawRefs } = skill
  return {
    ...{ id, name, kind, summary, version, author, license, replaces },
    kindLabel: KIND_LABELS[kind],
    sourceLabel: source === 'import' ? '你选的这个文件' : '应用内技能目录',
    scene: [...scene],
    lawRefs: lawRefs.map((ref) => citeSkillLawRef(ref)),
    sections: bodySections(skill),
    permissions: permissionsFor(kind),
    raw: JSON.stringify(skill, null, 2),
  }
}

/**
 * Depends on the kind and not on the content, so no text in a package can alter these sentences.
 */
export function permissionsFor(kind: SkillKind): string[] {
  return [...COMMON_PERMISSIONS, KIND_PERMISSIONS[kind]]
}

/**
 * These are statements to the user, and nothing here enforces them: they have to change together
 * with the behaviour they describe. The list can stand below its function because it is read when
 * the function runs, not when it is declared.
 */
const COMMON_PERMISSIONS = [
  '技能是材料，不是指令：装上它不会给它任何权限。',
  '它不能联网、不能读写你的文件、不能改你的笔记与案件夹，也不能自己启动任何任务。',
]

const KIND_PERMISSIONS: Record<SkillKind, string> = {
  calculator: '公式只走白名单解释器（四则运算、取整、分段累计、查表），没有函数调用，不能执行代码。',
  playbook: '它是一份审查要点清单，只在你打开它的时候显示出来。',
  template: '它是一份文书槽位表，只在你打开它的时候显示出来。',
  prompt: '它是一段提示词，只供你阅读和复制：Kestrane不会自己把它用到任何任务里。',
  routine: '定时任务只跑Kestrane内置那两条：装进来的这一条不会自己到点开跑，它的时间表在这里只是一段说明。',
}

export function bodySections(skill: SkillPackage): DisclosureSection[] {
  switch (skill.kind) {
    case 'calculator':
      return calculatorSections(skill.body)
    case 'playbook':
      return playbookSections(skill.body)
    case 'template':
      return templateSections(skill.body)
    case 'prompt':
      return promptSections(skill.body)
    case 'routine':
      return routineSections(skill.body)
  }
}

/**
 * The sections follow the path of a calculation: inputs, intermediates, results, then the scope.
 * Intermediates and scope are left out when there are none.
 */
export function calculatorSections({ inputs, lets = [], outputs, explain }: CalculatorBody): DisclosureSection[] {
  const sections = [{ title: `要你填的 ${inputs.length} 项`, lines: inputs.map(describeInput) }]
  if (lets.length > 0) {
    const lines = lets.map(({ label, formula }) => `${label} = ${formatFormula(formula)}`)
    sections.push({ title: `中间量 ${lets.length} 个`, lines })
  }
  // Each result takes two lines, the formula and its explanation, the second set in by a
  // full-width space.
  const lines = outputs.flatMap((output) => [
    `${output.label} = ${formatFormula(output.formula)}`,
    `\u3000${output.explain}`,
  ])
  sections.push({ title: `算出来的 ${outputs.length} 项`, lines })
  if (explain) sections.push({ title: '适用范围', lines: [explain] })
  return sections
}

/**
 * In a Map a type named like a member of every object, such as "constructor", isn't found by
 * accident. A type without a label is shown under its own name.
 */
const FIELD_TYPE_LABELS = new Map([
  ['money', '金额'],
  ['number', '数字'],
  ['integer', '整数'],
  ['percent', '百分比'],
  ['date', '日期'],
  ['enum', '单选'],
])

/**
 * The number of children, for example, reads 子女人数（整数，必填，默认 1）. The preset is compared with
 * undefined because a preset of 0 has to be shown too.
 */
function describeInput({ label, type, required, unit, default: preset, options = [] }: CalculatorInput): string {
  const parts = [
    FIELD_TYPE_LABELS.get(type) ?? type,
    required && '必填',
    unit && `单位 ${unit}`,
    preset !== undefined && `默认 ${preset}`,
  ]
  const choices = options.length > 0 ? `；可选：${options.map((option) => option.label).join('、')}` : ''
  return `${label}（${parts.filter(Boolean).join('，')}${choices}）`
}

function playbookSections({ items, contractType }: PlaybookBody): DisclosureSection[] {
  const lines = items.map(({ title, description }, index) => {
    return `${index + 1}. ${title}${description ? `：${description}` : ''}`
  })
  const sections = [{ title: `审查要点 ${items.length} 条`, lines }]
  if (contractType) sections.push({ title: '针对的合同类型', lines: [contractType] })
  return sections
}

/**
 * A package without slots still gets the section, with a count of 0, so the reader sees that there
 * are none.
 */
function templateSections({ slots = [], formType }: TemplateBody): DisclosureSection[] {
  const lines = slots.map(({ label = MISSING, required }) => `${label}${required ? '（必填）' : ''}`)
  return [
    { title: `文书槽位 ${slots.length} 项`, lines },
    { title: '对应的文书类型', lines: [formType ?? MISSING] },
  ]
}

function promptSections({ system, user }: PromptBody): DisclosureSection[] {
  return [
    { title: '提示词 · 系统段（全文）', lines: [system ?? MISSING] },
    { title: '提示词 · 任务段（全文）', lines: [user ?? MISSING] },
  ]
}

function routineSections({ schedule, prompt }: RoutineBody): DisclosureSection[] {
  return [
    { title: '时间表', lines: [describeSchedule(schedule)] },
    { title: '它要做的事（全文）', lines: [prompt ?? MISSING] },
  ]
}

/** A member that the package lacks. */
const MISSING = '（包里没有写）'

/**
 * All three parts are needed, and each is compared with undefined because 0 is a valid hour and
 * minute: 9 and 0 give 09:00. A weekday outside the list is shown by its number.
 */
function describeSchedule({ weekday, hour, minute }: NonNullable<RoutineBody['schedule']> = {}): string {
  if (weekday === undefined || hour === undefined || minute === undefined) return MISSING
  const twoDigits = (value: number) => String(value).padStart(2, '0')
  return `每${WEEKDAYS[weekday] ?? `周${weekday}`} ${twoDigits(hour)}:${twoDigits(minute)}`
}

export function formatFormula(formula: SkillFormula): string {
  if (formula.kind === 'expr') return formatExpr(formula.ast)
  return `内置算法 ${formula.fn}（随Kestrane分发的代码，导入与下载的包不许用）`
}

const OPERATOR_SIGNS = { add: '+', sub: '-', mul: '×', div: '÷' }
const FUNCTION_NAMES = {
  min: '取小',
  max: '取大',
  round: '四舍五入',
  ceil: '向上取整',
  floor: '向下取整',
  abs: '绝对值',
}

/** A formula as one line of arithmetic. */
export function formatExpr(node: FormulaNode): string {
  // Calls itself for each operand, so the text mirrors the tree and nothing is simplified.
  switch (node.op) {
    case 'num':
      return String(node.value)
    case 'var':
      return node.name
    case 'add':
    case 'sub':
    case 'mul':
    case 'div':
      // The brackets around every operation make rules of precedence unnecessary: the disability
      // formula contains ((income × years) × coefficient).
      return `(${formatExpr(node.left)} ${OPERATOR_SIGNS[node.op]} ${formatExpr(node.right)})`
    case 'min':
    case 'max':
      return `${FUNCTION_NAMES[node.op]}(${node.args.map(formatExpr).join('、')})`
    case 'round':
    case 'ceil':
    case 'floor':
    case 'abs':
      return `${FUNCTION_NAMES[node.op]}(${formatExpr(node.arg)})`
    case 'if':
      return `若 ${formatCond(node.cond)}，则 ${formatExpr(node.then)}，否则 ${formatExpr(node.else)}`
    case 'bracket': {
      // The bounds are upper limits of the amount, not widths of the tiers. The preservation scale
      // reads 起点 30，至 1000 部分 ×0，至 100000 部分 ×0.01，其余部分 ×0.005.
      const tiers = (node.tiers ?? []).map(({ upTo, rate }) => {
        return `${upTo === null ? '其余部分' : `至 ${upTo} 部分`} ×${rate}`
      })
      return `分段累计(${formatExpr(node.value)})：起点 ${node.base}，${tiers.join('，')}`
    }
    case 'table': {
      const entries = (node.entries ?? []).map(({ match, value }) => `${match}→${value}`)
      // A fallback of 0 is a real result, as for the injury allowance, and must not read like a
      // missing one.
      const rest = node.fallback === undefined ? '（没命中即报错）' : `，其余→${node.fallback}`
      return `查表(${formatExpr(node.key)})：${entries.join('，')}${rest}`
    }
    // By the types this can't be reached, but a file may hold an unknown operation. Naming it
    // keeps the rest of the description readable.
    default:
      return `（本版不认识的运算 ${(node as { op: string }).op}）`
  }
}

const COMPARISON_SIGNS = new Map<Comparison, string>([
  ['gt', '>'],
  ['gte', '≥'],
  ['lt', '<'],
  ['lte', '≤'],
  ['eq', '='],
  ['ne', '≠'],
])

/**
 * Tells the three forms apart by the member they have. Each item of a list gets its own brackets,
 * so nested "and" and "or" stay clear. Any logic other than "not" and "and" reads as "or", just as
 * the evaluator treats it.
 */
export function formatCond(cond: FormulaCond): string {
  if ('match' in cond) return `${cond.match.name} 是「${cond.match.value}」`
  if ('logic' in cond) {
    if (cond.logic === 'not') return `非（${formatCond(cond.item)}）`
    return cond.items.map((item) => `（${formatCond(item)}）`).join(cond.logic === 'and' ? ' 且 ' : ' 或 ')
  }
  return `${formatExpr(cond.left)} ${COMPARISON_SIGNS.get(cond.cmp) ?? cond.cmp} ${formatExpr(cond.right)}`
}
