// What a page leaves in a text that was copied from it: the ends of its lines, its number, its running header, and what a web
// page says below.

type Numbering = { isArticle(line: string): boolean; isHeading(line: string): boolean }

/** A sentence that went on over the page's end is one paragraph again. */
export function dropPageMarks(lines: string[], { isArticle, isHeading }: Numbering): string[] {
  const beginsAnew = (line: string) => isArticle(line) || isHeading(line) || ITEM.test(line)
  const marks = findPageMarks(
    lines.map((line) => (beginsAnew(line) ? '' : line)),
    lines.findLastIndex(isArticle),
  )
  const kept: string[] = []
  for (const [index, line] of lines.slice(0, findFooter(lines)).entries()) {
    if (marks.has(index)) continue
    const last = kept.at(-1) ?? ''
    const isCut = marks.has(index - 1) && last !== '' && !SENTENCE_END.test(last) && !isHeading(last)
    if (isCut && !beginsAnew(line)) kept[kept.length - 1] = last + line
    else kept.push(line)
  }
  return kept
}

/** Of a text with a line break at the end of each printed line. A sentence that ends there ends its paragraph too. */
export function joinPrintedLines(lines: string[], { isArticle, isHeading }: Numbering): string[] {
  const isOpen = (line: string) => !PARAGRAPH_END.test(line) && !isHeading(line)
  const openWidths = lines.filter(isOpen).map(measureWidth)
  const width = Math.max(0, ...openWidths)
  const isFull = (lineWidth: number) => lineWidth > width - 3
  const fullCount = openWidths.filter(isFull).length
  const isPrinted = width > SHORTEST_LINE && fullCount > 2 && fullCount > openWidths.length / 3
  if (!isPrinted || lines.some((line) => measureWidth(line) > width + 3)) return lines
  const joined: string[] = []
  for (const [index, line] of lines.entries()) {
    const last = lines[index - 1] ?? ''
    const goesOn =
      isOpen(last) && isFull(measureWidth(last)) && !isArticle(line) && !isHeading(line) && !ITEM.test(line)
    if (goesOn) joined.push((joined.pop() ?? '') + line)
    else joined.push(line)
  }
  return joined
}

const SHORTEST_LINE = 15
const PARAGRAPH_END = /[。；：！？;:]["”）]?$/

/** In Chinese characters. */
function measureWidth(line: string): number {
  return Array.from(line, (char) => (char < '\u0100' ? 0.5 : 1)).reduce<number>((sum, own) => sum + own, 0)
}

const ITEM = /^[（(][一二三四五六七八九十\d]+[）)]/

function findPageMarks(lines: string[], annexAt: number): Set<number> {
  const marks = new Set<number>()
  const places = new Map<string, number[]>()
  const bare: number[] = []
  for (const [index, line] of lines.entries()) {
    if (PAGE_NUMBER.test(line) || (WEB_ADDRESS.test(line) && line.length <= 40)) marks.add(index)
    else if (/^\d{1,3}$/.test(line)) bare.push(index)
    else if (line.length <= 40 && /\p{L}/u.test(line) && !SENTENCE_END.test(line)) {
      const text = line.replace(/\d+/g, '#')
      places.set(text, [...(places.get(text) ?? []), index])
    }
  }
  // Tables hold numbers and repeated words too, but close together.
  const isCounted = bare.every((place, nth) => Number(lines[place]) === Number(lines[bare[0] ?? 0]) + nth)
  if (isCounted && areApart(bare)) for (const place of bare) marks.add(place)
  // Nor does an annex count, which may be a form that repeats its words.
  for (const same of places.values()) {
    if (same.length > 2 && areApart(same) && (same[2] ?? 0) < annexAt) for (const place of same) marks.add(place)
  }
  return marks
}

/** As far as the lines of a page keep them. */
function areApart(places: number[]): boolean {
  return places.every((place, nth) => nth === 0 || place - (places[nth - 1] ?? 0) > 7)
}

/** 第 3 页 共 12 页, 3/12, — 3 —. */
const PAGE_NUMBER = /^(?:第\s*\d+\s*页.*|\d+\s*[/／]\s*\d+|[-—–]+\s*\d+\s*[-—–]+)$/
const SENTENCE_END = /[。；：！？，、]["”）]?$/

/** Behind the last sentence of the law. */
function findFooter(lines: string[]): number {
  const lastSentence = lines.findLastIndex((line) => SENTENCE_END.test(line))
  const footer = lines.findIndex((line, index) => index > lastSentence && OF_WEB_PAGE.test(line))
  return footer === -1 ? lines.length : footer
}

const WEB_ADDRESS = /https?:|www\./
const OF_WEB_PAGE =
  /https?:|www\.|ICP备|版权所有|©|^(?:来源|编辑|责任编辑|责编|上一篇|下一篇|相关链接|分享到|打印|关闭)/
