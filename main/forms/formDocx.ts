// Fills the Word template of a court form. Only text changes: layout and formatting stay as they are. A document with a gap
// or a marker left in it is never handed out.

import fs from 'node:fs'
import { strFromU8, strToU8, unzipSync, zipSync } from 'fflate'
import { previewFormText, renderSlot } from '../../shared/forms/formFill'
import {
  boxKey,
  type FormSchema,
  type FormValues,
  isOfficialForm,
  SLOT_MARKER,
  slotMarker,
  slotsInText,
} from '../../shared/forms/formTypes'
import { sha256 } from '../base/hash'
import { toRunText } from '../documents/runText'
import { getFormSchema, templatePathFor } from './formCatalogue'
import { DOCUMENT_PART, normalizeDocumentRuns, PROPERTIES_PART, TABLE_ROW } from './wordXml'

/** The filled Word file of a form. Throws a sentence for the user. */
export function buildFormDocx(formId: string, values: FormValues): Uint8Array {
  const schema = getFormSchema(formId)
  if (!schema) throw new Error('找不到这一类文书的模板。重新安装Kestrane，再回来导出。')
  const templatePath = templatePathFor(schema)
  if (!templatePath) throw new Error(`${describe(schema)}的文件不在本机。重新安装Kestrane把它装上。`)
  return fillFormDocx({ templatePath, schema, values })
}

/** Empty for a form that isn't there. */
export function buildFormPreview(formId: string, values: FormValues): string {
  const schema = getFormSchema(formId)
  return schema ? previewFormText(schema, values) : ''
}

type FillOptions = { templatePath: string; schema: FormSchema; values: FormValues; skipHashCheck?: boolean }

export function fillFormDocx({ templatePath, schema, values, skipHashCheck = false }: FillOptions): Uint8Array {
  if (!fs.existsSync(templatePath)) {
    throw new Error(`找不到${describe(schema)}。重新安装Kestrane把模板装上，再导出这份文书。`)
  }
  const bytes = fs.readFileSync(templatePath)
  if (!skipHashCheck && sha256(bytes) !== schema.sourceHash) {
    throw new Error(
      `${describe(schema)}与随版发布的版本不一致，为避免导出格式不对的文书已经停下。重新安装Kestrane即可修复。`,
    )
  }
  const files = unzipSync(bytes)
  const template = strFromU8(files[DOCUMENT_PART] ?? new Uint8Array())
  if (!template) throw new Error(`${describe(schema)}读不出内容，文件可能已损坏。重新安装Kestrane即可修复。`)
  const xml = fillTableSlots(normalizeDocumentRuns(template), schema, values)
  const texts = renderMarkers(schema, values)
  refuseGaps(schema, slotsInText(xml), texts)
  if (!isOfficialForm(schema)) stampTime(files)
  files[DOCUMENT_PART] = strToU8(xml.replace(SLOT_MARKER, (marker, key) => texts.get(key) ?? marker))
  return zipSync(files)
}

/** The program's own templates are made without a time. */
function stampTime(files: Record<string, Uint8Array>): void {
  const properties = files[PROPERTIES_PART]
  const now = new Date().toISOString().replace(/\.\d+/, '')
  if (properties) files[PROPERTIES_PART] = strToU8(strFromU8(properties).replace(/\d{4}-\d\d-\d\dT[\d:]+Z/g, now))
}

/** Repeats the marked row of each table for its rows of data. An empty table loses the row. */
export function fillTableSlots(xml: string, { slots }: FormSchema, values: FormValues): string {
  return slots.reduce((filled, { key, type, columns = [] }) => {
    const rows = values[key]
    const markers = columns.map((column) => slotMarker(`${key}_${column.key}`))
    const [first] = markers
    if (type !== 'table' || first === undefined || !Array.isArray(rows)) return filled
    const pattern = filled.match(TABLE_ROW)?.find((row) => row.includes(first))
    if (pattern === undefined) return filled
    const copies = rows.map((cells) =>
      markers.reduce(
        (copy, marker, place) => copy.replaceAll(marker, () => toValueText((cells[place] ?? '').trim())),
        pattern,
      ),
    )
    return filled.replace(pattern, () => copies.join(''))
  }, xml)
}

/** What stands in place of each marker, by its key. */
function renderMarkers({ slots }: FormSchema, values: FormValues): Map<string, string> {
  return new Map(
    slots.flatMap((slot): [string, string][] => {
      if (slot.type !== 'enum' || !slot.options) return [[slot.key, toValueText(renderSlot(slot, values[slot.key]))]]
      const chosen = String(values[slot.key] ?? '').trim()
      return slot.options.map((option, place) => [boxKey(slot.key, place), option === chosen ? '☑' : '□'])
    }),
  )
}

/** Looks at the markers before any value is in: a text of the user may look like one. */
function refuseGaps(schema: FormSchema, markers: string[], texts: Map<string, string>): void {
  const present = new Set(markers)
  const missing = schema.slots.filter(
    ({ key, type, options, required }) => required && !(type === 'enum' && options) && !present.has(key),
  )
  if (missing.length > 0) {
    const labels = missing.map(({ label }) => label).join('、')
    throw new Error(
      `${describe(schema)}里找不到这些必填要素的位置：${labels}。这份模板需要重新编译，现在导出会得到一份缺要素的文书。`,
    )
  }
  const left = [...present].filter((key) => !texts.has(key))
  if (left.length > 0) {
    const labels = left.map((key) => schema.slots.find((slot) => slot.key === key)?.label ?? key).join('、')
    throw new Error(
      `导出中止：文书里还留着未填充的标记（${labels}），这样的文件不能递交。回到表单把这些项填上，或重新编译这份模板。`,
    )
  }
}

function describe(schema: FormSchema): string {
  return isOfficialForm(schema) ? `官方示范文本（${schema.name}）` : `文书模板「${schema.name}」`
}

/** A value inside a text element. A brace is written as its number, so that no value looks like a marker. */
function toValueText(value: string): string {
  return toRunText(value).replaceAll('{', '&#123;')
}
