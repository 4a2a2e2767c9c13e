// Form fields with their captions. Bare `input`, `select` and `textarea` elements have the same look.

import { Search } from 'lucide-react'
import type { ClipboardEvent, ComponentProps, ReactNode } from 'react'
import { readDay } from '../../shared/documents/writtenDays'
import { classNames } from './classNames'
import { today } from './localTime'
import { toast } from './toast'
import { useSearchInput } from './useSearchInput'
import styles from './fields.module.css'

/** A caption above any control. */
export function Field({ label, className, children }: { label: string; className?: string; children: ReactNode }) {
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the control is among its children.
    <label className={classNames(styles.field, className)}>
      <span className={styles.caption}>{label}</span>
      {children}
    </label>
  )
}

/** `onChange` gets the whole text. All other attributes go to the input. */
type TextFieldProps = Omit<ComponentProps<'input'>, 'value' | 'onChange'> & {
  label: string
  value: string
  onChange: (value: string) => void
}

export function TextField({ label, onChange, className, ...attributes }: TextFieldProps) {
  return (
    <Field label={label} className={className}>
      <input type="text" {...attributes} onChange={(event) => onChange(event.target.value)} />
    </Field>
  )
}

const ISO_DATE_RE = /^\d{4}-\d{2}-\d{2}$/

/** A date picker. A date stored in another form stays visible, as text that can be edited. */
export function DateField(props: Omit<TextFieldProps, 'type' | 'onPaste'>) {
  const isPickable = props.value === '' || ISO_DATE_RE.test(props.value)
  return isPickable ? (
    <TextField {...props} type="date" onPaste={(event) => pasteDay(event, props.onChange)} />
  ) : (
    <TextField {...props} type="text" />
  )
}

/** The browser's own field takes no pasted text, and would keep another day in silence. */
function pasteDay(event: ClipboardEvent, onChange: (value: string) => void): void {
  event.preventDefault()
  const day = readDay(event.clipboardData.getData('text'), today())
  if (day) onChange(day)
  else toast('粘贴的文字里没有认出日期，请直接选日期')
}

/** A field that filters what stands below it. The label is not shown. */
export function SearchField({ label, value, onChange, className, ...attributes }: TextFieldProps) {
  const input = useSearchInput(value, onChange)
  return (
    <span className={classNames(styles.search, className)}>
      <Search aria-hidden="true" />
      <input type="search" aria-label={label} {...attributes} {...input} />
    </span>
  )
}

/** A choice that is rarely changed: a select without its box. */
export function QuietSelect({ className, ...attributes }: ComponentProps<'select'>) {
  return <select className={classNames(styles.quietSelect, className)} {...attributes} />
}
