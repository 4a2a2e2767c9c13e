import { act, fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { ConfirmDialogHost, confirmDialog } from './ConfirmDialog'

const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }))

test('the harmless answer has the focus, and afterwards the asking button has it again', async () => {
  render(
    <>
      <button type="button">删除</button>
      <ConfirmDialogHost />
    </>,
  )
  screen.getByRole('button', { name: '删除' }).focus()
  const answers = [confirmDialog('删除第一个？'), confirmDialog('删除第二个？')]

  expect((await screen.findByRole('alertdialog', { name: '确认操作' })).textContent).toContain('第一个')
  expect(document.activeElement?.textContent).toBe('取消')
  press('确认')
  expect(screen.getByRole('alertdialog').textContent).toContain('第二个')
  expect(document.activeElement?.textContent).toBe('取消')
  press('取消')

  expect(await Promise.all(answers)).toEqual([true, false])
  expect(document.activeElement?.textContent).toBe('删除')
})

test('a double click answers one question, not the one behind it', async () => {
  render(<ConfirmDialogHost />)
  const answered = vi.fn()
  void confirmDialog('删除第一个？').then(answered)
  void confirmDialog('删除第二个？').then(answered)
  const button = await screen.findByRole('button', { name: '确认' })
  for (const detail of [1, 2]) await act(async () => fireEvent.click(button, { detail }))
  expect(answered.mock.calls).toEqual([[true]])
  expect(screen.getByRole('alertdialog').textContent).toContain('第二个')
})

test('a lock answers what is still asked with no, and leaves later questions to the platform', async () => {
  const { unmount } = render(<ConfirmDialogHost />)
  const answer = confirmDialog('删除？')
  act(unmount)
  expect(await answer).toBe(false)

  const ask = vi.spyOn(window, 'confirm').mockReturnValue(true)
  expect(await confirmDialog('还要删除？')).toBe(true)
  expect(ask).toHaveBeenCalledWith('还要删除？')
})
