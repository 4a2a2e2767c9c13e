// What several of the assistant's tools share: a page of a list, the case of the run, and JSON within arguments.

import { isRecord } from '../../shared/base/asRecord'
import { parseModelJson } from '../../shared/base/parseJson'
import { type ToolContext, ToolFault, type ToolResult, tellMiscall } from './agentTool'
import type { AgentToolDeps } from './toolDeps'

/** How many items a list tool answers unless it is asked for more or fewer. */
export const TOOL_PAGE_SIZE = 10

/** The argument of list tools. */
export const LIMIT_FIELD = { type: 'number', default: TOOL_PAGE_SIZE } as const

export function clampLimit(limit: number, ceiling: number): number {
  return Math.min(Math.max(Math.floor(limit), 1), ceiling)
}

/** `none` says what an empty list means where nothing was searched for. */
export function page(
  label: string,
  found: { items: readonly object[]; total?: number },
  more: string,
  none?: string,
): ToolResult {
  const { items, total = 0 } = found
  if (!total && none) return { digest: none, items: [], total: 0 }
  if (!total) {
    const told = `${label}没有命中。`
    return { digest: `${told}换个说法或换个关键词再试一次。`, told, items: [], total: 0 }
  }
  return {
    digest: `${label}命中 ${total} 条，这里是前 ${items.length} 条。`,
    items,
    total,
    ...(total > items.length && { more }),
  }
}

export function requireFolder(folderId: ToolContext['folderId']): string {
  if (folderId) return folderId
  throw new ToolFault(
    '当前不在某个案件夹里，这一步做不了。先让用户打开一个案件夹，或改用不依赖案件夹的办法',
    '这个任务没有带上案件，这一步没有执行。请在案件页点「案件助手」再交代一次。',
  )
}

/** The user may delete the case while the run goes on. */
export function openFolder({ readFolder }: Pick<AgentToolDeps, 'readFolder'>, folderId: ToolContext['folderId']) {
  const id = requireFolder(folderId)
  const folder = readFolder(id)
  if (!folder) throw new ToolFault('案件夹已不存在，请重新打开案件夹再试', '这个案件夹已被删除，这一步没有执行。')
  return { id, ...folder }
}

/** Throws `advice` for anything but a JSON object. */
export function parseJsonObject(json: string, advice: string): Record<string, unknown> {
  const value = parseModelJson(json)
  if (!isRecord(value)) throw new ToolFault(advice, tellMiscall('要填的内容读不出来'))
  return value
}
