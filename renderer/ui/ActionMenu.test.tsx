import { cleanup, fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { ActionMenu } from './ActionMenu'

const labels = ['置顶', '编辑', '导出', '对照', '删除']

function openMenu(buttonPlace: { right: number; bottom: number }) {
  const onRowClick = vi.fn()
  const onSelect = vi.fn()
  render(
    // biome-ignore lint/a11y: stands for a card that reacts to clicks.
    <div onClick={onRowClick}>
      <ActionMenu
        label="法规操作"
        icon="⋯"
        items={labels.map((label) => ({ label, onSelect: () => onSelect(label) }))}
      />
    </div>,
  )
  const button = screen.getByRole('button', { name: '法规操作' })
  button.getBoundingClientRect = () => ({ ...new DOMRect(), ...buttonPlace })
  button.focus()
  fireEvent.click(button)
  return { button, onRowClick, onSelect }
}

const menu = () => screen.queryByRole('group', { name: '法规操作' })

test('the menu lies within the window, below its button where there is room', () => {
  // The window of these tests is 1024 by 768.
  openMenu({ right: 500, bottom: 100 })
  expect(menu()?.style).toMatchObject({ top: '104px', left: '308px', width: '192px' })
  cleanup()
  openMenu({ right: 1024, bottom: 668 })
  expect(menu()?.style).toMatchObject({ top: `${768 - 8 - 5 * 36}px`, left: `${1024 - 200}px` })
  cleanup()
  openMenu({ right: 20, bottom: 100 })
  expect(menu()?.style.left).toBe('8px')
})

test('a choice closes the menu first, and nothing of it reaches the card around', () => {
  const { button, onRowClick, onSelect } = openMenu({ right: 500, bottom: 100 })
  const whileChoosing = vi.fn()
  onSelect.mockImplementation(() => whileChoosing(menu(), document.activeElement))
  const item = screen.getByRole('button', { name: '编辑' })
  item.focus()
  fireEvent.click(item)
  expect(whileChoosing).toHaveBeenCalledWith(null, button)
  expect(onSelect).toHaveBeenCalledWith('编辑')
  expect(button.getAttribute('aria-expanded')).toBe('false')
  expect(onRowClick).not.toHaveBeenCalled()
})

test('Tab goes from the button through the items and back to it', () => {
  const { button } = openMenu({ right: 500, bottom: 100 })
  const [first, last] = [labels[0], labels.at(-1)].map((name) => screen.getByRole('button', { name }))
  const press = (from: HTMLElement | undefined, shiftKey = false) => {
    from?.focus()
    fireEvent.keyDown(from as HTMLElement, { key: 'Tab', shiftKey })
    return document.activeElement
  }
  expect([press(button), press(last)]).toEqual([first, button])
  expect([press(button, true), press(first, true)]).toEqual([last, button])
})

test('scrolling anywhere closes it, a key does not', async () => {
  openMenu({ right: 500, bottom: 100 })
  // The scrolling that brought the button into view doesn't count.
  fireEvent.scroll(window)
  await new Promise(requestAnimationFrame)
  fireEvent.keyDown(document.body, { key: 'Escape' })
  expect(menu()).not.toBeNull()
  fireEvent.scroll(screen.getByRole('button', { name: '法规操作' }))
  expect(menu()).toBeNull()
})
