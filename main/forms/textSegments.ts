// A text cut at its marks and blanks, with the numbers and days that rules have found in it: 原告：, 张三, 男, 身份证号 with its value.

import type { ExtractedValue } from '../../shared/documents/extraction'
import { FACTS } from '../../shared/documents/facts'

export type Segment = {
  /** Up to the value or the next mark, without blanks and notes in brackets. */
  words: string
  /** In such brackets. */
  note: string
  fact?: ExtractedValue
  /** What stands right behind the value. */
  rest: string
  hasColon: boolean
  isLineStart: boolean
}

/** What may stand before a value to tell its kind, by the field of the extraction. */
export const VALUE_LABELS = new Map<string, RegExp>(
  (['idCard', 'uscc', 'phone', 'date'] as const).map((kind) => [kind, new RegExp(`${FACTS[kind].label}$`)]),
)

export function splitSegments(text: string, extracted: ExtractedValue[]): Segment[] {
  const facts = extracted.filter(({ field }) => VALUE_LABELS.has(field))
  // Some identity numbers pass for credit codes too.
  const factAt = new Map(facts.toReversed().map((fact) => [fact.sourceOffset, fact]))
  const marked = markValues(text, facts)
  let isLineStart = true
  return [...marked.matchAll(SEGMENT)].flatMap(({ index, groups = {} }) => {
    const { part = '', colon, mark } = groups
    const [words = '', rest = ''] = part.replaceAll(BLANK, '').split(VALUE)
    const fact = part.includes(VALUE) ? factAt.get(index + part.indexOf(VALUE)) : undefined
    const isEmpty = !fact && (words === '' || NUMBERING.test(words))
    const end = index + part.length
    const segment = {
      words: words.replace(/^\d+[.．]/, ''),
      note: BRACKETS.exec(text.slice(index, end))?.[1] ?? '',
      fact,
      rest: rest + (/^[（(]([^（()）\n]*)/.exec(text.slice(end, end + MAX_NOTE_LENGTH))?.[1] ?? ''),
      hasColon: colon !== undefined,
      isLineStart,
    }
    isLineStart = mark === '\n' || (isLineStart && isEmpty)
    return isEmpty ? [] : [segment]
  })
}

/** These stand in the text for a value, and for each character that doesn't count. No text has them. */
const VALUE = '\ue001'
const BLANK = '\ue000'
const SEGMENT = /(?<part>[^\s，,；;。：:、|/（）()“”"]*)(?:(?<colon>\s{0,9}[：:])|(?<mark>[\s\S])|$)/g
const MAX_NOTE_LENGTH = 40
const NUMBERING = /^[\d一二三四五六七八九十]{1,3}$/
const BRACKETS = /[（(]([^（()）\n]*)[）)]/
/** 身份证号：110…, also in two lines or cells. */
const LABEL_BEFORE_VALUE = new RegExp(
  `(?:${Array.from(VALUE_LABELS.values(), ({ source }) => source.slice(0, -1)).join('|')})[为是]?\\s{0,9}[：:]?\\s{0,9}(?=${VALUE})`,
  'g',
)
const SHORT_NOTE = `[（(][^（()）\\n${VALUE}]{0,${MAX_NOTE_LENGTH}}[）)]`
/** A note beside a name tells more of the same person. Beside 电话 or a number it may name another, and 原告（代理人） does. */
const NOTE = new RegExp(
  `(?<=代表人)${SHORT_NOTE}|` +
    `(?<!电话|手机|方式|号码|${BLANK})(?![（(][^（()）]{0,9}(?:代理|代表|联系|监护|经办|负责))${SHORT_NOTE}`,
  'g',
)
/** 张　三 is how print sets two characters as wide as three. */
const WIDE_NAME = /(?<![一-龥])([一-龥])([ \u3000]{1,4})([一-龥])(?![一-龥])/g

/** All characters keep their places. */
function markValues(text: string, facts: ExtractedValue[]): string {
  let marked = ''
  for (const { sourceOffset, sourceText = '' } of facts) {
    if (sourceOffset < marked.length) continue
    marked += text.slice(marked.length, sourceOffset) + VALUE.padEnd(sourceText.length, BLANK)
  }
  return (marked + text.slice(marked.length))
    .replace(LABEL_BEFORE_VALUE, (label) => label.replace(/[\s：:]/g, BLANK))
    .replace(NOTE, (note) => BLANK.repeat(note.length))
    .replace(WIDE_NAME, (_name, first, blanks, second) => first + BLANK.repeat(blanks.length) + second)
}
