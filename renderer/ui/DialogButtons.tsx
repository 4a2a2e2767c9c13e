import { Button } from './Button'

type DialogButtonsProps = {
  onCancel: () => void
  onConfirm: () => unknown
  /** What the dialog does, and what it says while it does it. */
  label?: string
  busyLabel?: string
  isBusy?: boolean
  /** Something is still missing. */
  isDisabled?: boolean
}

/** The footer of a dialog that changes something: the way out, and the deed. */
export function DialogButtons(props: DialogButtonsProps) {
  const { onCancel, onConfirm, label = '保存', busyLabel = '保存中…', isBusy = false, isDisabled = false } = props
  return (
    <>
      <Button onClick={onCancel}>取消</Button>
      <Button variant="primary" disabled={isBusy || isDisabled} onClick={() => void onConfirm()}>
        {isBusy ? busyLabel : label}
      </Button>
    </>
  )
}
