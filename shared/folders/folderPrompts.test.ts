/*
 * Checks how a folder's articles and notes become prompt text, using small in-memory folders whose
 * expected output is spelled out exactly. The cases cover headings, cutting overlong material, and
 * marking repealed law.
 */
import { expect, test } from 'vitest'
import { buildFolderSummaryMessages, renderFolderMaterials } from './folderPrompts'
import type { FolderDetail } from './folders'

function folderWith(
  articleTexts: string[],
  notes: { anchorText?: string; content: string; tags?: string[] }[] = [],
  status = 'effective',
): FolderDetail {
  const articles = articleTexts.map((text) => ({ lawTitle: '民法典', displayNumber: '第一条', text, status }))
  // Only these fields are read.
  return {
    folder: { name: '借款案', description: '' },
    articles,
    notes: notes.map((note) => ({ title: '谈话', tags: [], ...note })),
  } as unknown as FolderDetail
}

test('the material is named, and what is missing leaves no heading', () => {
  expect(renderFolderMaterials(folderWith([], [{ anchorText: '甲', content: '~~乙~~丙' }])).text).toBe(
    '【笔记】\n\n「谈话」（标注：甲）\n丙',
  )
  // A note tagged 案件归纳 is expected to stay out of the material, so only the 丙 note is rendered.
  const earlier = { content: '一、核心争点', tags: ['案件归纳'] }
  expect(renderFolderMaterials(folderWith([], [earlier, { content: '丙' }])).text).toBe('【笔记】\n\n「谈话」\n丙')
  expect(renderFolderMaterials(folderWith(['甲'])).text).toBe('【相关法条】\n\n《民法典》第一条：甲')
  expect(buildFolderSummaryMessages(folderWith([]))[1]?.content).toContain(
    '\n\n\n请归纳上述案件研究材料，按以下结构输出：',
  )
})

test('each article and note gets its share, and what is left out is named', () => {
  // Each one-character or short entry follows a 20,000-character one, so a budget spent in order
  // would lose it.
  const { text, leftOut } = renderFolderMaterials(
    folderWith(['文'.repeat(20_000), '次'], [{ content: '录'.repeat(20_000) }, { content: '同步录像缺失47分钟' }]),
  )
  expect(leftOut).toEqual(['《民法典》第一条、「谈话」只读了开头'])
  expect(text).toContain('《民法典》第一条：次')
  expect(text).toContain('同步录像缺失47分钟')
  // A precision of -2 lets the two counts differ by less than 50, since headings and labels also
  // take room.
  expect(text.match(/文/g)?.length).toBeCloseTo(text.match(/录/g)?.length ?? 0, -2)
  expect(text).toMatch(/（材料没有给全：《民法典》第一条、「谈话」只读了开头。.*）$/)
})

test('repealed law says so', () => {
  expect(renderFolderMaterials(folderWith(['甲'], [], 'repealed')).text).toContain('《民法典》第一条（已废止）：甲')
})
