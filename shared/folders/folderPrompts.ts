// The request that sums up what a case folder holds: its articles, then its notes.

import type { ChatMessage } from '../ai/chat'
import { noteForModel } from '../notes/noteForModel'
import type { Note } from '../notes/notes'
import type { FolderDetail } from './folders'

/** In UTF-16 units, without the lines between the pieces. */
const MAX_MATERIAL_CHARS = 14_000

/** Of the notes that summaries are stored as. */
export const SUMMARY_TAG = '案件归纳'

/** An earlier summary is no material: it would take the place of what it sums up. */
export function isMaterial({ tags }: Pick<Note, 'tags'>): boolean {
  return !tags.includes(SUMMARY_TAG)
}

/** The first piece that doesn't fit is cut, and none follows. */
export function renderFolderMaterials({ articles, notes: allNotes }: FolderDetail): string {
  const notes = allNotes.filter(isMaterial)
  const wanted = [
    ...(articles.length > 0 ? ['【相关法条】'] : []),
    ...articles.map(({ lawTitle, displayNumber, text }) => `《${lawTitle}》${displayNumber}：${text}`),
    ...(notes.length > 0 ? ['【笔记】'] : []),
    ...notes.map(({ title, anchorText, content }) => {
      const anchor = anchorText ? `（标注：${anchorText}）` : ''
      return `「${title}」${anchor}\n${noteForModel(content)}`
    }),
  ]
  const pieces: string[] = []
  let room = MAX_MATERIAL_CHARS
  for (const piece of wanted) {
    if (room <= 0) break
    pieces.push(piece.length > room ? `${piece.slice(0, room).replace(HALF_CHARACTER, '')}…` : piece)
    room -= piece.length
  }
  return pieces.join('\n\n')
}
const HALF_CHARACTER = /[\uD800-\uDBFF]$/

export function buildFolderSummaryMessages(detail: FolderDetail): ChatMessage[] {
  const { name, description } = detail.folder
  const order = [
    `=== 材料（案件夹「${name}」）===`,
    renderFolderMaterials(detail),
    '',
    `请归纳上述案件研究材料${description ? `（案情：${description}）` : ''}，按以下结构输出：`,
    '一、核心争点与问题',
    '二、适用法条要点（注明法律名称与条号）',
    '三、笔记要点整合',
    '四、待办事项与风险提示',
    '只依据提供的材料，不要编造材料中没有的内容；材料不足以得出结论时如实说明。',
  ]
  return [
    {
      role: 'system',
      content: '您是一名资深中国执业律师的助理，擅长归纳案件研究材料。输出简洁的纯文本，不使用 markdown 标记。',
    },
    { role: 'user', content: order.join('\n') },
  ]
}
