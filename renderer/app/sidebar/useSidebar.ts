// Whether the sidebar is folded away. Pages that need the width fold it by themselves; elsewhere the user's choice holds.

import { useState } from 'react'
import { isFocusRoute } from '../../base/routePatterns'
import { keepChoice } from '../../ui/keepChoice'

const SIDEBAR_KEY = 'kestrane-sidebar'

export function useSidebar(pathname: string): { isSidebarCollapsed: boolean; toggleSidebar: () => void } {
  const isFocus = isFocusRoute(pathname)
  const [wasFocus, setWasFocus] = useState(isFocus)
  const [isSidebarCollapsed, setCollapsed] = useState(() => isFocus || readSidebarCollapsed())

  // From one such page to the next the sidebar stays as it is.
  if (wasFocus !== isFocus) {
    setWasFocus(isFocus)
    setCollapsed(isFocus || readSidebarCollapsed())
  }

  function toggleSidebar() {
    if (!isFocus) keepChoice(SIDEBAR_KEY, isSidebarCollapsed ? 'expanded' : 'collapsed')
    setCollapsed(!isSidebarCollapsed)
  }
  return { isSidebarCollapsed, toggleSidebar }
}

function readSidebarCollapsed(): boolean {
  return localStorage.getItem(SIDEBAR_KEY) === 'collapsed'
}
