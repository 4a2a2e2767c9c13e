import { afterEach, expect, test } from 'vitest'
import type { Article } from '../../../shared/library/laws'
import { captureSelection, readOffset } from './selection'

const article = { id: 'a', displayNumber: '第五条', path: ['第一章', '第一节'], text: '甲乙丙丁\n戊己' } as Article

afterEach(() => document.body.replaceChildren())

function show() {
  document.body.innerHTML = `<div data-article-path><span>第一章</span><span>第一节</span></div>
    <h2 data-article-title>第五条</h2>
    <p data-article-line-start="0">甲<a>乙丙</a>丁</p>
    <p data-article-line-start="5">戊己</p>`
}

function select(from: string, fromOffset: number, to: string, toOffset: number): Range {
  const find = (selector: string) => document.querySelector(selector)?.firstChild as Text
  const range = document.createRange()
  range.setStart(find(from), fromOffset)
  range.setEnd(find(to), toOffset)
  range.getBoundingClientRect = () => new DOMRect(10, 20, 30, 10)
  getSelection()?.removeAllRanges()
  getSelection()?.addRange(range)
  return range
}

test('a passage is known by its place in the text of the article, links within it included', () => {
  show()
  select('p a', 1, 'p + p', 1)
  expect(captureSelection(article, 'text')).toMatchObject({ text: '丙丁 戊', startOffset: 2 })
  select('p + p', 0, 'p + p', 2)
  expect(captureSelection(article, 'text')).toMatchObject({ text: '戊己', startOffset: 5, x: 25, y: 38 })
})

test('a drag from the end of the line above begins with the next line', () => {
  show()
  const line = document.querySelector('p')
  const end = line?.lastChild as Text
  const range = select('p + p', 0, 'p + p', 2)
  range.setStart(end, 1)
  expect(readOffset(range, 'text')).toBe(5)
})

test('heading and number have places of their own, and a selection beyond the article has none', () => {
  show()
  select('h2', 1, 'h2', 2)
  expect(captureSelection(article, 'title')).toMatchObject({ text: '五', startOffset: -2 })
  select('div span + span', 0, 'div span + span', 3)
  expect(captureSelection(article, 'path')).toMatchObject({ text: '第一节', startOffset: -4 })
  expect(captureSelection({ ...article, text: '别的' }, 'text')).toBeNull()
})
