import { act, renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { useCurrentLawId } from './useCurrentLawId'

test('an article tells its law when the answer is here, unless the user has gone on', async () => {
  const answers = new Map<string, (article: { lawId: string } | null) => void>()
  vi.stubGlobal('kestrane', {
    getArticle: (id: string) => new Promise((resolve) => answers.set(id, resolve)),
  })
  const { result, rerender } = renderHook(useCurrentLawId, { initialProps: '/law/civil-code' })
  expect(result.current).toBe('civil-code')

  rerender('/article/a-1')
  expect(result.current).toBe('civil-code')
  rerender('/article/b-1')
  await act(async () => answers.get('b-1')?.({ lawId: 'b' }))
  await act(async () => answers.get('a-1')?.({ lawId: 'a' }))
  expect(result.current).toBe('b')

  rerender('/laws')
  expect(result.current).toBeNull()
})
