// A selection in the reader as the passage of an article. Places count UTF-16 code units of the article's text; of the
// heading above an article or its number they are below 0, so that nothing is ever drawn there.

import type { Article } from '../../../shared/library/laws'
import type { SelectionPart } from '../reading/ArticleReadingCard'

export type SelectionCapture = {
  articleId: string
  displayNumber: string
  text: string
  startOffset: number
  /** The place of the popover in the window: the middle of its upper edge. */
  x: number
  y: number
}

const POPOVER_GAP = 8

/** Null when nothing is selected, or more than a passage of this article. */
export function captureSelection(article: Article, part: SelectionPart): SelectionCapture | null {
  const selection = getSelection()
  if (!selection || selection.isCollapsed || selection.rangeCount === 0) return null
  const text = flatten(selection.toString())
  const range = selection.getRangeAt(0)
  const startOffset = readOffset(range, part)
  if (!text || startOffset === null || !flatten(wholeText(article, part)).includes(text)) return null
  const { left, width, bottom } = range.getBoundingClientRect()
  const { id: articleId, displayNumber } = article
  return { articleId, displayNumber, text, startOffset, x: left + width / 2, y: bottom + POPOVER_GAP }
}

function wholeText({ text, path, displayNumber }: Article, part: SelectionPart): string {
  return { text, path: path.join(' '), title: displayNumber }[part]
}

function flatten(text: string): string {
  return text.replace(/\s+/g, ' ').trim()
}

const PART_SELECTORS = { text: '[data-article-line-start]', path: '[data-article-path]', title: '[data-article-title]' }

/** Null when the selection doesn't begin in such a part. */
export function readOffset(range: Range, part: SelectionPart): number | null {
  const { startContainer: node, startOffset } = range
  const element = (node instanceof Element ? node : node.parentElement)?.closest<HTMLElement>(PART_SELECTORS[part])
  if (!element) return null
  const before = document.createRange()
  before.selectNodeContents(element)
  before.setEnd(node, startOffset)
  const inPart = before.toString().length
  if (part !== 'text') return -inPart - 1
  return Number(element.dataset.articleLineStart) + inPart + blanksAhead(range, element, inPart)
}

/** A drag often begins behind the last character of the line above: there the passage begins with the next line. */
function blanksAhead(range: Range, line: HTMLElement, inLine: number): number {
  const rest = (line.textContent ?? '').slice(inLine)
  if (rest.trim()) return rest.length - rest.trimStart().length
  return range.toString().trim() ? rest.length + 1 : 0
}
