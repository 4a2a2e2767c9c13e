// The time stamps of a pasted chat: who wrote a message, and when. That day is not the day of what the message tells, and a
// deadline that begins on it is wrong. So in doubt a line is a stamp: whoever misses a date can enter it by hand.

export type ChatStamp = {
  /** Where it stands in the text, with the colon behind it. */
  start: number
  end: number
  /** Date and time as they are written. */
  moment: string
  /** Who wrote; empty where only the time stands. */
  speaker: string
}

/** In the order of the text: 2026-03-06 09:12 张三 above a message, 张三(3月6日 上午9:12)： before one, a moment or a day alone between
 *  two. A line that says what happened is none, nor are appointments that follow each other. */
export function findChatStamps(text: string): ChatStamp[] {
  const lines = Array.from(text.matchAll(/^.*\S.*$/gm), ({ 0: line, index }) => readLine(line, index))
  const isRepeated = findRepeated(lines.map(({ speaker }) => speaker))
  const isHead = lines.map(({ kind, speaker }) => {
    return (kind === 'above' || kind === 'before') && !isHappening(speaker, isRepeated.has(speaker))
  })
  // Below who wrote stands what was written. Appointments follow each other.
  const messages = lines.flatMap(({ kind }, index) => {
    return isHead[index] && (kind === 'before' || isHead[index + 1] === false) ? [index] : []
  })
  const [first = Infinity] = messages
  // Other texts may follow a chat, but what begins as one is one.
  const last = first <= 1 ? Infinity : (messages.at(-1) ?? 0)
  return lines.filter(({ kind, speaker }, index) => {
    const above = lines[index - 1]
    if (isHead[index]) return messages.length > 0 && (speaker !== '' || !above?.isHeading)
    // Right below who wrote, a day is the message.
    if (kind !== 'day' || above?.kind === 'above') return false
    const next = lines[index + 1]?.speaker ?? ''
    return (index >= first - 1 && index < last) || (isRepeated.has(next) && isTalker(next))
  })
}

/** With blanks in place of the stamps, so that all else keeps its place. */
export function blankChatStamps(text: string): string {
  let blanked = ''
  for (const { start, end } of findChatStamps(text)) {
    blanked += text.slice(blanked.length, start) + ' '.repeat(end - start)
  }
  return blanked + text.slice(blanked.length)
}

/** For a quote, in which a stamp may have lost its line. */
export function dropMoments(quote: string, stamps: readonly ChatStamp[]): string {
  const figures = (moment: string) => moment.replace(/\D/g, '')
  const known = new Set(stamps.map(({ moment }) => figures(moment)))
  return quote.replace(new RegExp(MOMENT, 'g'), (moment) => (known.has(figures(moment)) ? '' : moment))
}

function findRepeated(speakers: readonly string[]): Set<string> {
  const lastPlaces = new Map(speakers.map((speaker, index) => [speaker, index]))
  return new Set(speakers.filter((speaker, index) => speaker && lastPlaces.get(speaker) !== index))
}

type Line = ChatStamp & {
  /** A stamp `above` its message or `before` it, a `day` alone, or any other `text`, whose speaker stands before a colon. */
  kind: 'above' | 'before' | 'day' | 'text'
  /** 开庭时间, above its moment. */
  isHeading: boolean
}

const DAY = '(?:\\d{4}\\s*[-/.年]\\s*)?\\d{1,2}\\s*[-/.月]\\s*\\d{1,2}\\s*[日号]?'
const WEEKDAY = '[（(]?(?:星期|周)[一二三四五六日天][）)]?'
const CLOCK = '(?:(?:[上下中]午|凌晨|早上|晚上)\\s*)?(?:[01]?\\d|2[0-3])[:：][0-5]\\d(?:[:：][0-5]\\d)?(?!\\d)'
const MOMENT = `(?<!\\d)(?:(?:${DAY}|[昨今]天)[\\s,，]*)?(?:${WEEKDAY}\\s*)?${CLOCK}`
const CLOCKED = new RegExp(MOMENT)
const DAY_ALONE = new RegExp(
  `^[\\s\\-—–]*\\d{4}\\s*[-/.年]\\s*\\d{1,2}\\s*[-/.月]\\s*\\d{1,2}\\s*日?\\s*(?:${WEEKDAY})?[\\s\\-—–]*$`,
)
/** Who wrote stands near the beginning of the line. */
const MAX_HEAD_CHARS = 60

function readLine(line: string, start: number): Line {
  const end = start + line.length
  const isHeading = /(?:时间|日期)[：:]?\s*$/.test(line)
  if (DAY_ALONE.test(line)) return { start, end, moment: line.trim(), speaker: '', kind: 'day', isHeading }
  const clock = CLOCKED.exec(line.slice(0, MAX_HEAD_CHARS))
  const rest = clock ? line.slice(clock.index + clock[0].length) : line
  const colon = rest.search(/[：:]/)
  if (!clock && colon < 1) return { start, end, moment: '', speaker: '', kind: 'text', isHeading }
  const [before, after] = [line.slice(0, clock?.index ?? 0), colon < 0 ? rest : rest.slice(0, colon)].map(readName)
  if (!clock || before === undefined || after === undefined || (before && after)) {
    return { start, end, moment: '', speaker: (colon > 0 && after) || '', kind: 'text', isHeading }
  }
  const stamp = { start, moment: clock[0], speaker: before || after, isHeading }
  return colon < 0 ? { ...stamp, end, kind: 'above' } : { ...stamp, end: end - rest.length + colon + 1, kind: 'before' }
}

const MAX_NAME_CHARS = 20

/** Empty where nothing stands, and undefined for what is no name. */
function readName(text: string): string | undefined {
  if (text.length > MAX_HEAD_CHARS) return undefined
  // Behind a name may stand its number or address.
  const name = text.replace(/[（(<【[][^）)>】\]]*[）)>】\]]|^[^\p{L}\d]+|[^\p{L}\d]+$/gu, '')
  return name.length > MAX_NAME_CHARS || /[，。；！？、：:]|^\d{1,4}$/.test(name) ? undefined : name
}

/** What a lawyer notes with a moment. */
const HAPPENING =
  /第.{1,2}次|(?<![已待未])(?:开庭|庭[审前]|法[庭院]|审理|宣[读布判]|判决书?|裁[定决]书?|送达|签[收订约]|收到|领取|生效|调解书?|[举质]证|证据|答辩|立案|会见|谈话|到庭|交[付货房]|[入离]职|时间|日期|地点)/g
/** Lawyers file people under their cases, as 王五借款判决案 or 王五已立案. */
const PERSON = /(?:律师|法官|书记员|助理|经理|主任|老师|总|女士|先生|[小老阿]\p{L}|案|纠纷|客户|当事人|委托人)$/u

/** Whether these words say what happened, and not who wrote. Only who wrote stands at several moments with words of his own. */
function isHappening(words: string, isRepeated: boolean): boolean {
  const rest = words.replace(HAPPENING, '').trim()
  return rest !== words && (rest === '' || !(isRepeated || PERSON.test(words)))
}

/** The parties of a contract sign it above the day. */
function isTalker(speaker: string): boolean {
  return !/[甲乙丙丁]方/.test(speaker) && !isHappening(speaker, false)
}
