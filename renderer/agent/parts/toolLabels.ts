// What the panel says of the assistant's steps, in the user's words.

import type { ApprovalRequestEvent } from '../../../shared/agent/runs'
import type { RiskLevel } from '../../../shared/agent/tools'

const RISK_LABELS: Record<Exclude<RiskLevel, 'read'>, string> = {
  local_write: '要改本机数据',
  egress: '要把材料发往模型服务',
  delete: '要删东西',
}
/** Steps that leave the user's data as they are. */
const FILE_LABELS = new Map([
  ['dir_open', '要打开文件夹'],
  ['doc_fill_form', '要导出一个文件'],
  ['cal_export_ics', '要导出一个文件'],
])

/** Why a step needs the user's word. */
export function describeRisk({ tool, risk, summary }: Pick<ApprovalRequestEvent, 'tool' | 'risk' | 'summary'>): string {
  return risk === 'read' ? summary : (FILE_LABELS.get(tool) ?? RISK_LABELS[risk])
}

/** By tool: while it runs, and when it is done. */
export const AGENT_TOOL_LABELS: ReadonlyMap<string, readonly [doing: string, done: string]> = new Map([
  ['cal_preview_deadline', ['正在核算期限', '已核算期限，未写入案件']],
  ['cal_list_deadlines', ['正在查近期日程', '已查近期日程']],
  ['law_search', ['正在检索法条', '已检索法条']],
  ['law_get_article', ['正在读法条全文', '已读法条全文']],
  ['case_search', ['正在找类案', '已找过类案']],
  ['folder_read', ['正在读案件夹', '已读案件夹']],
  ['folder_save_fact', ['正在记下事实', '已记下事实']],
  ['folder_add_event', ['正在记入时间线', '已记入时间线']],
  ['note_create', ['正在存笔记', '已存笔记']],
  ['note_search', ['正在翻你的笔记', '已翻过笔记']],
  ['calc_run', ['正在按法定算法计算', '已算出结果']],
  ['doc_extract', ['正在抽取文书要素', '已抽取要素']],
  ['doc_fill_form', ['正在回填文书模板', '已回填模板']],
  ['cal_create_deadline', ['正在按法条推算期限', '已推算期限']],
  ['cal_export_ics', ['正在导出日程', '已导出日程']],
  ['dir_list', ['正在看卷宗目录', '已看过卷宗目录']],
  ['dir_open', ['正在打开文件夹', '已打开文件夹']],
  ['ocr_image', ['正在识别图片文字', '已识别文字']],
])

export function agentToolDoingLabel(tool: string): string {
  return AGENT_TOOL_LABELS.get(tool)?.[0] ?? '正在执行这一步'
}

export function agentToolDoneLabel(tool: string): string {
  return AGENT_TOOL_LABELS.get(tool)?.[1] ?? '已执行这一步'
}
