// A few choices side by side, one of them made.

import type { ReactNode } from 'react'
import styles from './SegmentedControl.module.css'

type SegmentedControlProps<Value extends string> = {
  options: readonly { value: Value; label: string; icon?: ReactNode }[]
  value: Value
  /** Also called for the choice that is made already. */
  onSelect: (value: Value) => void
  /** The accessible name of the group. */
  label?: string
}

export function SegmentedControl<Value extends string>(props: SegmentedControlProps<Value>) {
  const { options, value, onSelect, label } = props
  return (
    <fieldset className={styles.control} aria-label={label}>
      {options.map((option) => (
        <button
          key={option.value}
          type="button"
          aria-pressed={option.value === value}
          onClick={() => onSelect(option.value)}
        >
          {option.icon}
          {option.label}
        </button>
      ))}
    </fieldset>
  )
}
