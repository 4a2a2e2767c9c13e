// The request that sums up what a case folder holds: its articles, then its notes.

import type { ChatMessage } from '../ai/chat'
import { fitPieces, tellModel } from '../ai/leftOut'
import { labelArticle } from '../library/lawStatus'
import { noteForModel } from '../notes/noteForModel'
import type { Note } from '../notes/notes'
import type { FolderDetail } from './folders'

/** In Unicode characters. */
const MAX_MATERIAL_CHARS = 14_000

/** Of the notes that summaries are stored as. */
export const SUMMARY_TAG = '案件归纳'

/** An earlier summary is no material: it would take the place of what it sums up. */
export function isMaterial({ tags }: Pick<Note, 'tags'>): boolean {
  return !tags.includes(SUMMARY_TAG)
}

/** Each article and each note gets its share. `leftOut` tells what doesn't fit. */
export function renderFolderMaterials({ articles, notes }: FolderDetail): { text: string; leftOut: string[] } {
  const pieces = [
    articles.map((article) => ({ name: labelArticle(article), text: `${labelArticle(article)}：${article.text}` })),
    notes.filter(isMaterial).map((note) => {
      const anchor = note.anchorText ? `（标注：${note.anchorText}）` : ''
      return { name: `「${note.title}」`, text: `「${note.title}」${anchor}\n${noteForModel(note.content)}` }
    }),
  ]
  const { kinds, leftOut } = fitPieces(pieces, MAX_MATERIAL_CHARS)
  const parts = kinds.flatMap((texts, index) => (texts.length > 0 ? [HEADINGS[index], ...texts] : []))
  return { text: [...parts, tellModel(leftOut)].filter(Boolean).join('\n\n'), leftOut }
}
const HEADINGS = ['【相关法条】', '【笔记】']

export function buildFolderSummaryMessages(detail: FolderDetail): ChatMessage[] {
  const { name, description } = detail.folder
  const order = [
    `=== 材料（案件夹「${name}」）===`,
    renderFolderMaterials(detail).text,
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
