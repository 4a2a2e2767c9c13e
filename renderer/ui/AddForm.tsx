// The line below a list by which the user adds to it: short texts side by side, and the button.

import { type FormEvent, useRef, useState } from 'react'
import { Button } from './Button'
import { useAction } from './useAction'
import styles from './AddForm.module.css'

type AddFormProps = {
  fields: readonly { label: string; placeholder: string; isOptional?: boolean }[]
  buttonLabel: string
  /** Gets the trimmed texts in the order of the fields. When it fails they stay there. */
  onAdd: (...texts: string[]) => Promise<unknown>
}

export function AddForm({ fields, buttonLabel, onAdd }: AddFormProps) {
  const [typed, setTyped] = useState<readonly string[]>([])
  const first = useRef<HTMLInputElement>(null)
  const texts = fields.map((_, index) => typed[index]?.trim() ?? '')
  const isComplete = fields.every(({ isOptional }, index) => isOptional || texts[index])
  const [add, isBusy] = useAction(async () => {
    // The next one is often at hand. Once this one is stored, the user may already write elsewhere.
    first.current?.focus()
    await onAdd(...texts)
    setTyped((current) => (current === typed ? [] : current))
  }, '没有添加，请再试一次')
  function submit(event: FormEvent) {
    event.preventDefault()
    if (isComplete) void add()
  }
  return (
    <form className={styles.form} onSubmit={submit}>
      {fields.map(({ label, placeholder }, index) => (
        <input
          key={label}
          ref={index === 0 ? first : undefined}
          type="text"
          aria-label={label}
          placeholder={placeholder}
          value={typed[index] ?? ''}
          onChange={({ target }) => setTyped(fields.map((_, at) => (at === index ? target.value : (typed[at] ?? ''))))}
        />
      ))}
      <Button type="submit" disabled={!isComplete || isBusy}>
        {buttonLabel}
      </Button>
    </form>
  )
}
