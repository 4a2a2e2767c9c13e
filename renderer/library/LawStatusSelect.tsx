import { Field } from '../ui/fields'
import { LAW_STATUS_OPTIONS, lawStatusLabel } from './lawStatus'

/** A status outside the table stays as it is unless another is chosen. */
export function LawStatusSelect({ value, onChange }: { value: string; onChange: (status: string) => void }) {
  const isKnown = LAW_STATUS_OPTIONS.some((option) => option.value === value)
  return (
    <Field label="效力状态">
      <select value={value} onChange={(event) => onChange(event.target.value)}>
        {LAW_STATUS_OPTIONS.map((option) => (
          <option key={option.value} value={option.value}>
            {option.label}
          </option>
        ))}
        {!isKnown && <option value={value}>{lawStatusLabel(value)}</option>}
      </select>
    </Field>
  )
}
