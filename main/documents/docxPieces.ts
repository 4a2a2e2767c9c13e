// The paragraphs of a Word file in pieces: each stretch of text with the element that it was read from.

import type { ListPlace } from './docxNumbers'
import { toSuperscript } from './superscript'
import { type Span, showBlanks } from './underlinedBlanks'
import { readEquation, readPrivateSigns, readWordSymbol } from './wordSymbols'
import { decodeXmlEntities, readAttribute, readTags, type XmlTag } from './xml'

export type DocxPiece = {
  text: string
  /** Where its element begins and ends in the XML. */
  start: number
  end: number
  /** Undefined for text that must stay as it is: Word may write that of fields and controls anew, and a text box takes no
   *  comment. */
  run?: DocxRun
  isUnderlined?: boolean
}

export type DocxRun = {
  /** Where it begins in the XML. */
  start: number
  /** What holds it: the paragraph, a link, a tracked insertion. */
  parent?: XmlTag
}

export type DocxParagraph = { pieces: DocxPiece[]; place: ListPlace; cell?: DocxCell }

/** Of a table, which may stand in the cell of another one. */
export type DocxCell = {
  row?: XmlTag
  outer?: DocxCell
  /** It holds a picture, or goes on with the cell above. */
  isFilled: boolean
}

/** These stand for a tab, a line break, and the end of a page or column. */
export const TAB = '\v'
export const BREAK = '\f'
export const PAGE_BREAK = '\u000e'

/** What is no part of the text: the older form of a drawing, what was moved away or deleted, the format before a change, and
 *  above a rare character how it is spoken. */
const SKIPPED = new Set(['mc:Fallback', 'w:moveFrom', 'w:del', 'w:pPrChange', 'w:rPrChange', 'w:rt'])

/** A paragraph may hold others, in its text boxes. Each of them is one of its own, behind the one that holds it. */
export function readDocxParagraphs(xml: string): DocxParagraph[] {
  const paragraphs: DocxParagraph[] = []
  const open: DocxParagraph[] = []
  const elements: XmlTag[] = []
  const cells: DocxCell[] = []
  let skippedDepth = 0
  let fieldDepth = 0
  let isRaised = false
  let isStruck = false
  let isUnderlined = false
  let instruction = ''
  for (const tag of readTags(xml)) {
    if (SKIPPED.has(tag.name) && !tag.isEmpty) skippedDepth += tag.isClosing ? -1 : 1
    if (SKIPPED.has(tag.name) || skippedDepth > 0) continue
    fieldDepth += countField(tag)
    if (tag.isClosing) elements.pop()
    // Tab stops are defined under the name of a tab.
    if (tag.name === 'w:r' || tag.name === 'w:p') isRaised = isStruck = isUnderlined = false
    if (tag.name === 'w:vertAlign') isRaised = readAttribute(tag, 'w:val') === 'superscript'
    if (tag.name === 'w:strike' || tag.name === 'w:dstrike') isStruck ||= isOn(tag)
    if (tag.name === 'w:u') isUnderlined = readAttribute(tag, 'w:val') !== 'none'
    readCell(cells, tag, elements)
    const paragraph = open.at(-1)
    if (paragraph) addFormulaMark(paragraph, tag)
    if (paragraph) instruction = addEquation(paragraph, tag, instruction)
    if (tag.name !== 'w:p') {
      const isFixed = open.length > 1 || fieldDepth > 0
      if (paragraph && !tag.isClosing)
        addToParagraph(paragraph, isRaised ? raiseFigures(tag) : tag, isFixed ? [] : elements)
      const last = paragraph?.pieces.at(-1)
      if (isUnderlined && last?.start === tag.start && /^w:(?:t|tab)$/.test(tag.name)) last.isUnderlined = true
      if (paragraph && isStruck && tag.name === 'w:t' && tag.text.trim()) markStruck(paragraph)
    } else if (tag.isClosing) {
      open.pop()
    } else {
      const begun = { pieces: [], place: {}, cell: cells.at(-1) }
      if (!tag.isEmpty) open.push(begun)
      paragraphs.push(begun)
    }
    if (!tag.isClosing && !tag.isEmpty) elements.push(tag)
  }
  return paragraphs
}

/** `cells` are those that are open. */
function readCell(cells: DocxCell[], tag: XmlTag, elements: XmlTag[]): void {
  const cell = cells.at(-1)
  if (tag.name === 'w:tc' && tag.isClosing) cells.pop()
  else if (tag.name === 'w:tc')
    cells.push({ row: elements.findLast(({ name }) => name === 'w:tr'), outer: cell, isFilled: false })
  else if (!cell || tag.isClosing) return
  else if (tag.name === 'w:vMerge') cell.isFilled = readAttribute(tag, 'w:val') !== 'restart'
  else if (/^w:(?:drawing|pict|object)$/.test(tag.name)) cell.isFilled = true
}

/** A formula is written in one line, with these signs around its parts: (A+B)/(365), (1+r)^(n). */
const FORMULA_MARKS = new Map([
  ['m:num', ['(', ')']],
  ['m:den', ['/(', ')']],
  ['m:sup', ['^(', ')']],
  ['m:sub', ['_(', ')']],
  ['m:rad', ['√(', ')']],
  ['m:deg', ['[', ']']],
  ['m:d', ['(', ')']],
])

function addFormulaMark({ pieces }: DocxParagraph, { name, isClosing, isEmpty, start }: XmlTag): void {
  const [begin = '', end = ''] = FORMULA_MARKS.get(name) ?? []
  // Sums have places for limits even where they have none.
  if (isClosing && begin && pieces.at(-1)?.text === begin) pieces.pop()
  else if (begin && !isEmpty) pieces.push({ text: isClosing ? end : begin, start, end: start })
}

/** 350000 with a raised 1 behind it is not 3500001. */
function raiseFigures(tag: XmlTag): XmlTag {
  return { ...tag, text: /^[0-9]+$/.test(tag.text) ? toSuperscript(tag.text) : tag.text }
}

/** Around words that are struck out on the page but not deleted: 50000 before 80000 is another sum than both in one. */
export const [STRUCK, STRUCK_END] = ['（已划去：', '）']

/** The last piece of the paragraph, together with a struck one before it. */
function markStruck({ pieces }: DocxParagraph): void {
  const struck = pieces.pop()
  if (!struck) return
  const { start, end } = struck
  if (isMark(pieces.at(-1), STRUCK_END)) pieces.pop()
  else pieces.push({ text: STRUCK, start, end: start })
  pieces.push(struck, { text: STRUCK_END, start: end, end })
}

export function dropStruck(pieces: DocxPiece[]): DocxPiece[] {
  let isStruck = false
  return pieces.filter((piece) => {
    if (isMark(piece, STRUCK)) isStruck = true
    const isKept = !isStruck
    if (isMark(piece, STRUCK_END)) isStruck = false
    return isKept
  })
}

/** Each piece keeps its length. */
export function showBlanksOf(pieces: DocxPiece[]): DocxPiece[] {
  if (!pieces.some(({ isUnderlined }) => isUnderlined)) return pieces
  const underlined: Span[] = []
  let length = 0
  for (const { text, isUnderlined } of pieces) {
    if (isUnderlined) underlined.push({ start: length, end: length + text.length })
    length += text.length
  }
  const shown = showBlanks(pieces.map(({ text }) => text).join(''), underlined)
  let place = 0
  return pieces.map((piece) => {
    place += piece.text.length
    return { ...piece, text: shown.slice(place - piece.text.length, place) }
  })
}

/** The words of the text itself have a length. */
function isMark(piece: DocxPiece | undefined, mark: string): boolean {
  return piece?.text === mark && piece.start === piece.end
}

/** Answers the instruction of the field that is open, as far as it is written. Empty for a field with a text of its own. */
function addEquation({ pieces }: DocxParagraph, tag: XmlTag, instruction: string): string {
  if (tag.isClosing) return instruction
  if (tag.name === 'w:instrText') return instruction + decodeXmlEntities(tag.text)
  const type = tag.name === 'w:fldChar' && readAttribute(tag, 'w:fldCharType')
  const text = type === 'end' && readEquation(instruction)
  if (text) pieces.push({ text, start: tag.start, end: tag.start })
  return type === 'begin' || type === 'end' || tag.name === 'w:t' ? '' : instruction
}

/** 1 where a field begins, -1 where it ends. */
function countField(tag: XmlTag): number {
  if (tag.name === 'w:fldSimple' && !tag.isEmpty) return tag.isClosing ? -1 : 1
  const type = tag.name === 'w:fldChar' && !tag.isClosing ? readAttribute(tag, 'w:fldCharType') : undefined
  return Number(type === 'begin') - Number(type === 'end')
}

/** `elements` are those that are open around the tag. */
function addToParagraph({ pieces, place }: DocxParagraph, tag: XmlTag, elements: XmlTag[]): void {
  const [parent, run] = elements.slice(-2)
  const isFree = run?.name === 'w:r' && parent?.name !== 'w:sdtContent'
  const add = (text: string) =>
    pieces.push({
      text,
      start: tag.start,
      end: tag.isEmpty ? tag.end - tag.text.length : tag.end + `</${tag.name}>`.length,
      ...(isFree && { run: { start: run.start, parent } }),
    })
  switch (tag.name) {
    case 'w:t':
    case 'm:t':
      if (!tag.isEmpty) add(readPrivateSigns(decodeXmlEntities(tag.text)))
      break
    // The sign of a sum in a formula.
    case 'm:chr':
      add(readAttribute(tag, 'm:val') ?? '')
      break
    // A tab stop's definition has the same name as a tab; it stands before any text.
    case 'w:tab':
      add(TAB)
      break
    case 'w:br':
    case 'w:cr':
      add(/page|column/.test(readAttribute(tag, 'w:type') ?? '') ? PAGE_BREAK : BREAK)
      break
    case 'w:noBreakHyphen':
      add('-')
      break
    case 'w:sym':
      add(readWordSymbol(readAttribute(tag, 'w:font'), readAttribute(tag, 'w:char')))
      break
    case 'w:checkBox':
      add('□')
      break
    // The second, when there is one, is the user's.
    case 'w:default':
    case 'w:checked': {
      const last = pieces.at(-1)
      if (last) last.text = last.text.replace(/[□☑]$/, isOn(tag) ? '☑' : '□')
      break
    }
    case 'w:pStyle':
      place.style = readAttribute(tag, 'w:val')
      break
    case 'w:numId':
      place.list = readAttribute(tag, 'w:val')
      break
    case 'w:ilvl':
      place.level = Number(readAttribute(tag, 'w:val'))
  }
}

function isOn(tag: XmlTag): boolean {
  return !/^(?:0|false|off)$/.test(readAttribute(tag, 'w:val') ?? '')
}
