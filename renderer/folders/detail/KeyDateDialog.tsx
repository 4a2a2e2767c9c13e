import { useState } from 'react'
import { isValidIsoDate } from '../../../shared/base/dates'
import { ANCHOR_LABELS } from '../../../shared/folders/deadlineTypes'
import type { AnchorInput, FolderEvent } from '../../../shared/folders/folders'
import { useTyped } from '../../base/typedTexts'
import { FormDialog } from '../../ui/FormDialog'
import { DateField, Field, TextField } from '../../ui/fields'
import { today } from '../../ui/localTime'

type KeyDateDialogProps = {
  folderId: string
  /** A key date to correct; without one a new one is made. */
  event?: FolderEvent
  onClose: () => void
  /** Ends when the save has: the dialog then closes. */
  onSubmit: (input: AnchorInput) => Promise<void>
}

/** While a year is typed, a date field gives 0026-11-09. */
export function isPlausibleDate(date: string): boolean {
  return isValidIsoDate(date) && date >= '1900'
}

export function KeyDateDialog({ folderId, event, onClose, onSubmit }: KeyDateDialogProps) {
  const { value, type, forget, giveUp } = useTyped(`key-date ${event?.id ?? folderId}`, {
    anchorType: event?.anchorType ?? Object.keys(ANCHOR_LABELS)[0] ?? '',
    date: event?.date ?? today(),
    basis: event?.basis ?? '',
  })
  const { anchorType, date, basis } = value
  const change = (changes: Partial<typeof value>) => type((old) => ({ ...old, ...changes }))
  const [isBusy, setBusy] = useState(false)
  async function submit() {
    setBusy(true)
    await onSubmit(value)
    forget()
    onClose()
  }
  return (
    <FormDialog
      title={event ? `修改「${event.title}」` : '加一个关键日期'}
      width={440}
      intro="只填「哪天发生了什么」。期限由Kestrane按法条推算，每条都能点开核对依据。"
      submitLabel={isBusy ? '正在算期限…' : '算出期限'}
      canSubmit={!isBusy && isPlausibleDate(date)}
      onSubmit={() => void submit()}
      onClose={() => void giveUp(onClose)}
    >
      {!event && (
        <Field label="发生了什么">
          <select value={anchorType} onChange={({ target }) => change({ anchorType: target.value })}>
            {Object.entries(ANCHOR_LABELS).map(([type, label]) => (
              <option key={type} value={type}>
                {label}
              </option>
            ))}
          </select>
        </Field>
      )}
      <DateField label="哪一天" value={date} onChange={(day) => change({ date: day })} />
      <TextField
        label="依据（选填，比如「送达回证」）"
        placeholder="送达回证"
        value={basis}
        onChange={(text) => change({ basis: text })}
      />
    </FormDialog>
  )
}
