import { render, screen } from '@testing-library/react'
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

test('when the last note has lost the tag that the list is filtered by, all notes are there again', () => {
  stubBridge({})
  const draw = (notes: Note[]) => (
    <MemoryRouter>
      <NotesView
        notes={notes}
        focusedId={null}
        tags={countTags(notes)}
        filter={{ ...NO_FILTER, tag: '租赁' }}
        onFilter={() => {}}
        busyText={null}
        isReading={false}
        onCompose={() => {}}
        onChanged={() => {}}
        onImportDocuments={() => {}}
      />
    </MemoryRouter>
  )
  const page = render(draw([note('甲', ['租赁']), note('乙', [])]))
  expect(screen.getByText('1 / 2')).toBeTruthy()
  page.rerender(draw([note('甲', []), note('乙', [])]))
  expect(screen.getByText('2 / 2')).toBeTruthy()
})
