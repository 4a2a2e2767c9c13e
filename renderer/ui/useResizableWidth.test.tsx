import { cleanup, fireEvent, render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { useResizableWidth } from './useResizableWidth'

function Pane({ grow }: { grow?: 'right' | 'left' }) {
  const { width, startResize } = useResizableWidth({ storageKey: 'pane', initial: 280, min: 200, max: 460, grow })
  return (
    <button type="button" onMouseDown={startResize}>
      {width}
    </button>
  )
}

const pane = () => screen.getByRole('button')

test('the pane follows the mouse within its bounds until the button is released, and keeps its width', () => {
  render(<Pane />)
  fireEvent.mouseDown(pane(), { clientX: 100 })
  fireEvent.mouseMove(window, { clientX: 150, buttons: 1 })
  expect(pane().textContent).toBe('330')
  fireEvent.mouseMove(window, { clientX: 900, buttons: 1 })
  fireEvent.mouseUp(window)
  fireEvent.mouseMove(window, { clientX: 100, buttons: 1 })
  expect(pane().textContent).toBe('460')
  cleanup()

  render(<Pane grow="left" />)
  fireEvent.mouseDown(pane(), { clientX: 100 })
  fireEvent.mouseMove(window, { clientX: 150, buttons: 1 })
  fireEvent.mouseMove(window, { clientX: 190 }) // Released where the window didn't hear of it.
  expect(pane().textContent).toBe('410')
})

test.each(['abc', '0', '-5', ''])('a stored width of %j is none', (stored) => {
  localStorage.setItem('pane', stored)
  render(<Pane />)
  expect(pane().textContent).toBe('280')
})
