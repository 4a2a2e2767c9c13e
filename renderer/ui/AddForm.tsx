// The line below a list by which the user adds to it: short texts side by side, and the button.

import { type FormEvent, useRef } from 'react'
import { useTyped } from '../base/typedTexts'
import { Button } from './Button'
import { useAction } from './useAction'
import styles from './AddForm.module.css'

type AddFormProps = {
  /** Names the list: what was typed and not added waits there. */
  place: string
  fields: readonly { label: string; placeholder: string; isOptional?: boolean }[]
  buttonLabel: string
  /** Gets the trimmed texts in the order of the fields. When it fails they stay there. */
  onAdd: (...texts: string[]) => Promise<unknown>
}

const NOTHING: readonly string[] = []

export function AddForm({ place, fields, buttonLabel, onAdd }: AddFormProps) {
  const { value: typed, type } = useTyped<readonly string[]>(place, NOTHING)
  const first = useRef<HTMLInputElement>(null)
  const texts = fields.map((_, index) => typed[index]?.trim() ?? '')
  const isComplete = fields.every(({ isOptional }, index) => isOptional || texts[index])
  const [add, isBusy] = useAction(async () => {
    // The next one is often at hand. Once this one is stored, the user may already write elsewhere.
    first.current?.focus()
    await onAdd(...texts)
    type((current) => (current === typed ? NOTHING : current))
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
          onChange={({ target }) =>
            type((old) => fields.map((_, at) => (at === index ? target.value : (old[at] ?? ''))))
          }
        />
      ))}
      <Button type="submit" disabled={!isComplete || isBusy}>
        {buttonLabel}
      </Button>
    </form>
  )
}
