// The check that every package from a file or from the network passes before it is installed. It takes a package whole or
// not at all, and tests every member that some page shows or some formula reads, so that the others can rely on the types.

import { isRecord } from '../base/asRecord'
import { findFormulaFault } from './checkFormula'
import { collectVars } from './formula'
import { parseSkillLawRef } from './skillLawRefs'
import { SKILL_KINDS, SKILL_SCHEMA_VERSION, type SkillPackage, type SkillSource } from './skills'

/** Deeper than any sound package: a formula of the greatest depth still fits. */
const MAX_NESTING = 64
const MAX_MESSAGE_LENGTH = 300

const TEMPLATE_MEMBERS = { formType: isOptional(isText), slots: isOptional(isListOf(isSlot)) }
const PROMPT_MEMBERS = { system: isOptional(isText), user: isOptional(isText) }
const ROUTINE_MEMBERS = { schedule: isOptional(isSchedule), prompt: isOptional(isText) }

/** The package unchanged, or every fault as a sentence for the user. */
export function validateSkillPackage(
  raw: unknown,
  source: SkillSource,
): { skill: SkillPackage; errors: [] } | { skill: null; errors: string[] } {
  if (!isRecord(raw)) return { skill: null, errors: ['这不是一个技能包文件：内容不是 JSON 对象'] }
  // First of all, since the other checks walk down the package.
  if (isNestedDeeper(raw, MAX_NESTING)) return { skill: null, errors: [`技能包嵌套过深：最多 ${MAX_NESTING} 层`] }
  const errors: string[] = []
  checkHead(raw, errors)
  checkBody(raw, source, errors)
  // All members that the type names have been tested.
  if (errors.length === 0) return { skill: raw as SkillPackage, errors: [] }
  // They quote the file, which may hold megabytes where a name belongs.
  return { skill: null, errors: errors.map((error) => shorten(error)) }
}

function checkHead(raw: Record<string, unknown>, errors: string[]): void {
  if (raw.schemaVersion !== SKILL_SCHEMA_VERSION) {
    const found = quote(raw.schemaVersion)
    errors.push(`技能包版本不匹配（文件是 ${found}，本版支持 ${SKILL_SCHEMA_VERSION}）：升级Kestrane后再装一次`)
  }
  if (!isText(raw.id) || !/^[a-z][a-z0-9-]{2,47}$/.test(raw.id)) {
    errors.push('id 不合法：只能用小写字母、数字与连字符，3–48 字符，且以字母开头')
  }
  for (const [member, maxLength] of Object.entries(HEAD_TEXTS)) checkHeadText(member, maxLength, raw[member], errors)
  if (isText(raw.version) && raw.version !== '' && !/^\d+\.\d+\.\d+$/.test(raw.version)) {
    errors.push('version 必须是 x.y.z 形式')
  }
  if (!SKILL_KINDS.some((kind) => kind === raw.kind)) errors.push(`kind 只能是 ${SKILL_KINDS.join(' / ')}`)
  if (!isListOf(isText)(raw.scene)) errors.push('scene 必须是字符串数组（适用场景，案件夹按案由推荐时要用）')
  checkLawRefs(raw.lawRefs, errors)
}

/** What lists and questions show of a package, with the most characters that they have room for. */
const HEAD_TEXTS = { name: 60, summary: 500, version: 20, author: 100, license: 100 }

function checkHeadText(member: string, maxLength: number, value: unknown, errors: string[]): void {
  if (!isFilledText(value)) errors.push(`缺少必填字段 ${member}`)
  else if (value.length > maxLength) errors.push(`${member} 过长：最多 ${maxLength} 个字`)
  // They would make a name look like another one.
  else if (/[\p{Cc}\p{Bidi_Control}]/u.test(value)) errors.push(`${member} 里有换行、控制字符或改变文字方向的符号`)
}

/** A notice has no articles: 司发通〔2021〕87号. */
const DOCUMENT_NUMBER = /^\S+〔\d{4}〕\d+号$/

function checkLawRefs(lawRefs: unknown, errors: string[]): void {
  if (!isFilledList(lawRefs)) {
    errors.push('lawRefs 不能为空：没有法规出处的算法在法庭上没有价值')
    return
  }
  for (const ref of lawRefs) {
    const isSound =
      isText(ref) && (DOCUMENT_NUMBER.test(ref) || (/^.+-\d{1,4}$/.test(ref) && parseSkillLawRef(ref) !== null))
    if (!isSound) errors.push(`法规出处「${quote(ref)}」格式不对：应形如 诉讼费用交纳办法-0013`)
  }
}

function checkBody({ kind, body }: Record<string, unknown>, source: SkillSource, errors: string[]): void {
  if (!isRecord(body)) {
    errors.push('缺少 body')
    return
  }
  if (kind === 'calculator') validateCalculator(body, source, errors)
  else if (kind === 'playbook') validatePlaybook(body, errors)
  else if (kind === 'template') checkMembers(body, 'body', TEMPLATE_MEMBERS, errors)
  else if (kind === 'prompt') checkMembers(body, 'body', PROMPT_MEMBERS, errors)
  else if (kind === 'routine') checkMembers(body, 'body', ROUTINE_MEMBERS, errors)
}

function validateCalculator(body: Record<string, unknown>, source: SkillSource, errors: string[]): void {
  const { inputs, lets = [], outputs } = body
  if (!isFilledList(inputs)) errors.push('计算器必须声明至少一个输入项（body.inputs）')
  if (!isFilledList(outputs)) {
    errors.push('计算器必须声明至少一个输出项（body.outputs）')
    return
  }
  checkMembers(body, 'body', { explain: isOptional(isText), lets: isOptional(Array.isArray) }, errors)
  const declared = new Set<string>()
  for (const input of isFilledList(inputs) ? inputs : []) checkInput(input, declared, errors)
  for (const intermediate of isFilledList(lets) ? lets : []) checkLet(intermediate, declared, source, errors)
  for (const output of outputs) checkOutput(output, declared, source, errors)
}

function checkInput(input: unknown, declared: Set<string>, errors: string[]): void {
  if (!isRecord(input) || !isText(input.name) || input.name === '') {
    errors.push('输入项缺少 name')
    return
  }
  declared.add(input.name)
  const isMissingOptions = input.type === 'enum' && !isFilledList(input.options)
  if (isMissingOptions) errors.push(`输入项 ${input.name} 是枚举，必须给出 options`)
  const members = {
    label: isText,
    type: isText,
    unit: isOptional(isText),
    required: isOptional(isFlag),
    default: isOptional((value) => isText(value) || Number.isFinite(value)),
    options: (value: unknown) => isMissingOptions || isOptional(isListOf(isOption))(value),
    hint: isOptional(isText),
  }
  checkMembers(input, `输入项 ${input.name}`, members, errors)
}

/** A let is declared after its own check: it can't read itself, nor a later one. */
function checkLet(intermediate: unknown, declared: Set<string>, source: SkillSource, errors: string[]): void {
  if (!isRecord(intermediate) || !isText(intermediate.name)) {
    errors.push('中间量缺少 name')
    return
  }
  const where = `中间量 ${intermediate.name}`
  checkMembers(intermediate, where, { label: isText }, errors)
  checkFormula(intermediate.formula, declared, source, where, errors)
  declared.add(intermediate.name)
}

/** Never declared: no output of a package from outside reads another. */
function checkOutput(output: unknown, declared: Set<string>, source: SkillSource, errors: string[]): void {
  if (!isRecord(output) || !isText(output.name) || !isText(output.label)) {
    errors.push('输出项缺少 name 或 label')
    return
  }
  const where = `输出项 ${output.name}`
  if (!isFilledText(output.explain)) errors.push(`${where} 缺少 explain：算出一个数字却不说怎么算的，等于没法核对`)
  checkMembers(output, where, { unit: isOptional(isText), precision: isOptional(isPrecision) }, errors)
  checkFormula(output.formula, declared, source, where, errors)
}

function checkFormula(
  formula: unknown,
  declared: ReadonlySet<string>,
  source: SkillSource,
  where: string,
  errors: string[],
): void {
  if (!isRecord(formula)) {
    errors.push(`${where} 缺少 formula`)
  } else if (formula.kind === 'builtin') {
    if (source !== 'builtin') {
      errors.push(`${where} 用了内置公式（builtin）：只有随应用分发的技能可以，下载或导入的技能只能用表达式`)
    } else if (!isText(formula.fn) || formula.fn === '') {
      errors.push(`${where} 的内置公式缺少函数名`)
    }
  } else if (formula.kind !== 'expr' || !isRecord(formula.ast)) {
    errors.push(`${where} 的 formula.kind 只能是 expr 或 builtin`)
  } else {
    const undeclared = [...collectVars(formula.ast)].filter((name) => !declared.has(name))
    if (undeclared.length > 0) errors.push(`${where} 用到了未声明的变量：${undeclared.join('、')}`)
    const fault = findFormulaFault(formula.ast)
    if (fault) errors.push(`${where} 算不了：${fault}`)
  }
}

function validatePlaybook(body: Record<string, unknown>, errors: string[]): void {
  if (!isFilledList(body.items)) errors.push('审查清单必须至少有一条检查项')
  checkMembers(body, 'body', { contractType: isOptional(isText) }, errors)
  for (const item of isFilledList(body.items) ? body.items : []) {
    if (!isRecord(item) || !isFilledText(item.title)) errors.push('检查项缺少标题')
    else checkMembers(item, `检查项 ${item.title}`, { description: isOptional(isText) }, errors)
  }
}

type Test = (value: unknown) => boolean

/** One message for each member that fails its test. */
function checkMembers(
  owner: Record<string, unknown>,
  where: string,
  members: Record<string, Test>,
  errors: string[],
): void {
  for (const [member, isSound] of Object.entries(members)) {
    if (!isSound(owner[member])) errors.push(`${where} 的 ${member} 格式不对`)
  }
}

function isText(value: unknown): value is string {
  return typeof value === 'string'
}

function isFilledText(value: unknown): value is string {
  return isText(value) && value.trim() !== ''
}

function isFlag(value: unknown): boolean {
  return typeof value === 'boolean'
}

function isFilledList(value: unknown): value is unknown[] {
  return Array.isArray(value) && value.length > 0
}

function isListOf(isSound: Test): Test {
  return (value) => Array.isArray(value) && value.every(isSound)
}

function isOptional(isSound: Test): Test {
  return (value) => value === undefined || isSound(value)
}

function isOption(value: unknown): boolean {
  return isRecord(value) && isText(value.value) && isText(value.label)
}

function isPrecision(value: unknown): boolean {
  return Number.isInteger(value) && Number(value) >= 0 && Number(value) <= 100
}

function isSlot(value: unknown): boolean {
  return isRecord(value) && isOptional(isText)(value.label) && isOptional(isFlag)(value.required)
}

function isSchedule(value: unknown): boolean {
  return isRecord(value) && [value.weekday, value.hour, value.minute].every(isOptional(Number.isFinite))
}

/** Stops at the limit, so that no file can exhaust the stack. */
function isNestedDeeper(value: unknown, levels: number): boolean {
  if (typeof value !== 'object' || value === null) return false
  return levels === 0 || Object.values(value).some((member) => isNestedDeeper(member, levels - 1))
}

/** `String` would run an object's own `toString`, which a file can replace by a number. */
function quote(value: unknown): string {
  return isText(value) ? value : (JSON.stringify(value) ?? '未注明')
}

function shorten(message: string): string {
  return message.length > MAX_MESSAGE_LENGTH ? `${message.slice(0, MAX_MESSAGE_LENGTH)}…` : message
}
