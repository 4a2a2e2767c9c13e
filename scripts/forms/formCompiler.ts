// Makes a schema and a template of a court form in Word: a table whose left cells name groups (原告) and whose other cells
// hold labels with a colon and boxes to tick. Runs when the program is built, never in it.

import fs from 'node:fs'
import path from 'node:path'
import { strFromU8, strToU8, unzipSync, zipSync } from 'fflate'
import { sha256 } from '../../main/base/hash'
import { decodeXmlEntities, escapeXml } from '../../main/documents/xml'
import {
  DOCUMENT_PART,
  normalizeDocumentRuns,
  TABLE_CELL,
  TABLE_ROW,
  TEXT,
  textElement,
} from '../../main/forms/wordXml'
import {
  boxKey,
  type FormBlock,
  type FormSchema,
  type FormSlot,
  type SlotType,
  slotMarker,
} from '../../shared/forms/formTypes'
import { isAgentGroup } from '../../shared/forms/lawyerSlots'
import { tellAsked } from './askedFields'

export type FormSource = {
  /** The Word file's name. */
  file: string
  name: string
  category: string
  /** Where a court published it; empty for an own form. */
  url: string
  convertedFromDoc?: true
}

/** The same file always gives the same bytes: the schema knows the template by its hash. */
const TEMPLATE_TIME = new Date(2025, 0, 1)

export function compileFormTemplate(
  folder: string,
  source: FormSource,
): { schema: FormSchema; templateBytes: Uint8Array } {
  const { file, name, category, url, convertedFromDoc } = source
  const files = unzipSync(fs.readFileSync(path.join(folder, file)))
  const xml = strFromU8(files[DOCUMENT_PART] ?? new Uint8Array())
  if (!xml) throw new Error(`${file}：读不出 word/document.xml，文件可能不是有效的 docx`)
  const marked = markRows(normalizeDocumentRuns(xml))
  if (marked.rowCount === 0) {
    throw new Error(
      `${file}（${name}）：没有找到表格。官方示范文本是表格化的（实测 60/60），这份文件要么不是示范文本，要么内容是图片。先人工看一眼。`,
    )
  }
  if (marked.slots.length === 0) {
    throw new Error(
      `${file}（${name}）：一个槽位都没识别出来。表格在，但里面既没有「标签：」也没有方框选项。先人工看一眼这份文件。`,
    )
  }
  const templateBytes = zipSync({ ...files, [DOCUMENT_PART]: strToU8(marked.xml) }, { mtime: TEMPLATE_TIME })
  const schema: FormSchema = {
    schemaVersion: 1,
    id: file.replace(/\.docx$/i, ''),
    name,
    category,
    sourceUrl: url,
    sourceFile: file,
    sourceHash: sha256(templateBytes),
    ...(convertedFromDoc && { convertedFromDoc }),
    slots: tellAsked(marked.slots),
    blocks: marked.blocks,
  }
  return { schema, templateBytes }
}

/** The running number of a document's slots. Those that find no place leave a gap. */
type Numbering = { next: number }

function markRows(xml: string) {
  const slots: FormSlot[] = []
  const blocks: FormBlock[] = []
  const numbering = { next: 0 }
  let rowCount = 0
  let title = ''
  const marked = xml.replace(TABLE_ROW, (row) => {
    const result = markRow(row, rowCount++, numbering, title)
    title = result.title
    slots.push(...result.slots)
    if (result.block.text) blocks.push(result.block)
    return result.xml
  })
  return { xml: marked, rowCount, slots, blocks }
}

/** With several cells the first one names the group of the others. `title` is what the row above says in its one cell. */
function markRow(row: string, index: number, numbering: Numbering, title: string) {
  const cells = row.match(TABLE_CELL) ?? []
  const [first = ''] = cells
  const hasGroup = cells.length > 1
  const group = hasGroup ? cleanGroupName(cellText(first)) : ''
  const place = { group, blockIndex: index, numbering }
  const fields = cells.slice(Number(hasGroup))
  const marked = fields.some((cell) => cellText(cell) !== '')
    ? fields.map((cell) => markCell(cell, place))
    : fields.map((cell, index) =>
        markEmptyCell(cell, { name: index > 0 ? '' : group || title, isTitle: group === '' }, place),
      )
  const cellXml = [...(hasGroup ? [first] : []), ...marked.map((cell) => cell.xml)]
  const slots = marked.flatMap(({ inserted }) => inserted)
  const lines = marked.flatMap(({ lines }) => lines)
  let position = 0
  return {
    xml: row.replace(TABLE_CELL, () => cellXml[position++] ?? ''),
    title: cells.length === 1 ? cleanGroupName(cellText(first)) : '',
    slots,
    block: { index, text: joinBlock(group, lines), slots: slots.map(({ key }) => key) },
  }
}

/** Fields begin below the group's name; a choice stands beside it. */
function joinBlock(group: string, lines: string[]): string {
  if (!group) return lines.join('\n')
  const isList = lines.length > 1 && lines[0]?.includes('：')
  return `${group}：${isList ? '\n' : ''}${lines.join('\n')}`
}

export function cellText(cellXml: string): string {
  return readCell(cellXml)
    .text.replace(/[\n\t]/g, '')
    .trim()
}

export function cleanGroupName(raw: string): string {
  const name = raw.replace(LEADING_NUMBER, '').trim()
  return name.length > 24 ? `${name.slice(0, 24)}…` : name
}

const LEADING_NUMBER = /^[0-9０-９]+[.、．]\s*/

/** What stands in place of single characters of a cell's text, by their position. */
type Changes = [position: number, text: string][]
type FoundSlot = {
  slot: FormSlot
  /** In the template: a marker behind a label's colon, or in place of a box. */
  changes: Changes
  /** In the block one marker stands for all boxes and their names. */
  blockChanges: Changes
  /** Where the words begin that must stand in one text element with the first change. */
  start: number
}
type Place = { group: string; blockIndex: number; numbering: Numbering }

type MarkedCell = { xml: string; inserted: FormSlot[]; lines: string[] }

/** Room to write, whose name stands in the cell before, or in the row above for claims and reasons. */
function markEmptyCell(
  cellXml: string,
  { name, isTitle }: { name: string; isTitle: boolean },
  place: Place,
): MarkedCell {
  const label = name.replace(/[（(].*/, '')
  const { type, required } = classifyLabel(label)
  const isField = /[一-龥]{2}/.test(label) && !/签名|签字|盖章/.test(name)
  if (!isField || (isTitle && type !== 'longText')) return { xml: cellXml, inserted: [], lines: [] }
  const key = slugify(label, place.numbering.next++, type)
  const slot: FormSlot = {
    key,
    label,
    type: type === 'text' ? 'longText' : type,
    required,
    blockIndex: place.blockIndex,
  }
  const run = `<w:r>${textElement(slotMarker(key))}</w:r>`
  const xml = cellXml.replace(/<w:p( [^>]*)?\/>|<\/w:p>/, (end, format = '') =>
    end === '</w:p>' ? `${run}${end}` : `<w:p${format}>${run}</w:p>`,
  )
  return { xml, inserted: [slot], lines: [slotMarker(key)] }
}

/** A label that its format cuts in two gets no marker, and no slot. */
export function markCell(cellXml: string, place: Place): MarkedCell {
  const { text, elements } = readCell(cellXml)
  const elementAt = (position: number) => elements.findIndex(({ start, end }) => position >= start && position < end)
  const firstElement = ({ changes: [first] }: FoundSlot) => elementAt(first?.[0] ?? -1)
  const found = [...findChoices(text, place), ...findLabels(text, place), ...findBlanks(text, place)]
    .filter((slot) => elementAt(slot.start) === firstElement(slot))
    .sort((left, right) => firstElement(left) - firstElement(right))
  const changes = new Map(found.flatMap((slot) => slot.changes))
  const blockText = changeText(text, 0, text.length, new Map(found.flatMap((slot) => slot.blockChanges)))
  let index = 0
  const xml = cellXml.replace(TEXT, (element) => {
    const { start = 0, end = 0 } = elements[index++] ?? {}
    const changed = changeText(text, start, end, changes)
    return changed === text.slice(start, end) ? element : textElement(escapeXml(changed))
  })
  // Fields side by side keep their distance.
  const lines = blockText.split('\n').map((line) => line.trim().replace(/\s*\t\s*/g, '　'))
  return { xml, inserted: found.map(({ slot }) => slot), lines: lines.filter(Boolean) }
}

function changeText(text: string, start: number, end: number, changes: Map<number, string>): string {
  let changed = ''
  for (let position = start; position < end; position++) changed += changes.get(position) ?? text[position]
  return changed
}

const PARTS_OF_CELL = new RegExp(`<w:p(?=[ >])|<w:(?:tab|br)/>|${TEXT.source}`, 'g')

/** Paragraphs and tabs part the text, so that no label runs into the one before it. */
function readCell(cellXml: string) {
  let text = ''
  const elements: { start: number; end: number }[] = []
  for (const [part, content] of cellXml.matchAll(PARTS_OF_CELL)) {
    const start = text.length
    if (content === undefined) {
      text += part === '<w:tab/>' ? '\t' : '\n'
    } else {
      text += decodeXmlEntities(content)
      elements.push({ start, end: text.length })
    }
  }
  return { text, elements }
}

const CHECKBOX = /([一-龥A-Za-z0-9]{1,12})□/g
type Box = { index: number; name: string }

/** The first set is the group's own question. */
function findChoices(text: string, { group, blockIndex, numbering }: Place): FoundSlot[] {
  const boxes = Array.from(text.matchAll(CHECKBOX), ({ index, 1: name = '' }) => ({ index, name }))
  if (boxes.length < 2) return []
  return splitSets(text, boxes).map((set, place) => {
    const options = set.map(({ name }) => name)
    const field = place === 0 ? '选择' : options.join('／')
    const label = `${group || '选项'}·${field}`
    const slot: FormSlot = {
      key: `enum_${numbering.next++}`,
      label,
      type: 'enum',
      required: false,
      options,
      blockIndex,
    }
    return { slot, ...placeBoxes(set, slot.key) }
  })
}

/** 有□ 一般授权□ 特别授权□ 无□ are two questions, and so are boxes behind labels of their own. Each may have its tick. */
function splitSets(text: string, boxes: Box[]): Box[][] {
  const sets: Box[][] = []
  for (const [place, box] of boxes.entries()) {
    const before = boxes[place - 1]
    const isWithin = boxes.slice(place + 1).some(({ name }) => before && OPPOSITES.get(name) === before.name)
    const opened = sets.findLast((set) => set.length === 1 && set[0]?.name === OPPOSITES.get(box.name))
    if (opened) opened.push(box)
    else if (!before || isWithin || /[：:]/.test(text.slice(before.index, box.index))) sets.push([box])
    else sets.at(-1)?.push(box)
  }
  return sets
}

const OPPOSITES = new Map([
  ['无', '有'],
  ['否', '是'],
])

function placeBoxes(boxes: Box[], key: string): Omit<FoundSlot, 'slot'> {
  const boxOf = ({ index, name }: Box) => index + name.length
  return {
    changes: boxes.map((box, option) => [boxOf(box), slotMarker(boxKey(key, option))]),
    blockChanges: boxes.flatMap(
      (box, option): Changes => [
        ...Array.from(box.name, (_char, place): Changes[number] => [box.index + place, '']),
        [boxOf(box), option === 0 ? slotMarker(key) : ''],
      ],
    ),
    start: boxes[0] ? boxOf(boxes[0]) : 0,
  }
}

/** Where a day or a sum is to be written by hand. */
const ROOM = '[ \\u3000_]'
const BLANKS = new Map<SlotType, RegExp>([
  ['date', new RegExp(`^${ROOM}*年${ROOM}+月${ROOM}+日`)],
  ['amount', new RegExp(`^${ROOM}+元`)],
])
const BEFORE_BLANK = new RegExp(`([一-龥（）()]{2,16})(?=${ROOM}+(?:年${ROOM}+月|元))`, 'g')

/** Room within a sentence: 截至  年  月  日止，尚欠本金    元. */
function findBlanks(text: string, { group, blockIndex, numbering }: Place): FoundSlot[] {
  return Array.from(text.matchAll(BEFORE_BLANK)).flatMap(({ index, 1: words = '' }) => {
    const start = index + words.length
    const [type, pattern] = [...BLANKS].find(([, blank]) => blank.test(text.slice(start))) ?? []
    const [blank] = pattern?.exec(text.slice(start)) ?? []
    if (!type || !blank) return []
    const name = `${words}${type === 'date' ? '日期' : ''}`
    const key = slugify(name, numbering.next++, type)
    const changes = Array.from(blank, (_char, place): Changes[number] => [
      start + place,
      place === 0 ? slotMarker(key) : '',
    ])
    const label = group ? `${group}·${name}` : name
    const slot: FormSlot = { key, label, type, required: false, blockIndex, blank }
    return [{ slot, changes, blockChanges: changes, start }]
  })
}

const INLINE_LABEL = /([一-龥A-Za-z][一-龥A-Za-z（）()/、·]{0,19})[：:]/g

function findLabels(text: string, { group, blockIndex, numbering }: Place): FoundSlot[] {
  return Array.from(text.matchAll(INLINE_LABEL)).flatMap(({ index, 1: raw = '' }) => {
    const label = cleanFieldLabel(raw, text.slice(0, index))
    if (!label) return []
    const { carryFrom, ...kind } = classifyLabel(label)
    const isAgent = isAgentGroup(group)
    const key = slugify(label, numbering.next++, kind.type)
    const slot: FormSlot = {
      key,
      label: group ? `${group}·${label}` : label,
      type: kind.type,
      // Not every party has an agent, and an agent is no party.
      required: kind.required && !isAgent,
      ...(carryFrom && !isAgent && { carryFrom }),
      blockIndex,
    }
    const colon = index + raw.length
    // The value takes the place of what is to be written by hand.
    const [blank = ''] = BLANKS.get(kind.type)?.exec(text.slice(colon + 1)) ?? []
    const changes: Changes = [
      [colon, `${text[colon]}${slotMarker(key)}`],
      ...Array.from(blank, (_char, place): Changes[number] => [colon + 1 + place, '']),
    ]
    return [{ slot: { ...slot, ...(blank && { blank }) }, changes, blockChanges: changes, start: colon - label.length }]
  })
}

const NO_FIELDS = ['说明', '注', '例', '其中', '备注', '附', '以下', '如下']

/** Empty for a label that asks for nothing. `before` is the cell's text in front of it. */
export function cleanFieldLabel(raw: string, before = ''): string {
  let label = raw
    .replace(/[□☑✓]/g, '')
    .replace(LEADING_NUMBER, '')
    .replace(/^[有无是否](?=[一-龥]{2})/, '')
    .trim()
  // What is left of a blank for a date: 年 月 日民族.
  if (/^[年月日]/.test(label) && /[年月]\s*$/.test(before)) label = label.slice(1).trim()
  const isField = label.length >= 2 && label.length <= 20 && /[一-龥]/.test(label) && !NO_FIELDS.includes(label)
  return isField ? label : ''
}

type LabelKind = Pick<FormSlot, 'type' | 'required' | 'carryFrom'>

/** The first one whose words the label holds counts. */
const LABEL_RULES: (LabelKind & { words: RegExp })[] = [
  { words: /统一社会信用代码|组织机构代码/, type: 'text', required: false, carryFrom: '统一社会信用代码' },
  { words: /身份证件号码|身份证号|公民身份号码|证件号码/, type: 'idCard', required: false, carryFrom: '身份证号' },
  { words: /联系电话|联系方式|手机号|^电话$/, type: 'phone', required: false, carryFrom: '联系电话' },
  { words: /案号/, type: 'caseNumber', required: false, carryFrom: '案号' },
  { words: /住所地|住址|送达地址|经常居住地|地址|所在地|registered/i, type: 'address', required: false },
  { words: /金额|标的额|数额|本金|利息|费用|价款|租金/, type: 'amount', required: false },
  { words: /日期|时间|年\s*月\s*日/, type: 'date', required: false },
  { words: /诉讼请求|事实[与和]理由|答辩意见|理由|请求事项/, type: 'longText', required: true },
  { words: /姓名|名称/, type: 'text', required: true, carryFrom: '当事人' },
  // What takes more than a line.
  { words: /证据|情况|情形|经过|内容/, type: 'longText', required: false },
]

export function classifyLabel(label: string): LabelKind {
  const { words: _words, ...kind } = LABEL_RULES.find(({ words }) => words.test(label)) ?? OTHER_LABEL
  return kind
}

const OTHER_LABEL = { words: /$/, type: 'text', required: false } as const

/** ASCII, since it becomes part of a marker. */
export function slugify(label: string, index: number, type: FormSlot['type']): string {
  return `${label.replace(/[^A-Za-z0-9]/g, '').toLowerCase() || type.toLowerCase()}_${index}`
}
