import { act, renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { useStreamAutoScroll } from './useStreamAutoScroll'

/** A pane of 100 pixels over a text that grows. jsdom has no layout. */
function openPane() {
  const box = document.createElement('div')
  const layout = { height: 1000, top: 0 }
  Object.defineProperties(box, {
    clientHeight: { value: 100 },
    scrollHeight: { get: () => layout.height },
    scrollTop: { get: () => layout.top, set: (top: number) => (layout.top = Math.min(top, layout.height - 100)) },
  })
  box.scrollTo = vi.fn()
  const pane = { current: box }
  const { result, rerender } = renderHook(({ text, isStreaming }) => useStreamAutoScroll(pane, text, isStreaming), {
    initialProps: { text: '', isStreaming: true },
  })
  let text = ''
  return {
    result,
    layout,
    scrollTo: (top: number) =>
      act(() => {
        layout.top = top
        result.current.handleScroll()
      }),
    grow(isStreaming = true) {
      layout.height += 100
      text += '字'
      rerender({ text, isStreaming })
    },
  }
}

test('the view follows only a user who is near the end', () => {
  const { result, layout, scrollTo, grow } = openPane()
  grow()
  expect([result.current.hasNewBelow, layout.top]).toEqual([true, 0])
  scrollTo(layout.height - 100 - 79)
  expect(result.current.hasNewBelow).toBe(false)
  grow()
  expect(layout.top).toBe(layout.height - 100)
  scrollTo(layout.height - 100 - 80)
  const { top } = layout
  grow()
  expect([result.current.hasNewBelow, layout.top]).toEqual([true, top])
  grow(false)
  expect(result.current.hasNewBelow).toBe(false)
})

test('on its way to the end the view goes on following, until the user turns back', () => {
  const { result, layout, scrollTo, grow } = openPane()
  act(() => result.current.jumpToLatest())
  scrollTo(300)
  scrollTo(500)
  grow()
  expect(layout.top).toBe(layout.height - 100)
  act(() => result.current.jumpToLatest())
  scrollTo(200)
  grow()
  expect([result.current.hasNewBelow, layout.top]).toEqual([true, 200])
})
