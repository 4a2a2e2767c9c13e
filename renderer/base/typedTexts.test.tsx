// Words that no record holds yet wait in their place for whoever opens it next, and nobody else gets them meanwhile.

import { act, fireEvent, render, screen, waitFor } from '@testing-library/react'
import { Activity } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { stubBridge } from '../app/testBridge'
import { ConfirmDialogHost } from '../ui/ConfirmDialog'
import { useSavingWhileOpen } from './autosave'
import { editText, useTyped } from './typedTexts'

beforeEach(() => void stubBridge({}))

function Field({ place = 'note', onLeave = () => {} }) {
  const { value, type, version, forget, giveUp } = useTyped(place, '原文')
  return (
    <>
      <input value={value} onChange={(event) => type(event.target.value)} />
      <output>{version}</output>
      <button type="button" onClick={forget}>
        保存
      </button>
      <button type="button" onClick={() => void giveUp(onLeave)}>
        取消
      </button>
    </>
  )
}

function Frame() {
  useSavingWhileOpen()
  return <Field />
}

/** Behind a lock the frame is hidden, and keeps what it holds. */
function Window({ isLocked }: { isLocked: boolean }) {
  return (
    <Activity mode={isLocked ? 'hidden' : 'visible'}>
      <Frame />
    </Activity>
  )
}

const write = (value: string) => fireEvent.change(screen.getByRole('textbox'), { target: { value } })
const value = () => screen.getByRole<HTMLInputElement>('textbox').value
const listStored = async () => (await kestrane.takeAllTyped('', [])).map((text) => text.value)

test('what was typed is there again when its place is opened again, until it is saved', async () => {
  const first = render(<Field />)
  write('起诉')
  write('起诉状')
  first.unmount()
  expect(await listStored()).toEqual(['起诉状'])

  render(<Field />)
  await waitFor(() => expect(value()).toBe('起诉状'))
  expect(screen.getByRole('status').textContent).toBe('1')
  // An emptied field stays as it is: only an editor that shows another text is drawn anew.
  write('原文')
  expect([await listStored(), screen.getByRole('status').textContent]).toEqual([[], '1'])
  write('答辩状')
  fireEvent.click(screen.getByText('保存'))
  expect([value(), await listStored()]).toEqual(['原文', []])
})

test('a text that comes late takes no letter away, and waits for the next time', async () => {
  await kestrane.keepTyped({ id: 'old', place: 'note', value: '先前的' })
  const { unmount } = render(<Field />)
  write('现在的')
  await act(async () => {})
  expect(value()).toBe('现在的')
  fireEvent.click(screen.getByText('保存'))
  unmount()
  render(<Field />)
  await waitFor(() => expect(value()).toBe('先前的'))
})

test('words that were begun elsewhere join those of an open field', async () => {
  render(<Field />)
  write('一')
  await act(async () => editText<string>('note', (old = '') => `${old}二`))
  expect([value(), screen.getByRole('status').textContent]).toEqual(['一二', '1'])
})

test('a lock stores the last letter at once, and the field keeps it', async () => {
  const letGoTyped = vi.spyOn(kestrane, 'letGoTyped')
  const { rerender } = render(<Window isLocked={false} />)
  write('庭审')
  rerender(<Window isLocked />)
  expect(await listStored()).toEqual(['庭审'])
  rerender(<Window isLocked={false} />)
  expect(value()).toBe('庭审')
  expect(letGoTyped).not.toHaveBeenCalled()
})

test('whoever cancels is asked before his words go', async () => {
  const onLeave = vi.fn()
  render(
    <>
      <Field onLeave={onLeave} />
      <ConfirmDialogHost />
    </>,
  )
  fireEvent.click(screen.getByText('取消'))
  await waitFor(() => expect(onLeave).toHaveBeenCalledOnce())
  write('改过')
  fireEvent.click(screen.getByText('取消'))
  const [, stay] = await screen.findAllByText('取消')
  if (stay) fireEvent.click(stay)
  await act(async () => {})
  expect([value(), onLeave.mock.calls.length]).toEqual(['改过', 1])
  fireEvent.click(screen.getByText('取消'))
  fireEvent.click(await screen.findByText('放弃'))
  await waitFor(() => expect(onLeave).toHaveBeenCalledTimes(2))
  expect(value()).toBe('原文')
})
