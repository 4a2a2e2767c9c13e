import { act, fireEvent, render, screen } from '@testing-library/react'
import { MemoryRouter } from 'react-router'
import { test } from 'vitest'
import type { WholeNote } from '../../../shared/notes/notes'
import { stubBridge } from '../../app/testBridge'
import { ImportExportMenu } from './ImportExportMenu'
import { ShownNote } from './ShownNote'

const note: WholeNote = {
  id: 'note',
  title: '租赁押金',
  content: '原来的',
  contentRich: null,
  anchorText: null,
  anchorStartOffset: null,
  tags: [],
  linkedArticleIds: [],
  archivedLinks: [],
  isStarred: false,
  isDeleted: false,
  createdAt: '2026-01-01T00:00:00.000Z',
  updatedAt: '2026-01-01T00:00:00.000Z',
}

test('the note that stands beside the list shows the text that an import has brought', async () => {
  let stored = note
  stubBridge({
    getNote: async () => stored,
    getPathForFile: () => '/notes.json',
    importNotes: async () => {
      stored = { ...note, content: '家里改过的' }
      return { importedCount: 1, skippedCount: 0, replacedCount: 1 }
    },
  })
  render(
    <MemoryRouter>
      <ShownNote note={note} onChanged={() => {}} onEditing={() => {}} />
      <ImportExportMenu notes={[note]} onImportDocuments={() => {}} />
    </MemoryRouter>,
  )
  await screen.findByText('原来的')
  const files = [new File([], 'notes.json')]
  await act(async () => fireEvent.change(screen.getByLabelText('笔记迁移文件'), { target: { files } }))
  await screen.findByText('家里改过的')
})
