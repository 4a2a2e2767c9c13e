// The lines of a settings card. Each value is saved at once.

import type { ReactNode } from 'react'
import styles from './SettingLine.module.css'

type SettingLineProps = {
  label: ReactNode
  hint?: ReactNode
  /** The control, at the end. */
  children: ReactNode
}

/** What a setting does, and its control. */
export function SettingLine({ label, hint, children }: SettingLineProps) {
  return (
    <div className={styles.line}>
      <div>
        {label}
        {hint && <small>{hint}</small>}
      </div>
      {children}
    </div>
  )
}

type CheckFieldProps = {
  label: ReactNode
  /** Goes on after the label, in the same sentence. */
  hint?: ReactNode
  isChecked: boolean
  onChange: (isChecked: boolean) => void
  isDisabled?: boolean
}

/** A switch with the sentence that says what it does. */
export function CheckField({ label, hint, isChecked, onChange, isDisabled }: CheckFieldProps) {
  return (
    <label className={styles.check}>
      <input
        type="checkbox"
        checked={isChecked}
        disabled={isDisabled}
        onChange={(event) => onChange(event.target.checked)}
      />
      <span>
        <b>{label}</b>
        {hint}
      </span>
    </label>
  )
}
