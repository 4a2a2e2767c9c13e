// Not one typed letter may get lost: on a new note and on one that is there.

import { act, fireEvent, render, screen, waitFor } from '@testing-library/react'
import { Activity } from 'react'
import { MemoryRouter } from 'react-router'
import { beforeEach, expect, test, vi } from 'vitest'
import type { AttachmentImportResult, NoteInput, WholeNote } from '../../shared/notes/notes'
import { stubBridge } from '../app/testBridge'
import { useAppStore } from '../base/store'
import { NoteCard } from './NoteCard'
import { NoteComposer } from './NoteComposer'
import { NoteRichEditor } from './NoteRichEditor'

const note: WholeNote = {
  id: 'note',
  title: '违约金',
  content: '过高',
  contentRich: null,
  anchorText: '约定的违约金',
  anchorStartOffset: 3,
  tags: ['合同'],
  linkedArticleIds: ['a', 'gone'],
  archivedLinks: [],
  isStarred: true,
  isDeleted: false,
  createdAt: '2026-01-01T00:00:00.000Z',
  updatedAt: '2026-01-01T00:00:00.000Z',
}

beforeEach(() => {
  localStorage.clear()
  // The editor asks where its cursor is, which jsdom can't say.
  Object.getPrototypeOf(document.createRange()).getClientRects = () => [new DOMRect(0, 0, 1, 1)]
})

/** As far as the editor notices: jsdom can't type into it. */
function write(text: string): void {
  const editor = screen.getByRole('textbox', { name: '笔记内容' })
  const paragraph = editor.querySelector('p:last-child') ?? editor
  paragraph.textContent += text
}
const settle = () => act(() => new Promise((resolve) => setTimeout(resolve, 20)))

test('a composer keeps its draft until the note is saved, once', async () => {
  const createNote = vi.fn(async (_input: NoteInput) => note)
  stubBridge({ createNote })
  const onSaved = vi.fn()
  const anchor = { articleId: 'a', displayNumber: '第一条', text: '定金', startOffset: 7 }
  const draw = () => render(<NoteComposer draftAnchor={anchor} onCancel={() => {}} onSaved={onSaved} />)

  const first = draw()
  fireEvent.change(screen.getByLabelText('笔记标签'), { target: { value: '合同, 定金' } })
  first.unmount()

  const second = draw()
  await screen.findByDisplayValue('合同, 定金')
  fireEvent.change(screen.getByLabelText('笔记标题'), { target: { value: '定金' } })
  write('双倍返还')
  await settle()
  second.unmount()

  draw()
  await waitFor(() => expect(screen.getByLabelText('笔记标题')).toHaveProperty('value', '定金'))
  const editor = screen.getByRole('textbox', { name: '笔记内容' })
  expect(editor.textContent).toBe('双倍返还')
  fireEvent.keyDown(editor, { key: 'Enter', ctrlKey: true })
  fireEvent.keyDown(editor, { key: 'Enter', ctrlKey: true })
  await settle()
  expect(createNote).toHaveBeenCalledExactlyOnceWith({
    title: '定金',
    content: '双倍返还',
    contentRich: expect.stringContaining('"双倍返还"'),
    anchorText: '定金',
    anchorStartOffset: 7,
    tags: ['合同', '定金'],
    articleIds: ['a'],
  })
  expect(onSaved).toHaveBeenCalledOnce()
  expect(await kestrane.listTypedPlaces('')).toEqual([])
})

test('what is written on a card is stored when the card goes', async () => {
  const stored = { ...note, content: '过高的举证', updatedAt: '2026-02-01T00:00:00.000Z' }
  const updateNote = vi.fn(async (_id: string, _input: NoteInput, _basedOn?: string) => stored)
  stubBridge({ updateNote, getNote: async () => stored, caseReferencesForNote: async () => [] })
  const card = render(
    <MemoryRouter>
      <NoteCard note={note} onChanged={() => {}} />
    </MemoryRouter>,
  )
  fireEvent.click(screen.getByRole('button', { name: '编辑' }))
  await settle()
  // Not the text that the page had loaded long ago.
  expect(screen.getByRole('textbox', { name: '笔记内容' }).textContent).toBe('过高的举证')
  write('责任')
  await settle()
  card.unmount()
  await settle()
  const [, input, basedOn] = updateNote.mock.lastCall ?? []
  expect(input).toMatchObject({ title: '违约金', content: '过高的举证责任', tags: ['合同'] })
  expect(basedOn).toBe(stored.updatedAt)
})

test('images that are still on their way belong to the note of whoever is done with it', async () => {
  let arrive = () => {}
  const attachments = [{ id: 'a1', mime: 'image/jpeg', width: 1600, height: 1200, byteSize: 9 }]
  const importNoteImages = () =>
    new Promise<AttachmentImportResult>((resolve) => {
      arrive = () => resolve({ status: 'ok', attachments, failures: [] })
    })
  const createNote = vi.fn(async (_input: NoteInput) => note)
  const updateNote = vi.fn(async (_id: string, _input: NoteInput) => note)
  stubBridge({
    importNoteImages,
    createNote,
    updateNote,
    getNote: async () => note,
    caseReferencesForNote: async () => [],
  })
  async function insertAndEnd(button: string) {
    fireEvent.click(screen.getByRole('button', { name: '插入图片' }))
    fireEvent.click(screen.getByRole('button', { name: button }))
    await settle()
    arrive()
    await settle()
  }
  const card = render(
    <MemoryRouter>
      <NoteCard note={note} onChanged={() => {}} />
    </MemoryRouter>,
  )
  fireEvent.click(screen.getByRole('button', { name: '编辑' }))
  await settle()
  await insertAndEnd('完成')
  expect(updateNote.mock.lastCall?.[1].content).toContain('过高\n![](kestrane-att://a1 =480x)')
  card.unmount()

  const anchor = { articleId: 'a', displayNumber: '第一条', text: null, startOffset: null }
  render(<NoteComposer draftAnchor={anchor} onCancel={() => {}} onSaved={() => {}} />)
  await insertAndEnd('保存笔记')
  expect(createNote.mock.lastCall?.[0].content).toContain('![](kestrane-att://a1 =480x)')
})

test('an open note shows what came from elsewhere, unless something typed waits: then it tells of two versions', async () => {
  let stored = note
  const updateNote = vi.fn(async () => ({ ...stored, otherVersion: '违约金（另一个版本）' }))
  stubBridge({ updateNote, getNote: async () => stored, caseReferencesForNote: async () => [] })
  const card = render(
    <MemoryRouter>
      <NoteCard note={note} onChanged={() => {}} />
    </MemoryRouter>,
  )
  fireEvent.click(screen.getByRole('button', { name: '编辑' }))
  await settle()
  async function receive(content: string, updatedAt: string) {
    stored = { ...note, content, updatedAt }
    act(() => useAppStore.getState().markDataChanged())
    await settle()
    return screen.getByRole('textbox', { name: '笔记内容' }).textContent
  }
  // Also from a computer whose clock is behind.
  expect(await receive('过高的由法院调减', '2025-01-01T00:00:00.000Z')).toBe('过高的由法院调减')
  write('。')
  await settle()
  expect(await receive('另一段', '2026-03-01T00:00:00.000Z')).toBe('过高的由法院调减。')
  card.unmount()
  await settle()
  const base = expect.objectContaining({ contentRich: expect.stringContaining('过高的由法院调减') })
  expect(updateNote).toHaveBeenCalledWith('note', expect.anything(), '2025-01-01T00:00:00.000Z', base)
  expect(useAppStore.getState().toasts.at(-1)?.message).toContain('违约金（另一个版本）')
})

test('a lock takes nothing out of an editor, even where the page keeps no copy', async () => {
  const draw = (isLocked: boolean) => (
    <Activity mode={isLocked ? 'hidden' : 'visible'}>
      <NoteRichEditor onChange={() => {}} />
    </Activity>
  )
  const page = render(draw(false))
  write('责令改正')
  await settle()
  page.rerender(draw(true))
  await settle()
  page.rerender(draw(false))
  await settle()
  expect(screen.getByRole('textbox', { name: '笔记内容' }).textContent).toBe('责令改正')
})

test('an editor never takes the focus from the field that the user has gone on to', async () => {
  stubBridge({})
  const anchor = { articleId: '', displayNumber: '', text: null, startOffset: null }
  const draw = (isLocked: boolean) => (
    <Activity mode={isLocked ? 'hidden' : 'visible'}>
      <NoteComposer draftAnchor={anchor} onCancel={() => {}} onSaved={() => {}} />
    </Activity>
  )
  const page = render(draw(false))
  const title = screen.getByLabelText('笔记标题')
  expect(document.activeElement).toBe(screen.getByLabelText('笔记内容'))
  title.focus()
  await settle()
  expect(document.activeElement).toBe(title)

  fireEvent.click(screen.getByRole('button', { name: '加粗' }))
  title.focus()
  await settle()
  expect(document.activeElement).toBe(title)

  page.rerender(draw(true))
  await settle()
  page.rerender(draw(false))
  await settle()
  expect(document.activeElement).toBe(title)
})
