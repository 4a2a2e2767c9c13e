// The text form of a case reference: what a lawyer pastes from a database of judgments, and edits afterwards.

import { findFacts } from '../../shared/documents/facts'
import type { CaseCitation } from '../../shared/notes/notes'

/** Some courts write （2024）浙 0106 民初 123 号. The year tells it from the brackets in a company's name. */
const CASE_NUMBER = /[（(〔[](?:19|20)\d{2}[）)〕\]](?: ?[^\s，,。；;号]){2,25} ?号(?:之[一二三四五六七八九十]+)?/
/** Set apart from other words: a date within a sentence is that of a contract or a dismissal. */
const WRITTEN_DATE =
  /(?<=^|[\s·，,；;|：:（(】])(?:(?:19|20)\d{2} ?[年./-] ?\d{1,2} ?[月./-] ?\d{1,2}(?: ?日)?|[〇零○一二三四五六七八九]{4}年[一二三四五六七八九十]{1,2}月[一二三四五六七八九十]{1,3}日)(?=$|[\s·，,；;|）)【])/
/** When the text went online. */
const OTHER_DATE = /^(?:发布|公布|公开|上传|更新|立案|开庭)/
const WEB_ADDRESS = /https?:\/\/\S+/
const TAG = /#([\p{Script=Han}A-Za-z0-9_-]+)/gu

/** Reads the fields of a pasted text, whose first line is the title. Without any text the title is empty. */
export function parseCaseCitationText(text: string): CaseCitation {
  const lines = splitLines(text)
  const body = lines.join('\n')
  const writtenNumber = CASE_NUMBER.exec(body)?.[0] ?? ''
  const heads = lines.filter((line) => !line.includes('。') && !OTHER_DATE.test(line))
  const writtenDate = heads.flatMap((line) => WRITTEN_DATE.exec(line)?.[0] ?? []).at(0) ?? ''
  const url = WEB_ADDRESS.exec(body)?.[0] ?? ''
  const court = courtFromLines(lines, writtenNumber, writtenDate)
  const particulars = [writtenNumber, writtenDate].filter(Boolean)
  const isHead = (line: string) => heads.includes(line) && particulars.some((part) => line.includes(part))
  const isRead = (line: string) =>
    (isHead(line) && !saysMore(line, [...particulars, court])) || line === url || line.startsWith('#')
  const remaining = lines.slice(1).filter((line) => !isRead(line))
  return {
    title: stripCasePrefix(lines.at(0) ?? ''),
    caseNumber: writtenNumber.replaceAll(' ', ''),
    court,
    judgmentDate: normalizeCnDate(writtenDate),
    source: '',
    url,
    relevance: remaining.at(0) ?? '',
    summary: remaining.join('\n'),
    quote: holdingFromLines(remaining),
    tags: readTags(body),
  }
}

/** The holding may name the case too: （2019）浙01民终28号判决认为，违约金以损失的30%为限. */
function saysMore(line: string, particulars: string[]): boolean {
  const rest = particulars.reduce((text, part) => text.replace(part, ''), line)
  return rest.replace(PARTICULAR_LABELS, '').replace(/\P{L}/gu, '').length > 3
}
const PARTICULAR_LABELS =
  /(?:审理|裁判)?法院|案\s*号|(?:裁判|判决)?(?:日期|时间)|[一二再]审|(?:刑事|民事|行政|执行)?(?:判决|裁定|调解|决定)书?/g

/** Empty without a record. */
export function formatCaseCitation(citation: CaseCitation | null): string {
  return citation ? Object.values(shownTexts(citation)).filter(Boolean).join('\n') : ''
}

/** What the text form shows, from top to bottom. What the summary says already is not repeated. */
function shownTexts(citation: CaseCitation) {
  const { title, relevance, summary, quote, url, tags } = citation
  const summaryLines = splitLines(summary)
  const isQuoteInSummary = summaryLines.includes(quote) || holdingFromLines(summaryLines) === quote
  return {
    title,
    header: HEADER_FIELDS.flatMap((field) => citation[field] || []).join(HEADER_SEPARATOR),
    relevance: summaryLines.includes(relevance) ? '' : relevance,
    summary,
    quote: isQuoteInSummary ? '' : quote,
    url,
    tags: tags.map((tag) => `#${tag}`).join(' '),
  }
}

const HEADER_FIELDS = ['caseNumber', 'court', 'judgmentDate'] as const
const HEADER_SEPARATOR = ' · '

/**
 * The record after an edit of its text form; null when nothing changed. What still stands in the text keeps its field,
 * even if it couldn't be read back from there. A new line is known by its place or its form, or else is summary.
 */
export function editCaseCitation(citation: CaseCitation, text: string): CaseCitation | null {
  const shown = shownTexts(citation)
  const shownLines = splitLines(formatCaseCitation(citation))
  const [title = '', ...rest] = splitLines(text)
  if ([title, ...rest].join('\n') === shownLines.join('\n')) return null

  const keeps = {
    header: takeLines(rest, shown.header),
    url: takeLines(rest, shown.url),
    tags: takeLines(rest, shown.tags),
    relevance: takeLines(rest, shown.relevance),
    quote: takeLines(rest, shown.quote),
  }
  function takeNew(isWanted: (line: string) => boolean): string {
    const found = rest.find((line) => !shownLines.includes(line) && isWanted(line)) ?? ''
    takeLines(rest, found)
    return found
  }
  const isHeader = (line: string) => line.search(CASE_NUMBER) === 0 || (shown.header !== '' && line === rest[0])
  const header = keeps.header ? citation : readHeader(takeNew(isHeader), citation)
  const url = keeps.url ? citation.url : takeNew((line) => WEB_ADDRESS.exec(line)?.[0] === line)
  const newTags = readTags(takeNew((line) => line.startsWith('#')))
  const relevance = shown.relevance && !keeps.relevance ? takeNew((line) => line === rest[0]) : citation.relevance
  const quote = shown.quote && !keeps.quote ? takeNew((line) => line === rest.at(-1)) : citation.quote
  const isSummarySame = rest.join('\n') === splitLines(citation.summary).join('\n')
  return {
    title: title === shownLines[0] ? citation.title : stripCasePrefix(title),
    caseNumber: header.caseNumber,
    court: header.court,
    judgmentDate: header.judgmentDate,
    source: citation.source,
    url,
    // These two may be lines of the summary, and then follow it.
    relevance: shown.relevance || !relevance || rest.includes(relevance) ? relevance : (rest[0] ?? ''),
    summary: isSummarySame ? citation.summary : rest.join('\n'),
    quote: shown.quote || !quote || rest.includes(quote) ? quote : holdingFromLines(rest),
    tags: keeps.tags ? [...citation.tags, ...newTags] : newTags,
  }
}

/** False when not all of these lines are there, or when there are none to take. */
function takeLines(lines: string[], text: string): boolean {
  const wanted = splitLines(text)
  if (wanted.length === 0 || !wanted.every((line) => lines.includes(line))) return false
  for (const line of wanted) lines.splice(lines.indexOf(line), 1)
  return true
}

/** Known values keep their fields. Others are told by their place where the count is the same, else by their form. */
function readHeader(line: string, before: CaseCitation): Pick<CaseCitation, (typeof HEADER_FIELDS)[number]> {
  const pieces = line.split(HEADER_SEPARATOR)
  const places = HEADER_FIELDS.filter((field) => before[field])
  const read = parseCaseCitationText(`案例\n${line}`)
  function readField(field: (typeof HEADER_FIELDS)[number]): string {
    if (pieces.includes(before[field])) return before[field]
    return line && pieces.length === places.length ? (pieces[places.indexOf(field)] ?? '') : read[field]
  }
  return { caseNumber: readField('caseNumber'), court: readField('court'), judgmentDate: readField('judgmentDate') }
}

function splitLines(text: string): string[] {
  return text
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean)
}

function readTags(text: string): string[] {
  return Array.from(text.matchAll(TAG), ([, tag = '']) => tag)
}

function stripCasePrefix(line: string): string {
  return line.replace(/^案例[:：]\s*/, '').trim()
}

/** 2023年5月6日 becomes 2023-5-6. */
function normalizeCnDate(date: string): string {
  if (/^\D/.test(date)) return findFacts(date, ['date'])[0]?.value ?? date
  return date.replace(/ /g, '').replace('年', '-').replace('月', '-').replace('日', '').replace(/[/.]/g, '-')
}

/** A title may only mention a court: 最高人民法院指导案例24号. So one counts where its name or its label stands alone, and else
 *  the first that a later sentence names. */
function courtFromLines(lines: string[], caseNumber: string, writtenDate: string): string {
  const courts = lines.flatMap((line) => {
    const rest = line
      .replace(caseNumber, '')
      .replace(writtenDate, '')
      .replace(/^.*?法院[:：】]\s*/, '')
      .replace(/^[一二再]审[:：]\s*/, '')
      // Databases write the labels of further particulars behind it.
      .replace(/(?<=法院)\s(?!.*法院).*/, '')
    const piece = rest.split(/[·，,。；;（(]/).find((part) => part.trim()) ?? ''
    const court = piece.trim().replace(/(?:刑事|民事|行政|执行)?(?:判决|裁定|调解|决定)书?$/, '')
    return NAMED_COURT.exec(court)?.[0] === court || /法院[:：】]/.test(line) ? court : []
  })
  const mentioned = lines.slice(1).flatMap((line) => NAMED_COURT.exec(line)?.[0] ?? [])
  return [...courts, ...mentioned].find(Boolean) ?? ''
}

/** Neither 一审法院, which names none, nor 张某诉至某区人民法院, which is a sentence. */
const NAMED_COURT =
  /(?<!\p{L})(?:(?!诉|[人告某遂]向)[^\s，,。；;：:（(】]){2,30}?(?:人民|海事|金融|知识产权|互联网|运输|中级|军事|[省市县区])法院/u

function holdingFromLines(lines: string[]): string {
  const line = lines.find((candidate) => /裁判观点|裁判要旨|法院认为/.test(candidate)) ?? ''
  return line.replace(/^(裁判观点|裁判要旨|法院认为)[:：]?\s*/, '').trim()
}
