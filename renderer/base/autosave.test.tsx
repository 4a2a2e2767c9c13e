// Whatever the lawyer has typed reaches its record, whatever happens to the page, the window or the disk meanwhile.

import { act, fireEvent, render, screen } from '@testing-library/react'
import { Activity } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { stubBridge } from '../app/testBridge'
import {
  collectWhenClosing,
  dropUnsaved,
  hasUnsaved,
  keepSaved,
  keepUnsaved,
  saveRescued,
  saveSoon,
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
  stubBridge({})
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

test('a closing window writes at once, and the next one writes what it might not', async () => {
  const closeWindow = () => window.dispatchEvent(new Event('beforeunload'))
  const { unmount } = render(<Frame id="a" />)
  typeText('上诉状')
  closeWindow()
  expect(writes).toMatchObject([{ text: '上诉状', isClosing: true }])

  unmount() // As a lock does.
  closeWindow()
  const [copy] = await kestrane.takeAllTyped('', [])
  expect(copy).toMatchObject({ place: 'unsaved a', value: '上诉状' })

  // This page would not take its own.
  if (copy) await kestrane.keepTyped({ ...copy, id: 'of another window' })
  await act(async () => void saveRescued('a', () => write))
  expect(written()).toEqual(['上诉状', '上诉状'])
  await act(async () => writes.at(-1)?.end())
  expect(await kestrane.takeAllTyped('', [copy?.id ?? ''])).toEqual([])
})

test('what an open editor holds outlives a crash from the next moment on, until it is stored or taken back', async () => {
  const places = async () => (await kestrane.listTypedPlaces('')).length
  keepUnsaved('draft-1', '起诉', write)
  await pause()
  expect([await places(), written()]).toEqual([1, []])
  keepUnsaved('draft-1', '起诉状', write)
  saveUnsaved('draft-1')
  await act(async () => writes[0]?.end())
  expect([await places(), written()]).toEqual([0, ['起诉状']])
  keepUnsaved('draft-1', '答辩状', write)
  await pause()
  dropUnsaved('draft-1')
  expect([await places(), hasUnsaved('draft-1')]).toEqual([0, false])
})

test('who writes without a pause is stored in between', async () => {
  render(<NoteCard id="a" />)
  for (let count = 1; count <= 10; count++) {
    typeText('字'.repeat(count))
    await act(() => vi.advanceTimersByTimeAsync(200))
  }
  expect(written()).toEqual(['字'.repeat(8)])
})

test('what another store holds is written with the rest when the window goes', () => {
  let isOpen = true
  collectWhenClosing(() => isOpen && keepUnsaved('draft-3', '上诉状', write))
  window.dispatchEvent(new Event('beforeunload'))
  isOpen = false
  expect(writes).toMatchObject([{ text: '上诉状', isClosing: true }])
})

test('what is typed while a text is on its way is made from that text, also for a window that goes meanwhile', async () => {
  type Edit = { from: string; text: string }
  const edits: (Edit & { end: () => void })[] = []
  const send = (edit: Edit) => new Promise<void>((end) => edits.push({ ...edit, end }))
  const type = (text: string) =>
    saveSoon('form', { from: '', text }, send, (newer, { text: from }) => ({ ...newer, from }))
  type('一')
  await pause()
  type('一二')
  window.dispatchEvent(new Event('beforeunload'))
  await act(async () => edits[0]?.end())
  // Who is still writing isn't held up by one write after another.
  expect(edits).toHaveLength(2)
  await pause()
  expect(edits).toMatchObject([{ from: '' }, { from: '一', text: '一二' }, { from: '一', text: '一二' }])
})

test('a word that is being composed is stored when it is complete, and what stands before it at once', async () => {
  render(<NoteCard id="a" />)
  const field = screen.getByRole('textbox')
  field.focus()
  typeText('原告')
  fireEvent.compositionStart(field)
  expect(written()).toEqual(['原告'])
  typeText('原告bei')
  await act(async () => writes[0]?.end())
  await pause()
  expect(written()).toEqual(['原告'])
  typeText('原告被告')
  fireEvent.compositionEnd(field)
  await pause()
  expect(written()).toEqual(['原告', '原告被告'])
})
