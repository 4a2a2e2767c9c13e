// The choice between light, dark and the system's appearance.

import { Check, Monitor, Moon, Sun } from 'lucide-react'
import { useCallback, useEffect, useState } from 'react'
import { ActionMenu } from '../ui/ActionMenu'
import { iconButtonClass } from '../ui/Button'
import { keepChoice } from '../ui/keepChoice'
import { keepInPage } from '../ui/pageStorage'
import { applyTheme, DARK_SCHEME_QUERY, readThemeMode, THEME_MODE_KEY, type ThemeMode } from './theme'

export const THEME_MENU_OPTIONS = [
  { value: 'system', label: '跟随系统', icon: <Monitor /> },
  { value: 'light', label: '浅色', icon: <Sun /> },
  { value: 'dark', label: '深色', icon: <Moon /> },
] as const

/** The mode of this window, for the root of the page. Every change is applied and stored at once. */
export function useThemeMode(): [ThemeMode, (mode: ThemeMode) => void] {
  const [mode, setMode] = useState(readThemeMode)
  useEffect(() => {
    keepInPage(THEME_MODE_KEY, mode)
    applyTheme(mode)
    if (mode !== 'system') return
    const systemScheme = window.matchMedia(DARK_SCHEME_QUERY)
    const follow = () => applyTheme('system')
    systemScheme.addEventListener('change', follow)
    return () => systemScheme.removeEventListener('change', follow)
  }, [mode])
  const choose = useCallback((chosen: ThemeMode) => {
    keepChoice(THEME_MODE_KEY, chosen)
    setMode(chosen)
  }, [])
  return [mode, choose]
}

export function ThemeMenu({ theme, onThemeChange }: { theme: ThemeMode; onThemeChange: (mode: ThemeMode) => void }) {
  const current = THEME_MENU_OPTIONS.find((option) => option.value === theme) ?? THEME_MENU_OPTIONS[0]
  return (
    <ActionMenu
      label={`界面主题：${current.label}`}
      icon={current.icon}
      buttonClassName={iconButtonClass}
      items={THEME_MENU_OPTIONS.map(({ value, label, icon }) => ({
        label,
        icon: value === current.value ? <Check /> : icon,
        onSelect: () => onThemeChange(value),
      }))}
    />
  )
}
