// A few choices side by side, one of them made.

import type { KeyboardEvent, ReactNode } from 'react'
import styles from './SegmentedControl.module.css'

type Option<Value extends string> = {
  value: Value
  label: string
  icon?: ReactNode
  /** The tooltip: what it means, or why it can't be chosen now. */
  hint?: string
  isDisabled?: boolean
}

type SegmentedControlProps<Value extends string> = {
  options: readonly Option<Value>[]
  value: Value
  /** Also called for the choice that is made already. */
  onSelect: (value: Value) => void
  /** The accessible name of the group. */
  label?: string
  /** Of a choice that is read as one answer, such as the answer tiers: one stop for the Tab key, arrows inside. */
  isRadioGroup?: boolean
  /** The icons alone are shown, the labels are their tooltips. */
  isIconOnly?: boolean
}

export function SegmentedControl<Value extends string>(props: SegmentedControlProps<Value>) {
  const { options, value, onSelect, label, isRadioGroup = false, isIconOnly = false } = props

  function moveChoice(event: KeyboardEvent<HTMLElement>) {
    const step = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 }[event.key]
    if (!isRadioGroup || !step) return
    event.preventDefault()
    const next = findNext(step)
    if (!next) return
    onSelect(next.value)
    event.currentTarget.querySelectorAll('button')[options.indexOf(next)]?.focus()
  }

  /** Past those that can't be chosen, and round again. */
  function findNext(step: number) {
    const from = options.findIndex((option) => option.value === value)
    const inOrder = options.map(
      (_, index) => options[(from + step * (index + 1) + options.length * 2) % options.length],
    )
    return inOrder.find((option) => option && !option.isDisabled)
  }

  return (
    <fieldset
      className={styles.control}
      role={isRadioGroup ? 'radiogroup' : undefined}
      aria-label={label}
      onKeyDown={moveChoice}
    >
      {options.map((option) => {
        const isChosen = option.value === value
        const state = isRadioGroup
          ? { role: 'radio', 'aria-checked': isChosen, tabIndex: isChosen ? 0 : -1 }
          : { 'aria-pressed': isChosen }
        return (
          <button
            key={option.value}
            type="button"
            title={option.hint ?? (isIconOnly ? option.label : undefined)}
            aria-disabled={option.isDisabled || undefined}
            aria-label={option.label}
            {...state}
            onClick={() => !option.isDisabled && onSelect(option.value)}
          >
            {option.icon}
            {!isIconOnly && option.label}
          </button>
        )
      })}
    </fieldset>
  )
}
