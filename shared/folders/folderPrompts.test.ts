import { expect, test } from 'vitest'
import { buildFolderSummaryMessages, renderFolderMaterials } from './folderPrompts'
import type { FolderDetail } from './folders'

function folderWith(
  articleTexts: string[],
  notes: { anchorText?: string; content: string; tags?: string[] }[] = [],
): FolderDetail {
  const articles = articleTexts.map((text) => ({ lawTitle: '民法典', displayNumber: '第一条', text }))
  // Only these fields are read.
  return {
    folder: { name: '借款案', description: '' },
    articles,
    notes: notes.map((note) => ({ title: '谈话', tags: [], ...note })),
  } as unknown as FolderDetail
}

test('the material is named, and what is missing leaves no heading', () => {
  expect(renderFolderMaterials(folderWith([], [{ anchorText: '甲', content: '~~乙~~丙' }]))).toBe(
    '【笔记】\n\n「谈话」（标注：甲）\n丙',
  )
  const earlier = { content: '一、核心争点', tags: ['案件归纳'] }
  expect(renderFolderMaterials(folderWith([], [earlier, { content: '丙' }]))).toBe('【笔记】\n\n「谈话」\n丙')
  expect(renderFolderMaterials(folderWith(['甲']))).toBe('【相关法条】\n\n《民法典》第一条：甲')
  expect(buildFolderSummaryMessages(folderWith([]))[1]?.content).toContain(
    '\n\n\n请归纳上述案件研究材料，按以下结构输出：',
  )
})

test('the first piece that does not fit is cut, and nothing follows', () => {
  const head = '【相关法条】\n\n'
  const long = renderFolderMaterials(folderWith(['文'.repeat(20_000), '次'], [{ content: '丙' }]))
  expect(long).toBe(`${head}《民法典》第一条：${'文'.repeat(13_994 - 9)}…`)
  const exact = renderFolderMaterials(folderWith(['文'.repeat(13_994 - 9), '次']))
  expect(exact).toBe(`${head}《民法典》第一条：${'文'.repeat(13_994 - 9)}`)
})
