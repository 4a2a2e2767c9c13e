import { type FormEvent, type ReactNode, useId } from 'react'
import { Button } from './Button'
import { Modal } from './Modal'
import styles from './FormDialog.module.css'

type FormDialogProps = {
  title: string
  width: number
  /** What it is about, above the fields. */
  intro?: ReactNode
  /** The fields. */
  children: ReactNode
  submitLabel: string
  canSubmit: boolean
  onSubmit: () => void
  onClose: () => void
  /** A button before the others. */
  aside?: ReactNode
}

/** A dialog with fields, which Enter completes too. */
export function FormDialog(props: FormDialogProps) {
  const { title, width, intro, children, submitLabel, canSubmit, onSubmit, onClose, aside } = props
  const form = useId()
  function submit(event: FormEvent) {
    event.preventDefault()
    if (canSubmit) onSubmit()
  }
  const footer = (
    <>
      {aside}
      <Button onClick={onClose}>取消</Button>
      <Button type="submit" form={form} variant="primary" disabled={!canSubmit}>
        {submitLabel}
      </Button>
    </>
  )
  return (
    <Modal title={title} width={width} onClose={onClose} footer={footer}>
      {intro && <p>{intro}</p>}
      <form id={form} className={styles.fields} onSubmit={submit}>
        {children}
      </form>
    </Modal>
  )
}
