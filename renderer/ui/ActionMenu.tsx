// The small menu behind a button: what can be done with a row, a card or a page.

import type { MouseEvent, ReactNode } from 'react'
import { flushSync } from 'react-dom'
import { buttonClass } from './Button'
import { classNames } from './classNames'
import { FloatingBox, placeBelow, usePopover, WINDOW_MARGIN } from './Popover'
import styles from './ActionMenu.module.css'

export type ActionMenuItem = {
  /** Unique within its menu. */
  label: string
  icon?: ReactNode
  onSelect: () => void
  isDanger?: boolean
}

type ActionMenuProps = {
  /** The button's tooltip and accessible name. */
  label: string
  /** What the button shows. */
  icon: ReactNode
  items: ActionMenuItem[]
  /** In pixels, for long labels. */
  width?: number
  /** Replaces the button's look. */
  buttonClassName?: string
}

const MENU_WIDTH = 192
const ITEM_HEIGHT = 36

export function ActionMenu({
  label,
  icon,
  items,
  width = MENU_WIDTH,
  buttonClassName = defaultButtonClass,
}: ActionMenuProps) {
  const { anchor, toggle, close } = usePopover()
  function press(event: MouseEvent<HTMLElement>) {
    // The card or row around the menu may be a link.
    event.preventDefault()
    event.stopPropagation()
    toggle(event)
  }
  return (
    <>
      <button
        type="button"
        title={label}
        aria-label={label}
        aria-expanded={anchor !== null}
        className={buttonClassName}
        onClick={press}
      >
        {icon}
      </button>
      {anchor && (
        <FloatingBox kind="menu" label={label} onClose={close} style={placeMenu(anchor, items.length, width)}>
          {items.map((item) => (
            <MenuItem key={item.label} item={item} onClose={close} />
          ))}
        </FloatingBox>
      )}
    </>
  )
}

const defaultButtonClass = classNames(buttonClass(), styles.button)

function placeMenu(anchor: DOMRect, itemCount: number, width: number) {
  const { top, left } = placeBelow(anchor, { width, gap: 4 })
  const lowestTop = window.innerHeight - WINDOW_MARGIN - itemCount * ITEM_HEIGHT
  return { top: Math.min(top, lowestTop), left, width }
}

function MenuItem({ item, onClose }: { item: ActionMenuItem; onClose: () => void }) {
  function choose() {
    // The menu goes first: a dialog opened by the item then gives the focus back to the menu's button.
    flushSync(onClose)
    item.onSelect()
  }
  return (
    <button type="button" className={classNames(styles.item, item.isDanger && styles.danger)} onClick={choose}>
      {item.icon}
      {item.label}
    </button>
  )
}
