// Checks the arguments that a model proposes for a tool. What is wrong is told in a sentence that lets it mend the call.

import { clipExcerpt } from '../../shared/base/clipText'
import type { ToolArgs, ToolSchema, ToolSchemaField, ToolValue } from './agentTool'

/** `error` is for the model; `told` gives the user the reason without the names of arguments. */
type Refused = { error: string; told: string }
const MAX_TOLD_CHARS = 40

type Checked<Value> = { value: Value; error?: undefined } | ({ value?: undefined } & Refused)

/** Arguments that the schema doesn't declare are dropped. */
export function validateToolArgs(
  { properties, required }: ToolSchema,
  raw: unknown,
): { args: ToolArgs; error?: undefined } | ({ args?: undefined } & Refused) {
  if (typeof raw !== 'object' || raw === null || Array.isArray(raw)) {
    const names = Object.keys(properties).join('、') || '（无）'
    return { error: `参数要是一个对象，字段有：${names}。请按这个形状重发。`, told: '要做什么读不出来' }
  }
  const given = new Map(Object.entries(raw))
  for (const name of required) {
    const field = Object.hasOwn(properties, name) ? properties[name] : undefined
    if (!field) {
      return { error: `这个工具的参数表有误（required 里的 ${name} 没有定义），请换别的办法。`, told: '这个工具有误' }
    }
    if (isMissing(given.get(name), field) && field.default === undefined) {
      return {
        error: `缺少必填参数 ${describeField(name, field)}。补上它再调一次。`,
        told: `没有写明「${nameField(field)}」`,
      }
    }
  }
  const args: ToolArgs = {}
  for (const [name, field] of Object.entries(properties)) {
    const value = given.get(name)
    if (isMissing(value, field)) {
      if (field.default !== undefined) args[name] = field.default
      continue
    }
    const checked = checkValue(name, field, value)
    if (checked.error !== undefined) return { error: checked.error, told: checked.told }
    args[name] = checked.value
  }
  return { args }
}

export function describeField(name: string, { type, enum: choices = [] }: ToolSchemaField): string {
  const kind = { string: '字符串', number: '数字', boolean: 'true 或 false', 'string[]': '字符串数组' }[type]
  return `${name}（${kind}${choices.length > 0 ? `，可选值：${choices.join('、')}` : ''}）`
}

/** How its description begins: 锚点类型 of 锚点类型：{…}. */
function nameField({ description }: ToolSchemaField): string {
  return description.split(/[：，；（]/)[0] ?? ''
}

/** JavaScript would read a blank text as the number 0. */
function isMissing(value: unknown, { type }: ToolSchemaField): boolean {
  const isBlankNumber = type === 'number' && typeof value === 'string' && value.trim() === ''
  return value === undefined || value === null || value === '' || isBlankNumber
}

function checkValue(name: string, field: ToolSchemaField, value: unknown): Checked<ToolValue> {
  const text = textOf(value)
  const told = `「${nameField(field)}」写成了「${clipExcerpt(text, MAX_TOLD_CHARS)}」`
  switch (field.type) {
    case 'number': {
      // By its text: `true` would count as 1.
      const number = typeof value === 'number' ? value : Number(text)
      return Number.isFinite(number)
        ? { value: number }
        : { error: `参数 ${name} 要是数字，收到的是「${text}」。`, told }
    }
    case 'boolean':
      if (text === 'true' || text === 'false') return { value: text === 'true' }
      return { error: `参数 ${name} 要是 true 或 false，收到的是「${text}」。`, told }
    case 'string[]':
      if (Array.isArray(value) && value.every((item) => typeof item === 'string')) return { value }
      return { error: `参数 ${name} 要是字符串数组，如 ["北京","上海"]。`, told }
    case 'string': {
      const choices = field.enum
      if (!choices || choices.includes(text)) return { value: text }
      return { error: `参数 ${name} 的值「${text}」不在可选范围内，可选值：${choices.join('、')}。`, told }
    }
  }
}

/** Models often send an object where its JSON text is wanted. */
function textOf(value: unknown): string {
  return typeof value === 'string' ? value : JSON.stringify(value)
}
