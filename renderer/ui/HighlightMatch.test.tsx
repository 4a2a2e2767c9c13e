import { render } from '@testing-library/react'
import { expect, test } from 'vitest'
import { HighlightMatch } from './HighlightMatch'

const cases = [
  { query: ' 试用期内 ', html: '在<mark>试用期内</mark>解除，试用期另有约定的除外' },
  { query: '解除 试用期', html: '在<mark>试用期</mark>内<mark>解除</mark>，试用期另有约定的除外' },
  { query: '用期 试用期', html: '在<mark>试用期</mark>内解除，试用期另有约定的除外' },
  { query: '  ', html: '在试用期内解除，试用期另有约定的除外' },
]

for (const { query, html } of cases) {
  test(`the marks for "${query}"`, () => {
    const { container } = render(<HighlightMatch text="在试用期内解除，试用期另有约定的除外" query={query} />)
    expect(container.innerHTML).toBe(html)
  })
}
