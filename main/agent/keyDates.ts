// Key dates as a model proposes them: where they are wrong, what a lawyer had better look at, and which deadlines they would
// start. The dates of these come from the deadline engine alone.

import type { ApprovalPreview } from '../../shared/agent/tools'
import { describeDoubts } from '../../shared/ai/doubts'
import { asRecord } from '../../shared/base/asRecord'
import { isValidIsoDate, localDateString } from '../../shared/base/dates'
import { parseModelJson } from '../../shared/base/parseJson'
import { normalizeChineseDate } from '../../shared/documents/extraction'
import { findFacts } from '../../shared/documents/facts'
import { isOtherEvent } from '../../shared/folders/deadlineExceptions'
import { computeDeadlines, daysUntil } from '../../shared/folders/deadlines'
import {
  ANCHOR_LABELS,
  type AnchorType,
  type ContractDeadline,
  type DeadlineAnchor,
} from '../../shared/folders/deadlineTypes'
import { dueLabel } from '../../shared/folders/dueState'
import type { AnchorInput, FolderEvent } from '../../shared/folders/folders'
import {
  addInterruptions,
  doubtInterruptions,
  readInterruptions,
  writeInterruptions,
} from '../../shared/folders/interruptions'
import { doubtKeyDate, tellOtherDays } from '../../shared/folders/keyDates'
import { saysMore } from '../folders/events'
import { type PreparedCall, type ToolContext, ToolFault, type ToolResult, tellMiscall } from './agentTool'
import type { RunTexts } from './runTexts'
import type { AgentToolDeps, KeyDate, ReadFolder } from './toolDeps'
import { openFolder } from './toolHelpers'

/** Fields beyond those of a key date stay on it. */
export function parseAnchors(raw: string): KeyDate[] {
  const anchors = parseModelJson(raw)
  if (anchors === undefined) {
    throw new ToolFault(
      'anchorsJson 不是合法 JSON。写成 [{"type":"…","date":"2026-11-09","basis":"…"}] 再调一次',
      tellMiscall('起算日的格式读不出来'),
    )
  }
  if (!Array.isArray(anchors) || anchors.length === 0) {
    throw new ToolFault(
      'anchorsJson 至少要有一个锚点；没有起算日就算不出期限，先去材料里找送达日或判决日',
      '没有起算日，算不出期限。',
    )
  }
  const fields = anchors.map(asRecord)
  const unknown = fields.find(({ type }) => anchorLabel(type) === undefined)
  if (unknown) {
    throw new ToolFault(
      `锚点类型不正确，可选值：${JSON.stringify(ANCHOR_LABELS)}`,
      tellMiscall(`「${unknown.type ?? ''}」不是能起算期限的日期`),
    )
  }
  for (const { date } of fields) checkToolDate('锚点日期', date)
  const baseless = fields.find(({ basis }) => String(basis ?? '').trim() === '')
  if (baseless) {
    throw new ToolFault(
      `锚点「${baseless.type}」缺 basis：每个起算日都要说清是从哪看来的，否则用户没法核对`,
      tellMiscall(`没有说明「${anchorLabel(baseless.type)}」${baseless.date} 是从哪看来的`),
    )
  }
  if (fields.some(({ interruptions = [] }) => !isListOfDates(interruptions))) {
    throw new ToolFault(
      'interruptions 要写成 [{"date":"2026-11-09","reason":"…"}]，没有中断就不要这个字段',
      tellMiscall('时效中断的日期读不出来'),
    )
  }
  return fields.map((anchor) => ({ ...anchor, basis: String(anchor.basis) }) as KeyDate)
}

export function checkToolDate(name: string, date: unknown): void {
  if (isValidIsoDate(date)) return
  const given = `「${date ?? ''}」`
  throw new ToolFault(
    `${name} 要写成 2026-11-09 这样的格式，收到的是${given}`,
    tellMiscall(`${given}不是一个存在的日期`),
  )
}

function isListOfDates(interruptions: unknown): boolean {
  return Array.isArray(interruptions) && interruptions.every((item) => isValidIsoDate(asRecord(item).date))
}

/** Undefined for what is no type of the deadline engine. */
export function anchorLabel(type: unknown): string | undefined {
  return typeof type === 'string' && Object.hasOwn(ANCHOR_LABELS, type) ? ANCHOR_LABELS[type as AnchorType] : undefined
}

/** A model may call 刑事一审判决书 a 判决书, and ten days would become fifteen: where its own words tell no special period and those of
 *  the text do, these are the basis. */
export function quotePeriod(
  { texts }: Pick<AgentToolDeps, 'texts'>,
  folder: Pick<ReadFolder, 'matter'> | null,
  keyDate: KeyDate,
): KeyDate {
  const withBasis = (basis: string) => ({ ...keyDate, basis })
  const compute = (basis: string) => {
    const deadlines = computeDeadlines([{ ...withBasis(basis), matter: folder?.matter }])
    return deadlines.map(({ rule, due }) => `${rule} ${due}`).join()
  }
  const { type, date, basis } = keyDate
  const general = compute('')
  if (compute(basis) !== general) return keyDate
  const passages = [...texts.findPassages(type, date), ...texts.findNotices(type)]
  return withBasis(passages.find((passage) => compute(passage) !== general) ?? basis)
}

/** Refuses a case that is gone, and asks nobody about key dates that the case has already. */
export function prepareKeyDates<Args>(
  deps: AgentToolDeps,
  context: ToolContext,
  args: Args,
  keyDates: KeyDate[],
): PreparedCall<Args> {
  const folder = openFolder(deps, context.folderId)
  const today = readToday(deps)
  const impossible = keyDates
    .map(
      ({ type, date, interruptions }) =>
        doubtKeyDate(type, date, today) ?? doubtInterruptions(writeInterruptions(interruptions), today),
    )
    .find(Boolean)
  if (impossible) throw new ToolFault(impossible, `没有记下：${impossible}`)
  const news = keyDates.filter((keyDate) => isNews(folder, keyDate))
  if (news.length === 0) return { args, result: tellKeyDates(deps, folder.id, keyDates) }
  const doubts = news.map((keyDate) => findDoubt(deps, folder, keyDate)).filter(Boolean)
  const known = keyDates
    .filter((keyDate) => findStored(folder, keyDate))
    .map((keyDate) => `${tellStored(keyDate)}${news.includes(keyDate) ? '只补记说明' : '不会重复添加'}。`)
  const caution = [...known, ...doubts, tellWhatStays(deps, folder, keyDates)].filter(Boolean).join('\n')
  return { args, caution: caution || undefined, isDoubtful: doubts.length > 0 }
}

/** What was moved or corrected stays in the case as it was too, a day with its deadlines and a hearing with its hour: no tool deletes
 *  it. */
export function tellWhatStays(
  deps: Pick<AgentToolDeps, 'now'>,
  folder: Pick<ReadFolder, 'events' | 'matter'>,
  keyDates: KeyDate[],
): string {
  const given = keyDates.map(({ type, date }) => ({ anchorType: type, date }))
  const moved = keyDates.flatMap((keyDate) => {
    const stored = keyDate.type === 'hearing' ? findStored(folder, keyDate) : undefined
    return stored && tellsOtherHour(stored.basis, keyDate.basis)
      ? `${keyDate.date} 开庭原来的说明「${stored.basis}」`
      : []
  })
  return [
    tellOtherDays(folder.events, given, readToday(deps)),
    moved.length > 0 && `${moved.join('、')}仍在。如果时间或地点变了，请到「期限与日程」里改掉旧的。`,
  ]
    .filter(Boolean)
    .join('')
}

/** 上午9点 and 下午2点半, or two court rooms. */
function tellsOtherHour(stored: string, basis = ''): boolean {
  const told = findFacts(basis, ['hour', 'court'])
  return findFacts(stored, ['hour', 'court']).some(({ kind, value }) => {
    const values = told.filter((fact) => fact.kind === kind).map((fact) => fact.value)
    return values.length > 0 && !values.includes(value)
  })
}

/** The card names the deadlines too, since they are stored with the key dates. */
export function previewKeyDates(
  deps: AgentToolDeps,
  folderId: string | null,
  preview: ApprovalPreview,
  keyDates: KeyDate[],
): ApprovalPreview {
  const folder = openFolder(deps, folderId)
  const news = keyDates.filter((keyDate) => isNews(folder, keyDate))
  const deadlines = computeDeadlines(news.map((keyDate) => placeInCase(folder, withoutKind(keyDate))))
  if (deadlines.length === 0) return preview
  const lines = deadlines.map(({ due, rule, ruleLabel }) => `${due} ${ruleLabel}（${describeDue(deps, due, rule)}）`)
  return { ...preview, after: `${preview.after}\n\n一并存入按法条算出的期限：\n${lines.join('\n')}` }
}

/** With the deadlines as they stand in the case. */
function tellKeyDates(deps: AgentToolDeps, folderId: string, keyDates: KeyDate[]): ToolResult {
  const deadlines = deps.listStartedDeadlines(folderId, keyDates)
  const stored = keyDates.map((keyDate) => `${tellStored(keyDate)}没有重复添加。`)
  return {
    digest: [...stored, ...deadlines.map(describeDeadline)].join('\n'),
    told: [...stored, ...deadlines.map(tellDeadline)].join('\n'),
  }
}

function tellStored({ type, date }: KeyDate): string {
  return `本案已有「${anchorLabel(type)}」${date}，`
}

export function describeDeadline({ rule, due, lawRef }: ContractDeadline): string {
  return `${rule} → ${due}（依据 ${lawRef}）`
}

const RULE_ID = /（([a-z\d-]+)）$/

/** For the user, without the ids of rule and article. */
export function tellDeadline({ rule, due, state }: ContractDeadline & { state?: string }): string {
  return `${rule.replace(RULE_ID, '')} → ${due}${state ? `（${state}）` : ''}`
}

/** With how it stands today: one that is over was missed, or its key date is wrong. */
export function withState(deps: Pick<AgentToolDeps, 'now'>, deadline: ContractDeadline) {
  const [, rule] = RULE_ID.exec(deadline.rule) ?? []
  return { ...deadline, state: describeDue(deps, deadline.due, rule) }
}

function describeDue(deps: Pick<AgentToolDeps, 'now'>, date: string, rule?: string): string {
  return dueLabel({ kind: 'deadline', date, daysLeft: daysUntil(date, readToday(deps)), rule })
}

function readToday({ now = () => new Date() }: Pick<AgentToolDeps, 'now'>): string {
  return localDateString(now())
}

function isNews(folder: ReadFolder, keyDate: KeyDate): boolean {
  const stored = findStored(folder, keyDate)
  return !stored || saysMore(stored, toAnchorInput(keyDate))
}

function findStored(
  { events, matter }: Pick<ReadFolder, 'events' | 'matter'>,
  { type, date, basis }: KeyDate,
): FolderEvent | undefined {
  return events.find(
    (event) =>
      event.anchorType === type &&
      event.date === date &&
      !isOtherEvent({ basis: event.basis, kind: event.rule, matter }, type, basis),
  )
}

/** For the deadline engine. Of a key date that the case has already, what the lawyer has chosen and noted tells which period
 *  holds: the model knows it only by its day. */
export function placeInCase(folder: ReadFolder | null, keyDate: KeyDate): DeadlineAnchor {
  const { matter } = folder ?? {}
  const stored = folder && findStored(folder, keyDate)
  if (!stored) return { ...keyDate, matter }
  const basis = [...new Set([stored.basis, keyDate.basis])].filter(Boolean).join('；')
  const interruptions = readInterruptions(
    addInterruptions(stored.interruptions, writeInterruptions(keyDate.interruptions)),
  )
  return { ...keyDate, matter, basis, interruptions, kind: stored.rule }
}

/** Of the day, unless the case has it already, and of what the model says about it. */
function findDoubt({ texts }: AgentToolDeps, folder: ReadFolder, keyDate: KeyDate): string {
  const { type, date, basis, interruptions } = keyDate
  const isStored = findStored(folder, keyDate) !== undefined
  const doubt = isStored ? undefined : [texts.doubtKeyDate(type, date), suspectPeriod(texts, folder, keyDate)]
  const unfounded = [basis, writeInterruptions(interruptions)]
    .flatMap((words) => texts.findUnfounded(words, 'fact'))
    .filter((words) => normalizeChineseDate(words) !== date)
  return [doubt, describeDoubts(unfounded)].flat().filter(Boolean).join('\n')
}

/** 这是刑事案件。判决12月18日收到: what else the user has said may mean an earlier last day. Empty when it doesn't. */
export function suspectPeriod(texts: RunTexts, folder: Pick<ReadFolder, 'matter'> | null, keyDate: KeyDate): string {
  const compute = (matter: string) => computeDeadlines([{ ...withoutKind(keyDate), matter }])
  const matter = folder?.matter ?? ''
  const own = compute(matter)
  const earlier = compute(`${matter}；${texts.spoken}`).filter(({ due }) => own.every((deadline) => due < deadline.due))
  if (own.length === 0 || earlier.length === 0) return ''
  const listed = earlier.map(({ ruleLabel, due }) => `${ruleLabel}（到 ${due}）`)
  return `从你的话看，也可能适用${listed.join('、')}，请先核对。`
}

/** Whether what is computed from these may be cited: the computation repeats them. */
export function areFounded(texts: RunTexts, keyDates: KeyDate[]): boolean {
  const others = keyDates.map(({ date: _, ...words }) => words)
  return (
    keyDates.every(({ type, date }) => texts.tellsKeyDate(type, date)) &&
    texts.findUnfounded(JSON.stringify(others), 'fact').length === 0
  )
}

/** Which exception holds is for the lawyer to choose. */
function withoutKind({ type, date, basis, interruptions }: KeyDate): KeyDate {
  return { type, date, basis, interruptions }
}

export function toAnchorInput({ type, date, basis, interruptions }: KeyDate): AnchorInput {
  return { anchorType: type, date, basis, interruptions: writeInterruptions(interruptions) }
}
