// The tab bar of a page. The page keeps the choice, usually in its address, and draws the panel:
// <div role="tabpanel" id={panelId} aria-labelledby={tabIdPrefix + selected}>.

import type { KeyboardEvent, ReactNode } from 'react'
import styles from './Tabs.module.css'

type TabBarProps<Id extends string> = {
  /** The accessible name. */
  label: string
  /** The element of a tab has this and the tab's id as its id. */
  tabIdPrefix: string
  panelId: string
  tabs: readonly { id: Id; label: ReactNode }[]
  selected: Id
  onSelect: (id: Id) => void
}

export function TabBar<Id extends string>(props: TabBarProps<Id>) {
  const { label, tabIdPrefix, panelId, tabs, selected, onSelect } = props

  function moveSelection(event: KeyboardEvent) {
    const step = { ArrowRight: 1, ArrowLeft: -1 }[event.key]
    if (!step) return
    event.preventDefault()
    const index = tabs.findIndex((tab) => tab.id === selected)
    const next = tabs.at((index + step) % tabs.length)
    if (!next) return
    onSelect(next.id)
    document.getElementById(tabIdPrefix + next.id)?.focus()
  }

  return (
    <div role="tablist" aria-label={label} className={styles.bar} onKeyDown={moveSelection}>
      {tabs.map((tab) => (
        <button
          key={tab.id}
          type="button"
          role="tab"
          id={tabIdPrefix + tab.id}
          aria-selected={tab.id === selected}
          aria-controls={panelId}
          tabIndex={tab.id === selected ? 0 : -1}
          onClick={() => onSelect(tab.id)}
        >
          {tab.label}
        </button>
      ))}
    </div>
  )
}
