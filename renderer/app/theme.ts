// The colour scheme of a window. It is an attribute of the page's root element; all colours follow from it in the style
// sheet. This module imports nothing: it also runs alone, before the page's own scripts.

export type ThemeMode = 'light' | 'dark' | 'system'

export const THEME_MODE_KEY = 'kestrane-theme-mode'
export const DARK_SCHEME_QUERY = '(prefers-color-scheme: dark)'

/** Anything but a stored "light" or "dark" follows the system. */
export function readThemeMode(): ThemeMode {
  const stored = localStorage.getItem(THEME_MODE_KEY)
  return stored === 'light' || stored === 'dark' ? stored : 'system'
}

export function resolveTheme(mode: ThemeMode): 'light' | 'dark' {
  if (mode !== 'system') return mode
  return window.matchMedia(DARK_SCHEME_QUERY).matches ? 'dark' : 'light'
}

export function applyTheme(mode: ThemeMode): void {
  document.documentElement.dataset.theme = resolveTheme(mode)
}

export function applyStoredTheme(): void {
  let mode: ThemeMode = 'system'
  try {
    mode = readThemeMode()
  } catch {
    // Without a page storage the window follows the system: its first paint must not fail.
  }
  applyTheme(mode)
}
