import type { ReactNode } from 'react'
import { Link, useLocation } from 'react-router'
import { featureFromRoute } from '../../../shared/app/features'
import { useAppStore } from '../../base/store'
import { recordFeatureDiscovery } from '../../base/usage'
import { classNames } from '../../ui/classNames'
import styles from './AppSidebar.module.css'

export type NavItem = {
  to: string
  icon: ReactNode
  label: string
  /** Paths whose pages belong to this entry too. */
  alsoActiveFor?: string[]
}

export function SidebarNavLink({ to, icon, label, alsoActiveFor = [] }: NavItem) {
  const { pathname } = useLocation()
  const isCurrent = [to, ...alsoActiveFor].some((path) => pathname === path || pathname.startsWith(`${path}/`))
  function follow() {
    const feature = featureFromRoute(to)
    if (feature) recordFeatureDiscovery(feature, 'sidebar')
    // Whoever clicks on the page that is open wants to see it afresh.
    if (pathname === to) useAppStore.getState().markDataChanged()
  }
  return (
    <Link
      to={to}
      title={label}
      aria-current={isCurrent ? 'page' : undefined}
      className={classNames(styles.row, isCurrent && styles.current)}
      onClick={follow}
    >
      {icon}
      {label}
    </Link>
  )
}
