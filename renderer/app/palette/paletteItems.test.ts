import { expect, test } from 'vitest'
import type { Folder } from '../../../shared/folders/folders'
import type { SearchKind, SearchResult } from '../../../shared/library/search'
import { destinationOf, findCases, rankPaletteResults } from './paletteItems'

const hits = (type: SearchKind, count: number): SearchResult[] =>
  Array.from({ length: count }, (_, index) => ({
    id: `${type}${index + 1}`,
    type,
    title: '',
    subtitle: '',
    snippet: '',
  }))

test('the page behind the palette decides which hits come first, and none crowds out the rest', () => {
  const results = [...hits('article', 10), ...hits('note', 2)]
  const ids = (pathname: string) => rankPaletteResults(results, pathname).map((hit) => hit.id)
  const firstArticles = ['article1', 'article2', 'article3', 'article4']
  expect(ids('/article/civil-code-0577')).toEqual([...firstArticles, 'note1', 'note2', 'article5', 'article6'])
  expect(ids('/notes')).toEqual(['note1', 'note2', ...firstArticles, 'article5', 'article6'])
  const [law] = hits('law', 1)
  if (law) expect(rankPaletteResults([{ ...law, isNamed: true }, ...results], '/notes')[0]?.id).toBe('law1')
  for (const hit of results.slice(0, 10)) hit.looseQuery = '房屋 租赁'
  expect(ids('/article/civil-code-0577').slice(0, 3)).toEqual(['note1', 'note2', 'article1'])
})

test('a note opens on its article, and in the notes library when it has none', () => {
  const note = { id: 'n1', type: 'note', title: '' } as const
  expect(destinationOf({ ...note, targetArticleId: 'a1' })).toEqual({
    route: '/article/a1',
    state: { focusNoteId: 'n1' },
  })
  expect(destinationOf({ ...note, targetArticleId: null })).toEqual({
    route: '/notes',
    state: { focusNoteId: note.id },
  })
  const reference = { id: 'c1', type: 'case', title: '', targetNoteId: 'n2', targetArticleId: 'a1' } as const
  expect(destinationOf(reference).state).toEqual({ focusNoteId: 'n2' })
})

test('a case is found by words of its name, whatever their letters and brackets', () => {
  const folders = [{ id: 'f1', name: '鼎川（北京）诉ABC公司' } as Folder]
  for (const query of ['鼎川(北京)', 'abc', '北京 abc'])
    expect(findCases(folders, query).others.length + findCases(folders, query).meant.length, query).toBe(1)
  expect(findCases(folders, '鼎川 上海')).toEqual({ meant: [], others: [] })
})
