// Who gets a key while several things are open, and while Chinese is being typed.

import { fireEvent, render, screen } from '@testing-library/react'
import { Activity, useState } from 'react'
import { expect, test, vi } from 'vitest'
import { ConfirmDialogHost, confirmDialog } from './ConfirmDialog'
import { usePageKeys } from './layers'
import { Modal } from './Modal'
import { Popover, usePopover } from './Popover'

const escapeKey = { key: 'Escape' }
const isOpen = (role: string) => screen.queryByRole(role) !== null

function Page({ onKey = () => {} }: { onKey?: (key: string) => void }) {
  const [isModalOpen, setModalOpen] = useState(false)
  const { anchor, toggle, close } = usePopover()
  usePageKeys((event) => onKey(event.key))
  return (
    <>
      <button type="button" onClick={() => setModalOpen(true)}>
        编辑
      </button>
      <input aria-label="筛选" />
      {isModalOpen && (
        <Modal title="编辑法规" onClose={() => setModalOpen(false)}>
          <input aria-label="名称" />
          <input aria-label="条号" onKeyDown={(event) => event.key === 'Escape' && event.stopPropagation()} />
          <select aria-label="状态">
            <option>现行有效</option>
          </select>
          <details>
            <summary>全文</summary>
          </details>
          <button type="button" onClick={toggle}>
            说明
          </button>
          {anchor && (
            <Popover anchor={anchor} onClose={close} label="说明文字" width={200}>
              <button type="button">知道了</button>
            </Popover>
          )}
        </Modal>
      )}
      <ConfirmDialogHost />
    </>
  )
}

function openDialog() {
  const opener = screen.getByRole('button', { name: '编辑' })
  opener.focus()
  fireEvent.click(opener)
  return opener
}

test('Escape closes one layer at a time, from the top', async () => {
  render(<Page />)
  openDialog()
  fireEvent.click(screen.getByRole('button', { name: '说明' }))
  fireEvent.keyDown(screen.getByLabelText('名称'), escapeKey)
  expect(screen.queryByRole('dialog', { name: '说明文字' })).toBeNull()

  const answer = confirmDialog('放弃修改？')
  await screen.findByRole('alertdialog')
  // A question comes before any field, even one that keeps Escape for itself.
  fireEvent.keyDown(screen.getByLabelText('条号'), escapeKey)
  expect(await answer).toBe(false)
  expect(isOpen('dialog')).toBe(true)

  fireEvent.keyDown(screen.getByLabelText('条号'), escapeKey)
  // In Chromium the open list of a select gets its keys on the option.
  fireEvent.keyDown(screen.getByRole('option'), escapeKey)
  expect(isOpen('dialog')).toBe(true)
  fireEvent.keyDown(document.body, escapeKey)
  expect(isOpen('dialog')).toBe(false)
})

test('after a lock the layers lie as they did', () => {
  const window = (isLocked: boolean) => (
    <Activity mode={isLocked ? 'hidden' : 'visible'}>
      <Page />
    </Activity>
  )
  const { rerender } = render(window(false))
  openDialog()
  fireEvent.click(screen.getByRole('button', { name: '说明' }))
  rerender(window(true))
  fireEvent.keyDown(document.body, escapeKey)
  rerender(window(false))
  fireEvent.keyDown(document.body, escapeKey)
  expect(screen.getAllByRole('dialog').map((dialog) => dialog.ariaLabel)).toEqual(['编辑法规'])
})

test('page-wide keys rest behind a dialog, and a text field keeps all that edit it', () => {
  const onKey = vi.fn()
  render(<Page onKey={onKey} />)
  fireEvent.keyDown(document.body, { key: 'n' })
  const field = screen.getByLabelText('筛选')
  for (const key of ['n', 'Enter', 'Delete', 'ArrowDown']) fireEvent.keyDown(field, { key })
  fireEvent.keyDown(field, { key: 'Delete', ctrlKey: true })
  // On many keyboards @ is typed by a key that reports itself as Control with Alt.
  fireEvent.keyDown(field, { key: '@', ctrlKey: true, altKey: true })
  fireEvent.keyDown(field, { key: 'k', ctrlKey: true })
  openDialog()
  fireEvent.keyDown(document.body, { key: 'k', ctrlKey: true })
  expect(onKey.mock.calls).toEqual([['n'], ['k']])
})

test.each([
  { why: 'while composing', init: { isComposing: true } },
  { why: 'the key that ends a composition', init: { keyCode: 229 } },
])('the keys of an input method reach only the text: $why', ({ init }) => {
  const onKey = vi.fn()
  const onFieldKey = vi.fn()
  render(
    // biome-ignore lint/a11y/noStaticElementInteractions: stands for a form that sends on Enter.
    <div onKeyDown={onKey}>
      <Page onKey={onKey} />
    </div>,
  )
  openDialog()
  const field = screen.getByLabelText('名称')
  field.addEventListener('keydown', onFieldKey)
  for (const key of ['Enter', 'Escape', 'Tab']) fireEvent.keyDown(field, { key, ...init })
  expect(onFieldKey).toHaveBeenCalledTimes(3)
  expect(onKey).not.toHaveBeenCalled()
  expect(isOpen('dialog')).toBe(true)
  fireEvent.keyDown(field, escapeKey)
  expect(isOpen('dialog')).toBe(false)
})

test('a dialog begins at its first field and keeps Tab inside; afterwards the focus is back', () => {
  render(<Page />)
  const opener = openDialog()
  expect(document.activeElement).toBe(screen.getByLabelText('名称'))
  const [close, explain] = [screen.getByRole('button', { name: '关闭' }), screen.getByRole('button', { name: '说明' })]
  explain.focus()
  fireEvent.keyDown(explain, { key: 'Tab' })
  expect(document.activeElement).toBe(close)
  fireEvent.keyDown(close, { key: 'Tab', shiftKey: true })
  expect(document.activeElement).toBe(explain)
  // In between the browser leads on, from whatever has the focus.
  const fullText = screen.getByText('全文')
  fullText.tabIndex = -1
  fullText.focus()
  expect(fireEvent.keyDown(fullText, { key: 'Tab' })).toBe(true)
  fireEvent.click(close)
  expect(document.activeElement).toBe(opener)
})

test('a dialog that comes by itself takes no letters from another field, and Tab enters it', () => {
  render(<Page />)
  const filter = screen.getByLabelText('筛选')
  filter.focus()
  fireEvent.click(screen.getByRole('button', { name: '编辑' }))
  expect(document.activeElement).toBe(filter)
  fireEvent.keyDown(filter, { key: 'Tab' })
  expect(document.activeElement).toBe(screen.getByRole('button', { name: '关闭' }))
})

test('the page has the focus after a dialog whose button has gone, and after the next one', () => {
  const draw = (hasButton: boolean, isAsked: boolean) => (
    <main>
      {hasButton && <button type="button">开始起草</button>}
      {isAsked && (
        <Modal title="发送前确认">
          <input aria-label="查找" />
        </Modal>
      )}
    </main>
  )
  const { rerender } = render(draw(true, false))
  screen.getByRole('button', { name: '开始起草' }).focus()
  rerender(draw(true, true))
  rerender(draw(false, true))
  for (const isAsked of [false, true, false]) rerender(draw(false, isAsked))
  expect(document.activeElement?.tagName).toBe('MAIN')
})
