import { expect, test } from 'vitest'
import type { Note } from '../../../shared/notes/notes'
import { countTags, filterNotes, NO_FILTER, type NoteFilter } from './noteFilter'

const make = (id: string, fields: Partial<Note>) =>
  ({
    id,
    title: '',
    content: '',
    tags: [],
    linkedArticleIds: [],
    createdAt: id,
    updatedAt: id,
    ...fields,
  }) as unknown as Note
const notes = [
  make('1', { title: '周某', tags: ['期限', '合同'], isStarred: true }),
  make('3', { title: '阿某', linkedArticleIds: ['a'] }),
  make('2', { title: '李某', tags: ['合同'], createdAt: '9' }),
]

test.each<{ why: string; filter: Partial<NoteFilter>; found?: string[]; shown: string }>([
  { why: 'changed last first', filter: {}, shown: '3 2 1' },
  { why: 'made last first', filter: { sort: 'created' }, shown: '2 3 1' },
  { why: 'titles by their Chinese sound', filter: { sort: 'title' }, shown: '3 2 1' },
  { why: 'those with the text', filter: { isStarred: true }, found: ['1', '2'], shown: '1' },
  { why: 'on no article', filter: { scope: 'standalone', tag: '合同', sort: 'oldest' }, shown: '1 2' },
])('$why', ({ filter, found, shown }) => {
  expect(filterNotes(notes, { ...NO_FILTER, ...filter }, found ? new Set(found) : null).map(({ id }) => id)).toEqual(
    shown.split(' '),
  )
})

test('tags come by how often they are used', () => {
  expect(countTags(notes)).toEqual([
    ['合同', 2],
    ['期限', 1],
  ])
})
