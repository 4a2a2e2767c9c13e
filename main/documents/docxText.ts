// The text of Word files (.docx): their paragraphs as the reader of the page sees them, automatic numbers included.

import fs from 'node:fs'
import path from 'node:path'
import { normalizeSpaces } from '../../shared/corpus/statuteLines'
import { type Archive, openArchive } from './archive'
import { type ListPlace, numberParagraphs } from './docxNumbers'
import { readMhtmlParagraphs } from './mhtmlText'
import { readWordSymbol } from './wordSymbols'
import { decodeXmlEntities, readAttribute, readTags, type XmlTag } from './xml'

/** May be empty. Reads the whole file at once: for worker threads and tools. With `keepBreaks` a line break begins a
 *  paragraph and a tab is a blank: a contract has its signatures in columns. */
export function extractDocxParagraphs(filePath: string, keepBreaks = false): string[] {
  const archive = openArchive(fs.readFileSync(filePath))
  const documentPart = findPart(archive, '', 'officeDocument') ?? 'word/document.xml'
  const document = readText(archive, documentPart)
  if (!document) throw new Error('无法读取 Word 文档内容，文件可能已损坏')
  const paragraphs = readParagraphs(document)
  const numbers = numberParagraphs(
    paragraphs.map(({ place }) => place),
    readText(archive, findPart(archive, documentPart, 'numbering')),
    readText(archive, findPart(archive, documentPart, 'styles')),
  )
  const numbered = paragraphs.flatMap(({ text }, index) => {
    const lines = (keepBreaks ? text.replaceAll(TAB, ' ').split(BREAK) : [text])
      .map((line) => normalizeSpaces(closeGaps(line)))
      .filter(Boolean)
    return lines.map((line, place) => (place === 0 ? `${numbers[index]}${line}` : line))
  })
  return numbered.length ? numbered : readImportedBody(archive)
}

type Paragraph = { text: string; place: ListPlace }

/** What a document holds twice: the older form of a drawing, text that was moved away, the format before a change. */
const SKIPPED = new Set(['mc:Fallback', 'w:moveFrom', 'w:pPrChange'])

/** A paragraph may hold others, in its text boxes. Each of them is one of its own, behind the one that holds it. */
function readParagraphs(xml: string): Paragraph[] {
  const paragraphs: Paragraph[] = []
  const open: Paragraph[] = []
  let skippedDepth = 0
  for (const tag of readTags(xml)) {
    if (SKIPPED.has(tag.name) && !tag.isEmpty) skippedDepth += tag.isClosing ? -1 : 1
    if (skippedDepth > 0) continue
    const paragraph = open.at(-1)
    if (tag.name !== 'w:p') {
      if (paragraph && !tag.isClosing) addToParagraph(paragraph, tag)
    } else if (tag.isClosing) {
      open.pop()
    } else if (!tag.isEmpty) {
      const begun = { text: '', place: {} }
      open.push(begun)
      paragraphs.push(begun)
    }
  }
  return paragraphs
}

/** Stand in the text until the whole paragraph is known. */
const TAB = '\v'
const BREAK = '\f'

function addToParagraph(paragraph: Paragraph, tag: XmlTag): void {
  switch (tag.name) {
    case 'w:t':
      if (!tag.isEmpty) paragraph.text += decodeXmlEntities(tag.text)
      break
    // A tab stop's definition has the same name as a tab; it stands before any text.
    case 'w:tab':
      paragraph.text += TAB
      break
    case 'w:br':
    case 'w:cr':
      paragraph.text += BREAK
      break
    case 'w:noBreakHyphen':
      paragraph.text += '-'
      break
    case 'w:sym':
      paragraph.text += readWordSymbol(readAttribute(tag, 'w:font'), readAttribute(tag, 'w:char'))
      break
    case 'w:checkBox':
      paragraph.text += '□'
      break
    // The second, when there is one, is the user's.
    case 'w:default':
    case 'w:checked':
      paragraph.text = paragraph.text.replace(/[□☑]$/, isOn(tag) ? '☑' : '□')
      break
    case 'w:pStyle':
      paragraph.place.style = readAttribute(tag, 'w:val')
      break
    case 'w:numId':
      paragraph.place.list = readAttribute(tag, 'w:val')
      break
    case 'w:ilvl':
      paragraph.place.level = Number(readAttribute(tag, 'w:val'))
  }
}

function isOn(tag: XmlTag): boolean {
  return !/^(?:0|false|off)$/.test(readAttribute(tag, 'w:val') ?? '')
}

/** A tab or break is a blank only where two numbers or words would fuse: 10000 and 20000元 aren't 1000020000元. */
function closeGaps(text: string): string {
  return text
    .replace(/(?<=[A-Za-z0-9])[\v\f]+(?=[A-Za-z0-9])/g, ' ')
    .replace(/[\v\f]/g, '')
    .replace(/[\r\n]+/g, ' ')
}

/** Court systems put the text into a web page beside an empty document. */
function readImportedBody(archive: Archive): string[] {
  const part = archive.names.find((name) => name.toLowerCase().endsWith('.mht'))
  return part ? readMhtmlParagraphs(archive.read(part) ?? new Uint8Array()) : []
}

function readText(archive: Archive, part: string | null): string {
  return new TextDecoder().decode(part === null ? undefined : (archive.read(part) ?? undefined))
}

/** The part to which `owner` refers as its `type`. Most documents have the usual names, but not all. */
function findPart(archive: Archive, owner: string, type: string): string | null {
  const { dir, base } = path.posix.parse(owner)
  for (const tag of readTags(readText(archive, path.posix.join(dir, '_rels', `${base}.rels`)))) {
    if (tag.name !== 'Relationship' || !readAttribute(tag, 'Type')?.endsWith(`/${type}`)) continue
    return path.posix.resolve('/', dir, readAttribute(tag, 'Target') ?? '').slice(1)
  }
  return null
}
