// What stands before a statute's first article: its title, and the phrases that tell who issued it and when.

import { ARCHIVED_LAW_STATUSES, LAW_STATUS_LABELS } from '../library/lawStatus'
import type { LawStatus } from '../library/laws'
import type { ImportedLawMeta } from './lawImport'

export type LawMetadata = Pick<
  ImportedLawMeta,
  'promulgationDate' | 'effectiveDate' | 'issuingAuthority' | 'officialId'
>

/** 中华人民共和国仲裁法（2025修订） is that law, in a text of 2025. */
export function splitVersion(title: string): { title: string; version: string } {
  const [note = '', version = ''] = VERSION_NOTE.exec(title) ?? []
  return { title: note ? title.slice(0, -note.length).trim() : title, version }
}

/** The name of a text beside another of the same law. */
export function nameEdition(title: string, date: string): string {
  return `${splitVersion(title).title}（${date ? `${date.slice(0, 4)}年` : '日期不明'}）`
}

const VERSION_NOTE =
  /\s*[（(【[]\s*((?:19|20)\d\d)\s*年?\s*(?:修[正订改]|第[一二三四五六七八九十]+次修正)?[版本]?\s*[）)】\]]$/

/** Empty when nothing reads like a title. It may be set over several lines. */
export function guessTitle(lines: string[], isNumbered: (line: string) => boolean): string {
  const isPart = (line: string) => line !== '' && !NO_TITLE.test(line)
  let title = ''
  for (const [index, line] of lines.entries()) {
    const isNewTitle = TITLE_START.test(line) && readsLikeTitle(line) && hasClosedMarks(title)
    title = isPart(line) && (title || !isNumbered(line)) ? (isNewTitle ? line : title + line) : ''
    if (!readsLikeTitle(title)) continue
    // 中华人民共和国人民法 may go on with 院组织法.
    const next = lines[index + 1] ?? ''
    const goesOn = isPart(next) && !isNumbered(next) && !TITLE_START.test(next) && readsLikeTitle(title + next)
    if (!goesOn) return title
  }
  return lines.find((line) => line.length <= 50 && isPart(line) && !isNumbered(line)) ?? ''
}

function readsLikeTitle(text: string): boolean {
  return text.length >= 3 && text.length <= MAX_TITLE_LENGTH && TITLE_END.test(text) && hasClosedMarks(text)
}

const TITLE_END =
  /(?:法|法典|条例|规定|办法|细则|解释|决定|通则|规则|守则|规范|章程|公约|安排|修正案)(?:\s*[（(][^（）()]*[）)])?$/
/** Lines of a web page or of a collection may stand before it. */
const TITLE_START = /^(?:中华人民共和国|最高人民|全国人民代表大会)/
const MAX_TITLE_LENGTH = 120
/** Sentences, brackets, and what a decree or a notice begins with. */
const NO_TITLE =
  /[，。；：]|^[（(]|主席令|国务院令|公告$|^命令|号$|^目\s*录$|^附件|^\d|^(?:中华人民共和国)?(?:主席|总理|院长|检察长)\s/

/** 最高人民法院关于适用《中华人民共和国民法 is half a title. */
function hasClosedMarks(text: string): boolean {
  return text.split('《').length === text.split('》').length
}

/** 2004年2月4日公布的《药品经营许可证管理办法》同时废止 tells the day of another text. */
const DATE =
  '(\\d{4})\\s*年\\s*(\\d{1,2})\\s*月\\s*(\\d{1,2})\\s*日(?![^，。；《\\n]*(?:公布|发布|施行|实施|修[正订])的)'

/** `preamble` is what stands before the body, `lines` is everything. */
export function extractMetadata(preamble: string[], lines: string[]): LawMetadata {
  const head = preamble.join('\n')
  const all = lines.join('\n')
  const printed = readPrintedDates(head)
  if (printed) return { ...findIssuer(head), ...printed }
  const passed = findDates(head, `${DATE}(?!起)(?=[\\s\\S]{0,80}?(?:通过|公布|发布|修正|修订))`).slice(-1)
  // What a meeting has passed is promulgated weeks later, by a decree that ends with its own day.
  const signed = /予以?[公发]布/.test(head) ? findDates(head, `(?<=\\n)${DATE}(?=\\n|$)`) : []
  const promulgated = [...passed, ...signed].sort().at(-1) ?? ''
  // An amended text still ends with the day on which its first one came into force: its own may stand below the title.
  const inForce = findDates(all, `自\\s*${DATE}起(?:施行|实施|实行)`).sort().at(-1)
  const isAtOnce = /自公布之日起(?:施行|实施)/.test(all)
  const effective = inForce ?? (isAtOnce ? promulgated : (findDates(head, `${DATE}(?=.{0,20}公布施行)`)[0] ?? ''))
  const isOfFirstText = effective < promulgated
  return { ...findIssuer(head), promulgationDate: promulgated, effectiveDate: isOfFirstText ? '' : effective }
}

/** The line that the program's own exports have below the title, in a PDF without its blanks, and the particulars with which
 *  the databases of laws begin a text. Null in another document. */
function readPrintedDates(head: string) {
  const day = '(\\d{4})[-.年](\\d{1,2})[-.月](\\d{1,2})'
  const find = (...patterns: string[]) => patterns.flatMap((pattern) => findDates(head, pattern))[0] ?? ''
  const promulgationDate = find(`公布日期[:：] ?${day}`, `${day} ?公布`)
  const effectiveDate = find(`施行日期[:：] ?${day}`, `自 ?${day} ?起施行`)
  return promulgationDate || effectiveDate ? { promulgationDate, effectiveDate } : null
}

/** Where a text says of itself that it no longer holds: 已废止 in this program's exports, 时效性：失效 in those of databases. A
 *  sentence speaks of another text. */
export function findArchivedStatus(head: string): string | undefined {
  const lines = head.split('\n').filter((line) => !/[，。；]/.test(line))
  const words = lines.flatMap((line) => line.split(/[·：:（）()【】[\]]/)).map((word) => word.trim())
  if (words.includes('失效')) return 'repealed'
  return ARCHIVED_LAW_STATUSES.find((status) => words.includes(LAW_STATUS_LABELS[status as LawStatus]))
}

function findIssuer(head: string) {
  const [, place, committee = ''] = LOCAL_CONGRESS.exec(head) ?? []
  return {
    issuingAuthority: place
      ? `${place}人民代表大会${committee}`
      : (AUTHORITIES.find(([pattern]) => pattern.test(head))?.[1] ?? ''),
    officialId: (DECREE.exec(head)?.[0] ?? '').replace(/\s/g, ''),
  }
}

/** 海东市第二届人民代表大会常务委员会. The first that is named has passed the text, the next has approved it. */
const LOCAL_CONGRESS =
  /([^\s\d年月日（）()《》，。、·]{1,12}?(?:省|市|自治区|自治州|自治县))(?:第[^\s届]{1,4}届)?人民代表大会(常务委员会)?/

const AUTHORITIES: [RegExp, string][] = [
  [/人民代表大会常务委员会|常务委员会第.{0,15}次会议/, '全国人民代表大会常务委员会'],
  [/全国人民代表大会/, '全国人民代表大会'],
  [/国务院令|国务院常务会议|国务院第.{0,10}次常务会议/, '国务院'],
  [/最高人民法院/, '最高人民法院'],
  [/最高人民检察院/, '最高人民检察院'],
]
const DECREE = /(?:主席令|国务院令)[\s\S]{0,20}?第\s*[一二三四五六七八九十百零〇两\d]+\s*号/

function findDates(text: string, pattern: string): string[] {
  return Array.from(text.matchAll(new RegExp(pattern, 'g')), ([, year = '', month = '', day = '']) => {
    return `${year}-${month.padStart(2, '0')}-${day.padStart(2, '0')}`
  })
}

const NOTE = '(?:（[^）]*）)?$'

/** The first that matches decides. */
const EFFECT_LEVEL_RULES: [RegExp, string][] = [
  [/^中华人民共和国宪法/, '宪法'],
  [new RegExp(`^最高人民(?:法院|检察院).*(?:解释|规定|批复|决定)${NOTE}`), '司法解释'],
  [/^全国人民代表大会常务委员会关于.*的解释$/, '法律解释'],
  [new RegExp(`^中华人民共和国.+修正案${NOTE}`), '修正案'],
  [new RegExp(`^(?:中华人民共和国)?监察[^。]*(?:条例|规定)${NOTE}`), '监察法规'],
  [new RegExp(`^中华人民共和国.+法典?${NOTE}`), '法律'],
  [/^(?:第五届)?全国人民代表大会(?:常务委员会)?关于/, '法律'],
  [new RegExp(`^中华人民共和国.+(?:条例|实施细则)${NOTE}`), '行政法规'],
  [/(?:省|自治区|市)人民代表大会.*(?:条例|规定|办法|决定)$/, '地方性法规'],
]

/** The level of validity that a title tells; empty when it tells none. */
export function inferLawCategory(title: string): string {
  return EFFECT_LEVEL_RULES.find(([pattern]) => pattern.test(title.trim()))?.[1] ?? ''
}
