// Recognised pages and pasted PDFs end their lines at the edge of the paper, also in the middle of a name or a number. Such
// a line end would let it pass every search, so it is taken out first. Every other line end stays: where two lines ran into
// one, a party would take the next one's role, and a sum the year below it.

import { findIdentifiers } from './identifierRules'
import { EVERYDAY_SURNAMES } from './nameCharacters'
import { discoverMaskTerms, discoverNames } from './partyDiscovery'
import { PERSON_ROLE_WORDS, SURNAMES } from './partyWords'
import { hasClearEdges, hasTypicalGivenName, isOrdinaryWord, readPersonName } from './personShape'
import { toSimplified } from './simplified'
import { isWholeName, readStamps } from './speakers'
import { findWords } from './wordSearch'

/** With the blanks around it, and the number of a page above or below. */
const PAGE_NUMBER =
  '(?:(?:[-—] ?)?(?:第 ?)?\\d{1,4}(?: ?页)?(?:[ ,，/]?[共/] ?\\d{1,4} ?页?)?(?: ?[-—])?|第[一二三四五六七八九十]{1,4}页)[ \\t]*(?=[\\r\\n])'
const PARAGRAPH_END = `[ \\t\\f\\u3000]*(?:\\r?\\n[ \\t\\f\\u3000]*(?:${PAGE_NUMBER})?)+`
/** A line end between two characters that may belong to one word. Two words in letters stay two, and so do Linda and 章慧敏. To look
 *  back from each character takes long, so that it looks ahead first. */
const LINE_END = new RegExp(
  `(?=[ \\t\\f\\u3000\\r\\n])(?:(?<=[\\p{Script=Han}（）()])${PARAGRAPH_END}(?=[\\p{Script=Han}（）()\\d])|` +
    `(?<=\\d[A-Z]{0,8})${PARAGRAPH_END}(?=[A-Z]{0,8}\\d)|` +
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
const BLANKS = /(?<=[\p{Script=Han}）)])(?:[ \u3000]{1,2}|<br ?\/?>)(?=[\p{Script=Han}（(])/giu

/** Blanks within one of the `names` go. Of two characters they may be two columns, unless they are as wide as print sets them: 刘　辉. */
export function joinSpacedNames(text: string, names: readonly string[]): string {
  const blanks = findGaps(text, BLANKS)
  if (blanks.length === 0) return text
  const joined = toSimplified(dropGaps(text, blanks))
  const isInName = coverPlaces(
    joined,
    names.filter((name) => name.length > 2),
  )
  const behindSurname = blanks.flatMap(({ start, length, joinedAt }) =>
    length > 1 || text[start] === '\u3000' ? (SURNAMES.has(joined.charAt(joinedAt - 1)) ? joinedAt : []) : [],
  )
  const found = behindSurname.length > 0 ? discoverMaskTerms(cutAround(joined, behindSurname)) : []
  const isInPrint = coverPlaces(
    joined,
    found.flatMap(({ kind, value }) =>
      kind === 'person' && value.length < 5 && hasTypicalGivenName(value) ? value : [],
    ),
    (start, end) =>
      behindSurname.includes(start + 1) &&
      // 签字：王　伟　刘　洋
      blanks.filter(({ joinedAt }) => joinedAt > start && joinedAt < end).length === 1 &&
      !/[男女]/.test(joined.charAt(start + 1)) &&
      // 长子：郑明　长媳：彭霞, and 签字：钱越　邱万里
      !LABEL_BEGINS.test(joined.slice(start + 1, start + 12)) &&
      !beginsName(joined.slice(start + 1)) &&
      // 交接单　晓棠
      !(EVERYDAY_SURNAMES.has(joined.charAt(start)) && /\p{Script=Han}/u.test(joined.charAt(start - 1))),
  )
  return dropGaps(
    text,
    blanks.filter(({ joinedAt }) => isInName(joinedAt) || isInPrint(joinedAt)),
  )
}

function beginsName(text: string): boolean {
  const name = readPersonName(text.slice(0, 4))
  return name !== null && SURNAMES.has(name.charAt(0)) && name.length > 1 && hasTypicalGivenName(name)
}

const LABEL_BEGINS = /^\p{Script=Han}{1,8}[:：]/u

/** 刘辉刘辉, where he has signed behind his printed name */
export const partRepeatedNames = (text: string): string =>
  text.replace(/(?<!\p{Script=Han})(\p{Script=Han}{2,3})\1(?!\p{Script=Han})/gu, (written, name) =>
    readPersonName(name) === name && !isOrdinaryWord(name) ? `${name} ${name}` : written,
  )

/** Where the head of a page stands within one of the `names`, the name goes on above it. */
export function joinAcrossPages(text: string, names: readonly string[]): string {
  const heads = Array.from(text.matchAll(PAGE_HEAD), ({ index, 0: { length } }) => ({
    start: index,
    end: index + length,
  }))
  if (heads.length === 0) return text
  const pieces = heads.map(({ start, end }) => {
    const before =
      text
        .slice(Math.max(0, start - NAME_REACH), start)
        .split('\n')
        .at(-1) ?? ''
    return { before, behind: text.slice(end, end + NAME_REACH).split('\n', 1)[0] ?? '' }
  })
  const joined = toSimplified(pieces.map(({ before, behind }) => before + behind).join('\n'))
  const ends = new Map<number, number>()
  coverPlaces(joined, names, (start, end) => {
    const isClear = end - start > 2 || hasClearEdges(joined, start, end)
    if (isClear) for (let place = start + 1; place < end; place++) ends.set(place, Math.max(end, ends.get(place) ?? 0))
    return isClear
  })
  let result = ''
  let position = 0
  let place = 0
  for (const [index, { start, end }] of heads.entries()) {
    const { before = '', behind = '' } = pieces[index] ?? {}
    const edge = place + before.length
    const rest = (ends.get(edge) ?? edge) - edge
    place = edge + behind.length + 1
    if (rest === 0 || start < position) continue
    result += text.slice(position, start) + text.slice(end, end + rest) + text.slice(start, end)
    position = end + rest
  }
  return result + text.slice(position)
}

/** A line without a sentence, such as 昆山市人民法院民事判决书, with the page's number and blank lines. */
const PAGE_HEAD =
  /(?<=\p{Script=Han})(?:\s*\n\s*第?\s?\d{1,4}\s?页[^\n]{0,12})?\s*\n\s*(?=[^\n]{0,40}\p{Script=Han})[^，。；：！？、\n\t]{3,40}\s*\n\s*(?=[\p{Script=Han}（(])/gu

/** In Chinese characters. A shorter line is one of a list or a form, a longer one fits on no paper. */
const [MIN_FULL_LINE, MAX_FULL_LINE] = [20, 60]
/** Of the longest line: a paper's lines differ by a few characters. */
const FULL_SHARE = 0.85

/** So far a name, with the words that tell it, reaches to each side. */
const NAME_REACH = 50

type Gap = { start: number; length: number; joinedAt: number }
type LineEnd = Gap & { isBare: boolean; isFullLine: boolean; isEven: boolean }

/** `names` are the known ones: within them every line end goes. Found ones and numbers are joined in running text alone. */
export function joinBrokenNames(
  written: string,
  names: readonly string[],
  isStatuteVocabulary?: (term: string) => boolean,
): string {
  const text = toSimplified(written)
  const lineEnds = findLineEnds(text)
  if (lineEnds.length === 0) return written
  const joined = dropGaps(text, lineEnds)
  const isInKnownName = coverPlaces(joined, names)
  // 登高 above the paragraph 明天下山 holds no 高明.
  const isInClearName = coverPlaces(joined, names, (start, end) => end - start > 2 || hasClearEdges(joined, start, end))
  // On however short a line: 科技有 below which 限公司 stands.
  const breaksLegalForm = ({ joinedAt }: LineEnd) => joined.slice(joinedAt - 3, joinedAt + 3).includes('有限公司')
  const suspects = lineEnds.filter((lineEnd) => {
    if (NEXT_LABEL.test(text.slice(lineEnd.start, lineEnd.start + 28))) return false
    // 120000 above 江阴汇川达机械制造有限公司 is a sum.
    if (/\d ?$/.test(text.slice(lineEnd.start - 2, lineEnd.start))) return false
    return breaksLegalForm(lineEnd) || (lineEnd.isFullLine && !endsName(text, lineEnd.start))
  })
  const around = cutAround(
    joined,
    suspects.map(({ joinedAt }) => joinedAt),
  )
  // 仓 at the edge of the paper, and 库 below: all of the text goes on there, and half a word may look like a name.
  const withinWords = suspects.filter(({ isEven, joinedAt }) => isEven && isWithinWord(joined, joinedAt))
  // One may be chance: 已结清 above 水冬梅.
  const isWrapped = withinWords.length * 3 > suspects.filter(({ isFullLine }) => isFullLine).length
  const broken = new Set(isWrapped ? withinWords : [])
  const { terms, called, unsure } = discoverNames(around, isStatuteVocabulary)
  // 远舟 below 6800欧 is a client, and no end of 欧远舟.
  const found = [...[...terms, ...called].map(({ value }) => value), ...(isWrapped ? unsure : [])].filter(
    (value) => value.length > 1 && !names.some((name) => name !== value && value.includes(name)),
  )
  const isInFoundName = coverPlaces(joined, found)
  for (const lineEnd of suspects) {
    if (!isInFoundName(lineEnd.joinedAt)) continue
    if (!isBetweenNames(text, lineEnd, isWrapped, isStatuteVocabulary)) broken.add(lineEnd)
  }
  for (const lineEnd of lineEnds) {
    const isKnown = lineEnd.isBare ? isInKnownName : isInClearName
    if (isKnown(lineEnd.joinedAt) || breaksNumber(text, lineEnd) || breaksAddress(text, lineEnd)) broken.add(lineEnd)
  }
  const isBesideHead = createHeadSearch(text)
  return dropGaps(
    written,
    lineEnds.filter((lineEnd) => broken.has(lineEnd) && !isBesideHead(lineEnd)),
  )
}

/** 永贵 19:34 above 妈那张农行的: what he writes begins there. Some shops write 店铺:售后-葛俊 behind the time, again and again. */
function createHeadSearch(text: string): (lineEnd: Gap) => boolean {
  const stamps = readStamps(text)
  const edges = new Set(stamps.flatMap(({ start, end }) => [start, end]))
  const writers = stamps.map(({ start, moment }) => {
    const [line = ''] = text.slice(start, start + MAX_FULL_LINE * 2).split('\n', 1)
    return { end: start + line.length, writer: line.replace(moment, '').trim() }
  })
  const counts = new Map<string, number>()
  for (const { writer } of writers) counts.set(writer, (counts.get(writer) ?? 0) + 1)
  for (const { end, writer } of writers) if ((counts.get(writer) ?? 0) > 1) edges.add(end)
  return ({ start, length }) => edges.has(start) || edges.has(start + length)
}

/** 仓 above 库, but neither 对账单 above 子昂 nor 5月16日 above 本人 */
const isWithinWord = (text: string, place: number) =>
  isOrdinaryWord(text.slice(place - 1, place + 1)) &&
  !isOrdinaryWord(text.slice(place - 2, place)) &&
  !/\d/.test(text.charAt(place - 2))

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

const IS_ROW = /\t|^(?:[^,\s。]*,){3}/

function findLineEnds(text: string): LineEnd[] {
  // A table's row ends where its last cell does.
  const widths = text.split('\n').map((line) => (IS_ROW.test(line) ? 0 : measureLine(line)))
  const edge = widths.reduce((max, width) => (width <= MAX_FULL_LINE ? Math.max(max, width) : max), 0)
  const isFull = (line: number) => {
    const width = widths[line] ?? 0
    const isLikeNext = [widths[line - 1], widths[line + 1]].some((other = 0) => Math.abs(other - width) <= width / 10)
    return width >= MIN_FULL_LINE && width <= MAX_FULL_LINE && (isLikeNext || width >= edge * FULL_SHARE)
  }
  /** Beside the lines of a list, those of a paper are as long as each other, up to a sign or two. */
  const isLikeOther = (line: number) =>
    [widths[line - 1], widths[line + 1]].some((other = 0) => Math.abs(other - (widths[line] ?? 0)) <= 2)
  let line = 0
  let position = 0
  return findGaps(text, LINE_END).map((gap) => {
    for (; position < gap.start; position++) if (text[position] === '\n') line++
    // Blanks begin a paragraph.
    const isBare = /^\r?\n$/.test(text.slice(gap.start, gap.start + gap.length))
    const isFullLine = isBare && isFull(line)
    return { ...gap, isBare, isFullLine, isEven: isFullLine && isLikeOther(line) }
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
      // But 昆山泓泰 above 物流有限公司 is that company.
      if (word.length - length > 2 || !whole.has(word.slice(0, length))) covered[start + length] = 1
    }
  }
  return (place) => covered[place] === 1
}

/** A form begins its next field, a list its next point, and a record what the next one says: 说话人2  你好. */
const NEXT_LABEL =
  /^\r?\n(?:[\u4e00-\u9fa5\w -]{1,12}(?:[（(][^（()）\n]{1,10}[）)])? ?[:：]|[\u4e00-\u9fa5\w-]{1,12} {2}|[一二三四五六七八九十]{1,3}[、.．])/

/** A name that is whole where the line ends does not go on below. */
function endsName(text: string, lineEnd: number): boolean {
  return /(?:公司|事务所|合作社|.总|厂)$/.test(text.slice(Math.max(0, lineEnd - 3), lineEnd))
}

const LONE_SURNAME = new RegExp(
  `(?:[，。、：:；与和由向跟及]|${PERSON_ROLE_WORDS.join('|')})[${[...SURNAMES].join('')}]$`,
)

/** 证明人沈国平 above 东方检测技术有限公司 names two, though in one line they would read as one firm. */
function isBetweenNames(
  text: string,
  { start, length }: Gap,
  isWrapped: boolean,
  isStatuteVocabulary?: (term: string) => boolean,
): boolean {
  const before = text.slice(Math.max(0, start - NAME_REACH), start)
  const behind = text.slice(start + length, start + length + NAME_REACH)
  const names = discoverMaskTerms(`${before}\n${behind}`, isStatuteVocabulary)
  // Below 联系人：武传玲 begins 职业、工种, and nobody has a longer name.
  if (names.some(({ kind, value }) => kind === 'person' && isWholeName(value) && before.endsWith(value))) return true
  const next = names.filter(({ value }) => behind.startsWith(value))
  // 没人盖 above 发哥 is no 盖发, but 证人袁 above 庆丰 is one.
  if (!isWrapped && next.some(({ kind }) => kind === 'person') && !LONE_SURNAME.test(before)) return true
  return next.length > 0 && names.some(({ value }) => before.endsWith(value))
}

/** So far a number reaches to each side. */
const NUMBER_REACH = 40
/** A check character proves these, wherever they are broken. */
const PROVEN_NUMBERS = ['身份证', '信用代码']
const WHOLE_NUMBERS = [...PROVEN_NUMBERS, '银行卡', '手机号', '电话', '车牌']
const BEFORE_PHONE_OR_CARD = /(?:电话|手机|联系方式|[账帐卡]号|卡)(?:号码?)?[:：是为 ]{0,2}\d{1,18}$/
/** 2021年, 5万元, 3.50: what stands before is no identifier. */
const AMOUNT = /^ ?(?:[年月日元万亿%％]|[.,]\d)/

/** Only when both parts make an identifier and none is one alone: 3000000 above 2021年 is a sum and a year. */
function breaksNumber(text: string, { start, length, isBare, isFullLine }: LineEnd): boolean {
  const end = start + length
  if (!/[\dA-Z-] ?$/.test(text.slice(Math.max(0, start - 2), start)) || !/[\dA-Zx-]/.test(text.charAt(end)))
    return false
  const before = text.slice(Math.max(0, start - NUMBER_REACH), start)
  const [after = ''] = text.slice(end, end + NUMBER_REACH).split('\n', 1)
  // The next row of a table begins with its number.
  if (/^\d{1,3} ?[|｜\t]/.test(after)) return false
  const joined = before + after
  const whole = findIdentifiers(joined, [...WHOLE_NUMBERS, '账号']).find(
    (found) => found.start < before.length && found.end > before.length,
  )
  if (!whole) return false
  if (PROVEN_NUMBERS.includes(whole.tag) && whole.isChecked) return true
  if (!isBare) return false
  // The last three figures of a card
  if (whole.tag === '银行卡' && whole.isChecked && /^\d{3}(?![\d.、．:]| \D)/.test(after)) return true
  const isOneWhole =
    findIdentifiers(before, WHOLE_NUMBERS).some((found) => found.end === before.length) ||
    findIdentifiers(after, WHOLE_NUMBERS).some((found) => found.start === 0)
  // On however short a line: 手机186164 below which 31370 stands.
  const isCalled = () => ['手机号', '银行卡'].includes(whole.tag) && BEFORE_PHONE_OR_CARD.test(before)
  return (isFullLine || isCalled()) && !isOneWhole && !AMOUNT.test(joined.slice(whole.end))
}

/** 住址：昆山市前进中路 above 333号5室, as narrow cells have it: the house stands below, and no other address. */
function breaksAddress(text: string, { start, length }: LineEnd): boolean {
  const [behind = ''] = text.slice(start + length, start + length + NUMBER_REACH).split(/[\s，。；：:,;]/, 1)
  if (!HOUSE_NUMBER.test(behind)) return false
  const before =
    text
      .slice(Math.max(0, start - NUMBER_REACH), start)
      .split('\n')
      .at(-1) ?? ''
  if (/[号室栋幢楼弄层户]$/.test(before) && !/^\d/.test(behind)) return false
  return findIdentifiers(before + behind, ['地址']).some(
    (found) => found.start < before.length - 1 && found.end > before.length,
  )
}

const HOUSE_NUMBER = /^\d{1,5} ?(?:[号室栋幢楼弄]|单元)/
