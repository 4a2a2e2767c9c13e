// The two menus by which the reader of a law goes to another chapter or article.

import { ChevronDown } from 'lucide-react'
import { type KeyboardEvent, useState } from 'react'
import { useNavigate } from 'react-router'
import type { PageNav } from '../../base/store'
import { classNames } from '../../ui/classNames'
import { Popover, PopoverItem, PopoverNote, usePopover } from '../../ui/Popover'
import { filterArticles } from './filterArticles'
import styles from './ArticleNavigation.module.css'

const CHAPTER_MENU_WIDTH = 320
const ARTICLE_MENU_WIDTH = 220

export function ArticleNavigation({ nav }: { nav: PageNav }) {
  return (
    <>
      {nav.activeChapter && <ChapterMenu nav={nav} />}
      <ArticleMenu nav={nav} />
    </>
  )
}

function ChapterMenu({ nav }: { nav: PageNav }) {
  const { anchor, toggle, close } = usePopover()
  const openArticle = useOpenArticle(close)
  return (
    <>
      <button
        type="button"
        title={`${nav.fullPath}\n点击选择其他章节`}
        aria-expanded={anchor !== null}
        className={styles.button}
        onClick={toggle}
      >
        <span>{nav.activeChapter}</span>
        <ChevronDown />
      </button>
      {anchor && (
        <Popover anchor={anchor} onClose={close} label="章节" width={CHAPTER_MENU_WIDTH} align="start">
          {nav.chapters.map(({ key, title, level, articleId }) => (
            <PopoverItem
              key={key}
              ref={key === nav.activeChapterKey ? scrollToCurrent : undefined}
              isCurrent={key === nav.activeChapterKey}
              className={level === 0 ? styles.topLevel : undefined}
              style={{ paddingLeft: 8 + level * 12 }}
              onClick={() => openArticle(articleId)}
            >
              {title}
            </PopoverItem>
          ))}
        </Popover>
      )}
    </>
  )
}

/** The list of a code's chapters is longer than the window. */
function scrollToCurrent(item: HTMLElement | null) {
  item?.scrollIntoView?.({ block: 'center' })
}

function ArticleMenu({ nav }: { nav: PageNav }) {
  const { anchor, toggle, close } = usePopover()
  return (
    <>
      <button
        type="button"
        title="点击选条或输条号直达"
        aria-expanded={anchor !== null}
        className={classNames(styles.button, styles.article)}
        onClick={toggle}
      >
        <span>{nav.articleLabel}</span>
        <ChevronDown />
      </button>
      {anchor && (
        <Popover anchor={anchor} onClose={close} label="法条" width={ARTICLE_MENU_WIDTH} align="start">
          <ArticleList nav={nav} onClose={close} />
        </Popover>
      )}
    </>
  )
}

function ArticleList({ nav, onClose }: { nav: PageNav; onClose: () => void }) {
  const [filter, setFilter] = useState('')
  const openArticle = useOpenArticle(onClose)
  const matches = filterArticles(nav.articles, filter)
  function openFirst(event: KeyboardEvent) {
    if (event.key !== 'Enter' || event.nativeEvent.isComposing || !matches[0]) return
    // Else the same press opens the menu again: the focus goes back to its button.
    event.preventDefault()
    openArticle(matches[0].id)
  }
  return (
    <>
      <input
        type="text"
        aria-label="条号过滤"
        placeholder="输条号直达，如 577"
        // biome-ignore lint/a11y/noAutofocus: who opens the menu types a number.
        autoFocus
        value={filter}
        onChange={(event) => setFilter(event.target.value)}
        onKeyDown={openFirst}
        className={styles.filter}
      />
      {matches.map(({ id, label }) => (
        <PopoverItem key={id} isCurrent={label === nav.articleLabel} onClick={() => openArticle(id)}>
          {label}
        </PopoverItem>
      ))}
      {matches.length === 0 && <PopoverNote>本法内无该条</PopoverNote>}
    </>
  )
}

function useOpenArticle(onClose: () => void) {
  const navigate = useNavigate()
  return (articleId: string) => {
    onClose()
    void navigate(`/article/${articleId}`)
  }
}
