// The bar above every page: its title or, on an article, the way to another one; search, and what the page offers.

import { PanelLeftClose, Search, StickyNote, StickyNoteOff } from 'lucide-react'
import { useLocation } from 'react-router'
import { AssistantButton } from '../../agent/AssistantButton'
import { useAppStore } from '../../base/store'
import { NOTE_SORT_OPTIONS } from '../../notes/noteSort'
import { PrivacyStatusButton } from '../../privacy/PrivacyStatusButton'
import { ActionMenu } from '../../ui/ActionMenu'
import { IconButton, iconButtonClass } from '../../ui/Button'
import { shortcutLabel } from '../../ui/platform'
import type { FrameProps } from '../Frame'
import { NavHistoryButtons, type NavHistoryButtonsProps } from '../NavHistoryButtons'
import { ReadingSettingsPopover } from '../ReadingSettingsPopover'
import { ThemeMenu } from '../ThemeMenu'
import { ArticleNavigation } from './ArticleNavigation'
import styles from './AppTopBar.module.css'

const READING_ROUTE_PREFIXES = ['/article/', '/law/', '/compare']

type AppTopBarProps = NavHistoryButtonsProps & Omit<FrameProps, 'history'> & { onSearchClick: () => void }

export function AppTopBar(props: AppTopBarProps) {
  const { pathname } = useLocation()
  const isReading = READING_ROUTE_PREFIXES.some((prefix) => pathname.startsWith(prefix))
  return (
    <header className={styles.bar}>
      {props.isSidebarCollapsed && <NavHistoryButtons {...props} />}
      <TitleArea pathname={pathname} />
      <SearchButton onClick={props.onSearchClick} />
      {isReading && <ReadingSettingsPopover prefs={props.readingPrefs} onChange={props.onReadingPrefsChange} />}
      {pathname.startsWith('/article/') && <NotesMenu />}
      <AssistantButton />
      <PrivacyStatusButton />
      <ThemeMenu theme={props.theme} onThemeChange={props.onThemeChange} />
      <DirectoryToggle />
    </header>
  )
}

/** An article's id ends with its number, and with a count when its law has that number more than once. */
const ARTICLE_ROUTE_PATTERN = /^\/article\/[A-Za-z0-9-]+-\d+(-r\d+)?$/

function TitleArea({ pathname }: { pathname: string }) {
  const pageTitle = useAppStore((state) => state.pageTitle)
  const titleInContent = useAppStore((state) => state.titleInContent)
  const pageMeta = useAppStore((state) => state.pageMeta)
  const pageMetaTitle = useAppStore((state) => state.pageMetaTitle)
  const pageNav = useAppStore((state) => state.pageNav)
  const isArticle = pageNav !== null && ARTICLE_ROUTE_PATTERN.test(pathname)
  return (
    <div className={styles.title}>
      {!titleInContent && <h1 title={pageTitle}>{pageTitle}</h1>}
      {isArticle && <ArticleNavigation nav={pageNav} />}
      {!isArticle && pageMeta && <small title={pageMetaTitle || undefined}>{pageMeta}</small>}
    </div>
  )
}

function SearchButton({ onClick }: { onClick: () => void }) {
  const shortcut = shortcutLabel('K')
  return (
    <button
      type="button"
      title={`快速查找法条、笔记或命令 (${shortcut})`}
      aria-label="快速查找"
      className={styles.search}
      onClick={onClick}
    >
      <Search />
      <span>快速查找</span>
      <kbd>{shortcut}</kbd>
    </button>
  )
}

function NotesMenu() {
  const areVisible = useAppStore((state) => state.areInlineNotesVisible)
  const noteSort = useAppStore((state) => state.noteSort)
  const { setInlineNotesVisible, requestNoteCompose, setNoteSort } = useAppStore.getState()
  return (
    <ActionMenu
      label="笔记控制"
      icon={areVisible ? <StickyNote /> : <StickyNoteOff />}
      buttonClassName={iconButtonClass}
      items={[
        {
          label: areVisible ? '隐藏行内笔记（只看原文）' : '显示行内笔记',
          onSelect: () => setInlineNotesVisible(!areVisible),
        },
        { label: '为当前条新建笔记', onSelect: requestNoteCompose },
        ...NOTE_SORT_OPTIONS.map(({ id, label }) => ({
          label: `${id === noteSort ? '✓' : '\u3000'} ${label}排序`,
          onSelect: () => setNoteSort(id),
        })),
      ]}
    />
  )
}

/** For pages with a directory beside their text. */
function DirectoryToggle() {
  const isAvailable = useAppStore((state) => state.isDirectoryAvailable)
  const isRightPanelAvailable = useAppStore((state) => state.isRightPanelAvailable)
  const isCollapsed = useAppStore((state) => state.isDirectoryCollapsed)
  const { setDirectoryCollapsed } = useAppStore.getState()
  return (
    <>
      {(isAvailable || isRightPanelAvailable) && <span className={styles.divider} />}
      {isAvailable && (
        <IconButton
          icon={<PanelLeftClose />}
          label={isCollapsed ? '展开目录' : '收起目录'}
          isActive={!isCollapsed}
          onClick={() => setDirectoryCollapsed(!isCollapsed)}
        />
      )}
    </>
  )
}
