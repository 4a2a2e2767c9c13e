// What a page shows belongs to its own question, is the latest that is known, and isn't drawn again for nothing.

import { act, renderHook } from '@testing-library/react'
import { expect, test } from 'vitest'
import type { Article } from '../../shared/library/laws'
import { stubBridge } from '../app/testBridge'
import { useAppStore } from './store'
import { useAnswer } from './useAnswer'

const row = (id: string, text = '') => ({ id, text, path: ['总则'] }) as Article

const useArticles = (lawId: string | null) => useAnswer(lawId === null ? null : 'listArticles', lawId ?? '')

function renderArticles() {
  const asked: { lawId: string; answer: (rows: Article[]) => void; fail: (error: Error) => void }[] = []
  stubBridge({
    listArticles: (lawId) => new Promise((answer, fail) => asked.push({ lawId, answer, fail })),
  })
  const { result, rerender } = renderHook(useArticles, { initialProps: 'a' as string | null })
  const shown = () => result.current.value?.map(({ id, text }) => id + text)
  const answer = (index: number, ...rows: Article[]) => act(async () => asked[index]?.answer(rows))
  return { asked, result, rerender, shown, answer }
}

test('a late answer never shows, and a failure does', async () => {
  const { asked, result, rerender, shown, answer } = renderArticles()
  rerender('b')
  await answer(1, row('b1'))
  await answer(0, row('a1'))
  expect(shown()).toEqual(['b1'])

  act(() => result.current.reload())
  await act(async () => asked[2]?.fail(new Error('busy')))
  expect(result.current).toMatchObject({ value: [{ id: 'b1' }], error: new Error('busy') })
  rerender('c')
  expect(result.current).toMatchObject({ value: null, error: null, isWaiting: true })
  await act(async () => asked[3]?.fail(new Error('busy')))
  expect(result.current).toMatchObject({ value: null, error: new Error('busy'), isWaiting: false })
  rerender(null)
  expect(result.current).toMatchObject({ value: null, error: null, isWaiting: false })
  expect(asked.map(({ lawId }) => lawId)).toEqual(['a', 'b', 'b', 'c'])
})

test('changed data is read again, and rows that are as before stay the same objects', async () => {
  const { result, shown, answer } = renderArticles()
  await answer(0, row('a1'), row('a2'))
  const before = result.current.value
  act(() => useAppStore.getState().markDataChanged())
  await answer(1, row('a1'), row('a2'))
  expect(result.current.value).toBe(before)

  act(() => useAppStore.getState().markDataChanged())
  await answer(2, row('a2', '修正'), row('a1'))
  expect(shown()).toEqual(['a2修正', 'a1'])
  expect(result.current.value?.[1]).toBe(before?.[0])
})

test('the result of an own change stands against an answer from before it, and only in its own record', async () => {
  const { asked, result, rerender, shown, answer } = renderArticles()
  await answer(0, row('a1'), row('a2'))
  const { reload, replace } = result.current
  act(reload)
  act(() => replace((rows) => rows.filter(({ id }) => id !== 'a1')))
  await answer(1, row('a1'), row('a2'))
  expect(shown()).toEqual(['a2'])
  await answer(2, row('a2'), row('a3'))
  expect(shown()).toEqual(['a2', 'a3'])

  rerender('b')
  await answer(3, row('b1'))
  act(() => replace([row('a9')]))
  expect(shown()).toEqual(['b1'])
  expect(asked).toHaveLength(4)
})
