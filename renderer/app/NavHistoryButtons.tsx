// The sidebar's fold button, back and forward. They stand in the sidebar, and in the top bar while that is folded.

import { ArrowLeft, ArrowRight, PanelLeft } from 'lucide-react'
import { flushSync } from 'react-dom'
import { useNavigate } from 'react-router'
import { IconButton } from '../ui/Button'
import styles from './NavHistoryButtons.module.css'

export type NavHistoryButtonsProps = {
  isSidebarCollapsed: boolean
  onToggleSidebar: () => void
  canGoBack: boolean
  canGoForward: boolean
}

export function NavHistoryButtons(props: NavHistoryButtonsProps) {
  const navigate = useNavigate()
  function toggleSidebar() {
    flushSync(props.onToggleSidebar)
    // The buttons now stand elsewhere. The focus goes along, so that a second press undoes the first.
    document.querySelector<HTMLElement>('[data-sidebar-toggle]')?.focus()
  }
  return (
    <div className={styles.buttons}>
      <IconButton
        icon={<PanelLeft />}
        label={props.isSidebarCollapsed ? '展开导航' : '收起导航'}
        onClick={toggleSidebar}
        data-sidebar-toggle
      />
      <IconButton
        icon={<ArrowLeft />}
        label="后退"
        isDisabled={!props.canGoBack}
        disabledHint="已到最早的记录，没有可后退的页面"
        onClick={() => void navigate(-1)}
      />
      <IconButton
        icon={<ArrowRight />}
        label="前进"
        isDisabled={!props.canGoForward}
        disabledHint="已到最新的记录，没有可前进的页面"
        onClick={() => void navigate(1)}
      />
    </div>
  )
}
