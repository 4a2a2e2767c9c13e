// The page of each path. An unknown path leaves the main area empty.

import type { ReactNode } from 'react'
import { Route, Routes } from 'react-router'
import { DashboardPage } from './dashboard/DashboardPage'
import type { PagePath } from './pagePaths'
import { SettingsPage } from './settings/SettingsPage'
import type { ThemeMode } from './theme'

type PageRoutesProps = { theme: ThemeMode; onThemeChange: (mode: ThemeMode) => void }

export function PageRoutes(props: PageRoutesProps) {
  const pages: Record<PagePath, ReactNode> = {
    '/': <DashboardPage />,
    '/settings': <SettingsPage {...props} />,
  }
  return (
    <Routes>
      {Object.entries(pages).map(([path, page]) => (
        <Route key={path} path={path} element={page} />
      ))}
      <Route path="*" element={null} />
    </Routes>
  )
}
