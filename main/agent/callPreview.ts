// What the approval card says of a tool call that has no preview of its own: its arguments, in the user's words.

import type { ApprovalPreview } from '../../shared/agent/tools'
import { writeInterruptions } from '../../shared/folders/interruptions'
import type { ToolContext } from './agentTool'
import { anchorLabel, parseAnchors } from './keyDates'
import type { AgentToolDeps } from './toolDeps'

const TITLES = new Map([
  ['folder_add_event', '记入案件时间线'],
  ['doc_fill_form', '导出要素式文书'],
  ['cal_create_deadline', '按起算日新增期限'],
  ['cal_export_ics', '导出本案日程'],
  ['dir_open', '在文件管理器中打开'],
  ['ocr_image', '识别图片文字'],
])

const LABELS = new Map([
  ['kind', '事项'],
  ['date', '日期'],
  ['note', '说明'],
  ['formType', '文书类型'],
  ['fieldsJson', '文书要素'],
  ['anchorsJson', '起算日与出处'],
  ['targetPath', '文件位置'],
  ['imagePath', '图片位置'],
  ['engine', '识别方式'],
])

const DONE_STAYS = '确认后执行这一步，已完成的操作不会因停止而撤销。'
const IMAGE_LEAVES = '选择在线识别时原图将发送给识别服务；图片无法预先换成化名。'

/** Names the case, since the user may look at another one by now. */
export function describeCall(
  { readFolder }: Pick<AgentToolDeps, 'readFolder'>,
  tool: string,
  args: object,
  { folderId }: Pick<ToolContext, 'folderId'>,
): ApprovalPreview {
  const title = TITLES.get(tool) ?? '确认本次操作'
  const lines = Object.entries(args).map(([name, value]) => `${LABELS.get(name) ?? name}：${showValue(name, value)}`)
  const folder = folderId && readFolder(folderId)
  const scope = folder ? `仅作用于案件「${folder.name}」。` : ''
  return {
    title,
    before: '',
    after: lines.join('\n') || title,
    note: scope + (tool === 'ocr_image' ? IMAGE_LEAVES : DONE_STAYS),
  }
}

function showValue(name: string, value: unknown): string {
  const text = String(value ?? '')
  if (name === 'kind') return anchorLabel(text) ?? indent(text)
  if (name === 'engine') return text === 'cloud' ? '在线识别' : '本机识别'
  if (!name.endsWith('Json')) return indent(text)
  try {
    return name === 'anchorsJson' ? showAnchors(text) : JSON.stringify(JSON.parse(text), null, 2)
  } catch {
    // The tool itself tells the fault.
    return indent(text)
  }
}

function showAnchors(json: string): string {
  const anchors = parseAnchors(json)
  return anchors
    .map(({ type, date, basis, interruptions = [] }) =>
      [
        `${anchorLabel(type)}：${date}`,
        `出处：${indent(basis)}`,
        ...(interruptions.length > 0 ? [`时效中断：${indent(writeInterruptions(interruptions))}`] : []),
      ].join('\n'),
    )
    .join('\n\n')
}

/** A line break within a value must not look like the next line of the card. */
export function indent(text: string): string {
  return text.replace(/\r?\n|\r/g, '\n　　')
}
