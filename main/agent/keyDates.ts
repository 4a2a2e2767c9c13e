// Key dates as a model proposes them: where they are wrong, what a lawyer had better look at, and which deadlines they would
// start. The dates of these come from the deadline engine alone.

import type { ApprovalPreview } from '../../shared/agent/tools'
import { asRecord } from '../../shared/base/asRecord'
import { isValidIsoDate } from '../../shared/base/dates'
import { parseJson } from '../../shared/base/parseJson'
import { computeDeadlines } from '../../shared/folders/deadlines'
import type { AnchorType } from '../../shared/folders/deadlineTypes'
import { ANCHOR_LABELS } from '../../shared/folders/deadlineTypes'
import type { PreparedCall } from './agentTool'
import type { AgentToolDeps, KeyDate } from './toolDeps'

/** Fields beyond those of a key date stay on it. */
export function parseAnchors(raw: string): KeyDate[] {
  const anchors = parseJson(raw)
  if (anchors === undefined) {
    throw new Error('anchorsJson 不是合法 JSON。写成 [{"type":"…","date":"2026-11-09","basis":"…"}] 再调一次')
  }
  if (!Array.isArray(anchors) || anchors.length === 0) {
    throw new Error('anchorsJson 至少要有一个锚点；没有起算日就算不出期限，先去材料里找送达日或判决日')
  }
  const fields = anchors.map(asRecord)
  if (fields.some(({ type }) => anchorLabel(type) === undefined)) {
    throw new Error(`锚点类型不正确，可选值：${JSON.stringify(ANCHOR_LABELS)}`)
  }
  const undated = fields.find(({ date }) => !isValidIsoDate(date))
  if (undated) throw new Error(`锚点日期要写成 2026-11-09 这样的格式，收到的是「${undated.date ?? ''}」`)
  const baseless = fields.find(({ basis }) => String(basis ?? '').trim() === '')
  if (baseless) {
    throw new Error(`锚点「${baseless.type}」缺 basis：每个起算日都要说清是从哪看来的，否则用户没法核对`)
  }
  if (fields.some(({ interruptions = [] }) => !isListOfDates(interruptions))) {
    throw new Error('interruptions 要写成 [{"date":"2026-11-09","reason":"…"}]，没有中断就不要这个字段')
  }
  return fields.map((anchor) => ({ ...anchor, basis: String(anchor.basis) }) as KeyDate)
}

function isListOfDates(interruptions: unknown): boolean {
  return Array.isArray(interruptions) && interruptions.every((item) => isValidIsoDate(asRecord(item).date))
}

/** Undefined for what is no type of the deadline engine. */
export function anchorLabel(type: unknown): string | undefined {
  return typeof type === 'string' && Object.hasOwn(ANCHOR_LABELS, type) ? ANCHOR_LABELS[type as AnchorType] : undefined
}

/** What the user had better look at before these are stored. */
export function judgeKeyDates(
  deps: AgentToolDeps,
  folderId: string,
  keyDates: KeyDate[],
): Pick<PreparedCall, 'caution' | 'isDoubtful'> {
  const isNew = newInFolder(deps, folderId)
  const isDoubtful = keyDates.some((keyDate) => isNew(keyDate) && deps.findDate(keyDate.date, folderId) !== 'whole')
  const cautions = keyDates.map((keyDate) => {
    const { type, date } = keyDate
    if (!isNew(keyDate)) return `本案已有「${anchorLabel(type)}」${date}，不会重复添加。`
    const found = deps.findDate(date, folderId)
    if (found === 'without year') return `原文没有写年份，这里按 ${date.slice(0, 4)} 年算。`
    return found === 'whole' ? '' : `任务、材料和本案记录里都没有写明 ${date} 这一天，请先核对。`
  })
  return { caution: cautions.filter(Boolean).join('\n') || undefined, isDoubtful }
}

/** The card names the deadlines too, since they are stored with the key dates. */
export function previewKeyDates(
  deps: AgentToolDeps,
  folderId: string | null,
  preview: ApprovalPreview,
  keyDates: KeyDate[],
): ApprovalPreview {
  const deadlines = computeDeadlines(keyDates.filter(newInFolder(deps, folderId)).map(withoutInterruptions))
  if (deadlines.length === 0) return preview
  const lines = deadlines.map(({ due, ruleLabel }) => `${due} ${ruleLabel}`)
  return { ...preview, after: `${preview.after}\n\n一并存入按法条算出的期限：\n${lines.join('\n')}` }
}

function newInFolder({ readFolder }: AgentToolDeps, folderId: string | null): (keyDate: KeyDate) => boolean {
  const events = (folderId && readFolder(folderId)?.events) || []
  return ({ type, date }) => !events.some((event) => event.anchorType === type && event.date === date)
}

/** As a case folder stores it. Interruptions have no place there: a deadline that counted them would change at once. */
export function withoutInterruptions({ type, date, basis }: KeyDate): KeyDate {
  return { type, date, basis }
}
