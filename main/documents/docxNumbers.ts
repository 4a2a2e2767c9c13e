// The numbers that Word sets itself: 第一条, （二）, 3.1. They stand in no paragraph's text, though everybody sees them.
// A list follows a scheme of nine levels. Lists of the same scheme count on together, unless one starts anew.

import { formatListNumber } from './listNumbers'
import { readAttribute, readElements, readTags, type XmlTag } from './xml'

/** How a paragraph says where it stands in the lists. Its style may say so in its stead. */
export type ListPlace = { style?: string; list?: string; level?: number }

export type Numbering = { schemes: Map<string, Scheme>; lists: Map<string, List>; styles: Map<string, Style> }
type Scheme = { levels: Map<number, Level>; link?: string }
/** A level's settings by the name of their tag, such as `w:numFmt`. */
type Level = Map<string, string>
/** `starts` holds the levels at which this list alone begins with another number. */
type List = { scheme?: string; starts: [level: number, start: number][] }
/** The last number of each level. */
type Counts = Map<number, number>
type Style = { basedOn?: string; list?: string; level?: number }

/** For each place what Word writes before the paragraph: the number and its blank, or nothing. */
export function numberParagraphs(places: ListPlace[], numbering: Numbering): string[] {
  const counters = new Map<Scheme, Counts>()
  const begunLists = new Set<List>()
  return places.map((place) => {
    const found = findLevel(numbering, place)
    if (!found) return ''
    const { list, scheme, depth } = found
    const counts = counters.get(scheme) ?? new Map()
    counters.set(scheme, counts)
    if (!begunLists.has(list)) for (const [level, start] of list.starts) counts.set(level, start - 1)
    begunLists.add(list)
    countParagraph(scheme, counts, depth)
    return writeNumber(scheme, counts, depth)
  })
}

function findLevel({ schemes, lists, styles }: Numbering, place: ListPlace) {
  const [styleName, style] = findStyleWithList(styles, place.style)
  const list = lists.get(place.list ?? style?.list ?? '')
  const scheme = schemes.get(list?.scheme ?? '')
  if (!list || !scheme) return null
  // A scheme may only name the style that knows the list of the real one.
  const linked = schemes.get(lists.get(styles.get(scheme.link ?? '')?.list ?? '')?.scheme ?? '') ?? scheme
  const levelOfStyle = [...linked.levels].find(([, level]) => styleName && level.get('w:pStyle') === styleName)?.[0]
  return { list, scheme: linked, depth: place.level ?? levelOfStyle ?? style?.level ?? 0 }
}

/** A style has the list of the one that it is based on. */
function findStyleWithList(styles: Map<string, Style>, name?: string): [string?, Style?] {
  const seen = new Set<string>()
  let next = name
  while (next && !seen.has(next)) {
    const style = styles.get(next)
    if (style?.list) return [next, style]
    seen.add(next)
    next = style?.basedOn
  }
  return []
}

/** The levels below begin again, except those that are to go through: articles count on from chapter to chapter. */
function countParagraph(scheme: Scheme, counts: Counts, depth: number): void {
  counts.set(depth, (counts.get(depth) ?? readStart(scheme, depth) - 1) + 1)
  for (const level of counts.keys()) {
    if (level > depth && scheme.levels.get(level)?.get('w:lvlRestart') !== '0') counts.delete(level)
  }
}

function writeNumber(scheme: Scheme, counts: Counts, depth: number): string {
  const level = scheme.levels.get(depth)
  if (!level || level.get('w:numFmt') === 'bullet') return ''
  const number = (level.get('w:lvlText') ?? '').replace(/%([1-9])/g, (_place, digit) => {
    const index = Number(digit) - 1
    const format = level.has('w:isLgl') ? 'decimal' : scheme.levels.get(index)?.get('w:numFmt')
    return formatListNumber(counts.get(index) ?? readStart(scheme, index), format)
  })
  const isClosed = level.get('w:suff') === 'nothing' || /[、，）】]$/.test(number)
  return number && !isClosed ? `${number} ` : number
}

function readStart(scheme: Scheme, depth: number): number {
  return Number(scheme.levels.get(depth)?.get('w:start') ?? 1)
}

export function readNumbering(numberingXml: string, stylesXml: string): Numbering {
  const tags = [...readTags(numberingXml)]
  return { schemes: readSchemes(tags), lists: readLists(tags), styles: readStyles(stylesXml) }
}

function readSchemes(tags: XmlTag[]): Map<string, Scheme> {
  const schemes = new Map<string, Scheme>()
  for (const element of readElements(tags, 'w:abstractNum')) {
    const levels = new Map<number, Level>()
    for (const level of readElements(element, 'w:lvl')) {
      const settings = level.map((tag): [string, string] => [tag.name, readAttribute(tag, 'w:val') ?? ''])
      levels.set(Number(readName(level, 'w:ilvl')), new Map(settings))
    }
    schemes.set(readName(element, 'w:abstractNumId'), { levels, link: readValue(element, 'w:numStyleLink') })
  }
  return schemes
}

function readLists(tags: XmlTag[]): Map<string, List> {
  const lists = new Map<string, List>()
  for (const element of readElements(tags, 'w:num')) {
    const starts: List['starts'] = []
    for (const level of readElements(element, 'w:lvlOverride')) {
      const start = readValue(level, 'w:startOverride')
      if (start) starts.push([Number(readName(level, 'w:ilvl')), Number(start)])
    }
    lists.set(readName(element, 'w:numId'), { scheme: readValue(element, 'w:abstractNumId'), starts })
  }
  return lists
}

function readStyles(xml: string): Map<string, Style> {
  const styles = new Map<string, Style>()
  for (const element of readElements(readTags(xml), 'w:style')) {
    styles.set(readName(element, 'w:styleId'), {
      basedOn: readValue(element, 'w:basedOn'),
      list: readValue(element, 'w:numId'),
      level: Number(readValue(element, 'w:ilvl') ?? 0),
    })
  }
  return styles
}

/** By what others refer to the element. */
function readName([tag]: XmlTag[], attribute: string): string {
  return (tag && readAttribute(tag, attribute)) ?? ''
}

function readValue(element: XmlTag[], name: string): string | undefined {
  const tag = element.find((inner) => inner.name === name)
  return tag && readAttribute(tag, 'w:val')
}
