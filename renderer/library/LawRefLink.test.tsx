import { act, fireEvent, render, screen } from '@testing-library/react'
import { MemoryRouter } from 'react-router'
import { expect, test, vi } from 'vitest'
import { LawRefLink } from './LawRefLink'

const target = {
  lawTitle: '民法典',
  lawId: 'code',
  resolvedLawTitle: '中华人民共和国民法典',
  status: 'effective',
  articleNumber: 585,
  articleId: 'code-585',
  displayNumber: '第五百八十五条',
  text: '当事人可以约定违约金。',
}

test('the keyboard gets into the card of a citation, out of it on both sides, and closes it alone', async () => {
  const onPageKey = vi.fn()
  window.addEventListener('keydown', onPageKey)
  render(
    <MemoryRouter>
      <LawRefLink target={target}>第五百八十五条</LawRefLink>
    </MemoryRouter>,
  )
  const link = screen.getByRole('link')
  // These tests know no `:focus-visible`.
  vi.spyOn(link, 'matches').mockReturnValue(true)
  const buttons = () => screen.queryAllByRole('button')
  /** Whether the browser takes the focus on from where it is then. */
  async function press(key: string, shiftKey = false) {
    const goesOn = fireEvent.keyDown(document.activeElement as Element, { key, shiftKey })
    await act(() => new Promise((resolve) => setTimeout(resolve, 5)))
    return goesOn
  }
  async function enterCard() {
    await act(async () => link.blur())
    await act(async () => link.focus())
    await vi.waitFor(() => expect(buttons()).toHaveLength(2))
    expect(await press('Tab')).toBe(false)
    expect(document.activeElement).toBe(buttons()[0])
  }

  await enterCard()
  buttons()[1]?.focus()
  expect([await press('Tab'), document.activeElement]).toEqual([true, link])
  await enterCard()
  expect([await press('Tab', true), document.activeElement]).toEqual([false, link])
  await enterCard()
  onPageKey.mockClear()
  await press('Escape')
  expect([buttons(), document.activeElement]).toEqual([[], link])
  expect(onPageKey).not.toHaveBeenCalled()
  window.removeEventListener('keydown', onPageKey)
})
