import { type ReactNode, useId } from 'react'
import styles from './Options.module.css'

type Option<Value extends string> = { value: Value; label: string; note?: ReactNode; hint?: ReactNode }
type OptionsProps<Value extends string> = {
  /** The accessible name. */
  label: string
  options: readonly Option<Value>[]
  value: Value
  /** Also called for the choice that is made already. */
  onSelect: (value: Value) => void
}

/** A choice whose options need a sentence each. */
export function Options<Value extends string>({ label, options, value, onSelect }: OptionsProps<Value>) {
  const name = useId()
  return (
    <fieldset aria-label={label} className={styles.options}>
      {options.map((option) => (
        <label key={option.value} className={styles.option}>
          {/* The arrow keys click too. A change would tell nothing of the choice that is made already. */}
          <input
            type="radio"
            name={name}
            checked={option.value === value}
            onClick={() => onSelect(option.value)}
            readOnly
          />
          <b>{option.label}</b>
          <span>{option.note}</span>
          {option.hint && <small>{option.hint}</small>}
        </label>
      ))}
    </fieldset>
  )
}
