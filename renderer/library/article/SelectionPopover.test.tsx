import { act, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { SelectionPopover } from './SelectionPopover'

test('a quick note on the last line of the window shows its buttons, also when it grows', () => {
  let grow = () => {}
  vi.stubGlobal(
    'ResizeObserver',
    class {
      constructor(onChange: () => void) {
        grow = onChange
      }
      observe() {}
      disconnect() {}
    },
  )
  const height = vi.spyOn(HTMLElement.prototype, 'offsetHeight', 'get').mockReturnValue(300)
  const ignore = () => {}
  render(
    <SelectionPopover
      capture={{ articleId: 'code-1', displayNumber: '第一条', text: '诚信', startOffset: 0, x: 400, y: 760 }}
      color="#fff"
      onColorChange={ignore}
      onClose={ignore}
      onPressBeside={ignore}
      onCopy={ignore}
      onHighlight={ignore}
      onInterpret={ignore}
      onSearch={ignore}
      onRelate={ignore}
      isNoteOpen
      onToggleNote={ignore}
    />,
  )
  const top = () => screen.getByRole('dialog').style.top
  // The window of these tests is 768 high.
  expect(top()).toBe('460px')
  height.mockReturnValue(500)
  act(() => grow())
  expect(top()).toBe('260px')
  height.mockReturnValue(2000)
  act(() => grow())
  expect(top()).toBe('8px')
})
