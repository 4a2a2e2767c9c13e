// The way to every page. An entry stands here as soon as its page exists.

import {
  Briefcase,
  FileSearch,
  FileText,
  Gavel,
  LayoutDashboard,
  Library,
  MessageCircleQuestionMark,
  NotebookPen,
  PenLine,
  Settings,
  Sparkles,
  Trash2,
} from 'lucide-react'
import { hasPage } from '../../base/pagePaths'
import { useExperiment } from '../../base/usage'
import { classNames } from '../../ui/classNames'
import { NavHistoryButtons, type NavHistoryButtonsProps } from '../NavHistoryButtons'
import { BackupNotice } from './BackupNotice'
import { FeedbackNudge } from './FeedbackNudge'
import { type NavItem, SidebarNavLink } from './SidebarNavLink'
import { SidebarSiteLinks } from './SidebarSiteLinks'
import { UpdateNotice } from './UpdateNotice'
import styles from './AppSidebar.module.css'

const DESK: NavItem[] = [{ to: '/', icon: <LayoutDashboard />, label: '工作台' }]
const RESEARCH: NavItem[] = [
  { to: '/laws', icon: <Library />, label: '法律库', alsoActiveFor: ['/law', '/article', '/compare'] },
  { to: '/cases', icon: <Gavel />, label: '案例库', alsoActiveFor: ['/case', '/gazette-case'] },
  { to: '/notes', icon: <NotebookPen />, label: '笔记' },
  { to: '/qa', icon: <MessageCircleQuestionMark />, label: '法库问答' },
]
const PRACTICE: NavItem[] = [
  { to: '/folders', icon: <Briefcase />, label: '案件夹', alsoActiveFor: ['/folder'] },
  { to: '/review', icon: <FileSearch />, label: '合同审查' },
  { to: '/drafts', icon: <PenLine />, label: '文书起草' },
  { to: '/digest', icon: <FileText />, label: '文书解读' },
]
const SKILLS: NavItem = { to: '/skills', icon: <Sparkles />, label: '技能' }
const PROGRAM: NavItem[] = [
  { to: '/settings', icon: <Settings />, label: '设置' },
  { to: '/trash', icon: <Trash2 />, label: '回收站' },
]

export function AppSidebar(props: NavHistoryButtonsProps) {
  const { isSidebarCollapsed } = props
  const { variant } = useExperiment('exp-skill-entry')
  return (
    <aside
      className={classNames(styles.sidebar, isSidebarCollapsed && styles.collapsed)}
      aria-label="导航"
      inert={isSidebarCollapsed}
    >
      <div className={styles.content}>
        <div className={styles.strip}>{!isSidebarCollapsed && <NavHistoryButtons {...props} />}</div>
        <p className={styles.name}>Kestrane</p>
        <nav className={styles.links}>
          <NavGroup items={DESK} />
          <NavGroup heading="研究" items={RESEARCH} />
          <NavGroup heading="办案" items={variant === 'sidebar_icon' ? [...PRACTICE, SKILLS] : PRACTICE} />
          <SidebarSiteLinks />
        </nav>
        <FeedbackNudge />
        <BackupNotice />
        <UpdateNotice />
        <nav className={styles.program} aria-label="程序">
          <NavGroup items={PROGRAM} />
        </nav>
      </div>
    </aside>
  )
}

function NavGroup({ heading, items }: { heading?: string; items: NavItem[] }) {
  const existing = items.filter((item) => hasPage(item.to))
  if (existing.length === 0) return null
  return (
    <div className={styles.group}>
      {/* No heading: it would stand before the page's own. */}
      {heading && <p>{heading}</p>}
      {existing.map((item) => (
        <SidebarNavLink key={item.to} {...item} />
      ))}
    </div>
  )
}
