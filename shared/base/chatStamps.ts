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
  const isHead = (line?: Line) => line?.kind === 'above' || line?.kind === 'before'
  // Below who wrote stands what was written. Appointments follow each other.
  const messages = lines.flatMap((line, index) => {
    const hasSpeech = line.kind === 'before' || (index + 1 < lines.length && !isHead(lines[index + 1]))
    return isHead(line) && hasSpeech ? [index] : []
  })
  const [first = Infinity] = messages
  // Other texts may follow a chat, but what begins as one is one.
  const last = first <= 1 ? Infinity : (messages.at(-1) ?? 0)
  return lines.filter((line, index) => {
    const above = lines[index - 1]
    if (isHead(line)) return messages.length > 0 && (line.speaker !== '' || !above?.isHeading)
    // Right below who wrote, a day is the message.
    const isAlone = line.kind === 'day' && above?.kind !== 'above'
    return isAlone && ((index >= first - 1 && index < last) || isHeardAgain(lines, index + 1))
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
  const [before, after] = [line.slice(0, clock?.index ?? 0), colon < 0 ? rest : rest.slice(0, colon)].map(readName)
  if (!clock || before === undefined || after === undefined || (before && after)) {
    return { start, end, moment: '', speaker: (colon > 0 && after) || '', kind: 'text', isHeading }
  }
  const stamp = { start, moment: clock[0], speaker: before || after, isHeading }
  return colon < 0 ? { ...stamp, end, kind: 'above' } : { ...stamp, end: end - rest.length + colon + 1, kind: 'before' }
}

const MAX_NAME_CHARS = 20
/** What a line tells with a moment, where it names no person: 诉讼部李律师, 催收小张. */
const HAPPENING =
  /[判裁诉辩收签款账借欠赔催辞聘罚伤亡]|开庭|庭[审前]|法[庭院]|审[理判]|送达|宣[读布]|陈述|[举质]证|立案|调解|会见|谈话|交[付货房]|[入离]职|解除|生效|时间|日期|地点/
const POST = /(?:律师|法官|书记员|助理|经理|主任|老师|总|女士|先生|[小老阿]\p{L})$/u

/** Empty where nothing stands, and undefined for what is no name. */
function readName(text: string): string | undefined {
  if (text.length > MAX_HEAD_CHARS) return undefined
  // Behind a name may stand its number or address.
  const name = text.replace(/[（(<【[][^）)>】\]]*[）)>】\]]|^[^\p{L}\d]+|[^\p{L}\d]+$/gu, '')
  if (name.length > MAX_NAME_CHARS || /[，。；！？、：:]|^\d+$/.test(name)) return undefined
  return HAPPENING.test(name) && !POST.test(name) ? undefined : name
}

/** Whether the line begins with somebody who speaks more than once. The parties of a contract sign it above the day. */
function isHeardAgain(lines: readonly Line[], index: number): boolean {
  const speaker = lines[index]?.speaker
  if (!speaker || /[甲乙丙丁]方/.test(speaker)) return false
  return lines.filter((line) => line.speaker === speaker).length > 1
}
