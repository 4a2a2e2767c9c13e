import { render } from '@testing-library/react'
import { expect, test } from 'vitest'
import { MarkdownView } from './MarkdownView'

const html = (element: React.ReactElement) => render(element).container.innerHTML

test('every kind of block has its element', () => {
  const text = `# 结论
> 引文

3. 一
4. ***二***

- <c blue>三</c>

| 甲 | 乙 |
| --- | --- |
| 1 |

\`\`\`
代码
\`\`\`
![收据](kestrane-att://a-1 =320x)`
  const { container } = render(<MarkdownView text={text} />)
  const shown = (selector: string) => Array.from(container.querySelectorAll(selector), (element) => element.textContent)
  expect(shown('p > strong')).toEqual(['结论'])
  expect(shown('blockquote')).toEqual(['引文'])
  expect(container.querySelector('ol')?.start).toBe(3)
  // Bold and italic at once shows as bold alone.
  expect(shown('li > *')).toEqual(['二', '三'])
  expect(shown('th, td')).toEqual(['甲', '乙', '1', ''])
  expect(shown('pre')).toEqual(['代码'])
  expect(container.querySelector('img')).toMatchObject({ alt: '收据', width: 320 })
  expect(container.querySelector('img')?.getAttribute('src')).toBe('kestrane-att://a-1')
})

test('points below a point, whose numbers begin anew, are indented', () => {
  const { container } = render(<MarkdownView text={'1. 甲\n   1. 本金\n2. 乙'} />)
  const lists = Array.from(container.querySelectorAll('ol'), ({ style }) => style.marginInlineStart !== '')
  expect(lists).toEqual([false, true, false])
})

test('a growing text shows no unfinished marks', () => {
  expect(html(<MarkdownView isStreaming text="应当在**三十日" />)).toContain('<strong>三十日</strong>')
})

test('each piece of text can be drawn by the caller, under a key of its own', () => {
  const keys: string[] = []
  const renderText = (text: string, key: string) => {
    keys.push(key)
    return <a href="#law">{text}</a>
  }
  const view = html(<MarkdownView text={'见**第一条**\n\n- 第二条\n- 第三条'} renderText={renderText} />)
  expect(view).toContain('<strong><a href="#law">第一条</a></strong>')
  expect(new Set(keys).size).toBe(4)
})
