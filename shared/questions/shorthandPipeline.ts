// What is taken from quick notes, for the user to confirm. Numbers, names and sums come from rules alone. A key date must
// stand in the notes where the model says that it does: one that it worked out looks credible and is a day off, and so is
// the deadline. Whatever is refused is listed with its reason.

import { blankChatStamps, type ChatStamp, dropMoments, findChatStamps } from '../base/chatStamps'
import { clipExcerpt } from '../base/clipText'
import { isValidIsoDate } from '../base/dates'
import { parseAmount } from '../base/numbers'
import { extractByRules, normalizeChineseDate } from '../documents/extraction'
import { isDeterministicField } from '../documents/extractionFields'
import { findFacts } from '../documents/facts'
import { findMistypedNumbers } from '../documents/mistypedNumbers'
import { computeDeadlines } from '../folders/deadlines'
import { ANCHOR_LABELS, type AnchorType, type DeadlineAnchor } from '../folders/deadlineTypes'
import { doubtKeyDate, tellsOnlyMaking } from '../folders/keyDates'
import { readSetPeriod, writePeriod } from '../folders/ownPeriods'
import { SHORTHAND_TEMPLATES, type ShorthandExtraction, type ShorthandTemplateKey } from './shorthandPrompts'

export type ShorthandFact = {
  field: string
  value: string
  source: string
  method: 'rule' | 'llm'
  confidence: number
}
export type ShorthandAnchor = {
  anchorType: AnchorType
  date: string
  basis: string
  title: string
  /** The period that the court has set, where the notes tell it. */
  kind?: string
}
export type ShorthandRejection = {
  what: string
  reason: string
  /** Of a key date, whose deadline is now missing. */
  anchorType?: AnchorType
  /** As the model told it, for the lawyer to check. */
  date?: string
}

export type ShorthandDraft = {
  template: ShorthandTemplateKey
  /** In the order of the notes. */
  ruleFacts: ShorthandFact[]
  narrativeFacts: ShorthandFact[]
  anchors: ShorthandAnchor[]
  rejected: ShorthandRejection[]
  /** What is missing, for the user. */
  notice?: string
  /** The end of notes that are too long to be read at once. */
  unread?: string
}

/** The names under which the facts of the rules are stored; court forms look for them. */
export const FIELD_LABELS: Readonly<Record<string, string>> = {
  idCard: '身份证号',
  uscc: '统一社会信用代码',
  phone: '联系电话',
  caseNumber: '案号',
  amount: '涉案金额',
  date: '日期',
  interestRate: '约定利率',
  address: '地址',
  name: '当事人',
}

type DraftInput = {
  template: ShorthandTemplateKey
  text: string
  /** Null when no model has read the notes. */
  extraction: ShorthandExtraction | null
  /** Of each name the forms that the notes may have: a model may quote one in place of the other. */
  names?: string[][]
  /** What in a model's words the notes don't bear out. */
  findDoubt?: (value: string) => string | undefined
  /** What is served can't lie ahead of it. */
  today?: string
}

export function buildShorthandDraft({
  template,
  text,
  extraction,
  names = [],
  findDoubt,
  today = '9999-12-31',
}: DraftInput): ShorthandDraft {
  const notes = readNotes(text, names)
  const draft: ShorthandDraft = {
    template,
    ruleFacts: findRuleFacts(text, notes.stamps),
    narrativeFacts: [],
    anchors: [],
    rejected: findMistypedNumbers(text).map(({ label, written }) => ({
      what: `${label}：${written}`,
      reason: '校验不通过，没有收进来。请对照原件更正后手工填写。',
    })),
  }
  for (const [field, value] of Object.entries(extraction?.narrative ?? {})) {
    const reason = refuseField(field, template) ?? findDoubt?.(value)
    if (reason) draft.rejected.push({ what: `${field}：${value}`, reason })
    else draft.narrativeFacts.push({ field, value, source: '由速记整理', method: 'llm', confidence: 0.8 })
  }
  for (const anchor of extraction?.anchors ?? []) {
    const checked = checkAnchor(anchor, notes, today)
    if ('reason' in checked) draft.rejected.push(checked)
    else draft.anchors.push(checked)
  }
  return draft
}

/** Every date that the text writes out with its year, as "YYYY-MM-DD". */
export function datesInText(text: string): Set<string> {
  return new Set(findFacts(text, ['date']).map(({ value }) => value))
}

/** The first mention of a value is taken for the main one. The days on which a chat was written are no facts of the case. */
function findRuleFacts(text: string, stamps: readonly ChatStamp[]): ShorthandFact[] {
  const facts = new Map<string, ShorthandFact>()
  const isInStamp = (offset: number) => stamps.some(({ start, end }) => start <= offset && offset < end)
  // 我的电话 tells nobody's without who wrote it.
  const quote = (words: string, offset: number) => {
    const speaker = /我|本人/.test(words) ? stamps.findLast(({ end }) => end <= offset)?.speaker : ''
    return speaker && !words.includes(speaker) ? `${speaker}：${words}` : words
  }
  for (const { field, value, sourceQuote, sourceOffset } of extractByRules(text)) {
    // 人民币伍万元整（¥50,000） is one sum.
    const key = `${field} ${field === 'amount' ? parseAmount(value) : value}`
    if (facts.has(key) || (field === 'date' && isInStamp(sourceOffset))) continue
    facts.set(key, {
      field: FIELD_LABELS[field] ?? field,
      value,
      source: quote(sourceQuote, sourceOffset),
      method: 'rule',
      confidence: 1,
    })
  }
  return [...facts.values()]
}

function refuseField(field: string, template: ShorthandTemplateKey): string | null {
  if (isDeterministicField(field) || Object.values(FIELD_LABELS).includes(field)) {
    return '这是可校验字段，只接受本机规则识别的结果，不采用模型给的值。'
  }
  const { label, fields } = SHORTHAND_TEMPLATES[template]
  if ((fields as readonly string[]).includes(field)) return null
  return `不是「${label}」模板里的字段，没有收进来。需要的话手工加一条。`
}

/** As long as the sentence of a fact. */
const MAX_BASIS_CHARS = 200

type ExtractedAnchor = ShorthandExtraction['anchors'][number]

function checkAnchor(
  { type, date: written, quote }: ExtractedAnchor,
  notes: Notes,
  today: string,
): ShorthandAnchor | ShorthandRejection {
  const label = isAnchorType(type) ? ANCHOR_LABELS[type] : undefined
  if (!label || !isAnchorType(type)) {
    const labels = Object.values(ANCHOR_LABELS).join('、')
    return { what: `${type} ${written}`, reason: `认不出这个事件类型，没法按法条算期限。可选的类型：${labels}。` }
  }
  const date = normalizeChineseDate(written)
  if (!isValidIsoDate(date)) {
    return {
      what: `${label} ${written}`,
      anchorType: type,
      reason: '日期读不出来或这一天并不存在，期限算不了。请手工填这个日期。',
    }
  }
  const passages = quote ? notes.findPassages(quote) : []
  const reason =
    refuseDate(date, quote, passages, notes) ?? refuseMaking(type, date, notes) ?? doubtKeyDate(type, date, today)
  if (reason) return { what: `${label} ${date}`, anchorType: type, date, reason }
  // As the notes have it: the quote may have another form of a name.
  const proof = passages.find((passage) => datesInText(passage).has(date)) ?? passages[0]
  const told = proof ? clipExcerpt(proof.replace(/\s+/g, ' '), MAX_BASIS_CHARS) : '速记记录'
  const named = proof ? addKind({ type, date, basis: told }, proof, notes) : told
  const basis = addSetPeriod({ type, date, basis: named }, notes)
  const period = readSetPeriod({ type, basis })
  return { anchorType: type, date, basis, title: label, ...(period && { kind: writePeriod(period) }) }
}

/** 收到民事裁定书。裁定冻结我方账户。 Which paper it is may only stand in the next sentence: where that means less time, it belongs to
 *  the basis. */
function addKind(anchor: DeadlineAnchor & { basis: string }, proof: string, { spoken }: Notes): string {
  const [next = ''] = spoken
    .slice(spoken.indexOf(proof) + proof.length)
    .trimStart()
    .split(SENTENCE_END)
  const withNext = joinSentence(anchor.basis, next)
  const findFirst = (basis: string) => computeDeadlines([{ ...anchor, basis }])[0]?.due ?? ''
  // Another day is another event.
  const isOther = findFacts(next, ['date', 'day']).length > 0
  return !isOther && findFirst(withNext) !== '' && findFirst(withNext) < findFirst(anchor.basis)
    ? withNext
    : anchor.basis
}

function joinSentence(basis: string, sentence: string): string {
  return `${basis.replace(/[。；\s]*$/, '')}；${sentence.trim()}`
}

/** 收到举证通知书。举证期限七日。 Of its period a paper may tell in another sentence: where that moves the last day, it belongs
 *  to the basis. */
function addSetPeriod(anchor: { type: AnchorType; date: string; basis: string }, { sentences }: Notes): string {
  const dueDays = (basis: string) =>
    new Map(computeDeadlines([{ ...anchor, basis }]).map(({ rule, due }) => [rule, due]))
  const known = dueDays(anchor.basis)
  const join = (sentence: string) => joinSentence(anchor.basis, sentence)
  // A loan that ends some day tells nothing of a freeze.
  const more = sentences.find((sentence) => {
    if (!/举证|证据|冻结|查封|扣押/.test(sentence)) return false
    const told = [...dueDays(join(sentence))]
    return (
      told.length === known.size &&
      told.every(([rule]) => known.has(rule)) &&
      told.some(([rule, due]) => known.get(rule) !== due)
    )
  })
  return more ? join(more) : anchor.basis
}

function isAnchorType(type: string): type is AnchorType {
  return Object.hasOwn(ANCHOR_LABELS, type)
}

const NOT_IN_NOTES =
  '这个日期在原文里找不到对应的完整日期（可能是把「上周」之类的说法换算出来的）。期限差一天就会错，请手工确认后再填。'

function refuseDate(date: string, quote: string | undefined, passages: readonly string[], notes: Notes): string | null {
  if (!datesInText(notes.spoken).has(date)) return NOT_IN_NOTES
  if (!quote) return null
  if (passages.length === 0) return '附的原文依据在材料里找不到，无法核对，没有收进来。'
  const told = dropMoments(quote, notes.stamps)
  const days = daysNamedIn(told)
  if (days.length > 0) {
    return days.some((day) => date.endsWith(day))
      ? null
      : '附的原文依据写的是另一天，证明不了这个日期。请手工确认后再填。'
  }
  if (UNCOUNTED_DAY.test(told)) return NOT_IN_NOTES
  return passages.some((passage) => datesInText(passage).has(date)) ? null : NOT_IN_NOTES
}

function refuseMaking(type: AnchorType, date: string, { spoken }: Notes): string | undefined {
  const clauses = spoken.split(/[，,。；\n]/).filter((clause) => datesInText(clause).has(date))
  if (clauses.length === 0 || clauses.some((clause) => !tellsOnlyMaking(type, clause))) return undefined
  return '原文写的是作出或落款的日子，期限从收到那天起算。请手工填收到的日期。'
}

/** As the ends of a full date: "-03-10" for 3月10日, and "-10" for 10号. */
function daysNamedIn(quote: string): string[] {
  return findFacts(quote, ['date', 'day', 'span']).flatMap(({ kind, value, start, end }) => {
    if (kind === 'date') return value
    // 举证期限七日
    if (kind === 'span' && /(?:期限|期间|限期|举证期)[为是：]?\s*$/.test(quote.slice(0, start))) return []
    // Neither 15日内 nor 10号楼, and no 3天 or 5个工作日.
    if (!/(?<!工作|自然)[日号]$/.test(quote.slice(0, end)) || /[内以之楼院线室门]/.test(quote.charAt(end))) return []
    return `-${value.replace('日', '').padStart(2, '0')}`
  })
}

/** A day that has to be worked out first, or one without its year: 周五送达, 三天后收到, 3.10签收. */
const UNCOUNTED_DAY = new RegExp(
  [
    '[昨今明后次隔翌][天日]|昨晚|今[早晚]|前天|第二天|前[几两些][天日]|月[初底末]',
    '[几两一二三四五六七八九十\\d]+(?:天|周|个月)[之以]?[前后]',
    '[上本这下]个?(?:周|星期|礼拜|月)|[一二三四五六七八九十]月[初一二三四五六七八九十]+[日号]?',
    // 周一鸣 is a name, and 3.10 may be a sum.
    '(?:(?:周|星期|礼拜)[一二三四五六日天]|\\d{1,2}[./]\\d{1,2})(?=[才就去来上下收送签拿领到开])',
  ].join('|'),
)

type Notes = {
  stamps: readonly ChatStamp[]
  /** Without the time stamps of a chat: they tell when something was written, not when it happened. */
  spoken: string
  /** Of `spoken`. */
  sentences: readonly string[]
  /** The sentences in which the quote stands, at each of its places. */
  findPassages: (quote: string) => string[]
}

const SENTENCE_END = /(?<=[\n。；])/

function readNotes(text: string, names: string[][]): Notes {
  // A time stamp belongs to no sentence, yet a quote may begin with it.
  const loose = text.split(SENTENCE_END).map((sentence) => loosen(sentence, names))
  const whole = loose.join('')
  const spoken = blankChatStamps(text)
  // A stamp holds no sentence's end.
  const spokenSentences = spoken.split(SENTENCE_END)
  return {
    stamps: findChatStamps(text),
    spoken,
    sentences: spokenSentences,
    findPassages(quote) {
      const wanted = loosen(quote, names)
      const passages: string[] = []
      for (let start = whole.indexOf(wanted); wanted && start >= 0; start = whole.indexOf(wanted, start + 1)) {
        const end = start + wanted.length
        let place = 0
        const around = spokenSentences.filter((_, index) => {
          const from = place
          place += loose[index]?.length ?? 0
          return from < end && place > start
        })
        passages.push(around.join(''))
      }
      return passages
    },
  }
}

/** A quote may differ from the notes in blanks and in these marks, and in which form of a name it has. */
function loosen(text: string, names: string[][]): string {
  let loose = text.replace(/[\s，。；：、！？（）"']/g, '')
  const forms = names.flatMap((own, index) => own.map((form) => ({ form, token: `\0${index}\0` })))
  for (const { form, token } of forms.sort((one, other) => other.form.length - one.form.length)) {
    loose = loose.replaceAll(form.replace(/[\s（）]/g, ''), token)
  }
  return loose
}
