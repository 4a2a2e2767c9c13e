// Whatever the lawyer has typed reaches its record, whatever happens to the page, the window or the disk meanwhile.

import { act, fireEvent, render, screen } from '@testing-library/react'
import { Activity } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { resetStores } from '../testStores'
import {
  collectWhenClosing,
  keepSaved,
  keepUnsaved,
  saveRescued,
  saveUnsaved,
  useAutosave,
  useSavingWhileOpen,
} from './autosave'
import { useAppStore } from './store'

type Write = { text: string; isClosing: boolean; end: () => void; fail: (error: Error) => void }
let writes: Write[] = []
const write = (text: string, isClosing: boolean) =>
  new Promise<void>((end, fail) => writes.push({ text, isClosing, end, fail }))

beforeEach(() => {
  writes = []
  vi.useFakeTimers()
})

function NoteCard({ id }: { id: string }) {
  const { typed, hasFailed, type } = useAutosave(id, write)
  return (
    <>
      <input value={typed ?? ''} onChange={(event) => type(event.target.value)} />
      <output>{typed === undefined ? 'stored' : hasFailed ? 'failed' : 'waiting'}</output>
    </>
  )
}

function Frame({ id }: { id: string }) {
  useSavingWhileOpen()
  return <NoteCard id={id} />
}

const typeText = (value: string) => fireEvent.change(screen.getByRole('textbox'), { target: { value } })
const text = () => (screen.getByRole('textbox') as HTMLInputElement).value
const state = () => screen.getByRole('status').textContent
const written = () => writes.map(({ text }) => text)
const pause = () => act(() => vi.advanceTimersByTimeAsync(700))

test('writes follow one another, the last text wins, and what could not be written is still there', async () => {
  const { rerender } = render(<NoteCard id="a" />)
  typeText('一')
  await pause()
  typeText('一二')
  rerender(<p />) // The user leaves while the first write is under way.
  expect(written()).toEqual(['一'])
  await act(async () => writes[0]?.end())
  expect(written()).toEqual(['一', '一二'])
  await act(async () => writes[1]?.fail(new Error('x: Error: 磁盘已满')))
  expect(useAppStore.getState().toasts.map(({ message }) => message)).toEqual(['磁盘已满'])

  rerender(<NoteCard id="b" />)
  expect([text(), state()]).toEqual(['', 'stored'])
  rerender(<NoteCard id="a" />)
  expect([text(), state()]).toEqual(['一二', 'failed'])
  typeText('一二三')
  await pause()
  await act(async () => writes.at(-1)?.end())
  expect([writes.at(-1)?.text, state()]).toEqual(['一二三', 'stored'])
})

test('a text is written even when there was nothing to write a moment ago', () => {
  saveUnsaved('draft-4')
  keepSaved('draft-4', '起诉状', write)
  expect(written()).toEqual(['起诉状'])
})

test('a lock keeps the text and asks nothing; the unlock writes it before the page reads its record', async () => {
  const window = (isLocked: boolean) => (
    <Activity mode={isLocked ? 'hidden' : 'visible'}>
      <Frame id="a" />
    </Activity>
  )
  const { rerender } = render(window(false))
  typeText('庭审笔录')
  rerender(window(true))
  await pause()
  expect(written()).toEqual([])
  rerender(window(false))
  expect([written(), text()]).toEqual([['庭审笔录'], '庭审笔录'])
  await act(async () => writes[0]?.end())
  expect(state()).toBe('stored')
})

test('a closing window writes at once, and keeps for the next start what it may not write', async () => {
  const closeWindow = () => window.dispatchEvent(new Event('beforeunload'))
  const { unmount } = render(<Frame id="a" />)
  typeText('上诉状')
  closeWindow()
  expect(writes).toMatchObject([{ text: '上诉状', isClosing: true }])

  unmount() // As a lock does.
  closeWindow()
  resetStores()
  render(<Frame id="a" />)
  expect(text()).toBe('上诉状')
  await pause()
  await act(async () => writes.at(-1)?.end())
  expect(state()).toBe('stored')
  expect(localStorage).toHaveLength(0)
})

test('of the windows that come back together one writes what an earlier window could not', async () => {
  localStorage.setItem('kestrane-unsaved-draft-1', '"起诉状"')
  localStorage.setItem('kestrane-unsaved-draft-2', '"答辩状"')
  let storeElsewhere = () => {}
  const elsewhere = new Promise<void>((resolve) => (storeElsewhere = resolve))
  void navigator.locks.request('kestrane-unsaved-draft-1', { ifAvailable: true }, () => elsewhere)
  await act(async () => saveRescued('draft-', () => write))
  expect(written()).toEqual(['答辩状'])
  await act(async () => writes[0]?.end())
  expect(Object.keys(localStorage)).toEqual(['kestrane-unsaved-draft-1'])
  storeElsewhere()
})

test('what another store holds is written with the rest when the window goes', () => {
  let isOpen = true
  collectWhenClosing(() => isOpen && keepUnsaved('draft-3', '上诉状', write))
  window.dispatchEvent(new Event('beforeunload'))
  isOpen = false
  expect(writes).toMatchObject([{ text: '上诉状', isClosing: true }])
})
