// Recognised pages and pasted PDFs end their lines at the edge of the paper, also in the middle of a name or a number. Such
// a line end would let it pass every search, so it is taken out first. Every other line end stays: where two lines ran into
// one, a party would take the next one's role, and a sum the year below it.

import { findIdentifiers } from './identifierRules'
import { discoverMaskTerms } from './partyDiscovery'
import { hasClearEdges } from './personShape'
import { findWords } from './wordSearch'

/** With the blanks around it, and the number of a page above or below. */
const PAGE_NUMBER =
  '(?:[-—] ?)?(?:第 ?)?\\d{1,4}(?: ?页)?(?:[ ,，]?[共/] ?\\d{1,4} ?页?)?(?: ?[-—])?[ \\t]*(?=[\\r\\n])'
const PARAGRAPH_END = `[ \\t\\u3000]*(?:\\r?\\n[ \\t\\u3000]*(?:${PAGE_NUMBER})?)+`
/** A line end between two characters that may belong to one word. Two words in letters stay two, and so do Linda and 章慧敏. To look
 *  back from each character takes long, so that it looks ahead first. */
const LINE_END = new RegExp(
  `(?=[ \\t\\u3000\\r\\n])(?:(?<=[\\p{Script=Han}（）()])${PARAGRAPH_END}(?=[\\p{Script=Han}（）()])|` +
    '(?<=[\\p{L}\\d（）()-] ?)(?!(?<=\\p{Script=Latin} ?)\\r?\\n\\p{Script=Latin}|(?<=[a-z] ?)\\r?\\n\\p{Script=Han})\\r?\\n(?=[\\p{L}\\d（）()-]))',
  'gu',
)
/** All in one line, as a name is looked for that may be broken. */
export const withoutLineEnds = (text: string) =>
  text
    .replace(/(?<=[A-Za-z])\r?\n(?=[A-Za-z])/g, ' ')
    .replace(LINE_END, '')
    .replace(/\r?\n/g, '')

/** 昆 山 泓 泰, what a scanner makes of it, 昆山泓 泰, and a narrow cell: 昆山泓泰<br>物流. */
const BLANKS = /(?<=\p{Script=Han})(?:[ \u3000]{1,2}|<br ?\/?>)(?=\p{Script=Han})/giu

/** Blanks within one of the `names` go. Of two characters they may be two columns. */
export function joinSpacedNames(text: string, names: readonly string[]): string {
  const blanks = findGaps(text, BLANKS)
  if (blanks.length === 0) return text
  const isInName = coverPlaces(
    dropGaps(text, blanks),
    names.filter((name) => name.length > 2),
  )
  return dropGaps(
    text,
    blanks.filter(({ joinedAt }) => isInName(joinedAt)),
  )
}

/** In Chinese characters. A shorter line is one of a list or a form, a longer one fits on no paper. */
const [MIN_FULL_LINE, MAX_FULL_LINE] = [20, 60]
/** Of the longest line: a paper's lines differ by a few characters. */
const FULL_SHARE = 0.85

/** So far a name, with the words that tell it, reaches to each side. */
const NAME_REACH = 50

type Gap = { start: number; length: number; joinedAt: number }
type LineEnd = Gap & { isBare: boolean; isFullLine: boolean }

/** `names` are the known ones: within them every line end goes. Found ones and numbers are joined in running text alone. */
export function joinBrokenNames(
  text: string,
  names: readonly string[],
  isStatuteVocabulary?: (term: string) => boolean,
): string {
  const lineEnds = findLineEnds(text)
  if (lineEnds.length === 0) return text
  const joined = dropGaps(text, lineEnds)
  const isInKnownName = coverPlaces(joined, names)
  // 登高 above the paragraph 明天下山 holds no 高明.
  const isInClearName = coverPlaces(joined, names, (start, end) => end - start > 2 || hasClearEdges(joined, start, end))
  // On however short a line: 科技有 below which 限公司 stands.
  const breaksLegalForm = ({ joinedAt }: LineEnd) => joined.slice(joinedAt - 3, joinedAt + 3).includes('有限公司')
  const suspects = lineEnds.filter((lineEnd) => {
    if (NEXT_LABEL.test(text.slice(lineEnd.start, lineEnd.start + 28))) return false
    return breaksLegalForm(lineEnd) || (lineEnd.isFullLine && !endsName(text, lineEnd.start))
  })
  const around = cutAround(
    joined,
    suspects.map(({ joinedAt }) => joinedAt),
  )
  // 远舟 below 6800欧 is a client, and no end of 欧远舟.
  const found = discoverMaskTerms(around, isStatuteVocabulary).flatMap(({ value }) =>
    names.some((name) => name !== value && value.includes(name)) ? [] : value,
  )
  const isInFoundName = coverPlaces(joined, found)
  const inName = new Set(
    suspects.filter(
      (lineEnd) => isInFoundName(lineEnd.joinedAt) && !isBetweenNames(text, lineEnd, isStatuteVocabulary),
    ),
  )
  const broken = lineEnds.filter((lineEnd) => {
    const isKnown = lineEnd.isBare ? isInKnownName : isInClearName
    return isKnown(lineEnd.joinedAt) || inName.has(lineEnd) || breaksNumber(text, lineEnd)
  })
  return dropGaps(text, broken)
}

/** What stands near the places, each piece in its own line. */
function cutAround(text: string, places: readonly number[]): string {
  let covered = 0
  return places
    .map((place) => {
      const start = Math.max(covered, place - NAME_REACH)
      const isNext = start === covered
      covered = place + NAME_REACH
      return (isNext ? '' : '\n') + text.slice(start, covered)
    })
    .join('')
}

function findLineEnds(text: string): LineEnd[] {
  // A table's row ends where its last cell does.
  const widths = text.split('\n').map((line) => (line.includes('\t') ? 0 : measureLine(line)))
  const edge = widths.reduce((max, width) => (width <= MAX_FULL_LINE ? Math.max(max, width) : max), 0)
  const isFull = (line: number) => {
    const width = widths[line] ?? 0
    const isLikeNext = [widths[line - 1], widths[line + 1]].some((other = 0) => Math.abs(other - width) <= width / 10)
    return width >= MIN_FULL_LINE && width <= MAX_FULL_LINE && (isLikeNext || width >= edge * FULL_SHARE)
  }
  let line = 0
  let position = 0
  return findGaps(text, LINE_END).map((gap) => {
    for (; position < gap.start; position++) if (text[position] === '\n') line++
    // Blanks begin a paragraph.
    const isBare = /^\r?\n$/.test(text.slice(gap.start, gap.start + gap.length))
    return { ...gap, isBare, isFullLine: isBare && isFull(line) }
  })
}

function findGaps(text: string, pattern: RegExp): Gap[] {
  let dropped = 0
  return Array.from(text.matchAll(pattern), ({ index, 0: { length } }) => {
    const joinedAt = index - dropped
    dropped += length
    return { start: index, length, joinedAt }
  })
}

/** Two letters or digits are as wide as one Chinese character. */
function measureLine(line: string): number {
  let wide = 0
  for (let index = 0; index < line.length; index++) {
    const code = line.charCodeAt(index)
    if (code >= 0x2e80 && code <= 0xffef) wide++
  }
  return (line.length + wide) / 2
}

function dropGaps(text: string, gaps: readonly Gap[]): string {
  let result = ''
  let position = 0
  for (const { start, length } of gaps) {
    result += text.slice(position, start)
    position = start + length
  }
  return result + text.slice(position)
}

/** Tells whether one of the words goes on over a place of the text. 张三 above 李四 is no 张三李. */
function coverPlaces(
  text: string,
  words: readonly string[],
  counts = (_start: number, _end: number) => true,
): (place: number) => boolean {
  const covered = new Uint8Array(text.length + 1)
  const whole = new Set(words)
  for (const { word, start } of findWords(text, words)) {
    if (!counts(start, start + word.length)) continue
    for (let length = 1; length < word.length; length++) {
      if (!whole.has(word.slice(0, length))) covered[start + length] = 1
    }
  }
  return (place) => covered[place] === 1
}

/** A form begins its next field, or a list its next point. */
const NEXT_LABEL =
  /^\r?\n(?:[\u4e00-\u9fa5 ]{1,12}(?:[（(][^（()）\n]{1,10}[）)])? ?[:：]|[一二三四五六七八九十]{1,3}[、.．])/

/** A name that is whole where the line ends does not go on below. */
function endsName(text: string, lineEnd: number): boolean {
  return /(?:公司|事务所|合作社|.总)$/.test(text.slice(Math.max(0, lineEnd - 3), lineEnd))
}

/** 证明人沈国平 above 东方检测技术有限公司 names two, though in one line they would read as one firm. */
function isBetweenNames(
  text: string,
  { start, length }: Gap,
  isStatuteVocabulary?: (term: string) => boolean,
): boolean {
  const before = text.slice(Math.max(0, start - NAME_REACH), start)
  const behind = text.slice(start + length, start + length + NAME_REACH)
  const names = discoverMaskTerms(`${before}\n${behind}`, isStatuteVocabulary).map(({ value }) => value)
  return names.some((name) => before.endsWith(name)) && names.some((name) => behind.startsWith(name))
}

/** So far a number reaches to each side. */
const NUMBER_REACH = 40
/** A check character proves these, wherever they are broken. */
const PROVEN_NUMBERS = ['身份证', '信用代码']
const WHOLE_NUMBERS = [...PROVEN_NUMBERS, '银行卡', '手机号', '电话', '车牌']
const BEFORE_PHONE_OR_CARD = /(?:电话|手机|联系方式|[账帐卡]号|卡)(?:号码?)?[:：是为 ]{0,2}\d{3,18}$/
/** 2021年, 5万元, 3.50: what stands before is no identifier. */
const AMOUNT = /^ ?(?:[年月日元万亿%％]|[.,]\d)/

/** Only when both parts make an identifier and none is one alone: 3000000 above 2021年 is a sum and a year. */
function breaksNumber(text: string, { start, length, isFullLine }: LineEnd): boolean {
  const end = start + length
  if (!/[\dA-Z-] ?$/.test(text.slice(Math.max(0, start - 2), start)) || !/[\dA-Zx-]/.test(text.charAt(end)))
    return false
  const before = text.slice(Math.max(0, start - NUMBER_REACH), start)
  const [after = ''] = text.slice(end, end + NUMBER_REACH).split('\n', 1)
  const joined = before + after
  const whole = findIdentifiers(joined, [...WHOLE_NUMBERS, '账号']).find(
    (found) => found.start < before.length && found.end > before.length,
  )
  if (!whole) return false
  if (PROVEN_NUMBERS.includes(whole.tag) && whole.isChecked) return true
  const isOneWhole =
    findIdentifiers(before, WHOLE_NUMBERS).some((found) => found.end === before.length) ||
    findIdentifiers(after, WHOLE_NUMBERS).some((found) => found.start === 0)
  // On however short a line: 手机186164 below which 31370 stands.
  const isCalled = () => ['手机号', '银行卡'].includes(whole.tag) && BEFORE_PHONE_OR_CARD.test(before)
  return (isFullLine || isCalled()) && !isOneWhole && !AMOUNT.test(joined.slice(whole.end))
}
