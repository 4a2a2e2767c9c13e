// How the assistant fills a court form. The model names fields in its own words; they are matched to the form's labels here,
// and what has no sure place is told instead of guessed. The gate in front of every export holds here too.

import type { Database } from 'better-sqlite3'
import { normalizeChineseDate } from '../../shared/documents/extraction'
import { findFacts } from '../../shared/documents/facts'
import { filledRatio, missingSlots } from '../../shared/forms/formFill'
import type { FormSchema, FormSession, FormSlot } from '../../shared/forms/formTypes'
import { saveFormDocx } from '../forms/exportForm'
import { loadFormSchemas } from '../forms/formCatalogue'
import { buildFormSession } from '../forms/formSession'
import { findOtherReadings } from '../forms/otherReadings'
import { LABELS } from '../forms/paperValues'
import { toSimplified } from '../privacy/simplified'
import { ToolFault } from './agentTool'
import type { RunTexts } from './runTexts'
import type { FilledForm, PlacedForm } from './toolDeps'

type PlaceOptions = {
  formType: string
  folderId: string | null
  /** By whatever names the model has for the fields. */
  values: Record<string, unknown>
  texts: RunTexts
}

/** Throws, in words for the model, when the form would not pass its gate. */
export function placeForm(db: Database, { formType, folderId, values, texts }: PlaceOptions): PlacedForm {
  const schema = findForm(toSimplified(formType))
  const placed: PlacedForm = {
    formId: schema.id,
    formType: schema.name,
    values: {},
    added: {},
    unfounded: [],
    doubtful: [],
    contradicted: [],
  }
  const unknown: string[] = []
  const told = new Map<FormSlot, string>()
  for (const [name, value] of Object.entries(values)) {
    const slot = findSlot(schema, toSimplified(name))
    const written = readValue(value)
    // 15萬 is a sum too. Names stay as they are written.
    const text = slot?.type === 'amount' ? toSimplified(written) : written
    if (!slot) unknown.push(name)
    else if (text !== '') {
      const other = told.get(slot) ?? text
      const isSection = slot.asks?.of === 'section'
      if (other !== text && !isSection) throw refuseSecond(slot, other, text)
      // A defence may give its answer and its reasons apart.
      told.set(slot, other === text ? text : `${other}\n${text}`)
    }
  }
  for (const [slot, text] of told) placeValue(placed, slot, text, texts)
  if (unknown.length > 0) {
    const labels = schema.slots.map(({ label }) => label).join('、')
    const fault = `「${schema.name}」里没有这几项：${unknown.join('、')}。`
    throw new ToolFault(`${fault}可以填的有：${labels}`, fault)
  }
  const session = openSession(db, placed, folderId)
  const carried = folderId ? buildFormSession(db, schema.id, {}, folderId).values : {}
  const given = Object.fromEntries(schema.slots.map(({ key, label }) => [key, placed.values[label] ?? '']))
  placed.contradicted = findOtherReadings(schema, given, carried, texts).map(
    ({ slot, value, doubt }) => `${slot.label} ${value}（${doubt}）`,
  )
  for (const { key, label } of schema.slots) {
    const value = [session.values[key] ?? ''].flat(2).join('、')
    if (value && value !== placed.values[label]) placed.added[label] = value
  }
  return placed
}

export async function fillForm(
  db: Database,
  form: PlacedForm,
  folderId: string | null,
  signal: AbortSignal,
): Promise<FilledForm> {
  const { schema, values } = openSession(db, form, folderId)
  const result = await saveFormDocx(db, schema, values, { folderId: folderId ?? undefined, signal })
  if (result.status === 'canceled') throw new Error('用户没有选保存位置，文书没有导出')
  if (result.status !== 'success') throw new Error(result.message)
  const missing = missingSlots(schema, values).map(({ label }) => label)
  return { formType: schema.name, filled: filledRatio(schema, values).filled, missing, path: result.path }
}

/** 第一原告姓名 and 第二原告姓名 both mean 原告·姓名（名称）, where the second would overwrite the first. */
function refuseSecond({ label }: FormSlot, first: string, second: string): Error {
  const fault = `「${label}」只有一栏，却给了两个值：${first}、${second}。`
  return new ToolFault(`${fault}这里只留一个，其余当事人写进「其他原告」「其他被告」这类栏`, fault)
}

/** With what the case folder and the lawyer's own details add. */
function openSession(db: Database, { formId, values }: PlacedForm, folderId: string | null): FormSession {
  const schema = findForm(formId)
  const byKey = schema.slots.flatMap(({ key, label }) => (values[label] === undefined ? [] : [[key, values[label]]]))
  const session = buildFormSession(db, formId, Object.fromEntries(byKey), folderId ?? undefined)
  const errors = session.issues.filter(({ severity }) => severity === 'error').map(({ message }) => message)
  if (errors.length > 0) throw new Error(`这份文书还不能导出：${errors.join('')}`)
  return session
}

function findForm(formType: string): FormSchema {
  const schemas = loadFormSchemas()
  const exact = schemas.find(({ id, name }) => formType === id || formType === name)
  if (exact) return exact
  const similar = schemas.filter(({ name }) => name.includes(formType) || formType.includes(name))
  const [only, ...others] = similar
  if (only && others.length === 0) return only
  const names = (similar.length > 0 ? similar : schemas).map(({ name }) => name).join('、')
  const fault = `「${formType}」说的是哪一种文书还不清楚`
  throw new ToolFault(`${fault}，可选：${names}`, `${fault}。`)
}

/** By the label, however its parts are joined: 原告姓名 is 原告·姓名（名称）, and so is 原告名称. */
function findSlot({ slots }: FormSchema, name: string): FormSlot | undefined {
  const exact = slots.find(({ key, label }) => name === label || name === key)
  if (exact) return exact
  const wanted = simplify(name)
  const named = slots.filter((slot) => namesOf(slot.label).includes(wanted) || isCalled(slot, wanted))
  const similar = slots.filter(({ label }) => namesOf(label).some((known) => wanted.includes(known)))
  const candidates = named.length > 0 ? named : similar
  return candidates.length === 1 ? candidates[0] : undefined
}

function namesOf(label: string): string[] {
  const [group = '', field = ''] = label.includes('·') ? label.split('·') : ['', label]
  const [, bare = field, other] = /^(.*?)（(.*)）/.exec(field) ?? []
  const names = [bare, ...(other ? [other] : [])].map((part) => simplify(group) + simplify(part))
  return group === '' || isCommonField(bare) ? names : [...names, simplify(bare)]
}

/** As papers call what the field asks for: 原告, 原告电话, 事实和理由. */
function isCalled({ asks }: FormSlot, name: string): boolean {
  if (asks?.of === 'section') return asks.names.includes(name)
  if (asks?.of !== 'party' || !name.startsWith(asks.role)) return false
  const said = name.slice(asks.role.length)
  if (said === '') return asks.fact === 'name'
  return LABELS.some(([fact, words]) => fact === asks.fact && new RegExp(`^(?:${words})$`).test(said))
}

/** Every party has one: without the party it means nothing. */
function isCommonField(field: string): boolean {
  return /姓名|性别|民族|出生|职业|单位|职务|证|代码|代表|住|电话|选择|情况/.test(field)
}

function simplify(name: string): string {
  return name.replace(/（.*?）|[\s·.:：、_-]|人民(?=法院)/g, '')
}

/** A wrong number is worse than a gap; a name, an address and longer texts stay in and are told. */
function placeValue(placed: PlacedForm, { label, type }: FormSlot, text: string, texts: RunTexts): void {
  const isLong = type === 'longText' || type === 'table'
  const lacksYear = type === 'date' && texts.lacksYear(normalizeChineseDate(text))
  if (!isLong && !lacksYear && !texts.isFounded(type, text)) {
    placed.unfounded.push(label)
    return
  }
  placed.values[label] = writeForForm(type, text)
  if (lacksYear) placed.doubtful.push(`${label} ${text}（原文没有写年份）`)
  else if (isLong) placed.doubtful.push(...texts.findUnfounded(text, 'text'))
  // Who says 民间借贷 means 民间借贷纠纷.
  else if ((type === 'text' || type === 'address') && !texts.hasWords(text.replace(/纠纷$/, '')))
    placed.doubtful.push(`${label} ${text}`)
}

/** As the gate reads it. A text that tells no sum, or several, stays as it is: the gate refuses it. */
function writeForForm(type: FormSlot['type'], text: string): string {
  if (type === 'date') return normalizeChineseDate(text)
  if (type !== 'amount') return text
  const facts = findFacts(text)
  const sums = facts.filter(({ kind }) => kind === 'amount')
  // 50万 alone is no sum yet: in this field it is.
  const [sum = text, ...others] = new Set((sums.length > 0 ? sums : facts).map(({ value }) => value))
  return others.length > 0 ? text : sum
}

/** Models also send numbers, and lists of claims. */
function readValue(value: unknown): string {
  if (Array.isArray(value)) return value.map(readValue).join('\n').trim()
  if (typeof value === 'object' && value !== null) return JSON.stringify(value)
  return String(value ?? '').trim()
}
