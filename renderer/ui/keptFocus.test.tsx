import { act, render, screen } from '@testing-library/react'
import { afterAll, expect, test } from 'vitest'
import { Button } from './Button'
import { keepFocus } from './keptFocus'
import { usePageTitle } from './pageTitle'

afterAll(keepFocus())

const button = (name: string) => screen.getByRole('button', { name })
const focused = () => document.activeElement?.textContent

/** Draws the rows, with the focus on the button of one, and then draws them without it. */
async function takeAway(rows: string[], gone: string) {
  const list = (shown: string[]) => (
    <ul>
      {shown.map((row) => (
        <li key={row}>
          <button type="button">{row}</button>
        </li>
      ))}
    </ul>
  )
  const { rerender } = render(list(rows))
  button(gone).focus()
  await act(async () => rerender(list(rows.filter((row) => row !== gone))))
}

const rows = [
  { why: 'the next row takes its place', gone: '二', next: '三' },
  { why: 'the last one leaves it to the one before', gone: '三', next: '二' },
]
for (const { why, gone, next } of rows) {
  test(`a row that goes away with the focus: ${why}`, async () => {
    await takeAway(['一', '二', '三'], gone)
    expect(focused()).toBe(next)
  })
}

test('the list itself has the focus after its only row, and what replaces an editor after the editor', async () => {
  await takeAway(['一'], '一')
  expect(document.activeElement?.tagName).toBe('UL')

  const card = (isOpen: boolean) => (
    <article>
      <h3>笔记</h3>
      {isOpen ? <Button>完成</Button> : <p>正文</p>}
    </article>
  )
  const { rerender } = render(card(true))
  button('完成').focus()
  await act(async () => rerender(card(false)))
  expect(focused()).toBe('正文')
})

test('what stood beside the page leaves the focus to it, and so does a notice', async () => {
  const draw = (isAssistantOpen: boolean, isTold: boolean) => (
    <div>
      <main>正文</main>
      {isAssistantOpen && <Button>交给助手</Button>}
      <div role="status">
        <span>前 60 条相关内容</span>
        {isTold && <Button>关闭提示</Button>}
      </div>
    </div>
  )
  const { rerender } = render(draw(true, true))
  button('交给助手').focus()
  await act(async () => rerender(draw(false, true)))
  expect(focused()).toBe('正文')

  button('关闭提示').focus()
  await act(async () => rerender(draw(false, false)))
  expect(focused()).toBe('正文')
})

test('a button keeps the focus while it is disabled, and does nothing', () => {
  let count = 0
  const draw = (isBusy: boolean) => (
    <Button disabled={isBusy} onClick={() => count++}>
      备份
    </Button>
  )
  const { rerender } = render(draw(false))
  button('备份').focus()
  button('备份').click()
  rerender(draw(true))
  button('备份').click()
  expect([focused(), count]).toEqual(['备份', 1])
})

test('whoever follows a link is on the new page once that has its title', async () => {
  const { rerender } = render(<main>{<Page key="1" title="法律库" />}</main>)
  button('法律库').focus()
  await act(async () => rerender(<main>{<Page key="2" title="民法典" />}</main>))
  expect(document.activeElement?.tagName).toBe('MAIN')
})

function Page({ title }: { title: string }) {
  usePageTitle(title)
  return <button type="button">{title}</button>
}
