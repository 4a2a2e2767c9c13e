// Short names in a line: filters with their counts, choices with many or long names, and things that can be taken away.

import { X } from 'lucide-react'
import type { ReactNode } from 'react'
import { IconButton } from './Button'
import { classNames } from './classNames'
import { formatCount } from './text'
import styles from './Chips.module.css'

type ChipsProps = {
  /** The accessible name. */
  label: string
  /** In a wide page they stand below each other. */
  isStacked?: boolean
  /** Those that don't fit are reached by scrolling. */
  isOneLine?: boolean
  children: ReactNode
}

export function Chips({ label, isStacked = false, isOneLine = false, children }: ChipsProps) {
  return (
    <fieldset
      aria-label={label}
      className={classNames(styles.chips, isStacked && styles.stacked, isOneLine && styles.oneLine)}
    >
      {children}
    </fieldset>
  )
}

type ChipProps = {
  label: string
  /** Before the label: where the thing lies, when that isn't here. */
  icon?: ReactNode
  count?: number
  /** There are more than were counted. */
  hasMore?: boolean
  isPressed?: boolean
  /** Without it the chip can't be pressed. */
  onToggle?: () => void
  /** Adds a button that takes the thing away. */
  onRemove?: () => void
  removeLabel?: string
  title?: string
}

export function Chip(props: ChipProps) {
  const { label, icon, count, hasMore = false, isPressed = false, onToggle, onRemove, removeLabel, title } = props
  const words = (
    <>
      {icon}
      {label}
      {count !== undefined && <small>{`${formatCount(count)}${hasMore ? '+' : ''}`}</small>}
    </>
  )
  if (onToggle) {
    return (
      <button type="button" className={styles.chip} aria-pressed={isPressed} title={title} onClick={onToggle}>
        {words}
      </button>
    )
  }
  return (
    <span className={classNames(styles.chip, styles.thing)} title={title}>
      {words}
      {onRemove && <IconButton icon={<X />} label={removeLabel ?? `移除「${label}」`} isSmall onClick={onRemove} />}
    </span>
  )
}
