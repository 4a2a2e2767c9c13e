import { act, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { LawRef } from '../../shared/library/search'
import { stubBridge } from '../app/testBridge'
import { useAppStore } from '../base/store'
import { useLawRef } from './lawRefs'

function Citation({ articleNumber }: { articleNumber: number }) {
  const ref = useLawRef(' 民法典', articleNumber)
  return <li>{ref === undefined ? '…' : (ref?.articleId ?? '案头没有')}</li>
}

test('the citations of an answer take as few requests as can be, and find a law that comes later', async () => {
  const library = new Set([1, 100])
  const resolveLawRefs = vi.fn(async (refs: LawRef[]) =>
    refs
      .map(({ articleNumber = 0 }) => articleNumber)
      .filter((number) => library.has(number))
      .map((number) => ({
        lawTitle: '民法典',
        lawId: 'code',
        resolvedLawTitle: '中华人民共和国民法典',
        status: 'effective',
        articleNumber: number,
        articleId: `code-${number}`,
      })),
  )
  stubBridge({ resolveLawRefs })
  const numbers = Array.from({ length: 100 }, (_, index) => index + 1)
  const answer = () => numbers.map((number) => <Citation key={number} articleNumber={number} />)
  const { rerender } = render(
    <ul>
      {answer()}
      <ul>{answer()}</ul>
    </ul>,
  )
  const shown = () => screen.getAllByRole('listitem').map((item) => item.textContent)
  const settle = () => act(() => new Promise((resolve) => setTimeout(resolve, 5)))
  expect(shown()[0]).toBe('…')
  await settle()
  expect([shown()[0], shown()[1], shown()[99]]).toEqual(['code-1', '案头没有', 'code-100'])
  expect(resolveLawRefs.mock.calls.map(([refs]) => refs.length)).toEqual([80, 20])

  rerender(<ol>{answer()}</ol>)
  await settle()
  expect(resolveLawRefs).toHaveBeenCalledTimes(2)
  library.add(2)
  act(() => useAppStore.getState().markDataChanged())
  await settle()
  expect(shown()[1]).toBe('code-2')
})
