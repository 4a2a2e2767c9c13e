import { fireEvent, render, screen } from '@testing-library/react'
import { MemoryRouter } from 'react-router'
import { expect, test } from 'vitest'
import type { Note } from '../../../shared/notes/notes'
import { stubBridge } from '../../app/testBridge'
import { NotesView } from './NotesView'
import { countTags, NO_FILTER } from './noteFilter'

const note = (id: string, tags: string[]): Note => ({
  id,
  title: `笔记${id}`,
  content: '',
  anchorText: null,
  anchorStartOffset: null,
  tags,
  linkedArticleIds: [],
  archivedLinks: [],
  isStarred: false,
  isDeleted: false,
  createdAt: '2026-01-01T00:00:00.000Z',
  updatedAt: '2026-01-01T00:00:00.000Z',
})

function Page({ notes, ...filter }: { notes: Note[]; tag?: string }) {
  return (
    <MemoryRouter>
      <NotesView
        notes={notes}
        focusedId={null}
        composedId={null}
        tags={countTags(notes)}
        filter={{ ...NO_FILTER, ...filter }}
        onFilter={() => {}}
        busyText={null}
        isReading={false}
        onCompose={() => {}}
        onChanged={() => {}}
        onImportDocuments={() => {}}
      />
    </MemoryRouter>
  )
}

test('when the last note has lost the tag that the list is filtered by, all notes are there again', () => {
  stubBridge({})
  const page = render(<Page tag="租赁" notes={[note('甲', ['租赁']), note('乙', [])]} />)
  expect(screen.getByText('1 / 2')).toBeTruthy()
  page.rerender(<Page tag="租赁" notes={[note('甲', []), note('乙', [])]} />)
  expect(screen.getByText('2 / 2')).toBeTruthy()
})

test('the note that is being read stays when a newer one comes from elsewhere', () => {
  stubBridge({})
  const readCurrent = () => screen.getByRole('listitem', { current: true }).textContent
  const page = render(<Page notes={[note('甲', [])]} />)
  expect(readCurrent()).toContain('笔记甲')
  page.rerender(<Page notes={[{ ...note('乙', []), updatedAt: '2026-02-01T00:00:00.000Z' }, note('甲', [])]} />)
  expect(readCurrent()).toContain('笔记甲')
})

test('from the note Shift+Tab leads back to its place in the list', () => {
  stubBridge({})
  render(<Page notes={['甲', '乙', '丙'].map((id) => note(id, []))} />)
  const name = screen.getByRole('button', { name: '笔记乙' })
  fireEvent.click(name)
  const sheet = document.querySelector('section[tabindex="-1"]') as HTMLElement
  sheet.focus()
  fireEvent.keyDown(sheet, { key: 'Tab', shiftKey: true })
  expect(document.activeElement).toBe(name)
})
