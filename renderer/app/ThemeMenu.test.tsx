import { act, fireEvent, render, screen } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import { ThemeMenu, useThemeMode } from './ThemeMenu'
import { applyStoredTheme } from './theme'

/** Stands for the system's appearance, which jsdom doesn't have. */
const system = Object.assign(new EventTarget(), { matches: false })

function setSystemDark(isDark: boolean) {
  system.matches = isDark
  act(() => system.dispatchEvent(new Event('change')))
}

beforeEach(() => vi.stubGlobal('matchMedia', () => system))

const shownTheme = () => document.documentElement.dataset.theme

function Page() {
  const [theme, setTheme] = useThemeMode()
  return <ThemeMenu theme={theme} onThemeChange={setTheme} />
}

test('the page follows the system until the user chooses', () => {
  render(<Page />)
  expect(localStorage.getItem('kestrane-theme-mode')).toBe('system')
  setSystemDark(true)
  expect(shownTheme()).toBe('dark')

  fireEvent.click(screen.getByRole('button', { name: '界面主题：跟随系统' }))
  fireEvent.click(screen.getByRole('button', { name: '浅色' }))
  expect(shownTheme()).toBe('light')
  expect(localStorage.getItem('kestrane-theme-mode')).toBe('light')
  setSystemDark(true)
  expect(shownTheme()).toBe('light')
})

test.each([
  ['light', 'light'],
  ['Dark', 'dark'],
  [null, 'dark'],
])('before the first paint a stored %j on a dark system gives %s', (stored, expected) => {
  system.matches = true
  if (stored) localStorage.setItem('kestrane-theme-mode', stored)
  applyStoredTheme()
  expect(shownTheme()).toBe(expected)
})

test('without a page storage the first paint follows the system', () => {
  system.matches = true
  vi.spyOn(Storage.prototype, 'getItem').mockImplementationOnce(() => {
    throw new Error('no storage')
  })
  applyStoredTheme()
  expect(shownTheme()).toBe('dark')
})
