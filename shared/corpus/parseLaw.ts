// From the paragraphs of a document to the headings and articles of a statute. Nothing is refused: what can't be told apart
// becomes one article with the whole text, and doubts become warnings.

import { chineseNumeralToInt } from '../base/chineseNumerals'
import { checkNumbers } from './articleNumbers'
import type { ImportWarning, ParsedArticle, ParsedSection } from './lawImport'
import { extractMetadata, guessTitle, type LawMetadata } from './lawPreamble'
import { dropPageMarks, joinPrintedLines } from './pageMarks'
import { hasSpacedNumbers, isArticleStart, isHeading, NUMERAL, normalizeSpaces } from './statuteLines'

export type LawParseResult = {
  /** Empty when nothing reads like a title. */
  titleGuess: string
  /** What stands before the first article. */
  preamble: string
  metadata: LawMetadata
  sections: ParsedSection[]
  articles: ParsedArticle[]
  warnings: ImportWarning[]
}

export function parseLawParagraphs(paragraphs: string[], { isPdf = false } = {}): LawParseResult {
  const printed = paragraphs.map(normalizeSpaces).filter(Boolean)
  const marks = readMarks(printed)
  const lines = joinPrintedLines(dropPageMarks(printed, marks), marks)
  const body = findBody(lines, marks)
  const preamble = lines.slice(0, body ? Math.max(1, body.preambleEnd) : 4)
  const titleGuess = guessTitle(preamble, (line) => marks.isArticle(line) || marks.isHeading(line))
  const metadata = extractMetadata(body ? preamble : lines.slice(0, 1), lines)
  const found = { titleGuess, preamble: preamble.join('\n'), metadata, sections: [] }
  if (!body) return { ...found, ...wholeText(dropLeadingTitle(lines, titleGuess)) }
  const { sections, articles } = readBody(lines.slice(body.start), marks)
  return { ...found, sections, articles, warnings: checkNumbers(articles, isPdf) }
}

type Marks = ReturnType<typeof readMarks>

/** How this very document writes its numbers and headings. */
function readMarks(lines: string[]) {
  const isSpaced = hasSpacedNumbers(lines)
  return {
    isArticle: (line: string) => isArticleStart(line, isSpaced),
    isHeading: (line: string) => isHeading(line, isSpaced),
  }
}

/** Where the numbered text begins, and what stands before it and its table of contents. Null without a credible sequence of
 *  articles: a single one that isn't the first is a citation. */
function findBody(lines: string[], marks: Marks) {
  const { isArticle, isHeading: isChapter } = marks
  const articles = lines.flatMap((line, index) => (isArticle(line) ? index : []))
  const first = articles.find((index) => readArticleNumber(lines[index] ?? '').number === 1)
  const anchor = first ?? (articles.length > 1 ? articles[0] : undefined)
  if (anchor === undefined) return null
  const isTitled = (index: number) => isChapter(lines[index] ?? '') || isPlainHeading(lines, index, marks)
  let preambleEnd = anchor
  while (preambleEnd > 0 && isTitled(preambleEnd - 1)) preambleEnd -= 1
  return { preambleEnd, start: skipContents(lines, preambleEnd, anchor) }
}

/** The headings right before the first article stand one within the other. What stands before them is a table of
 *  contents. */
function skipContents(lines: string[], from: number, anchor: number): number {
  const level = headingLevels(lines)
  let start = anchor
  while (start > from && (start === anchor || level(lines[start - 1] ?? '') < level(lines[start] ?? ''))) start -= 1
  // A law whose first articles stand under no heading: what is left here is the last line of its contents.
  const isOfContents = start > from && lines.indexOf(lines[start] ?? '', anchor) > 0
  return isOfContents ? anchor : start
}

const ARTICLE_NUMBER = new RegExp(`^第(${NUMERAL})条(?:之(${NUMERAL}))?`)

/** 第一百三十三条之一 is the article 133001, as in the library. */
function readArticleNumber(line: string) {
  const [displayNumber = '', main = '', inserted] = ARTICLE_NUMBER.exec(line) ?? []
  const number = chineseNumeralToInt(main)
  return { displayNumber, number: inserted ? number * 1000 + chineseNumeralToInt(inserted) : number }
}

/** 一、一般规定 directly before an article, as judicial interpretations are divided, or 物权编 directly before its first
 *  chapter, as the library names the volumes of the civil code. */
function isPlainHeading(lines: string[], index: number, { isArticle, isHeading: isChapter }: Marks): boolean {
  const [line = '', next = ''] = lines.slice(index, index + 2)
  return (PLAIN_HEADING.test(line) && isArticle(next)) || (VOLUME_NAME.test(line) && isChapter(next))
}

const PLAIN_HEADING = new RegExp(`^${NUMERAL}、[^。；：，]{1,30}$`)
const VOLUME_NAME = /^(?:总则|[一-龥]{2,6}编)$/

/** 附件一 and 附件二 at the very end, with nothing under them. An annex with a text stays with the last article, where a
 *  search finds it. */
function isEmptyAnnex(lines: string[], index: number): boolean {
  return ANNEX.test(lines[index] ?? '') && lines.slice(index).every((line) => ANNEX.test(line))
}

const ANNEX = new RegExp(`^附件${NUMERAL}$`)

function readBody(lines: string[], marks: Marks) {
  const { isArticle, isHeading: isChapter } = marks
  const sections: ParsedSection[] = []
  const articles: ParsedArticle[] = []
  const levels = headingLevels(lines)
  let open: ParsedSection[] = []
  let article: ParsedArticle | null = null
  for (const [index, line] of lines.entries()) {
    const order = index + 1
    if (isArticle(line)) {
      const { displayNumber, number } = readArticleNumber(line)
      // Rules of companies and associations write 第一条：.
      const text = line.slice(displayNumber.length).replace(/^[\s:：、]+/, '')
      article = { articleNumber: number, displayNumber, path: open.map(({ title }) => title), text, order }
      articles.push(article)
    } else if (isChapter(line) || isPlainHeading(lines, index, marks) || isEmptyAnnex(lines, index)) {
      const level = levels(line)
      open = open.filter((section) => section.level < level)
      const section = { title: line.replace(/\s/g, ''), level, path: open.map(({ title }) => title), order }
      sections.push(section)
      open = [...open, section]
      article = null
    } else if (article) {
      article.text = article.text ? `${article.text}\n${line}` : line
    }
  }
  return { sections, articles }
}

/** 附则 stands beside the volumes or chapters, whatever it closes. */
function headingLevels(lines: string[]): (line: string) => number {
  const hasVolumes = lines.some((line) => new RegExp(`^第${NUMERAL}(?:编|分编)`).test(line))
  const kinds = hasVolumes ? ['编', '分编', '章', '节'] : ['章', '节']
  return (line) => {
    const kind = new RegExp(`^第${NUMERAL}(编|分编|章|节)`).exec(line)?.[1]
    return kind ? Math.max(1, kinds.indexOf(kind) + 1) : 1
  }
}

/** Opinions, decisions and replies have no numbers. */
function wholeText(lines: string[]): Pick<LawParseResult, 'articles' | 'warnings'> {
  const text = lines.join('\n').trim()
  if (!text) {
    const suggestion = '如果是扫描版 PDF，需先转成文字版或 Word 再导入；也可以先用“新建”创建空白法规后手动录入。'
    return { articles: [], warnings: [{ message: '未能从文档中读到任何正文', suggestion }] }
  }
  const suggestion =
    '意见、决定、批复类文书常无条号，整篇导入后可正常检索；需要分条时，导入后修订正文，再用「添加法条」逐条录入。'
  return {
    articles: [{ articleNumber: 1, displayNumber: '全文', path: [], text, order: 1 }],
    warnings: [{ message: '未识别出「第X条」编号，已把全文收为一条', suggestion }],
  }
}

/** The title may be set over several lines. */
function dropLeadingTitle(lines: string[], title: string): string[] {
  const compact = (text: string) => text.replace(/\s/g, '')
  const count = [1, 2, 3, 4].find((wanted) => title && compact(lines.slice(0, wanted).join('')) === compact(title))
  return lines.slice(count ?? 0)
}
