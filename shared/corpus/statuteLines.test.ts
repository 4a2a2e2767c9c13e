import { expect, test } from 'vitest'
import { hasSpacedNumbers, isArticleStart, isHeading, normalizeSpaces } from './statuteLines'

test('blanks of all kinds become one', () => {
  expect(normalizeSpaces('　第一条　 \t为了 \n')).toBe('第一条 为了')
})

const lines = [
  { line: '第一百三十三条之一 在道路上', article: true, spacedArticle: true },
  { line: '第二条', article: true, spacedArticle: true },
  { line: '第九条的约定', article: true, spacedArticle: false },
  { line: '第1条 甲', article: false, spacedArticle: false },
  { line: '依照第九条 甲', article: false, spacedArticle: false },
]

test.each(lines)('$line', ({ line, article, spacedArticle }) => {
  expect([isArticleStart(line), isArticleStart(line, true)]).toEqual([article, spacedArticle])
})

test('headings are volumes, chapters, sections and the last part', () => {
  const headings = ['第一编 总则', '第二分编 典型合同', '第十章违约责任', '第三节 期间', '附则', '附 则']
  expect([...headings, '附则一', '第二条 甲', '总则'].filter((line) => isHeading(line))).toEqual(headings)
  expect(isHeading('第三章规定的期间', true)).toBe(false)
})

test('the first article tells whether numbers are followed by a blank', () => {
  expect(hasSpacedNumbers(['总则', '第一条 为了'])).toBe(true)
  expect(hasSpacedNumbers(['第一条为了', '第二条 甲'])).toBe(false)
})
